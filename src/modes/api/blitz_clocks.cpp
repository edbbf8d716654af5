/*
 * Keeps a countdown for each player of a game and sets it from the times the server sends. A
 * running clock is stored as its expiration, a paused one as the time left, so nothing has to
 * tick. The opponents' ids must be filled in before Update can find their times.
 */
#include "modes/api/blitz_clocks.h"

#include "platform/foundation/log.h"

namespace Lexaro {

static TimeSpan NotBelowZero(TimeSpan span) {
    return std::max(span, TimeSpan());
}

// ---- One clock ----

ClockTimerModel::ClockTimerModel(TimeSpan timeLimit)
    : TimeLimit(NotBelowZero(timeLimit)), _timeLeftBeforeResuming(TimeLimit) {}

TimeSpan ClockTimerModel::CalculateTimeLeft(DateTime currentTime) const {
    if (!_expiration) return _timeLeftBeforeResuming;
    // The clock may start a little later than now. Then the difference exceeds the limit.
    return std::min(NotBelowZero(*_expiration - currentTime), TimeLimit);
}

void ClockTimerModel::Pause(DateTime pauseTime) {
    // The time left is worked out before Sync clears the expiration. Pausing again changes nothing
    // and raises no change.
    if (!IsPaused()) SyncPaused(CalculateTimeLeft(pauseTime));
}

void ClockTimerModel::Sync(TimeSpan timeLeft, std::optional<DateTime> expiration) {
    _timeLeftBeforeResuming = NotBelowZero(timeLeft);
    _expiration = expiration;
    RaiseChange();
}

// ---- The clocks of a game ----

BlitzGameModel::BlitzGameModel(int playerCount, TimeSpan timeLimitPerUser, Text gameId, int selfUserId)
    : GameId(std::move(gameId)) {
    for (int i = 0; i < playerCount; ++i) {
        UserTimers.push_back({.Timer = Make<ClockTimerModel>(timeLimitPerUser)});
    }
    // The player's own clock takes slot 0. With a playerCount of 0, at() throws.
    UserTimers.at(0).UserId = selfUserId;
}

void BlitzGameModel::UpdateOpponentIds(const std::vector<int>& opponentIds) {
    // Opponents fill the slots from 1, so two clocks need exactly one id. On a mismatch all ids
    // stay as they were.
    if (opponentIds.size() + 1 != UserTimers.size()) {
        return Log::Error("Error updating Blitz Header, User Ids count must one less than timers count",
            {{"userIds", int(opponentIds.size())}, {"UserTimers", int(UserTimers.size())}});
    }
    for (size_t slot = 1; int userId : opponentIds) UserTimers[slot++].UserId = userId;
}

static void LogMissingTime(int userId, const OrderedMap<int, double>& userTimeLeftInSeconds) {
    std::string knownTimes;
    for (auto& [other, seconds] : userTimeLeftInSeconds) {
        knownTimes += Concat(knownTimes.empty() ? "" : ", ", other, ": ", seconds);
    }
    Log::Error("Error when updating BlitzHeaderModels, user id not found in userTimeLeft dict",
        {{"UserId", userId}, {"userTimeLeft", Text(knownTimes)}});
}

void BlitzGameModel::Update(int currentUserId, DateTime turnExpirationDate,
    const OrderedMap<int, double>& userTimeLeftInSeconds, bool isGameOver) {
    for (auto& [userId, timer] : UserTimers) {
        auto* seconds = userTimeLeftInSeconds.Find(userId);
        // A clock without a time keeps its previous state, while the others are still updated.
        if (!seconds) {
            LogMissingTime(userId, userTimeLeftInSeconds);
            continue;
        }
        const auto timeLeft = TimeSpan::FromSeconds(*seconds);
        // At most the current player's clock runs, and none that is updated here runs once the
        // game is over.
        if (userId == currentUserId && !isGameOver) {
            timer->SyncResumed(timeLeft, turnExpirationDate);
        } else {
            timer->SyncPaused(timeLeft);
        }
    }
}

}

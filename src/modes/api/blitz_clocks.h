// The clocks of blitz games. Each player has a limited time for the whole game. Times are server times.
#pragma once
#include "base/date_time.h"
#include "base/ordered_map.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

// The clock of one player.
class ClockTimerModel : public ModelBase {
public:
    explicit ClockTimerModel(TimeSpan timeLimit);

    const TimeSpan TimeLimit;
    bool IsPaused() const { return !_expiration; }
    TimeSpan CalculateTimeLeft(DateTime currentTime) const;  // never negative
    bool IsExpired(DateTime currentTime) const { return CalculateTimeLeft(currentTime) == TimeSpan(); }

    void Pause(DateTime pauseTime);
    void Resume(DateTime resumeTime) {
        SyncResumed(_timeLeftBeforeResuming, resumeTime + _timeLeftBeforeResuming);
    }
    void SyncResumed(TimeSpan timeLeftBeforeResuming, DateTime expirationTime) {
        Sync(timeLeftBeforeResuming, expirationTime);
    }
    void SyncPaused(TimeSpan timeLeft) { Sync(timeLeft, std::nullopt); }

private:
    void Sync(TimeSpan timeLeft, std::optional<DateTime> expiration);

    TimeSpan _timeLeftBeforeResuming;
    std::optional<DateTime> _expiration;  // empty while the clock is paused
};

struct BlitzTimerModel {
    int UserId = -1;  // -1 until the opponent is known
    Ref<ClockTimerModel> Timer;

    bool HasUserId() const { return UserId != -1; }
};

// The clocks of all players in one game.
class BlitzGameModel : public ModelBase {
public:
    BlitzGameModel(int playerCount, TimeSpan timeLimitPerUser, Text gameId, int selfUserId);

    const Text GameId;
    std::vector<BlitzTimerModel> UserTimers;  // the player's own clock comes first
    const BlitzTimerModel& SelfTimer() const { return UserTimers.front(); }
    bool Initialized() const { return std::ranges::all_of(UserTimers, &BlitzTimerModel::HasUserId); }

    void UpdateOpponentIds(const std::vector<int>& opponentIds);
    void Update(int currentUserId, DateTime turnExpirationDate,
        const OrderedMap<int, double>& userTimeLeftInSeconds, bool isGameOver);
};

class IBlitzService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const = 0;
    // Returns null and logs an error if there is no blitz game with this id.
    virtual Ref<BlitzGameModel> GetClocks(const Text& gameId) = 0;
    // The games in which the player's own clock is running, and has less than a day left. The game with the
    // least time left comes first.
    virtual std::vector<Ref<BlitzGameModel>> GamesWithRunningClock() = 0;
    // Whether a clock is running in a game that gives each player an hour or less. Meanwhile, nothing opens
    // that can wait, such as the popup for a new level.
    virtual bool IsFastClockRunning() const = 0;
};

}

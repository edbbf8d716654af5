// The clocks of a blitz game: each player has so long for the whole of it. All times are the server's.
#pragma once
#include "base/date_time.h"
#include "base/ordered_map.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"

namespace Lexaro {

class ClockTimerModel : public ModelBase {
public:
    explicit ClockTimerModel(TimeSpan timeLimit);

    const TimeSpan TimeLimit;
    bool IsPaused() const { return !_expiration; }
    TimeSpan CalculateTimeLeft(DateTime currentTime) const;  // never below zero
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
    std::optional<DateTime> _expiration;  // while it runs
};

struct BlitzTimerModel {
    int UserId = -1;  // until it is known
    Ref<ClockTimerModel> Timer;

    bool HasUserId() const { return UserId != -1; }
};

class BlitzGameModel : public ModelBase {
public:
    BlitzGameModel(int playerCount, TimeSpan timeLimitPerUser, Text gameId, int selfUserId);

    const Text GameId;
    std::vector<BlitzTimerModel> UserTimers;  // the player's comes first
    const BlitzTimerModel& SelfTimer() const { return UserTimers.front(); }
    bool Initialized() const { return std::ranges::all_of(UserTimers, &BlitzTimerModel::HasUserId); }

    void UpdateOpponentIds(const std::vector<int>& opponentIds);
    void Update(int currentUserId, DateTime turnExpirationDate,
        const OrderedMap<int, double>& userTimeLeftInSeconds, bool isGameOver);
};

class IBlitzService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const = 0;
    // null, and an error in the log, for any other game
    virtual Ref<BlitzGameModel> GetClocks(const Text& gameId) = 0;
    // his own clock runs, for less than a day; the most urgent first
    virtual std::vector<Ref<BlitzGameModel>> GamesAgainstTime() = 0;
    // a match is under way in which minutes count: prizes wait for its end
    virtual bool IsTimePressing() const = 0;
};

}

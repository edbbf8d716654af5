// The chest that a day's points fill.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

// Points have been earned of which the server has not told yet.
struct ChallengeUpdatedLocalEvent : SingletonEvent<ChallengeUpdatedLocalEvent> {
    int ChallengeId = 0;
    int Progress = 0, ExpectedTotal = 0;
};

class IDailyPointChestService : public virtual IBaseService {
public:
    struct Challenge {
        int Id = 0, Progress = 0;
    };
    virtual std::optional<Challenge> CurrentChallenge() const { return {}; }
    virtual bool IsReadyToCollect() const { return false; }  // full, and not locked
    virtual bool IsOnline() const { return false; }  // it takes points
};

}

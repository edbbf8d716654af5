// A goal that the player gets nearer to by playing: a daily chest, a quest, one of its tasks.
#pragma once
#include "base/numbers.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/feature_locks.h"
#include "modes/api/records/challenges.h"

namespace Lexaro {

struct HarbixRewardModel;

// Points have been earned of which the server has not told yet.
struct ChallengeUpdatedLocalEvent : SingletonEvent<ChallengeUpdatedLocalEvent> {
    Text ChallengeId;  // the model's Id
    int Progress = 0;
    int ExpectedTotal = 0;  // unless 0: they count only if they lead to this, or the server was quicker
};

struct ChallengesUpdatedEvent : SingletonEvent<ChallengesUpdatedEvent> {
    std::vector<Text> UpdatedChallenges{};  // by Id
};

class ChallengeModel {
public:
    explicit ChallengeModel(Ref<ChallengeDto> dto) { Hydrate(std::move(dto)); }
    void Hydrate(Ref<ChallengeDto> dto);

    Ref<const ChallengeDto> Dto;
    int Progress = 0;
    bool UpdatedLocally = false;  // so it is ahead of the server's
    bool Locked = false;
    bool Claimed = false;  // of the day's row of chests

    const Text& Id() const { return Dto->Id; }                     // of this player's instance
    Text ChallengeId() const { return Concat(Dto->ChallengeId); }  // of what it is an instance of
    int ProgressGoal() const { return SaturatedInt(Dto->Goal); }
    int ProgressAcknowledged() const { return SaturatedInt(Dto->AcknowledgedProgress); }
    bool IsComplete() const { return Progress >= ProgressGoal(); }
    bool IsChest() const { return Dto->Type == ChallengeType::POINTS_IN_PERIOD; }
    bool IsFtueChest() const { return Dto->Tier == ChallengeTier::FTUE; }
    int TargetOpponentId() const;
    Ref<HarbixRewardModel> FirstPrize() const;  // or null

    Text GetMeterLabel() const;
    float GetMeterPercent() const {
        return IsComplete() ? 1 : float(std::max(Progress, 0)) / float(std::max(ProgressGoal(), 1));
    }

    bool ApplyLocalEvent(const ChallengeUpdatedLocalEvent& event);  // whether it was this one's
    bool CheckAllLockTypes();                                       // whether Locked has changed
    int CompareTo(const ChallengeModel& other) const;               // no strict order
};

}

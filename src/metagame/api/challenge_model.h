// A goal that the player reaches by playing: a daily chest, a quest, or one of a quest's tasks.
#pragma once
#include "base/numbers.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/feature_locks.h"
#include "modes/api/records/challenges.h"

namespace Lexaro {

struct HarbixRewardModel;

// The player has earned points that the server hasn't confirmed yet.
struct ChallengeUpdatedLocalEvent : SingletonEvent<ChallengeUpdatedLocalEvent> {
    Text ChallengeId;  // the model's Id
    int Progress = 0;
    // If this isn't 0, the points only count if they lead to this total. If they don't, the server's answer
    // has arrived first and includes them already.
    int ExpectedTotal = 0;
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
    bool UpdatedLocally = false;  // Progress is ahead of the server
    bool Locked = false;
    bool Claimed = false;  // only used for the daily chests

    const Text& Id() const { return Dto->Id; }  // of the player's instance of the challenge
    Text ChallengeId() const { return Concat(Dto->ChallengeId); }  // of the challenge itself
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

    bool ApplyLocalEvent(const ChallengeUpdatedLocalEvent& event);  // false if it doesn't apply
    bool CheckAllLockTypes();  // updates Locked, and returns whether it has changed
    // Not a strict weak order, so it can't be used with std::sort.
    int CompareTo(const ChallengeModel& other) const;
};

}

#pragma once
#include "framework/mvvm/base_service.h"
#include "metagame/api/feature_locks.h"

namespace Kindrel {
struct GrantedLineItemAdjustmentDto;
struct GrantedRewardDto;
struct RewardModel;
}

namespace Lexaro {

enum class LevelUpResult : int32_t {
    NOLEVEL = 0,           // there was nothing to show
    SUCCESS_EXIT = 1,
    SUCCESS_NAVIGATE = 2,  // and the player has gone on to a feature that it opened
};
ENUM_NAMES(LevelUpResult, NOLEVEL, SUCCESS_EXIT, SUCCESS_NAVIGATE)

// The server has granted one level or several.
struct LeveledUpEvent : SingletonEvent<LeveledUpEvent> {
    int Level = 0;  // the highest
    std::vector<Ref<GrantedLineItemAdjustmentDto>> Rewards;
    std::vector<Ref<RewardModel>> BoostedRewards{};  // what they become by a video
    int LevelRewardedAdAchievementId = 0;
    int LevelBefore = 0;
};

// Levels by experience, and the features that they open.
class ILevelUpService : public virtual IBaseService {
public:
    struct XpRange {
        int Min = 0, Max = 0;  // what the level took, and what the next one takes; equal at the top
    };

    virtual void LoadManifest(Answer<bool> callback) = 0;  // what is kept will do
    virtual int GetLevelByXp(int xp) const = 0;
    virtual XpRange GetMinMaxXP(int level) const = 0;

    virtual bool CheckLevelup() = 0;  // it is known which levels were claimed; if not, the server is asked
    // Claims the levels that the player has reached, and shows them. False when there is none; the callback comes in any case.
    virtual bool ShowLevelup(Answer<LevelUpResult> callback) = 0;
    virtual void BoostRewards(
        int levelRewardedAdAchievementId, Answer<std::vector<Ref<GrantedRewardDto>>> callback) = 0;

    // ---- Locks; a feature without one is open ----

    virtual bool ReadyToCheck() const = 0;
    virtual bool CheckFeatureLocked(FeatureLocks) const = 0;
    bool CheckFeatureLocked(const std::vector<FeatureLocks>& any) const {
        return std::ranges::any_of(any, [this](FeatureLocks feature) { return CheckFeatureLocked(feature); });
    }
    virtual Text GetLockedMessage(FeatureLocks) const = 0;
    virtual int GetLevelToUnlock(FeatureLocks) const = 0;
    virtual FeatureLocks GetLockFromMetagameObject(const Text& commodityKey) const = 0;

    // A feature that has just opened is celebrated once. True when the key is that of a lock with such a popup.
    virtual bool TryQueueFeatureUnlock(const Text& commodityKey) = 0;
    // Shows the one that was queued last, if any. The callback comes in any case: true when the player leaves his screen for the feature.
    virtual bool PostFeature(Answer<bool> callback) = 0;
};

}

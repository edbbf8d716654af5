// The player's levels, which depend on experience, and the features that they unlock.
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
    NOLEVEL = 0,  // there was nothing to show
    SUCCESS_EXIT = 1,
    SUCCESS_NAVIGATE = 2,  // the player has gone on to a feature that the level has unlocked
};
ENUM_NAMES(LevelUpResult, NOLEVEL, SUCCESS_EXIT, SUCCESS_NAVIGATE)

// The server has granted one or several levels.
struct LeveledUpEvent : SingletonEvent<LeveledUpEvent> {
    int Level = 0;  // the highest
    std::vector<Ref<GrantedLineItemAdjustmentDto>> Rewards;
    std::vector<Ref<RewardModel>> BoostedRewards{};  // what the player gets instead after watching a video
    int LevelRewardedAdAchievementId = 0;
    int LevelBefore = 0;
};

class ILevelUpService : public virtual IBaseService {
public:
    struct XpRange {
        int Min = 0, Max = 0;  // experience for this level and for the next one; equal at the top level
    };

    virtual void LoadManifest(Answer<bool> callback) = 0;  // a saved copy is enough for the answer
    virtual int GetLevelByXp(int xp) const = 0;
    virtual XpRange GetMinMaxXP(int level) const = 0;

    // Whether it is known which levels the player has claimed. If not, this asks the server.
    virtual bool CheckLevelup() = 0;
    // The number of levels that the player has reached but not claimed; 0 while the claimed ones aren't
    // known.
    virtual int CountUnclaimedLevels() const = 0;
    // Claims the levels that the player has reached, and shows them. Returns false if there are none. The
    // callback is called in any case.
    virtual bool ShowLevelup(Answer<LevelUpResult> callback) = 0;
    virtual void BoostRewards(
        int levelRewardedAdAchievementId, Answer<std::vector<Ref<GrantedRewardDto>>> callback) = 0;

    // ---- Locks. A feature without a lock is open. ----

    virtual bool ReadyToCheck() const = 0;
    virtual bool CheckFeatureLocked(FeatureLocks) const = 0;
    bool CheckFeatureLocked(const std::vector<FeatureLocks>& features) const {
        return std::ranges::any_of(
            features, [this](FeatureLocks feature) { return CheckFeatureLocked(feature); });
    }
    virtual Text GetLockedMessage(FeatureLocks) const = 0;
    virtual int GetLevelToUnlock(FeatureLocks) const = 0;
    virtual FeatureLocks GetLockFromMetagameObject(const Text& commodityKey) const = 0;

    // Queues a popup that celebrates the unlocked feature, unless the player has seen it before. Returns
    // false if the key doesn't belong to a lock with such a popup.
    virtual bool TryQueueFeatureUnlock(const Text& commodityKey) = 0;
    // Opens the popup that was queued last, if any. The callback is called in any case, with true if the
    // player goes on to the feature.
    virtual bool PostFeature(Answer<bool> callback) = 0;
};

}

#pragma once
#include "framework/mvvm/base_service.h"
#include "metagame/api/feature_locks.h"

namespace Kindrel {
struct GrantedLineItemAdjustmentDto;
struct GrantedRewardDto;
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
};

// Levels by experience, and the features that they open.
class ILevelUpService : public virtual IBaseService {
public:
    struct XpRange {
        int Min = 0, Max = 0;  // what the level took, and what the next one takes; equal at the top
    };

    virtual void LoadManifest(Answer<bool> callback) { callback(true); }  // what is kept will do
    virtual int GetLevelByXp(int /*xp*/) const { return 1; }
    virtual XpRange GetMinMaxXP(int /*level*/) const { return {}; }

    virtual bool CheckLevelup() { return false; }  // it is known which levels were claimed; if not, the server is asked
    // Claims the levels that the player has reached, and shows them. False when there is none; the callback comes in any case.
    virtual bool ShowLevelup(Answer<LevelUpResult> callback) { return callback(LevelUpResult::NOLEVEL), false; }
    virtual void BoostRewards(int /*levelRewardedAdAchievementId*/, Answer<std::vector<Ref<GrantedRewardDto>>> /*callback*/) {}

    // ---- Locks; a feature without one is open ----

    virtual bool ReadyToCheck() const { return true; }
    virtual bool CheckFeatureLocked(FeatureLocks) const { return false; }
    bool CheckFeatureLocked(const std::vector<FeatureLocks>& any) const {
        return std::ranges::any_of(any, [this](FeatureLocks feature) { return CheckFeatureLocked(feature); });
    }
    virtual Text GetLockedMessage(FeatureLocks) const { return ""; }
    virtual int GetLevelToUnlock(FeatureLocks) const { return 0; }
    virtual FeatureLocks GetLockFromMetagameObject(const Text& /*commodityKey*/) const { return FeatureLocks::NONE; }
};

}

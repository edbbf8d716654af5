// Implements ILevelUpService. The player's level follows from the experience at once. The rewards are
// claimed from the server later, when a screen has time to show them.
#pragma once
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "metagame/api/level_up_service.h"
#include "metagame/progression/feature_module.h"
#include "platform/foundation/clock.h"

namespace Kindrel {
struct AchievementManifestResponseV2;
}

namespace Lexaro {

struct CompleteAchievementsResponse;

struct LevelOfPlayer {
    // A request to the server. When this object is destroyed, the answer no longer counts.
    struct PendingRequest : Tracked {
        Answer<LevelUpResult> Callback;
        TickerTimeout Timeout;
    };
    int _claimedLevel = 1;
    bool _areLevelsReady = false;  // whether the server has told _claimedLevel
    bool _isAuthenticated = false;
    Ref<PendingRequest> _levelsRequest, _claimRequest;
    Routines _routines;
};

class LevelUpService : public BaseService, OfPlayer<LevelOfPlayer>, public ILevelUpService, public Tracked {
public:
    LevelUpService();

    void LoadManifest(Answer<bool> callback) override;
    int GetLevelByXp(int xp) const override;
    XpRange GetMinMaxXP(int level) const override;

    bool CheckLevelup() override;
    int CountUnclaimedLevels() const override;
    bool ShowLevelup(Answer<LevelUpResult> callback) override;
    void BoostRewards(
        int levelRewardedAdAchievementId, Answer<std::vector<Ref<GrantedRewardDto>>> callback) override;

    bool ReadyToCheck() const override { return _features.HasInit(); }
    bool CheckFeatureLocked(FeatureLocks feature) const override { return _features.IsLocked(feature); }
    Text GetLockedMessage(FeatureLocks feature) const override { return _features.GetMessage(feature); }
    int GetLevelToUnlock(FeatureLocks feature) const override { return _features.GetLevelToUnlock(feature); }
    FeatureLocks GetLockFromMetagameObject(const Text& key) const override {
        return FeatureModule::GetLockFromMetagameObject(key);
    }
    bool TryQueueFeatureUnlock(const Text& key) override { return _features.TryQueueFeatureUnlock(key); }
    bool PostFeature(Answer<bool> callback) override { return _features.PostFeature(std::move(callback)); }

private:
    struct LevelData {
        int Id;  // of the achievement that stands for the level
        int Level, Experience;
    };

    void ApplyManifest(const AchievementManifestResponseV2& manifest);
    void FetchClaimedLevels();
    Routine OnClaimed(int level, Ref<CompleteAchievementsResponse> response, Function<bool()> mayOpen);
    void CreditLateCharms(const CompleteAchievementsResponse& response);
    void GiveUpClaim(const Text& why);

    std::vector<LevelData> _levels;  // begins with level 2
    FeatureModule _features;
    Connections _lasting;
    Service<ILexaroProfileService> _profile;
};

}

// Knows which features are still locked for the player. Each lock is a metagame object of the player, such
// as "Lock.DailyPuzzle".
#pragma once
#include "framework/mvvm/of_player.h"
#include "metagame/api/feature_locks.h"
#include "metagame/progression/feature_popups.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;
class MetagameObjectBase;

struct LocksOfPlayer {
    bool _isInitialized = false;
    std::set<FeatureLocks> _lockedFeatures;  // the features that were locked at the last check
    std::optional<FeatureModel> _queuedPopup;  // the popup that PostFeature opens
};

class FeatureModule : OfPlayer<LocksOfPlayer> {
public:
    FeatureModule();

    bool HasInit() const { return _isInitialized; }  // until then, no feature counts as locked
    bool IsLocked(FeatureLocks feature) const;
    Text GetMessage(FeatureLocks feature) const;
    int GetLevelToUnlock(FeatureLocks feature) const;

    bool TryQueueFeatureUnlock(const Text& commodityKey);
    bool PostFeature(Answer<bool> callback);

    static void
    RegisterPopupsForRules();  // registers the popups about unlocked features for the server's rules
    static Text GetMetagameObjectKey(FeatureLocks feature);
    static FeatureLocks GetLockFromMetagameObject(const Text& key);  // NONE for any other key

private:
    Ref<MetagameObjectBase> LockOf(FeatureLocks feature) const;
    void Init();
    void RecheckLocks();
    void OnObjectsUpdated(const std::vector<Text>& keys);

    Connections _lasting;
    Service<ILexaroProfileService> _profile;
};

}

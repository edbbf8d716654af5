// Which features are still closed to the player. Each lock is one of his metagame objects: "Lock.DailyPuzzle".
#pragma once
#include "metagame/api/feature_locks.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class ILexaroProfileService;
class MetagameObjectBase;

class FeatureModule {
public:
    FeatureModule();

    bool HasInit() const { return _hasInit; }  // before that nothing is locked
    bool IsLocked(FeatureLocks feature) const;
    Text GetMessage(FeatureLocks feature) const;
    int GetLevelToUnlock(FeatureLocks feature) const;

    static Text GetMetagameObjectKey(FeatureLocks feature);
    static FeatureLocks GetLockFromMetagameObject(const Text& key);  // NONE for any other key

private:
    Ref<MetagameObjectBase> LockOf(FeatureLocks feature) const;
    void RecheckLocks();

    bool _hasInit = false;
    std::set<FeatureLocks> _locked;  // as it was last told
    Connections _connections;
    Service<ILexaroProfileService> _profile;
};

}

#include "metagame/progression/feature_module.h"

#include "base/strings.h"
#include "base/unicode.h"
#include "framework/shell/api/teardown_events.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/metagame_objects.h"
#include "metagame/api/profile_service.h"

namespace Lexaro {

FeatureModule::FeatureModule() {
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>([this](auto&) {
        _hasInit = true;
        RecheckLocks();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MetagameObjectsUpdatedEvent>([this](auto&) { RecheckLocks(); });
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        _hasInit = false;
        _locked.clear();
    });
}

Text FeatureModule::GetMetagameObjectKey(FeatureLocks feature) {
    Text key = "Lock.";
    for (auto& word : Split(EnumName(feature), "_")) key += word.Str()[0] + ToLower(word.View().substr(1));
    return key;
}

FeatureLocks FeatureModule::GetLockFromMetagameObject(const Text& key) {
    for (FeatureLocks feature : EnumValues<FeatureLocks>()) {
        if (GetMetagameObjectKey(feature) == key) return feature;
    }
    return FeatureLocks::NONE;
}

Ref<MetagameObjectBase> FeatureModule::LockOf(FeatureLocks feature) const {
    return _hasInit ? _profile->Self()->MetagameInventory->Get(GetMetagameObjectKey(feature)) : nullptr;
}

bool FeatureModule::IsLocked(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    return lock && lock->Status() == MetagameObjectStatus::LOCKED;
}

Text FeatureModule::GetMessage(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    return lock ? lock->Dto->Name : "";
}

int FeatureModule::GetLevelToUnlock(FeatureLocks feature) const {
    auto lock = LockOf(feature);
    return lock ? lock->LevelToUnlock() : 0;
}

void FeatureModule::RecheckLocks() {
    bool anyChanged = false;
    for (FeatureLocks feature : EnumValues<FeatureLocks>()) {
        const bool locked = IsLocked(feature);
        if (!(locked ? _locked.insert(feature).second : _locked.erase(feature) > 0)) continue;
        anyChanged = true;
        FeatureLockDeltaEvent::Raise(feature, locked);
    }
    if (anyChanged) FeatureLockEvent::Raise();
}

}

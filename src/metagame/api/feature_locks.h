#pragma once
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/enums/feature_locks.h"

namespace Lexaro {

struct FeatureLockEvent : SingletonEvent<FeatureLockEvent> {};  // some lock has changed: ask again

struct FeatureLockDeltaEvent : SingletonEvent<FeatureLockDeltaEvent> {
    FeatureLocks Feature{};
    bool IsLocked = false;
};

}

// The events that are raised when features are locked or unlocked.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/enums/feature_locks.h"

namespace Lexaro {

struct FeatureLockEvent : SingletonEvent<FeatureLockEvent> {};  // at least one lock has changed

struct FeatureLockDeltaEvent : SingletonEvent<FeatureLockDeltaEvent> {
    FeatureLocks Feature{};
    bool IsLocked = false;
};

}

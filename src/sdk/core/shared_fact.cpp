/*
 * Reads and writes the preference directly, without a copy in memory.
 */
#include "sdk/core/shared_fact.h"

#include "engine/preferences.h"

namespace Corvane {

using Engine::Preferences;

Text SharedFact::Get() const {
    return Preferences::Shared().GetText(_preference, nullptr);
}

void SharedFact::Set(Text value) {
    auto& preferences = Preferences::Shared();
    if (value.Empty()) {
        preferences.Delete(_preference);
    } else {
        preferences.Set(_preference, value.View());
    }
    Preferences::SaveShared();
    // Raised last, so that a handler which calls Get() finds the new state.
    Changed.Raise(value);
}

}

/*
 * Collects the names of constructed triggers for lookup.
 */
#include "framework/shell/api/triggers.h"

namespace Harbix {

static std::set<Text>& DeclaredNames() {
    // Created on first use, so static triggers in other files can register in any order.
    static auto& declared = *new std::set<Text>;
    return declared;
}

Trigger::Trigger(const char* name) : Text(name) {
    DeclaredNames().insert(*this);
}
bool Trigger::IsDeclared(const Text& name) {
    return DeclaredNames().contains(name);
}

}

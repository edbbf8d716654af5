#include "framework/shell/api/triggers.h"

namespace Harbix {

static std::set<Text>& Declared() {
    static auto& declared = *new std::set<Text>;
    return declared;
}

Trigger::Trigger(const char* name) : Text(name) {
    Declared().insert(*this);
}
bool Trigger::IsDeclared(const Text& name) {
    return Declared().contains(name);
}

}

// Nodes or components that are on while their option is chosen.
#pragma once
#include "engine/renderer.h"
#include "framework/binders/binder_tables.h"

namespace Harbix {

inline void Switch(Node& node, bool on) {
    node.SetActive(on);
}
inline void Switch(Component& part, bool on) {
    part.enabled = on;
}

// Each option has its own targets: those of the others go off. A node that belongs to both stays on; a component that does
// is switched off and on, and so begins anew.
template <class T>
struct Targets {
    std::vector<Weak<T>> targets;
    static void Describe(PartFields& f) { f.Field("Targets", &Targets::targets); }
};
template <class T>
class TargetsBinder final : public MultipleStatesBinderBase<Targets<T>> {
    void Bind(int chosen) override {
        auto& on = this->_properties[size_t(chosen)].targets;
        for (size_t i = 0; i < this->_properties.size(); ++i) {
            if (int(i) == chosen || (i < this->_skips.size() && this->_skips[i])) continue;
            for (auto& target : this->_properties[i].targets) {
                bool stays = std::same_as<T, Node> && std::ranges::find(on, target) != on.end();
                if (target && !stays) Switch(*target, false);
            }
        }
        for (auto& target : on) {
            if (target) Switch(*target, true);
        }
    }
};

}

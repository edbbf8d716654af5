// Switches nodes or components on while their option is chosen.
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

// The nodes or components of one option. When an option is chosen, the targets of the others are switched
// off. A node that also belongs to the chosen option stays on. A component that does is switched off and on
// again, which restarts it.
template <class T>
struct Targets {
    std::vector<Weak<T>> targets;
    static void Describe(PartFields& f) { f.Field("Targets", &Targets::targets); }
};
template <class T>
class TargetsBinder final : public MultipleStatesBinderBase<Targets<T>> {
    void Bind(int chosen) override {
        auto& chosenTargets = this->_properties[size_t(chosen)].targets;
        for (size_t i = 0; i < this->_properties.size(); ++i) {
            if (int(i) == chosen || (i < this->_skips.size() && this->_skips[i])) continue;
            for (auto& target : this->_properties[i].targets) {
                bool stays =
                    std::same_as<T, Node> && std::ranges::find(chosenTargets, target) != chosenTargets.end();
                if (target && !stays) Switch(*target, false);
            }
        }
        for (auto& target : chosenTargets) {
            if (target) Switch(*target, true);
        }
    }
};

}

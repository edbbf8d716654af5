// What lies above what: first by layer, then by order within it, then as the tree has it.
#pragma once
#include "base/text.h"

namespace Engine {
using namespace Base;

class SortingLayers {
public:
    static constexpr std::array<std::string_view, 5> Names{"Default", "Popups", "Rewards", "BlackoutLoading", "Lasting"};  // the last is on top

    static int IdOf(std::string_view name);  // its place in the order; throws for an unknown name
    static Text NameOf(int id);
};

}

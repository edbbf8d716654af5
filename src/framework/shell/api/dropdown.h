// A list of texts that opens below the one that is chosen.
#pragma once
#include "base/text.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

struct DropdownModel : ModelBase {
    std::vector<Text> Elements;
    int Selected = 0;
    Action<int> OnSelected;  // hears the chosen index
};

}

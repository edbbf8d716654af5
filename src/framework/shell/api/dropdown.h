// A dropdown menu: it shows the selected text, and opens the list of all texts below it.
#pragma once
#include "base/text.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"

namespace Harbix {

struct DropdownModel : ModelBase {
    std::vector<Text> Elements;
    int Selected = 0;
    Action<int> OnSelected;  // called with the selected index
};

}

// One of the kinds of views that a list makes: screen files list them.
#pragma once
#include "engine/template.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct ViewTemplate {
    Ref<Template> viewObject;  // its root has the ViewModel
    int viewOption = 0;        // for models with this ViewTemplateValue
    bool persistent = false;   // views are kept also while they are out of sight
    int poolSize = 0;          // so many are made in advance

    static void Describe(PartFields& f);
};

namespace ViewTemplateHelper {

int GetTemplateValue(const Ref<Object>& model);  // of a pair, its model's; 0 for one that has none
// the first one when none fits
const ViewTemplate* GetTemplate(const std::vector<ViewTemplate>& set, const Ref<Object>& model);

}

}

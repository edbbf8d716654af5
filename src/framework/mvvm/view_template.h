// A kind of view that a list can create. Screen files say which templates a list has.
#pragma once
#include "engine/template.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

struct ViewTemplate {
    Ref<Template> viewObject;  // its root node has the ViewModel
    int viewOption = 0;        // used for models with this ViewTemplateValue
    bool persistent = false;   // views are kept while they are out of sight
    int poolSize = 0;          // number of views created in advance

    static void Describe(PartFields& f);
};

namespace ViewTemplateHelper {

// The model's ViewTemplateValue, or 0 if it has none. For a pair, its model counts.
int GetTemplateValue(const Ref<Object>& model);
// The template for the model, or the first one if none matches. Null if the set is empty.
const ViewTemplate* GetTemplate(const std::vector<ViewTemplate>& set, const Ref<Object>& model);

}

}

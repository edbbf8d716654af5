/*
 * Chooses the template with which a list shows a model, by comparing the model's number with each
 * template's viewOption.
 */
#include "framework/mvvm/view_template.h"

#include "engine/parts.h"
#include "framework/mvvm/view_interfaces.h"

namespace Harbix {

void ViewTemplate::Describe(PartFields& f) {
    PART_FIELDS(f, ViewTemplate, viewObject, viewOption, persistent, poolSize);
}

int ViewTemplateHelper::GetTemplateValue(const Ref<Object>& model) {
    if (auto pair = model.As<IModelControllerPair>()) return GetTemplateValue(pair->GetModel());
    auto chooser = model.As<IViewTemplateModel>();
    return chooser ? chooser->ViewTemplateValue() : 0;
}

const ViewTemplate* ViewTemplateHelper::GetTemplate(
    const std::vector<ViewTemplate>& set, const Ref<Object>& model) {
    if (set.empty()) return nullptr;
    auto found = std::ranges::find(set, GetTemplateValue(model), &ViewTemplate::viewOption);
    // The result points into the set, so it is valid only while the vector stays unchanged. With
    // options 0, 1 and 2, a model's 5 gives the first template.
    return found == set.end() ? &set.front() : &*found;
}

}

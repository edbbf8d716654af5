/*
 * Holds the steps of binding that don't depend on the model's type. Bind stores the object and
 * passes it to the typed BindInternal, which calls the helpers here to detach the old model,
 * follow the new one or report a wrong one.
 */
#include "framework/mvvm/view_model.h"

#include "framework/assets/api/asset_context.h"
#include "platform/foundation/log.h"

namespace Harbix {

void ViewModel<>::Bind(Ref<Object> model) {
    // Stored before BindInternal runs, so during an Unbind HasData() is already false in
    // OnModelUnBind, although Model() still returns the old model.
    _modelObject = model;
    BindInternal(model);
}

const Text& ViewModel<>::AssetContextName() {
    if (_assetContext.Null()) _assetContext = AssetContext::GetParentContext(*this);
    return _assetContext;
}

void ViewModel<>::RaiseModelUnbind() {
    OnModelUnBind();
    for (auto& field : Binder().GetObservables()) field.observable->UnBindAdapter();
}

void ViewModel<>::ListenTo(ModelBase* model) {
    _modelConnection = model ? model->OnChange([this] { OnModelUpdate(); }) : Connection();
}

void ViewModel<>::ReportWrongModel(const Ref<Object>& model, const std::type_info& wanted) {
    Log::Warn("Model type is invalid",
        {{"model", TypeName(*model)}, {"model_name", TypeName(wanted)}, {"context", TypeName(*this)}});
    UpdateHasData();
}

void ViewModel<>::RejectPair(
    const Ref<Object>& pair, const std::type_info& model, const std::type_info& controller) {
    Log::Error("Bind has failed because pair model is not a valid type",
        {{"object", TypeName(*this)},
            {"expected", Concat("ViewModel<", TypeName(model), ", ", TypeName(controller), '>')},
            {"but_was", TypeName(*pair)}});
}

}

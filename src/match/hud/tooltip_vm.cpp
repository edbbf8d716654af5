/*
 * Copies the tooltip model's texts, icon and state into the bound fields, and passes requests to
 * show or close the tooltip back to the model, if one is bound.
 */
#include "match/hud/tooltip_vm.h"

namespace Lexaro {

void BoardTooltipVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _title, _description, _icon, _onClick);
    ViewModel::Fields(binder);
}

void BoardTooltipVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _title.Set(Model()->Title);
    _description.Set(Model()->Description);
    _icon.Set(Model()->Icon);
    _onClick.Set({this, &BoardTooltipVM::CloseTooltip});
    _state.Set(Model()->State);
}

void BoardTooltipVM::ShowTooltip() {
    if (Model()) Model()->Show();
}

void BoardTooltipVM::CloseTooltip() {
    if (Model()) Model()->Close();
}

}

#include "framework/mvvm/back_button_binder.h"

#include "engine/parts.h"

namespace Harbix {

void AndroidBackButtonBinder::Describe(PartFields& f) { PART_FIELDS(f, AndroidBackButtonBinder, _dismissAction); }

void AndroidBackButtonBinder::OnEnabled() {
    _registered = PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& event) {
        event.stopPropagation = true;
        _dismissAction.InvokeAction();
    });
}

}

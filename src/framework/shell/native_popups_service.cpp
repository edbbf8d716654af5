/*
 * Shows popup contents as engine dialogs and turns the outcome into calls of one callback. Display
 * stores that callback before the dialog opens, because the button actions and the dismissal both
 * end in it. Each button carries an action that leads to OnClickHandler, while closing the dialog
 * without a choice leads to PopupDismissedHandler.
 */
#include "framework/shell/native_popups_service.h"

#include "engine/dialog.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

void NativePopupsService::DisplayConfirmationDialog(
    Text title, Text message, std::vector<Button> buttons, Action<> dismissed) {
    std::vector<Text> labels;
    for (auto& button : buttons) labels.push_back(button.label);
    Dialog::Show(std::move(title), std::move(message), labels,
        [buttons = std::move(buttons), dismissed](std::optional<size_t> chosen) {
            // The chosen index counts in the order of the labels, which is also the order of the
            // buttons. An empty action is skipped.
            if (auto& action = chosen ? buttons[*chosen].action : dismissed) action();
        });
}

void NativePopupContent::Display(Answer<PopupActionStates> callback) {
    _onComplete = std::move(callback);
    DisplayImpl();
}

void NativePopupContent::DisplayImpl() {
    Service<INativePopupsService>()->DisplayConfirmationDialog(Title.Empty() ? Text() : Title.Localize(),
        Message.Localize(), Buttons(), [self = RefTo(this)] { self->PopupDismissedHandler(); });
}

INativePopupsService::Button NativePopupContent::ButtonFor(const LocalizableString& label, bool accepts) {
    return {label.Localize(), [self = RefTo(this), accepts] { self->OnClickHandler(accepts); }};
}

std::vector<INativePopupsService::Button> NativePopupContent::Buttons() {
    return {ButtonFor(AcceptButton, true)};
}
std::vector<INativePopupsService::Button> NativePopupDialog::Buttons() {
    return {ButtonFor(AcceptButton, true), ButtonFor(CancelButton, false)};
}

// The callback is called twice for a button: first with the choice, then with DISMISS_ACTION.
void NativePopupContent::OnClickHandler(bool accepted) {
    _onComplete(accepted ? PopupActionStates::ACCEPT_ACTION : PopupActionStates::CANCEL_ACTION);
    PopupDismissedHandler();
}

void NativePopupContent::PopupDismissedHandler() {
    _onComplete(PopupActionStates::DISMISS_ACTION);
}

}

// Simple dialogs in front of everything else. They don't need the
// popups service, so they also work while the game is starting.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Texts must already be localised. `dismissed` is called if the dialog is closed without a button.
class INativePopupsService : public virtual IBaseService {
public:
    struct Button {
        Text label;
        Action<> action;
    };
    // At most three buttons, the main one first.
    virtual void DisplayConfirmationDialog(
        Text title, Text message, std::vector<Button> buttons, Action<> dismissed) = 0;

    void DisplayConfirmationDialog(Text title, Text message, Button left, Button right, Action<> dismissed) {
        DisplayConfirmationDialog(std::move(title), std::move(message),
            std::vector{std::move(right), std::move(left)}, std::move(dismissed));
    }
    void DisplayMessage(Text title, Text message, Button ok, Action<> dismissed) {
        DisplayConfirmationDialog(
            std::move(title), std::move(message), std::vector{std::move(ok)}, std::move(dismissed));
    }
};

// A message with one button. It must be created with Make: the dialog keeps it alive while it is shown.
class NativePopupContent : public Object, public Referable {
public:
    enum class PopupActionStates : int32_t { DISMISS_ACTION = 0, CANCEL_ACTION = 1, ACCEPT_ACTION = 2 };

    LocalizableString Title, Message, AcceptButton;

    void Display(Answer<PopupActionStates> callback = nullptr);

protected:
    virtual void DisplayImpl();
    virtual std::vector<INativePopupsService::Button> Buttons();
    virtual void OnClickHandler(bool accepted);
    virtual void PopupDismissedHandler();  // also called after a button was pressed

    INativePopupsService::Button ButtonFor(const LocalizableString& label, bool accepts);

private:
    Answer<PopupActionStates> _onComplete;
};

// A question with two buttons.
class NativePopupDialog : public NativePopupContent {
public:
    LocalizableString CancelButton;

protected:
    std::vector<INativePopupsService::Button> Buttons() override;
};

}

// Dialogs that stand in front of everything and need nothing of the game: they also work while it starts.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

// Texts are shown as they are given. `dismissed` is for a dialog that goes without a button.
class INativePopupsService : public virtual IBaseService {
public:
    struct Button {
        Text label;
        Action<> action;
    };
    // Three at most, the main one first.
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

// A message with one button. Made by Make: it lives for as long as it is shown.
class NativePopupContent : public Object, public Referable {
public:
    enum class PopupActionStates : int32_t { DISMISS_ACTION = 0, CANCEL_ACTION = 1, ACCEPT_ACTION = 2 };

    LocalizableString Title, Message, AcceptButton;

    void Display(Answer<PopupActionStates> callback = nullptr);

protected:
    virtual void DisplayImpl();
    virtual std::vector<INativePopupsService::Button> Buttons();
    virtual void OnClickHandler(bool accepted);
    virtual void PopupDismissedHandler();  // also after a click

    INativePopupsService::Button ButtonFor(const LocalizableString& label, bool accepts);

private:
    Answer<PopupActionStates> _onComplete;
};

// A question with two.
class NativePopupDialog : public NativePopupContent {
public:
    LocalizableString CancelButton;

protected:
    std::vector<INativePopupsService::Button> Buttons() override;
};

}

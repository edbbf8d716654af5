// Toasts: short notices that slide in over the screen, one after the other, when nothing more important is
// going on. The game's toasts are LexaroToastModels (app/popups/api/toasts.h).
#pragma once
#include "base/signal.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class ToastModel : public Object {
public:
    LocalizableString Title, Message;
    Text MessageParameters;  // replaces {0} in the message
    Ref<AssetConfig> Image;
    int Priority = 10;  // toasts with a smaller number come first
    Text RefId;  // what the toast is about; the queue holds only one toast for each
    bool SkipConnectivityCheck = false;
    // For urgent toasts, such as another player's invitation. They come first, may replace the displayed
    // toast, and aren't held back by a cooldown.
    bool IgnoreCooldown = false;
    // False if the toast was shown at once. Such a toast
    // usually responds to what the player has just done.
    bool WasQueued = false;

    Function<bool()> TestValid;  // called just before the toast is shown
    Function<void()> ToastSeen, ToastSelected;
    Signal<> ToastCompleted;  // raised when the toast has left the screen

    bool IsToastValid() const { return !TestValid || TestValid(); }
    void OnToastSeen() const {
        if (ToastSeen) ToastSeen();
    }
    void OnToastSelected() {
        if (ToastSelected) ToastSelected();
        TestValid = nullptr;
    }

    virtual Text Type() const { return {}; }  // for the log
    virtual bool Equals(const ToastModel& other) const { return RefId == other.RefId; }
    virtual void Dispose() {}
};

class IToastService : public virtual IBaseService {
public:
    virtual void QueueToast(Ref<ToastModel>) = 0;
    virtual void ShowToast(Ref<ToastModel>) = 0;  // at once, without the queue
    // Both only look at toasts in the queue.
    virtual Ref<ToastModel> TryGetToast(Callee<bool(const ToastModel&)>) const = 0;
    virtual void DismissToastsForRefId(const Text&) = 0;
    virtual bool ToastVisible() const = 0;

    virtual bool Paused() const = 0;  // also true while the client is starting
    virtual void SetPaused(bool) = 0;  // a flag, not a count: the last call decides
    virtual Connection Hold() = 0;  // pauses toasts until the connection ends, whatever SetPaused is told
    virtual bool Ready() const = 0;
    virtual void SetReady(bool) = 0;
};

}

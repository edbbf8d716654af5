// Short notices that slide in over the screen, one after the other, when nothing more important is going on.
// The game's own are LexaroToastModel (app/popups/api/toasts.h).
#pragma once
#include "base/signal.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class ToastModel : public Object {
public:
    LocalizableString Title, Message;
    Text MessageParameters;  // {0} in the message
    Ref<AssetConfig> Image;
    int Priority = 10;  // the smaller, the sooner
    Text RefId;        // what it is about: of equal toasts only one waits
    bool SkipConnectivityCheck = false;
    // somebody waits for the answer: it goes first, in the place of what is shown, and knows no cooldown
    bool IgnoreCooldown = false;
    // or else it was shown at once, which mostly answers what the player has just done
    bool WasQueued = false;

    Function<bool()> TestValid;  // asked at the last moment
    Function<void()> ToastSeen, ToastSelected;
    Signal<> ToastCompleted;  // it has left the screen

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
    virtual void ShowToast(Ref<ToastModel>) = 0;  // now, whatever else is going on
    virtual Ref<ToastModel> TryGetToast(Callee<bool(const ToastModel&)>) const = 0;  // among those that wait
    virtual void DismissToastsForRefId(const Text&) = 0;  // likewise
    virtual bool ToastVisible() const = 0;

    virtual bool Paused() const = 0;  // also while the client starts
    virtual void SetPaused(bool) = 0;  // a flag, not a count
    virtual bool Ready() const = 0;
    virtual void SetReady(bool) = 0;
};

}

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
    bool IgnoreCooldown = false;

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
    virtual void QueueToast(Ref<ToastModel>) {}
    virtual void ShowToast(Ref<ToastModel>) {}  // now, whatever else is going on
    virtual Ref<ToastModel> TryGetToast(Callee<bool(const ToastModel&)>) const { return nullptr; }  // among those that wait
    virtual void DismissToastsForRefId(const Text&) {}                                              // likewise
    virtual bool ToastVisible() const { return false; }

    virtual bool Paused() const { return false; }  // also while the client starts
    virtual void SetPaused(bool) {}                // a flag, not a count
    virtual bool Ready() const { return false; }
    virtual void SetReady(bool) {}
};

}

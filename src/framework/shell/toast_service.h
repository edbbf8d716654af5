// The queue of toasts, and what holds it. A derived service shows them.
#pragma once
#include "base/routine.h"
#include "engine/asset.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/generic_status_check.h"

namespace Engine {
class PartFields;
}

namespace Harbix {

struct PopupServiceChangedEvent;

struct ToastConfig : Asset {
    int maxToasts = 0;          // in a row; 0: any number
    int toastCooldownSecs = 0;  // of quiet, after which a new row begins
    static void Describe(PartFields& f);
};

class ToastService : public BaseService, public IToastService, public Tracked {
public:
    ToastService();

    void QueueToast(Ref<ToastModel> toast) override;
    void ShowToast(Ref<ToastModel> toast) override;  // overrides call it first
    Ref<ToastModel> TryGetToast(Callee<bool(const ToastModel&)> selector) const override;
    void DismissToastsForRefId(const Text& refId) override;
    bool ToastVisible() const override { return bool(_displayed); }

    bool Paused() const override;
    void SetPaused(bool paused) override;
    bool Ready() const override { return _ready; }
    void SetReady(bool ready) override;

protected:
    void Configure(Ref<ToastConfig> config);  // toasts have waited for it
    virtual bool ValidToast(const ToastModel& toast) = 0;  // it may enter the queue
    // where the player is; asked again in every frame, as is the next
    virtual bool MayCome(const ToastModel&) const { return true; }
    virtual bool IsBusy() const { return false; }
    virtual void DismissToast();                           // the one that is shown; overrides call it last
    virtual void OnTeardown();
    const Ref<ToastModel>& Displayed() const { return _displayed; }
    // or told something: a page is a place like any other
    static bool IsAsked(const PopupServiceChangedEvent& e);

    Connections _connections;

private:
    enum class Hold {
        NONE,
        INITIALIZING,
        PAUSED,
        EMPTY_QUEUE,
        FTUE,
        HINT,
        POPUP,
        NO_INTERNET,
        MAX_TOASTS,
        BUSY
    };
    static constexpr size_t TOAST_QUEUE_LIMIT = 100;

    std::vector<Ref<ToastModel>>::const_iterator Next() const;
    Hold Reason() const;
    bool CooldownIsOver() const;
    void ProcessQueue();
    Routine WaitOut(Hold reason);

    Ref<ToastConfig> _config;
    std::vector<Ref<ToastModel>> _preInitToastList;
    std::vector<Ref<ToastModel>> _toastList;  // the next first
    Ref<ToastModel> _displayed;
    Connection _completed;
    int _toastsDisplayed = 0;  // in this row
    DateTime _lastToastTime;   // when the last one went
    bool _paused = false, _ready = false;
    GenericStatusCheck<Hold> _checks;
    Routines _wait;
};

}

// Keeps the queue of toasts, and decides when the next one may be shown. A derived class shows it.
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
    int maxToasts = 0;          // that may be shown before a cooldown; 0: any number
    int toastCooldownSecs = 0;  // time without toasts, after which the count begins again
    static void Describe(PartFields& f);
};

class ToastService : public BaseService, public IToastService, public Tracked {
public:
    ToastService();

    void QueueToast(Ref<ToastModel> toast) override;
    void ShowToast(Ref<ToastModel> toast) override;  // overrides must call it first
    Ref<ToastModel> TryGetToast(Callee<bool(const ToastModel&)> selector) const override;
    void DismissToastsForRefId(const Text& refId) override;
    bool ToastVisible() const override { return bool(_displayed); }

    bool Paused() const override;
    void SetPaused(bool paused) override;
    Connection Hold() override;
    bool Ready() const override { return _ready; }
    void SetReady(bool ready) override;

protected:
    void Configure(Ref<ToastConfig> config);  // also queues the toasts that came before the config
    // Called once for each toast that isn't in the queue yet. Returns whether it may enter.
    virtual bool ValidToast(const ToastModel& toast) = 0;
    // These two are called in each frame while a toast is waiting.
    virtual bool FitsCurrentPlace(const ToastModel&) const { return true; }
    virtual bool IsBusy() const { return false; }
    virtual void DismissToast();  // for the displayed toast; overrides must call it last
    virtual void OnTeardown();
    const Ref<ToastModel>& Displayed() const { return _displayed; }
    // Whether a popup asks or tells the player something. Popups
    // that belong to a place are like pages, so they don't count.
    static bool HasOpenDialog(const PopupServiceChangedEvent& e);

    Connections _lasting;

private:
    // Why no toast can be shown.
    enum class Obstacle {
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

    std::vector<Ref<ToastModel>>::const_iterator FindNextToast() const;
    Obstacle FindObstacle() const;
    bool IsCooldownOver() const;
    void ProcessQueue();
    Routine WaitForObstacleToEnd(Obstacle obstacle);

    Ref<ToastConfig> _config;
    std::vector<Ref<ToastModel>> _preInitToastList;  // came before the config
    std::vector<Ref<ToastModel>> _toastList;         // the queue, the next toast first
    Ref<ToastModel> _displayed;
    Connection _completed;
    int _toastsDisplayed = 0;  // since the last cooldown
    DateTime _lastToastTime;   // when the last toast was dismissed
    bool _paused = false, _ready = false;
    int _holdCount = 0;
    GenericStatusCheck<Obstacle> _checks;
    Routines _wait;
};

}

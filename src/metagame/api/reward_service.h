// The player's currencies at the top of the screen, and what flies up to them.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

enum class RewardFlyUpTarget : int32_t { COINS, GEMS, XP, TROPHIES, TICKETS, STORE_GEMS, TICKETS_SMALL, LEXARO_MASTERS, CHARMS, THEMED_COINS };
ENUM_NAMES(RewardFlyUpTarget, COINS, GEMS, XP, TROPHIES, TICKETS, STORE_GEMS, TICKETS_SMALL, LEXARO_MASTERS, CHARMS, THEMED_COINS)

struct RewardFlyUpEvent : SingletonEvent<RewardFlyUpEvent> {
    enum Options : int32_t {
        START,
        END,            // of the last one
        FOCUS_HEADER,   // of several counters of a kind, the header's is flown to
        FOCUS_DEFAULT,
    };
    Options Option = START;
};

// One fly-up for each key.
struct RewardConfig {
    std::vector<Text> CommodityKeys;
    std::vector<int> Counts;
    Vec3 Source{};        // in the world
    Action<> Callback{};  // for each that has arrived; at once when nothing can fly
    float Delay = 0;
    bool UseExtraTime = false;
    bool Stationary = false;  // it bursts where it is
};

// A copy of the profile's counters, which waits for what is still in the air.
struct RewardHeaderModel : ModelBase {
    bool IsVisible = false, ClickEnabled = true, IsAlternativeMode = false;
    bool IsEnabled = false;  // in the home lobby
    Text SortingLayer = "Default";

    int Level = 0, Xp = 0, Coins = 0, Gems = 0, Trophies = 0, Tickets = 0, LexaroMasters = 0;
    std::optional<int> TicketsMax;
    float XpPercent = 0;
    Text XpLabel;

    Action<> OnFadeOut, OnFadeIn;  // the view's

    bool IsClickable() const { return IsVisible && ClickEnabled && SortingLayer != "Rewards"; }
    void FadeOut() {
        if (_fades++ == 0 && OnFadeOut) OnFadeOut();
    }
    void FadeIn() {
        if (_fades > 0 && --_fades == 0 && OnFadeIn) OnFadeIn();
    }

private:
    int _fades = 0;
};

class IRewardService : public virtual IBaseService {
public:
    virtual Ref<::Lexaro::RewardHeaderModel> RewardHeaderModel() const { return Make<::Lexaro::RewardHeaderModel>(); }

    virtual void FlyUp(const RewardConfig& config) {
        if (config.Callback) config.Callback();
    }
    virtual void CancelAll() {}  // the amounts arrive at once; nobody is called back

    // ---- The counters ----

    virtual void UpdateHeader() {}  // from the profile
    virtual void UpdateHeader(RewardFlyUpTarget, int /*delta*/) {}
    virtual void SetLockState(bool /*locked*/) {}  // meanwhile the profile is not followed
    virtual bool CanAfford(RewardFlyUpTarget, int /*amount*/) const { return false; }

    // ---- Where it is seen: the layers are "Default", "Popups", "Rewards" and "BlackoutLoading" ----

    virtual void IncrementShow() {}
    virtual void DecrementShow() {}
    virtual void SetShowTo0() {}
    virtual void RevertShow() {}
    virtual Text GetSortingLayer() const { return "Default"; }
    virtual void SetDisplayLayer(const Text& /*layer*/) {}
    virtual void RevertDisplayLayer() {}
    virtual void EnableHeader(const Text& /*layer*/) {}
    virtual void DisableHeader() {}
    virtual void UpdateHeaderState(bool /*enabled*/) {}
    virtual void ToggleLayer(bool /*value*/, const Text& /*layer*/) {}
    virtual void ToggleAlternativeMode(bool) {}
    virtual void ToggleClickable(bool) {}
    virtual void ResetHeader() {}
};

}

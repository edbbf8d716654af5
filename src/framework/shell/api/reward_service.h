// The player's currencies at the top of the screen, and what flies up to them.
#pragma once
#include "engine/math.h"
#include "engine/parts.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"

namespace Engine {
class Sprite;
class Template;
class Texture;
}

namespace Harbix {
struct AssetConfig;
}

namespace Lexaro {

enum class RewardFlyUpTarget : int32_t {
    COINS,
    GEMS,
    XP,
    TROPHIES,
    TICKETS,
    STORE_GEMS,
    TICKETS_SMALL,
    LEXARO_MASTERS,
    CHARMS,
    THEMED_COINS
};
ENUM_NAMES(RewardFlyUpTarget, COINS, GEMS, XP, TROPHIES, TICKETS, STORE_GEMS, TICKETS_SMALL, LEXARO_MASTERS,
    CHARMS, THEMED_COINS)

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

    bool Validate() const;  // warns of what is wrong
};

// How one commodity flies.
struct RewardCommodityConfig {
    Text CommodityKey;
    RewardFlyUpTarget Target{};
    Ref<Template> Prefab{};  // with a RewardFlyupVM
    Ref<Sprite> Icon{};      // of its pieces, in place of the commodity's own
    bool ShowParticles = true;
    Engine::Color Color{1, 1, 1, 1};

    static void Describe(PartFields& f);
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
    void ForceSetEnabled(bool value) { IsEnabled = value, RaiseChange(); }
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
    virtual Ref<::Lexaro::RewardHeaderModel> RewardHeaderModel() const = 0;

    // ---- Fly-ups ----

    // the pieces' picture, if not their own
    virtual void FlyUp(const RewardConfig& config, Ref<Texture> texture = nullptr) = 0;
    virtual void CancelAll() = 0;  // the amounts arrive at once; nobody is called back
    // unless it is known
    virtual void AddCommodity(
        const Text& commodityKey, RewardFlyUpTarget, const Ref<AssetConfig>& prefab) = 0;
    // or null; what is changed in it holds
    virtual RewardCommodityConfig* GetCommodityConfig(const Text& commodityKey) = 0;

    // ---- The counters ----

    virtual void UpdateHeader() = 0;  // from the profile
    virtual void UpdateHeader(RewardFlyUpTarget, int delta) = 0;
    virtual void UpdateHeader(const Text& commodityKey, int delta) = 0;
    virtual void SetLockState(bool locked) = 0;  // meanwhile the profile is not followed
    virtual bool CanAfford(RewardFlyUpTarget, int amount) const = 0;

    // ---- Where it is seen: the layers are "Default", "Popups", "Rewards" and "BlackoutLoading" ----

    virtual void EnableHeader(const Text& layer) = 0;  // a bar with the counters comes down over the screen,
    virtual void DisableHeader() = 0;  // until this
    virtual void UpdateHeaderState(bool enabled) = 0;  // the same for "Popups"
    virtual void ToggleLayer(bool value, const Text& layer) = 0;
    virtual void IncrementShow() = 0;
    virtual void DecrementShow() = 0;
    virtual void SetShowTo0() = 0;
    virtual void RevertShow() = 0;
    virtual Text GetSortingLayer() const = 0;
    virtual void SetDisplayLayer(const Text& layer) = 0;
    virtual void RevertDisplayLayer() = 0;
    virtual void ToggleAlternativeMode(bool) = 0;
    virtual void ToggleClickable(bool) = 0;
    virtual void ResetHeader() = 0;
};

}

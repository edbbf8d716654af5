// The header with the player's currencies, and the rewards that fly up to it.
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
        END,  // all fly-ups have arrived
        FOCUS_HEADER,  // if a currency has several counters, its fly-ups go to the header's
        FOCUS_DEFAULT,
    };
    Options Option = START;
};

// A reward that flies up. Each commodity key has a fly-up of its own, and the count at the same index.
struct RewardConfig {
    std::vector<Text> CommodityKeys;
    std::vector<int> Counts;
    Vec3 Source{};  // in world coordinates
    Action<> Callback{};  // called for each fly-up that has arrived, or at once if one can't start
    float Delay = 0;
    bool UseExtraTime = false;  // the fly-up stays a little longer after its last piece
    bool Stationary = false;  // the pieces burst, but don't fly to a counter

    bool Validate() const;  // logs a warning if the lists are empty or differ in length
};

// What the fly-up of a commodity looks like, and to which counter it goes.
struct RewardCommodityConfig {
    Text CommodityKey;
    RewardFlyUpTarget Target{};
    Ref<Template> Prefab{};  // has a RewardFlyupVM
    Ref<Sprite> Icon{};  // the picture of the pieces, if not the commodity's own
    bool ShowParticles = true;
    Engine::Color Color{1, 1, 1, 1};

    static void Describe(PartFields& f);
};

// The header's counters. They are copies of the profile's, but don't include rewards that are still flying.
struct RewardHeaderModel : ModelBase {
    bool IsVisible = false, ClickEnabled = true, IsAlternativeMode = false;
    bool IsEnabled = false;  // in the home lobby
    Text SortingLayer = "Default";

    int Level = 0, Xp = 0, Coins = 0, Gems = 0, Trophies = 0, Tickets = 0, LexaroMasters = 0;
    std::optional<int> TicketsMax;
    float XpPercent = 0;
    Text XpLabel;

    Action<> OnFadeOut, OnFadeIn;  // set by the view

    bool IsClickable() const { return IsVisible && ClickEnabled && SortingLayer != "Rewards"; }
    void ForceSetEnabled(bool value) {
        IsEnabled = value;
        RaiseChange();
    }
    // Each FadeOut needs a FadeIn. Only the first FadeOut and the last FadeIn reach the view.
    void FadeOut() {
        ++_fades;
        if (_fades == 1 && OnFadeOut) OnFadeOut();
    }
    void FadeIn() {
        if (_fades <= 0) return;
        --_fades;
        if (_fades == 0 && OnFadeIn) OnFadeIn();
    }

private:
    int _fades = 0;
};

class IRewardService : public virtual IBaseService {
public:
    virtual Ref<::Lexaro::RewardHeaderModel> RewardHeaderModel() const = 0;

    // ---- Fly-ups ----

    // `texture` replaces the picture of the pieces.
    virtual void FlyUp(const RewardConfig& config, Ref<Texture> texture = nullptr) = 0;
    virtual void CancelAll() = 0;  // adds the amounts at once, and calls no callbacks
    // Does nothing if the commodity is already known.
    virtual void AddCommodity(
        const Text& commodityKey, RewardFlyUpTarget, const Ref<AssetConfig>& prefab) = 0;
    // Null if the commodity is unknown. Changes that the caller makes to the config are kept.
    virtual RewardCommodityConfig* GetCommodityConfig(const Text& commodityKey) = 0;

    // ---- The counters ----

    virtual void UpdateHeader() = 0;  // copies the profile's values
    virtual void UpdateHeader(RewardFlyUpTarget, int delta) = 0;
    virtual void UpdateHeader(const Text& commodityKey, int delta) = 0;
    virtual void SetLockState(bool locked) = 0;  // locked counters don't follow the profile
    // Locks the counters until the connection ends. If there are several, they stay locked until the last one
    // ends, unless SetLockState unlocks them before.
    virtual Connection HoldCounters() = 0;
    virtual bool CanAfford(RewardFlyUpTarget, int amount) const = 0;

    // ---- Where the header is shown. Layers: "Default", "Popups", "Rewards", "BlackoutLoading" ----

    virtual void EnableHeader(const Text& layer) = 0;  // shows it on this layer until DisableHeader
    virtual void DisableHeader() = 0;
    virtual void UpdateHeaderState(bool enabled) = 0;  // enables or disables it on the layer "Popups"
    virtual void ToggleLayer(bool value, const Text& layer) = 0;
    // The header is visible while this count, which begins with 1, is above 0, and while rewards are flying.
    virtual void IncrementShow() = 0;
    virtual void DecrementShow() = 0;
    virtual void SetShowTo0() = 0;  // until RevertShow()
    virtual void RevertShow() = 0;
    virtual Text GetSortingLayer() const = 0;
    virtual void SetDisplayLayer(const Text& layer) = 0;
    virtual void RevertDisplayLayer() = 0;
    virtual void ToggleAlternativeMode(bool) = 0;
    virtual void ToggleClickable(bool) = 0;
    virtual void ResetHeader() = 0;
};

}

// The interface to the Tile Masters, which the code calls LexaroMasters. While such an event is running,
// chests contain its currency, with which the player earns several tiles, one after another.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct HarbixCommodityModel;
struct MetagameObjectDto;

// Raised when an event has begun or ended, or when the player's progress in it has changed.
struct LexaroMastersEvent : SingletonEvent<LexaroMastersEvent> {};

bool IsLexaroMastersCurrency(const Text& commodityKey);  // true for the generic currency and those of events

// Returns the currency of the running event. If several are running, the one that has begun last is chosen.
// After the end of its event, a currency is still valid for a minute. Returns null if there is none.
Ref<MetagameObjectDto> SelectRunningLexaroMastersCurrency(
    const std::vector<Ref<MetagameObjectDto>>& currencies, DateTime now);

enum class MastersInteraction : int32_t {
    CAROUSEL_CARD,
    PROMOTION,
    INVENTORY_CARD,
    EVENT_SHOWN,
    EVENT_CLOSED,
    EVENT_COLLECT,
    EVENT_EQUIP,
    DETAIL_SHOWN,
    DETAIL_CLOSED,
    DETAIL_COLLECT,
    DETAIL_EQUIP,
    DETAIL_HOW_TO_EARN,
};

class ILexaroMastersService : public virtual IBaseService {
public:
    struct CurrencyArt {
        Ref<AssetConfig> CurrencySprite, CurrencyPrefab;
    };

    virtual bool IsReady() const = 0;  // an event is running, and the player can take part
    virtual int CurrentProgress() const = 0;
    virtual Ref<HarbixCommodityModel> CurrencyCommodity() const = 0;
    virtual std::optional<DateTime> EndsOn() const = 0;
    virtual Ref<AssetConfig> FinalTilePicture() const = 0;  // the picture of the last step
    // `onLoaded` is only called if the currency has pictures of its own.
    virtual void LoadLexaroMastersDLCData(
        const Text& commodityKey, Function<void(const CurrencyArt&)> onLoaded) = 0;

    // Whether chests of this kind contain the currency during an event, even if none is running now.
    virtual bool HasPrizeBoxLexaroMasterCurrencyReward(const Text& commodityKey) const = 0;

    virtual void OpenMastersPopup() = 0;
    virtual void ReportInteraction(MastersInteraction) = 0;
};

}

// The masters: while an event runs, chests hold its currency, with which a tile is earned step by step.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct HarbixCommodityModel;
struct MetagameObjectDto;

// an event's data has come or changed, or it has ended
struct LexaroMastersEvent : SingletonEvent<LexaroMastersEvent> {};

bool IsLexaroMastersCurrency(const Text& commodityKey);  // the generic one, or any event's

// The one that began last of those that run; none when no one does. After its end a currency counts for a minute more.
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

    virtual bool IsReady() const = 0;  // an event runs, and the player may take part
    virtual int CurrentProgress() const = 0;
    virtual Ref<HarbixCommodityModel> CurrencyCommodity() const = 0;
    virtual std::optional<DateTime> EndsOn() const = 0;
    virtual Ref<AssetConfig> FinalTile() const = 0;  // the picture of the last step
    virtual void LoadLexaroMastersDLCData(
        const Text& commodityKey, Function<void(const CurrencyArt&)> ifAny) = 0;

    // whether or not one runs
    virtual bool HasPrizeBoxLexaroMasterCurrencyReward(const Text& commodityKey) const = 0;

    virtual void OpenMastersPopup() = 0;
    virtual void Report(MastersInteraction) const = 0;
};

}

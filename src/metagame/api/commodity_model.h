// Commodities: everything that a player can own, pay with or win. These models have what screens show of
// them, such as names and art. With an amount, a commodity becomes a cost or a reward.
#pragma once
#include "base/enum_names.h"
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/observable.h"
#include "metagame/api/local_inventory_event.h"

namespace Kindrel {
struct PrizeBoxLootDto;
}

namespace Lexaro {

class IVanityService;
struct CommodityDto;
struct CompressedImageDto;
struct LexaroCommodityMetadata;

enum class HarbixCategoryEnum : int32_t {
    NA = 0,
    CURRENCY_XP = 101,
    CURRENCY_GEMS = 102,
    CURRENCY_COINS = 103,
    CURRENCY_PROGRESSIONS = 104,  // trophies
    CHESTS = 105,
    TICKETS = 106,
    TICKETS_FREE = 107,
    VANITY_FRAME = 201,
    VANITY_TILE = 202,
    META_CARD = 250,
    FEATURES = 300,
    LEXARO_MASTERS = 350,
    CHARMS = 400,
    SHOWDOWN_TICKETS = 450,
    SHOWDOWN_TICKETS_FREE = 451,
    CARD_PACK = 500,
    THEMED_COINS = 501,
};
ENUM_NAMES(HarbixCategoryEnum, NA, CURRENCY_XP, CURRENCY_GEMS, CURRENCY_COINS, CURRENCY_PROGRESSIONS, CHESTS,
    TICKETS, TICKETS_FREE, VANITY_FRAME, VANITY_TILE, META_CARD, FEATURES, LEXARO_MASTERS, CHARMS,
    SHOWDOWN_TICKETS, SHOWDOWN_TICKETS_FREE, CARD_PACK, THEMED_COINS)

// How a prize box presents a reward.
enum class PrizeBoxRewardType : int32_t {
    NONE,
    CARD,
    CHEST,
    GEM,
    TROPHY,
    NOADS,
    XP,
    TICKET,
    LEXARO_MASTERS,
    CHARMS,
    SHOWDOWN_TICKET,
    CARD_PACK,
    MASTER_COIN,
    THEMED_COIN
};
ENUM_NAMES(PrizeBoxRewardType, NONE, CARD, CHEST, GEM, TROPHY, NOADS, XP, TICKET, LEXARO_MASTERS, CHARMS,
    SHOWDOWN_TICKET, CARD_PACK, MASTER_COIN, THEMED_COIN)

enum class SpecialRewardType : int32_t { NONE = 0, VUREDUVID = 1 };
ENUM_NAMES(SpecialRewardType, NONE, VUREDUVID)

namespace CommodityCategoryHelper {
// The category's key takes precedence.
HarbixCategoryEnum ToEnum(const Text& commodityKey, const Text& categoryKey);
}

// Sorts stars, coins, gems and trophies in this order. All other keys have a fixed but arbitrary place.
namespace HarbixCommodityComparer {
bool Contains(const Text& key);
int Compare(const Text& x, const Text& y, bool reverse = false);
}

struct HarbixCommodityIconModel {
    int BreakCount = 0;  // the icon is used from this amount on
    AssetConfig Icon;

    static void Describe(PartFields& f);
};

struct HarbixCommodityModel : Object {
    // From the server's manifest.
    Text CommodityKey, CategoryKey, Name, PluralName, StyleId;
    std::optional<int> Capacity;
    Ref<AssetConfig> Asset;
    Ref<LexaroCommodityMetadata> Metadata;

    // From the client's themes; each may be missing.
    Ref<AssetConfig> IconConfig, HeaderIconConfig, PrefabConfig, RichTextSpriteSheetConfig;
    std::vector<HarbixCommodityIconModel> IconConfigs;  // sorted by BreakCount
    Ref<::Lexaro::CompressedImageDto> CompressedImageDto;

    HarbixCommodityModel() = default;
    explicit HarbixCommodityModel(Text commodity) : CommodityKey(std::move(commodity)) {}

    void CopyFrom(const CommodityDto& dto);
    // Copies everything but CommodityKey. CategoryKey is only copied if it is empty here.
    void CopyDataFrom(const HarbixCommodityModel& origin);
    void Init();  // the commodity service fills in everything else by CommodityKey

    HarbixCategoryEnum Category() const { return CommodityCategoryHelper::ToEnum(CommodityKey, CategoryKey); }
    bool IsCurrency() const;
    bool IsCardPack() const { return Category() == HarbixCategoryEnum::CARD_PACK; }
    bool IsThemedCoin() const { return Category() == HarbixCategoryEnum::THEMED_COINS; }
    bool IsCharms() const { return Category() == HarbixCategoryEnum::CHARMS; }
    // Also true for chests and tickets.
    bool IsVanityItem() const { return !IsCurrency() && !IsCardPack() && !IsCharms(); }
    bool IsVideoAds() const { return CommodityKey == "VideoAd" || CategoryKey == "Ads"; }
    bool IsRoundExtension() const { return CategoryKey == "RoundExtensions"; }
    bool IsFree() const { return CommodityKey.View().find(".Free") != std::string::npos; }
    Text CapacityCommodityKey() const;  // has the capacity for this one: "Tickets" for "Tickets.Free"

    Text AssetBundle() const { return Asset ? Asset->assetBundleName : nullptr; }
    Text AssetName() const { return Asset ? Asset->assetName : nullptr; }
    Ref<AssetConfig> GetBestIcon(int count) const;
    Ref<AssetConfig> GetBestHeaderIcon(int count) const;
    Text GetTilePartialPath() const;  // the folder with the archives of a tile style
    Text GetTileAssetBundleNameFromCommodity() const;
    std::vector<Ref<PrizeBoxLootDto>> GetAllPrizeBoxReward() const;

    // Currencies come first, but trophies last. Not a strict weak order, so it can't be used with std::sort.
    int CompareTo(const HarbixCommodityModel& other) const;
    bool Equals(const HarbixCommodityModel& other) const {
        return !CommodityKey.Null() && CommodityKey == other.CommodityKey;
    }

protected:
    PurchaseCommodityModel ToLine(int quantity) const {
        return {CommodityKey, quantity, CategoryKey, AssetBundle(), AssetName(), Name};
    }
};

struct HarbixCostModel : HarbixCommodityModel {
    int Quantity = 0;

    HarbixCostModel() = default;
    HarbixCostModel(Text commodity, int quantity)
        : HarbixCommodityModel(std::move(commodity)), Quantity(quantity) {
        Init();
    }
    PurchaseCommodityModel ToPurchaseCommodityModel() const { return ToLine(Quantity); }
};

struct HarbixRewardModel : HarbixCommodityModel {
    int Quantity = 0;
    Text PrizeBoxId;  // set if the reward is a single prize box
    bool Claimed = false;
    bool ShouldShowLeagueBonus = false;
    SpecialRewardType RewardSpecialRewardType{};
    // FlyUp raises FlyUpEvent. The first visible view that hears it clears IsFlightDue, takes FlyUpComplete
    // and sends the reward flying to its counter. FlyUpComplete is called on arrival.
    ObservableEvent FlyUpEvent;
    Action<> FlyUpComplete;
    bool IsFlightDue = false;

    HarbixRewardModel() = default;
    HarbixRewardModel(Text commodity, int quantity, bool shouldShowLeagueBonus = false);
    HarbixRewardModel(Text commodity, Text category, int quantity);

    // Returns one reward for each prize box. Without any prize boxes, returns a single
    // reward of that quantity.
    static std::vector<Ref<HarbixRewardModel>> Parse(const Text& commodity, int quantity,
        const std::vector<Text>& prizeBoxes, bool shouldShowLeagueBonus = false);
    template <class Line>  // anything with a CommodityKey and a Quantity
    static std::vector<Ref<HarbixRewardModel>> CreateRewards(const std::vector<Ref<Line>>& lines) {
        std::vector<Ref<HarbixRewardModel>> rewards;
        for (auto& line : lines) {
            rewards.push_back(Make<HarbixRewardModel>(line->CommodityKey, line->Quantity));
        }
        return rewards;
    }

    Ref<AssetConfig> GetIcon() const { return GetBestIcon(Quantity); }
    Ref<AssetConfig> GetHeaderIcon() const { return GetBestHeaderIcon(Quantity); }
    bool IsChest() const { return CategoryKey == "PrizeBoxes"; }
    bool IsCharm() const { return CategoryKey == "InboxTokens"; }
    PrizeBoxRewardType RewardType() const;

    void FlyUp(Action<> callback);  // calls back at once if no view shows the reward
    PurchaseCommodityModel ToPurchaseCommodityModel() const { return ToLine(Quantity); }
    bool Equals(const HarbixRewardModel& other) const {
        return HarbixCommodityModel::Equals(other) &&
            RewardSpecialRewardType == other.RewardSpecialRewardType;
    }
};

namespace RewardUtils {
using Rewards = std::vector<Ref<HarbixRewardModel>>;
// Removes the first frame in the list if the player owns it already. Other frames aren't checked.
void FilterOwnedVanityFrame(Rewards& rewards, const IVanityService& vanity);
Rewards FilterLexaroMastersCurrencyRewards(Rewards rewards);  // removes the masters' currencies
}

}

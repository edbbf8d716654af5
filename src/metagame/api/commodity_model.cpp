/*
 * Turns the keys of commodities into categories, sort orders, icons, asset paths and reward types,
 * mostly through small constant tables. A model starts with little more than its key, and Init
 * lets the commodity service complete it. Category is worked out from the two keys on each call,
 * so a changed key takes effect at once. Rewards add an amount and a handshake with the views that
 * animate them.
 */
#include "metagame/api/commodity_model.h"

#include "base/order.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/shell/brand_controller.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

template <class T>
struct ByKey {
    std::string_view key;
    T value;
};

// Searches from the front, so the first of several equal keys would win. Unknown keys give
// nullopt, and each caller picks its own default.
template <class T, size_t N>
static std::optional<T> FindByKey(const ByKey<T> (&table)[N], const Text& key) {
    auto entry = std::ranges::find(table, key.View(), &ByKey<T>::key);
    return entry == std::end(table) ? std::nullopt : std::optional(entry->value);
}

HarbixCategoryEnum CommodityCategoryHelper::ToEnum(const Text& commodityKey, const Text& categoryKey) {
    using enum HarbixCategoryEnum;
    static constexpr ByKey<HarbixCategoryEnum> categories[] = {
        {"CollectionsItemPacks", CARD_PACK},
        {"Locks", FEATURES},
        {"Cards", META_CARD},
        {"PrizeBoxes", CHESTS},
        {"LexaroMastersCurrencies", LEXARO_MASTERS},
        {"Tiles", VANITY_TILE},
        {"AvatarFrames", VANITY_FRAME},
        {"ThemedCoins", THEMED_COINS},
        {"InboxTokens", CHARMS},
        {"Charms", CHARMS},
    };
    static constexpr ByKey<HarbixCategoryEnum> commodities[] = {
        {"Gems", CURRENCY_GEMS},
        {"Stars", CURRENCY_XP},
        {"Coins", CURRENCY_COINS},
        {"CollectionsMasterCoin", CURRENCY_COINS},
        {"Tickets", TICKETS},
        {"Tickets.Free", TICKETS_FREE},
        {"ShowdownTickets", SHOWDOWN_TICKETS},
        {"ShowdownTickets.Free", SHOWDOWN_TICKETS_FREE},
        {"LexaroTrophies", CURRENCY_PROGRESSIONS},
        {"LexaroMastersCurrency", LEXARO_MASTERS},
    };
    // The commodity's key only counts if the category isn't in the first table: "Gems" in an
    // unlisted category is still CURRENCY_GEMS. If neither key is listed, the result is NA.
    return FindByKey(categories, categoryKey).value_or(FindByKey(commodities, commodityKey).value_or(NA));
}

static constexpr ByKey<int64_t> Ranks[] = {{"Stars", 0}, {"Coins", 2}, {"Gems", 3}, {"LexaroTrophies", 4}};

bool HarbixCommodityComparer::Contains(const Text& key) {
    return FindByKey(Ranks, key).has_value();
}

int HarbixCommodityComparer::Compare(const Text& x, const Text& y, bool reverse) {
    auto rank = [](const Text& key) {
        // An FNV-1a hash: the rank of unknown keys is arbitrary, but always the same.
        uint32_t hash = 2166136261;
        for (unsigned char c : key.View()) hash = (hash ^ c) * 16777619;
        // The hash is read as a signed number, so an unknown key can land before stars as well as
        // after trophies.
        return FindByKey(Ranks, key).value_or(int32_t(hash));
    };
    return Sign(reverse ? rank(y) <=> rank(x) : rank(x) <=> rank(y));
}

void HarbixCommodityIconModel::Describe(PartFields& f) {
    PART_FIELDS(f, HarbixCommodityIconModel, BreakCount, Icon);
}

// ---- Commodities ----

void HarbixCommodityModel::CopyFrom(const CommodityDto& dto) {
    CommodityKey = dto.Key;
    CategoryKey = dto.CategoryKey;
    Capacity = dto.Cap;
    Name = dto.Name;
    PluralName = dto.PluralName;
    Metadata = dto.MetaData;
    // Metadata without a style keeps the StyleId that the model had before, as does a missing
    // Metadata.
    if (Metadata) StyleId = Metadata->StyleId.OrIfEmpty(StyleId);
    Asset = Make<AssetConfig>(dto.AssetName, dto.AssetBundle);
}

void HarbixCommodityModel::CopyDataFrom(const HarbixCommodityModel& origin) {
    // The assignment below overwrites both keys with the origin's, so they have to be saved first.
    const Text key = CommodityKey;
    const Text category = CategoryKey.OrIfEmpty(origin.CategoryKey);
    *this = origin;
    CommodityKey = key;
    CategoryKey = category;
}

void HarbixCommodityModel::Init() {
    // Without a commodity service, the model simply keeps what it has, so names and art can be
    // missing.
    if (auto commodities = CommonServiceFactory::GetServiceIfExists<IHarbixCommodityService>()) {
        commodities->Hydrate(*this);
    }
}

bool HarbixCommodityModel::IsCurrency() const {
    using enum HarbixCategoryEnum;
    const auto category = Category();
    return category == CURRENCY_XP || category == CURRENCY_GEMS || category == CURRENCY_COINS ||
        category == CURRENCY_PROGRESSIONS;
}

Text HarbixCommodityModel::CapacityCommodityKey() const {
    return IsFree() ? Text(Replace(CommodityKey, ".Free", "")) : CommodityKey;
}

Ref<AssetConfig> HarbixCommodityModel::GetBestIcon(int count) const {
    // Searching backwards finds the highest step that the amount reaches, which relies on the
    // ascending order of IconConfigs. With steps at 1, 10 and 50, an amount of 12 gets the icon
    // for 10. Below the lowest step, the plain IconConfig is used, which may be null.
    auto best = std::find_if(
        IconConfigs.rbegin(), IconConfigs.rend(), [&](auto& icon) { return icon.BreakCount <= count; });
    return best == IconConfigs.rend() ? IconConfig : Make<AssetConfig>(best->Icon);
}

Ref<AssetConfig> HarbixCommodityModel::GetBestHeaderIcon(int count) const {
    return HeaderIconConfig && !HeaderIconConfig->assetName.Empty() ? HeaderIconConfig : GetBestIcon(count);
}

Text HarbixCommodityModel::GetTileAssetBundleNameFromCommodity() const {
    const Text folder = GetTilePartialPath();
    return folder.Empty() ? folder : Text(folder + "/board.ab");
}

Text HarbixCommodityModel::GetTilePartialPath() const {
    auto parts = Split(CommodityKey, ".");
    if (parts.size() < 2) return "";
    // The first part of the key isn't a folder. "Tiles.wood.dark" becomes "dlc/tiles/wood/dark",
    // and "Tiles.global" gets the brand as its last folder. The size check above guarantees that a
    // part is left to compare.
    parts.erase(parts.begin());
    // Each brand of the game has its own global tile.
    if (EqualIgnoreCase(parts[0], "global")) {
        parts.emplace_back(Service<BrandController>()->GetBrandName().OrIfEmpty("kestrow").View());
    }
    return Concat("dlc/tiles/", Join(parts, "/"));
}

std::vector<Ref<PrizeBoxLootDto>> HarbixCommodityModel::GetAllPrizeBoxReward() const {
    auto box = Metadata.As<PrizeBoxMetadata>();
    return box ? box->Loot : std::vector<Ref<PrizeBoxLootDto>>();
}

int HarbixCommodityModel::CompareTo(const HarbixCommodityModel& other) const {
    if (IsCurrency() == other.IsCurrency()) {
        // Only this side is checked for being a round extension, so two of them each claim to come
        // before the other.
        return IsRoundExtension() ? -1 : HarbixCommodityComparer::Compare(CommodityKey, other.CommodityKey);
    }
    // Exactly one side is a currency here. Gems against a tile give -1 because both flags are
    // true. Trophies against a tile give 1, and the tile against trophies gives -1, since the
    // second flag is then false.
    const auto& currency = IsCurrency() ? *this : other;
    const bool isCurrencyFirst = currency.Category() != HarbixCategoryEnum::CURRENCY_PROGRESSIONS;
    return IsCurrency() == isCurrencyFirst ? -1 : 1;
}

// ---- Rewards ----

HarbixRewardModel::HarbixRewardModel(Text commodity, int quantity, bool shouldShowLeagueBonus)
    : HarbixCommodityModel(std::move(commodity)),
      Quantity(quantity),
      ShouldShowLeagueBonus(shouldShowLeagueBonus) {
    Init();
}

HarbixRewardModel::HarbixRewardModel(Text commodity, Text category, int quantity)
    : HarbixCommodityModel(std::move(commodity)), Quantity(quantity) {
    // Set before Init, so that the service already sees the caller's category.
    CategoryKey = std::move(category);
    Init();
}

std::vector<Ref<HarbixRewardModel>> HarbixRewardModel::Parse(
    const Text& commodity, int quantity, const std::vector<Text>& prizeBoxes, bool shouldShowLeagueBonus) {
    // The quantity only matters in this case. With boxes, it is ignored: three ids give three
    // rewards of 1 each, so that each can carry its own PrizeBoxId.
    if (prizeBoxes.empty()) return {Make<HarbixRewardModel>(commodity, quantity, shouldShowLeagueBonus)};
    std::vector<Ref<HarbixRewardModel>> rewards;
    for (auto& id : prizeBoxes) {
        auto& reward = rewards.emplace_back(Make<HarbixRewardModel>(commodity, 1, shouldShowLeagueBonus));
        reward->PrizeBoxId = id;
    }
    return rewards;
}

PrizeBoxRewardType HarbixRewardModel::RewardType() const {
    using enum PrizeBoxRewardType;
    static constexpr ByKey<PrizeBoxRewardType> types[] = {
        {"Gems", GEM},
        {"Stars", XP},
        {"LexaroTrophies", TROPHY},
        {"NoAds.Hour", NOADS},
        {"NoAds.Day", NOADS},
        {"Tickets", TICKET},
        {"Tickets.Free", TICKET},
        {"ShowdownTickets", SHOWDOWN_TICKET},
        {"CollectionsMasterCoin", MASTER_COIN},
    };
    // The checks by category come before those by key, so a chest is a CHEST whatever its key is.
    // The masters' currencies are found by a part of the key, which also covers longer keys. What
    // no check recognizes is shown as a CARD.
    if (IsChest()) return CHEST;
    if (IsCharm()) return CHARMS;
    if (IsCardPack()) return CARD_PACK;
    if (IsThemedCoin()) return THEMED_COIN;
    if (CommodityKey.View().find("LexaroMastersCurrency") != std::string::npos) return LEXARO_MASTERS;
    return FindByKey(types, CommodityKey).value_or(CARD);
}

void HarbixRewardModel::FlyUp(Action<> callback) {
    // Callback and flag must both be in place before the event is raised, because a view may take
    // them while Raise is still running.
    FlyUpComplete = callback;
    IsFlightDue = true;
    FlyUpEvent.Raise();
    // If a view has taken the reward, it also takes care of the callback.
    if (!std::exchange(IsFlightDue, false)) return;
    // The flag and the stored callback are cleared before the call, so a callback that starts
    // another FlyUp on this reward doesn't have its new state wiped.
    FlyUpComplete = nullptr;
    if (callback) callback();
}

void RewardUtils::FilterOwnedVanityFrame(Rewards& rewards, const IVanityService& vanity) {
    auto frame = std::ranges::find(
        rewards, HarbixCategoryEnum::VANITY_FRAME, [](auto& reward) { return reward->Category(); });
    auto model = frame == rewards.end() ? nullptr : vanity.GetFrameModel((*frame)->CommodityKey);
    // A model is only looked up if a frame was found, so the iterator is valid here. A frame that
    // the vanity service has no model for stays in the list.
    if (model && model->IsComplete()) rewards.erase(frame);
}

// Works on its own copy of the list, so the caller has to use the returned one. The rewards
// themselves are shared, not copied.
RewardUtils::Rewards RewardUtils::FilterLexaroMastersCurrencyRewards(Rewards rewards) {
    std::erase_if(
        rewards, [](auto& reward) { return reward->RewardType() == PrizeBoxRewardType::LEXARO_MASTERS; });
    return rewards;
}

}

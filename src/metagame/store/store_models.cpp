/*
 * Turns purchase items and storefront details into the state that the store's screens show. A
 * StoreSectionModel builds a StoreItemModel for each listing and drops the faulty ones. An item
 * works out its pictures, badge and first state once, then calculates the state again every second
 * from the expiry, the video, the cooldown and the limit. Purchase takes the state out of the
 * ticker's hands by setting PURCHASING, until the purchase reports back. The configurations at the
 * top fall back to a setting or a fixed product when there is none to use.
 */
#include "metagame/store/store_models.h"

#include "base/json.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/purchase_cooldown.h"
#include "metagame/api/records/settings.h"
#include "metagame/store/store_configs.h"
#include "metagame/store/video_placements.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using enum ProductState;

// ---- Configurations ----

RECORD(StoreLobbyConfig, sections = 1);
RECORD(StoreInitialSkusConfig, SkuList = 1);

// A list that can't be read is logged and treated as empty, so a mistake in a configuration
// doesn't stop the caller.
template <class T>
static std::vector<T> ParseList(const Text& json) try {
    return FromJson<std::vector<T>>(json);
} catch (const FormatError& failure) {
    Log::Warn(failure);
    return {};
}

static const ComponentKind<StoreLobbyConfig> sectionsKind{DynamicComponentType::STORE_LOBBY_CONFIG};
static const ComponentKind<StoreInitialSkusConfig> skusKind{DynamicComponentType::STORE_INITIAL_SKUS_CONFIG};

// Only the first active configuration counts. The setting replaces a missing configuration, not an
// unreadable or empty list, which gives no storefronts.
std::vector<Text> StoreLobbyConfig::Sections() {
    const auto configs = Service<IDynamicConfigService>()->GetAll(sectionsKind, /*onlyActive=*/true);
    if (configs.empty()) return Settings::StoreLobbySections();
    std::vector<Text> storefronts;
    for (auto& section : ParseList<OrderedMap<Text, Text>>(configs[0]->sections)) {
        storefronts.push_back(section.Get("SectionId"));
    }
    return storefronts;
}

std::vector<Text> StoreInitialSkusConfig::Skus() {
    const auto configs = Service<IDynamicConfigService>()->GetAll(skusKind, /*onlyActive=*/false);
    auto skus = configs.empty() ? std::vector<Text>() : ParseList<Text>(configs[0]->SkuList);
    // Covers both cases: no configuration, and a list that is empty or unreadable.
    if (skus.empty()) skus.push_back("gems_100_00099");
    return skus;
}

void StoreSKUAssetRepository::Describe(PartFields& f) {
    PART_FIELDS(f, StoreSKUAssetRepository, backgroundGradient);
}

void StoreThemeAssetRepository::Describe(PartFields& f) {
    PART_FIELDS(f, StoreThemeAssetRepository, headerBackgroundGradient, backBackgroundImg, topGradientColor,
        botGradientColor);
}

using PrePurchaseTheme = PrePurchaseThemeAssetRepository;
void PrePurchaseTheme::ChestConfig::Describe(PartFields& f) {
    PART_FIELDS(f, ChestConfig, Id, Prefab);
}
void PrePurchaseTheme::CardConfig::Describe(PartFields& f) {
    PART_FIELDS(f, CardConfig, Id, Icon);
}
void PrePurchaseTheme::Describe(PartFields& f) {
    PART_FIELDS(f, PrePurchaseTheme, Chests, Cards);
}

const PrePurchaseTheme::ChestConfig* PrePurchaseTheme::GetChestConfig(const Text& styleId) const {
    // The empty style is refused first, because a chest with an empty Id would be found in it.
    if (styleId.Empty()) return nullptr;
    // The first fit wins, so the order of Chests matters if one Id contains another. The search
    // inside the style heeds case, the comparison of the whole doesn't: "Wood" fits "WoodChest"
    // but not "woodchest", while "WoodChest" fits both.
    auto found = std::ranges::find_if(Chests, [&](auto& chest) {
        return styleId.View().find(chest.Id.View()) != std::string_view::npos ||
            EqualIgnoreCase(styleId, chest.Id);
    });
    return found == Chests.end() ? nullptr : &*found;
}

// Unlike a chest's Id, a rarity must match as a whole. The result points into Cards, so it must
// not outlive this theme.
const PrePurchaseTheme::CardConfig* PrePurchaseTheme::GetCardConfig(const Text& rarity) const {
    auto found = std::ranges::find_if(
        Cards, [&](auto& card) { return !rarity.Empty() && EqualIgnoreCase(rarity, card.Id); });
    return found == Cards.end() ? nullptr : &*found;
}

// ---- An offer ----

static Text BadgeOf(const PurchaseDisplayDetails& details) {
    // An offer has one badge, and the first that applies wins: one that is both on sale and new
    // shows its sale text.
    if (details.IsSale) return details.OfferDisplay;
    if (details.IsBestValue) return "SKU_TAG_BESTVALUE";
    if (details.IsMostPopular) return "SKU_TAG_POPULAR";
    if (details.IsLimitedTime) return "SKU_TAG_LIMITED";
    return details.IsNew ? "SKU_TAG_NEW" : "";
}

// The order matters: FindFault reads the rewards and the cost picture, so both must be filled
// before it. A faulty offer returns before the ticker is connected, so it stays in ERROR.
StoreItemModel::StoreItemModel(Ref<PurchaseItemModel> item) : PurchaseModel(std::move(item)) {
    Service<IHarbixCommodityService> commodities;
    Service<ICommodityIconService> icons;
    auto& details = PurchaseModel->DisplayDetails;
    for (auto& line : PurchaseModel->Credits) {
        if (!commodities->CheckCommodityKey(line.CommodityKey)) {
            Log::Warn("Credit Item has no available Commodity Model!", {{"credit_item", line.CommodityKey}});
            continue;
        }
        auto& rewards = line.IsGift ? GiftRewardCommodities : RewardCommodities;
        rewards.push_back(Make<HarbixRewardModel>(line.CommodityKey, line.Quantity));
    }
    // The offer's own picture goes before the icon of its first reward. With neither, Picture
    // stays null, which FindFault doesn't count as a fault.
    if (details.Asset.IsValid()) {
        Picture = Make<AssetConfig>(details.Asset);
    } else if (!RewardCommodities.empty()) {
        Picture = icons->GetRewardSprite(RewardCommodities[0]->CommodityKey, RewardCommodities[0]->Quantity);
    }
    if (PurchaseModel->IsCurrencyPurchase() && !PurchaseModel->IsFree()) {
        const Text costKey = PurchaseModel->FirstDebit().CommodityKey;
        if (commodities->CheckCommodityKey(costKey)) CostAssetConfig = icons->GetCostSprite(costKey);
    }
    if (PurchaseModel->IsVideoAd()) CostAssetConfig = Make<AssetConfig>("play", "ui/common.ab");
    Badge = BadgeOf(details);

    if (auto* fault = FindFault()) {
        Log::Warn(Concat("Error found :: ", fault), {{"name", PurchaseModel->Name}});
        _state = ERROR;
        return;
    }
    _state = DetermineState();
    _tickerConnection = Clock::Instance()->SecondTicker.Connect([this] {
        // While a purchase runs, the rules may still say READY, and the ticker would let the
        // player buy a second time.
        if (_state != PURCHASING) SetState(DetermineState());
    });
}

// Reports the first fault only. Gifts don't count as content: an offer whose credits are all gifts
// or unknown commodities is faulty.
const char* StoreItemModel::FindFault() const {
    auto& item = *PurchaseModel;
    auto& details = item.DisplayDetails;
    if (item.DisplayName().Empty()) return "PurchaseModel.DisplayName is null or empty";
    if (details.IsSale && details.OfferDisplay.Empty()) return "it is on sale, but has no OfferDisplay";
    if (details.HasCooldown && details.CooldownAmountMS.value_or(0) == 0) {
        return "it has a cooldown of no length";
    }
    if (item.IsCurrencyPurchase() && item.Debits.empty()) return "PurchaseModel.Debits is null or empty";
    if (item.IsCurrencyPurchase() && !item.IsFree() && !CostAssetConfig) return "costCommodity is null";
    return RewardCommodities.empty() ? "PurchaseModel.Credits is null or empty" : nullptr;
}

static std::optional<DateTime> NextVideoTime(const PurchaseItemModel& item) {
    return item.IsVideoAd() ? Service<IAdsService>()->NextRewardedVideo(VideoPlacementOf(item))
                            : std::nullopt;
}

std::optional<DateTime> StoreItemModel::NextAvailableTime() const {
    auto& item = *PurchaseModel;
    const auto limitReset = item.IsPurchaseLimitReached() ? item.ItemLimit->NextReset : std::nullopt;
    const auto cooldownEnd =
        item.DisplayDetails.IsOnCooldown() ? std::optional(CooldownEndOf(item.ListingId)) : std::nullopt;
    // An empty optional is less than any time, so the latest known time wins. With a limit until
    // 10:00, a cooldown until 10:05 and no video, the result is 10:05. If all three are empty, so
    // is the result.
    return std::max({limitReset, cooldownEnd, NextVideoTime(item)});
}

// An offer that never comes back is hidden. One that will be available again stays, and shows when.
ProductState StoreItemModel::DetermineState() const {
    auto& item = *PurchaseModel;
    // The first rule that applies decides, so an expired offer is hidden even if it has a limit
    // that will be reset.
    if (item.DisplayDetails.IsExpired()) return HIDDEN;
    if (item.IsVideoAd() && !Service<IAdsService>()->IsRewardedVideoEligible(VideoPlacementOf(item))) {
        return NextVideoTime(item) ? LIMIT_REACHED : HIDDEN;
    }
    // A video offer on cooldown gets LIMIT_REACHED, because IsInHiddenState counts ON_COOLDOWN as
    // hidden but not LIMIT_REACHED.
    if (item.DisplayDetails.IsOnCooldown()) return item.IsVideoAd() ? LIMIT_REACHED : ON_COOLDOWN;
    if (item.IsPurchaseLimitReached()) return item.ItemLimit->NextReset ? LIMIT_REACHED : HIDDEN;
    return READY;
}

// The new state is stored before the change is raised, so listeners read the new one. An unchanged
// state raises nothing, or the ticker would update the views every second.
void StoreItemModel::SetState(ProductState state) {
    const auto previous = std::exchange(_state, state);
    if (previous != state) RaiseChange();
}

void StoreItemModel::ReportVideoShown() {
    // The popup for players who can't pay reports its videos itself.
    const bool isUpsell = VideoPlacementOf(*PurchaseModel) == AdsPlacement::OUT_OF_CURRENCY_REWARDED;
    if (!PurchaseModel->IsVideoAd() || isUpsell) return;
    ScreenInteractionEvent event;
    event.InteractionType = "IMPRESSION";
    event.InteractionCategory = "rewarded_video";
    event.ScreenName = "store";
    event.EntityName = "store_more_offers_section";
    event.EntityID = PurchaseModel->ListingId;
    event.ButtonName = "watch_ad";
    Service<IDataEventService>()->Publish(event);
}

void StoreItemModel::Purchase(Action<Ref<PurchaseTransaction>> callback) {
    auto purchase = Make<LexaroPurchaseModel>(PurchaseModel, nullptr, "Default");
    purchase->HasToShowConfirmation = PurchaseModel->DisplayDetails.ShowConfirmation;
    // Only the purchase that starts from READY may set the state when it ends. A second tap during
    // a purchase is refused below, and its answer would otherwise end PURCHASING too early.
    if (_state == READY) {
        purchase->AddCallback([self = Weak(this)](const auto&) {
            if (self) self->SetState(self->DetermineState());
        });
    }
    purchase->AddCallback(std::move(callback));
    if (_state != READY) {
        // A refused purchase still goes through the transaction, so the caller's callback hears
        // CANCELED.
        return purchase->LaunchTransaction(
            PurchaseTransaction::MakeRefused(PurchaseModel, PurchaseState::CANCELED));
    }
    // Set before Buy, because a purchase that ends at once would have its final state overwritten.
    SetState(PURCHASING);
    Service<ILexaroPurchaseService>()->Buy(purchase);
}

// ---- A storefront ----

StoreSectionModel::StoreSectionModel(
    Text storefront, const ILexaroPurchaseService::Products& listings, const OrderedMap<Text, Text>& details)
    : StorefrontContext(std::move(storefront)),
      Name(details.Get("Title")),
      TimeLimitedText(details.Get("TimeLimitedText")),
      Theme(details.Get("AssetName"), details.Get("AssetBundle")) {
    const DateTime end = GetDateTimeFromTimestamp(details.Get("EndTime"), DateTime::Min());
    // Both are needed, the flag and a readable time. Otherwise the section has no end here,
    // although StoreListingService loads the store again at EndTime without looking at the flag.
    if (EqualIgnoreCase(details.Get("Expires"), "true") && end != DateTime::Min()) EndTime = end;
    for (auto& listing : listings) {
        // Only faulty offers are left out for good. Hidden ones are kept, because their state can
        // change with the next second.
        if (auto item = Make<StoreItemModel>(listing); item->State() != ERROR) Items.push_back(item);
    }
}

bool StoreSectionModel::IsExpired() const {
    return EndTime && !IsFutureTime(*EndTime);
}

// Storefronts are recognised by their exact names. Any other, such as GemStore, is shown as
// COMMODITIES, which is 3.
int StoreSectionModel::ViewTemplateValue() const {
    using enum ViewTemplate;
    if (StorefrontContext == "CardPacksStore") return int(CARD_PACK);
    if (StorefrontContext == "SpecialOfferStore") return int(SPECIAL_OFFERS);
    return int(StorefrontContext == "BundleStore" ? BUNDLES : COMMODITIES);
}

}

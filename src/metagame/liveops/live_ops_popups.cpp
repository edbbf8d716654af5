/*
 * Finds the popup that fits a trigger or a feature id, checks that an offer has something to sell,
 * and fills the popup's view from the server's record. LiveOpsPopupService searches the records
 * and wraps a match in a LiveOpsPopupConfig, whose LoadDependencies fetches the products and
 * answers whether the popup may open. That has to finish before ProcessConfig of the content
 * class, which copies the list of products once. An offer that turns out empty is noted in
 * soldOutTimes, which the next search by trigger reads. Links, purchases and the end of the popup
 * are raised as domain events.
 */
#include "metagame/liveops/live_ops_popups.h"

#include "app/games/api/start_games_popup.h"
#include "app/popups/api/app_state_popups.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/asset_service.h"
#include "framework/shell/api/popup.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "modes/api/masters_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using Dto = DynamicLiveOpsPopupDTO;
using Kind = DynamicComponentType;

// The numbers 1 to 37 are taken, so a new member needs an entry here with a number of its own.
// Where two members mean the same thing, both are listed, and the code below merges them: it adds
// up offsets, takes either of two flags, or uses TimerEndData when TimerEndDate is empty.
const RecordType Dto::record = RecordType::Of<Dto>("DynamicLiveOpsPopupDTO",
    {RECORD_FIELDS(Dto, AssetId = 1, PopupAssetBundle = 2, PopupAssetName = 3, HeaderCopy = 4, BodyCopy = 5,
        CTAButtonLabel = 6, CTADeeplinkPath = 7, CTADeeplinkParams = 8, CTA2ButtonLabel = 9,
        CTA2DeeplinkPath = 10, CTA2DeeplinkParams = 11, TimerStartDate = 12, TimerEndDate = 13,
        TimerEndData = 14, StorefrontContext = 15, CommodityKey = 16, HasCommodity = 17, DisableCTA = 18,
        DoubleButton = 19, DisableCloseButton = 20, HideLogo = 21, HideTimer = 22, ShowGems = 23,
        ShowGemsHeader = 24, DarkThemed = 25, DarkThemedHeader = 26, DarkThemedBody = 27, HeaderOffsetY = 28,
        LogoOffsetY = 29, BodyCopyOffsetY = 30, ButtonOffsetY = 31, CTAButtonsYOffset = 32, TimerOffsetY = 33,
        CloseOffsetX = 34, CloseOffsetY = 35, CloseButtonOffsetX = 36, CloseButtonOffsetY = 37)});

namespace {

struct DynamicRateUsPopupDto : DynamicConfigModel {
    Text PopupConfig;  // the name of the popup, which DynamicContentRuleManager reads
    Text HeaderCopy, BodyCopy, DismissButtonCopy, AcceptButtonCopy;
    bool EnableCloseButton = false, EnableAcceptButtonStar = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(DynamicRateUsPopupDto, HeaderCopy = 1, BodyCopy = 2, DismissButtonCopy = 3, AcceptButtonCopy = 4,
    EnableCloseButton = 5, EnableAcceptButtonStar = 6, PopupConfig = 7);
// Ties the component type to its record, so that GetAll(rateUsKind, ...) hands out
// DynamicRateUsPopupDto objects without a cast.
const ComponentKind<DynamicRateUsPopupDto> rateUsKind{Kind::RATE_US_POPUP};

struct DynamicStartGamesPopupDto : DynamicConfigModel {
    Text PopupConfig;  // as in DynamicRateUsPopupDto
    SuggestedPlayersType Recommendation{};
    int RecommendationSize = 0, Size = 0;
    bool CloseButtonActive = false, IconActive = false;
    Gradient BackgroundGradient{};
    ::Lexaro::Icon Icon{};
    Text Title, Subtitle;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

using StartGames = DynamicStartGamesPopupDto;
const RecordType StartGames::record = RecordType::Of<StartGames>("DynamicStartGamesPopupDto",
    {RECORD_FIELDS(StartGames, Recommendation = 1, RecommendationSize = 2, Size = 3, CloseButtonActive = 4,
        IconActive = 5, BackgroundGradient = 6, Icon = 7, Title = 8, Subtitle = 9, PopupConfig = 10)});
const ComponentKind<StartGames> startGamesKind{Kind::START_GAMES_POPUP};

// The view for each kind of popup. Where popups of several kinds could open, the kind listed first wins.
const struct View {
    // A kind should be listed once. ViewOf takes the first entry of a kind, so the view of a
    // second one would never be used, while FindFirst would go through the same records twice.
    ComponentKind<Dto> kind;
    const char *name, *archive;
} PopupViews[] = {
    {Kind::LIVE_OPS_POPUP_CONFIG, "DynamicLiveOpsSimplePopup", "globals/prefabs.ab"},
    {Kind::LIVE_OPS_POPUP_CONFIG_R13, "DynamicLiveOpsSimplePopupR13", "dlc/globals.ab"},
    {Kind::LIVE_OPS_PURCHASE_POPUP_CONFIG_R13, "DynamicLiveOpsPurchasePopup", "dlc/globals.ab"},
    {Kind::LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13, "DynamicLiveOpsBundlePurchasePopup", "dlc/globals.ab"},
    {Kind::LIVE_OPS_GENERIC_POPUP_CONFIG, "DLCGenericUpsellPopup", "dlc/globals.ab"},
};

// A valid asset named by the record itself goes before the table. Otherwise the kind decides:
// LIVE_OPS_POPUP_CONFIG_R13, for example, gives DynamicLiveOpsSimplePopupR13 from dlc/globals.ab.
AssetConfig ViewOf(Kind kind, const Dto& dto) {
    if (AssetConfig own(dto.PopupAssetName, dto.PopupAssetBundle); own.IsValid()) return own;
    // The result of the search is used without a test for the end of the table, so `kind` must be
    // one of those listed. FindFirst takes its kinds from the table and therefore meets this
    // condition.
    const View& view = *std::ranges::find(PopupViews, kind, [](auto& view) { return view.kind.Type; });
    return {view.name, view.archive};
}

// Null has two meanings for the callers: the popup isn't about a commodity, or it is but the key
// is empty or unknown. GetPopupConfigByTrigger tells them apart by looking at HasCommodity as
// well.
Ref<HarbixCommodityModel> CommodityOf(const Dto& dto) {
    return dto.HasCommodity && !dto.CommodityKey.Empty()
        ? Service<IHarbixCommodityService>()->GetCommodity(dto.CommodityKey, true)
        : nullptr;
}

}

// ---- Choosing a popup ----

// When an offer last had nothing for sale, by feature id. Such an offer is skipped for a minute, so that
// another popup can open instead.
static std::map<int, DateTime> soldOutTimes;

// An offer found empty at 12:00:00 is skipped up to 12:00:59 and may be tried again from 12:01:00
// on, as the comparison is strict. Entries stay in the map after that minute; a later empty answer
// overwrites the time.
static bool IsSoldOut(int featureId) {
    auto found = soldOutTimes.find(featureId);
    return found != soldOutTimes.end() && Clock::Instance()->ServerTime() < found->second.AddMinutes(1);
}

// `dto` must not be null. Reading it in the first initializer and moving it in the last is in
// order, because the base class is initialized before the members.
LiveOpsPopupConfig::LiveOpsPopupConfig(DynamicComponentType kind, Ref<DynamicLiveOpsPopupDTO> dto)
    : FeaturePopupConfig(ViewOf(kind, *dto).assetName, ViewOf(kind, *dto).assetBundleName),
      Kind(kind),
      Dto(std::move(dto)) {}

bool LiveOpsPopupConfig::IsPurchase() const {
    using enum DynamicComponentType;
    // News and generic popups may open without products, even if they name a storefront. These two
    // kinds may not.
    return Kind == LIVE_OPS_PURCHASE_POPUP_CONFIG_R13 || Kind == LIVE_OPS_BUNDLE_PURCHASE_POPUP_CONFIG_R13;
}

void LiveOpsPopupConfig::LoadDependencies(Answer<bool> loaded) {
    // Without a storefront there is nothing to request, so the answer comes at once: no for an
    // offer, yes for the rest.
    if (Dto->StorefrontContext.Empty()) return loaded(!IsPurchase());
    // The lambda holds copies and the shared list instead of `this`, so it still works when the
    // config is gone before the store answers.
    Service<ILexaroPurchaseService>()->GetProducts(Dto->StorefrontContext,
        [id = Dto->FeatureId, products = Products, needsProducts = IsPurchase(), loaded = std::move(loaded)](
            auto listings) {
            // Products that can't be bought now are dropped before the list is stored and counted.
            // A store with three listings of which none is READY is thus as good as empty.
            std::erase_if(listings,
                [](auto& product) { return StoreItemModel(product).State() != ProductState::READY; });
            *products = listings;
            // Written for offers alone, since the other kinds open anyway. The next search by
            // trigger then passes over this feature.
            if (listings.empty() && needsProducts) soldOutTimes[id] = Clock::Instance()->ServerTime();
            loaded(!listings.empty() || !needsProducts);
        });
}

// The kinds form the outer loop, so their order in the table outranks the order of the records. A
// matching record of LIVE_OPS_POPUP_CONFIG wins over a generic one even if the generic one came
// first. Returns null if nothing matches.
Ref<FeaturePopupConfig> LiveOpsPopupService::FindFirst(Callee<bool(const DynamicLiveOpsPopupDTO&)> matches) {
    for (auto& view : PopupViews) {
        for (auto& dto : _configs->GetAll(view.kind, false)) {
            if (matches(*dto)) return Make<LiveOpsPopupConfig>(view.kind.Type, dto);
        }
    }
    return nullptr;
}

Ref<FeaturePopupConfig> LiveOpsPopupService::GetPopupConfigByTrigger(
    const Text& trigger, const std::set<int>& excludedIds) {
    return FindFirst([&](const Dto& dto) {
        // With `excludedIds` a caller can ask for the next popup that fits the same trigger.
        if (excludedIds.contains(dto.FeatureId) || !dto.Rule->AppliesAt(trigger)) return false;
        if (!dto.IsActive() || IsSoldOut(dto.FeatureId)) return false;
        // A popup about a commodity is skipped if the client doesn't know the commodity.
        return !dto.HasCommodity || CommodityOf(dto);
    });
}

// Doesn't look at the rule's trigger, its state, the sold-out time or the commodity.
// LoadDependencies can still refuse an offer that is found this way.
Ref<FeaturePopupConfig> LiveOpsPopupService::GetPopupConfigByFeatureId(int featureId) {
    return FindFirst([&](const Dto& dto) { return dto.FeatureId == featureId; });
}

// Serves the two kinds that aren't in PopupViews and have models of their own. Start games records
// are searched first. The result is null if neither kind has a record with this id.
Ref<ModelBase> LiveOpsPopupService::GetDynamicPopupModelByFeatureId(int featureId) {
    for (auto& dto : _configs->GetAll(startGamesKind, false)) {
        if (dto->FeatureId != featureId) continue;
        // The view gets this model and not the record, so a member added to the record has to be
        // copied here too. The same goes for the model further down.
        auto model = Make<DynamicStartGamesPopupModel>();
        model->Recommendation = dto->Recommendation;
        model->RecommendationSize = dto->RecommendationSize;
        model->Size = dto->Size;
        model->Title = dto->Title;
        model->Subtitle = dto->Subtitle;
        model->CloseButtonActive = dto->CloseButtonActive;
        model->IconActive = dto->IconActive;
        model->BackgroundGradient = dto->BackgroundGradient;
        model->Icon = dto->Icon;
        return model;
    }
    for (auto& dto : _configs->GetAll(rateUsKind, false)) {
        if (dto->FeatureId != featureId) continue;
        auto model = Make<RateUsPopupModel>();
        model->HeaderCopy = dto->HeaderCopy;
        model->BodyCopy = dto->BodyCopy;
        model->DismissButtonCopy = dto->DismissButtonCopy;
        model->AcceptButtonCopy = dto->AcceptButtonCopy;
        model->EnableCloseButton = dto->EnableCloseButton;
        model->EnableAcceptButtonStar = dto->EnableAcceptButtonStar;
        return model;
    }
    return nullptr;
}

// ---- The popup's content ----

void DynamicLiveOpsPurchaseRepository::Describe(PartFields& f) {
    PART_FIELDS(f, DynamicLiveOpsPurchaseRepository, HeaderSprite, DecorationSprite);
}

void LiveOpsPopupContent::Fields(ObservableBinder& binder) {
    // The binder learns of the observables from this list. A new one must be added here as well as
    // to the class.
    SCREEN_FIELDS(binder, _bodyCopy, _ctaButtonLabel, _cta2ButtonLabel, _logo, _background, _commodity,
        _timerDate, _hasBodyCopy, _hasArt, _showLogo, _hasCommodity, _hasTimer, _isFutureEvent, _showCTA1,
        _showCTA2, _showGems, _hasProducts, _headerIconAsset, _decorationAsset, _rewardModel, _darkThemed,
        _showLexaroMasterCurrency, _hasBundles, _hasHeaderIcon, _hasDecoration, _gems, _products, _bundles,
        _ctaButtonAction, _cta2ButtonAction);
    PopupContent::Fields(binder);
}

// The order of the steps matters in places: the commodity and _hasArt must be known before
// _showLogo is set, and the impression is published at the end, when the content is complete.
void LiveOpsPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    const auto& config = ConfigAs<LiveOpsPopupConfig>();
    const Dto& dto = *config.Dto;
    // The server sends either a localization key or the text itself. Each text is therefore set twice: as the
    // key, and as the fallback for a key that doesn't exist.
    titleString = dto.HeaderCopy;
    titleLocalizationKey = titleString;
    _bodyCopy.Set({dto.BodyCopy, dto.BodyCopy});
    _hasBodyCopy.Set(!dto.BodyCopy.Empty());
    ShowTimer(dto);

    // This can be null although the search by trigger has tested it, because a popup opened by its
    // feature id skips that test.
    auto commodity = CommodityOf(dto);
    _hasCommodity.Set(commodity != nullptr);
    if (commodity) {
        _commodity.Set(commodity->GetBestIcon(1));
        _rewardModel.Set(Make<HarbixRewardModel>(dto.CommodityKey, 1));
        _showLexaroMasterCurrency.Set(
            Service<ILexaroMastersService>()->HasPrizeBoxLexaroMasterCurrencyReward(dto.CommodityKey));
    }
    _hasArt.Set(!dto.AssetId.Empty());
    // The picture of the commodity takes the place of the logo, so the two are never shown
    // together.
    _showLogo.Set(_hasArt.Value() && !dto.HideLogo && !commodity);
    // The whole path is in lower case: the AssetId "SpringSale" gives dlc/events/springsale.ab. An
    // empty AssetId gives a path without a name, which the next two lines don't use, and LoadArt
    // asks whether an asset exists before it loads it.
    const Text artArchive = ToLower(Concat("dlc/events/", dto.AssetId, ".ab"));
    if (_hasArt.Value()) _background.Set(Make<AssetConfig>("BG", artArchive));
    if (_showLogo.Value()) _logo.Set(Make<AssetConfig>("Logo", artArchive));
    if (config.IsGeneric()) LoadArt(artArchive);

    _ctaButtonLabel.Set({dto.CTAButtonLabel, dto.CTAButtonLabel});
    _showCTA1.Set(!dto.DisableCTA && !dto.CTAButtonLabel.Empty());
    _cta2ButtonLabel.Set({dto.CTA2ButtonLabel, dto.CTA2ButtonLabel});
    // A generic popup shows its second button as soon as there is a label for it. The other kinds
    // need DoubleButton as well.
    _showCTA2.Set(
        !dto.DisableCTA && !dto.CTA2ButtonLabel.Empty() && (dto.DoubleButton || config.IsGeneric()));
    // popupConfig keeps `dto` alive for as long as this popup exists, so the actions may refer to it.
    _ctaButtonAction.Set([this, &dto] { FollowLink(dto.CTADeeplinkPath, dto.CTADeeplinkParams); });
    _cta2ButtonAction.Set([this, &dto] { FollowLink(dto.CTA2DeeplinkPath, dto.CTA2DeeplinkParams); });
    isCancelButtonVisible = !dto.DisableCloseButton;

    _showGems.Set(dto.ShowGems || dto.ShowGemsHeader);
    // The first call shows the present number. The handler repeats it whenever the profile changes
    // while the popup is open, for example when gems are credited.
    ShowGems();
    _profileConnection =
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { ShowGems(); });
    ShowProducts();
    ArrangeParts(dto);

    ScreenInteractionEvent impression;
    impression.InteractionType = "IMPRESSION";
    impression.InteractionCategory = "liveops";
    // The separator is a space followed by a comma, so the triggers A and B become "A ,B".
    // MakeEvent uses the same form, and both should change together.
    impression.InteractionTrigger = Join(dto.GameTrigger, " ,");
    impression.PreviousScreenName = impression.InteractionTrigger;
    impression.EntityID = Concat(dto.FeatureId);
    impression.ScreenName = dto.AssetId;
    Service<IDataEventService>()->Publish(impression);
}

void LiveOpsPopupContent::ShowGems() {
    _gems.Set(Service<ILexaroProfileService>()->Self()->Gems);
}

// Bundles have a list of their own, which also shows what each one contains.
void LiveOpsPopupContent::ShowProducts() {
    const auto& config = ConfigAs<LiveOpsPopupConfig>();
    size_t shown = 0;
    for (auto& product : *config.Products) {
        // The limit counts bundles and single products together, in the order of the store. If two
        // bundles come first, the product after them is left out and _hasProducts is false. A
        // generic popup lists everything.
        if (!config.IsGeneric() && shown == PURCHASABLE_ITEMS_TO_SHOW) break;
        ++shown;
        (product->IsABundle() ? _bundles : _products).Add(Make<StoreItemModel>(product));
    }
    _hasProducts.Set(_products.Any());
    _hasBundles.Set(_bundles.Any());
}

static void MovePart(Node* part, float right, float up) {
    // A part may be absent, since the views don't all have the same parts.
    if (!part || (right == 0 && up == 0)) return;
    // With `up` = 10, margins of 4 at the top and the bottom become -6 and 14. Their sum stays 8,
    // so the text moves but keeps the height of its area. `right` has no effect on a label.
    if (auto* label = part->Get<Label>()) {
        // The layout sets the position of a label, so its text is moved by the margins.
        label->margin = Edges{
            label->margin->left, label->margin->top - up, label->margin->right, label->margin->bottom + up};
    } else {
        auto& place = *part->Rect();
        place.anchoredPosition = *place.anchoredPosition + Vec2{right, up};
    }
}

// Call this once for each popup. The offsets are added to the current places, so a second call
// would move everything again.
void LiveOpsPopupContent::ArrangeParts(const DynamicLiveOpsPopupDTO& dto) {
    Node* frame = PopupSkeleton ? PopupSkeleton->node->Find("Card") : nullptr;
    MovePart(frame ? frame->Find("Title") : nullptr, 0, dto.HeaderOffsetY);
    // A record is expected to fill one of each pair of names. The other is 0 then, and the sum is
    // the offset meant.
    MovePart(frame ? frame->Find("Close") : nullptr, dto.CloseOffsetX + dto.CloseButtonOffsetX,
        dto.CloseOffsetY + dto.CloseButtonOffsetY);
    MovePart(node->Find("Message"), 0, dto.BodyCopyOffsetY);
    MovePart(node->Find("Art/Logo"), 0, dto.LogoOffsetY);
    for (const char* clock : {"Countdown/Starts", "Countdown/Ends"}) {
        MovePart(node->Find(clock), 0, dto.TimerOffsetY);
    }
    for (const char* button : {"First/Button", "Second/Button"}) {
        MovePart(node->Find(button), 0, dto.ButtonOffsetY + dto.CTAButtonsYOffset);
    }

    _darkThemed.Set(dto.DarkThemed);
    const Color lightText{1, 1, 1, 1};
    const Color darkPanel{0.09f, 0.17f, 0.2f, 1};
    // DarkThemed changes the title, the panel and the message. DarkThemedHeader and DarkThemedBody
    // lighten their own text and leave the panel as it is.
    if (frame && (dto.DarkThemed || dto.DarkThemedHeader)) {
        if (Node* title = frame->Find("Title")) title->Get<Label>()->color = lightText;
    }
    if (frame && dto.DarkThemed) {
        if (Node* panel = frame->Find("Panel")) panel->Get<Image>()->color = darkPanel;
    }
    if (dto.DarkThemed || dto.DarkThemedBody) {
        if (Node* body = node->Find("Message")) body->Get<Label>()->color = lightText;
    }
}

// Works in two steps, a question and then the load, and keeps both connections in _assetLoads. The
// lambda is mutable because it moves `done` on to the second step, so it can serve a single
// answer.
template <class A>
void LiveOpsPopupContent::LoadIfExists(const AssetConfig& asset, Function<void(const Ref<A>&)> done) {
    _assetLoads += Service<IAssetService>()->CheckIfAssetExistsInBundle(
        asset, [this, asset, done = std::move(done)](bool exists) mutable {
            if (!exists) return;
            _assetLoads += Service<IAssetService>()->LoadAsset<A>(asset, std::move(done), GetAssetContext());
        });
}

// Loads the optional art of a generic popup: an animated background from the event's archive, and a header
// icon and a decoration from the popup's own archive.
void LiveOpsPopupContent::LoadArt(const Text& archive) {
    LoadIfExists<Template>({"PopupBG", archive}, [this](const Ref<Template>& background) {
        Node* art = background ? node->Find("Art") : nullptr;
        if (!art) return;
        Node& root = background->Instantiate(art);
        root.SetSiblingIndex(0);
        // Art takes over the size of the background, whose own file decides how large it is.
        art->Rect()->sizeDelta = root.Rect()->Size();
    });
    const Text ownArchive = ConfigAs<LiveOpsPopupConfig>().Dto->PopupAssetBundle;
    // Without an archive of its own the popup has no repository, and the flags for the icon and
    // the decoration keep their initial values.
    if (ownArchive.Empty()) return;
    LoadIfExists<DynamicLiveOpsPurchaseRepository>(
        {"DynamicLiveOpsPurchaseRepository", ownArchive}, [this](const auto& repository) {
            if (!repository) return;
            _headerIconAsset.Set(Make<AssetConfig>(repository->HeaderSprite));
            _hasHeaderIcon.Set(repository->HeaderSprite.IsValid());
            _decorationAsset.Set(Make<AssetConfig>(repository->DecorationSprite));
            _hasDecoration.Set(repository->DecorationSprite.IsValid());
        });
}

// Counts down to the start of the event, or to its end once it has started.
void LiveOpsPopupContent::ShowTimer(const DynamicLiveOpsPopupDTO& dto) {
    // Suppose that the event lasts from 13:00 to 15:00. At 12:00 the date is 13:00 and
    // _isFutureEvent is true; at 14:00 the date is 15:00; at 16:00 the date is past and the timer
    // is hidden. A missing start falls back to the earliest date and so counts as past, and a
    // missing end hides the timer.
    const DateTime now = Clock::Instance()->ServerTime();
    const DateTime start = dto.GetDateTime(dto.TimerStartDate, DateTime::Min());
    const DateTime date =
        start > now ? start : dto.GetDateTime(dto.TimerEndDate.OrIfEmpty(dto.TimerEndData), DateTime::Min());
    _isFutureEvent.Set(start > now);
    _hasTimer.Set(!dto.HideTimer && date > now);
    _timerDate.Set(date);
}

// Fills the members that the link, conversion and close events have in common. It needs
// popupConfig, so it must run while the popup still has one.
template <class Event>
Event LiveOpsPopupContent::MakeEvent() const {
    const Dto& dto = *ConfigAs<LiveOpsPopupConfig>().Dto;
    Event event;
    event.FeatureId = event.ComponentId = dto.FeatureId;
    event.GameTrigger = Join(dto.GameTrigger, " ,");
    event.ComponentName = dto.AssetId;
    event.TemplateId = popupConfig->assetName;
    return event;
}

void LiveOpsPopupContent::FollowLink(const Text& path, const Text& parameters) {
    // A second tap while the popup is closing must not count as another conversion.
    if (IsBeingClosed()) return;
    // Set before Accept(), because OnDestroyed reads it to decide whether a generic popup counts
    // as closed.
    _hasFollowedLink = true;
    auto link = MakeEvent<DynamicLinkEvent>();
    link.Path = path;
    link.DeeplinkParams = parameters;
    DomainEvents::Raise(MakeEvent<DynamicConversionEvent>());
    Accept();
    // Raised last, when the popup has already been told to close. A button without a path merely
    // closes the popup, but still counts as a conversion.
    if (!path.Empty()) DomainEvents::Raise(link);
}

void LiveOpsPopupContent::Purchase(const Ref<StoreItemModel>& item) {
    // The purchase may end after the popup is gone. The event is therefore built now, while the
    // config is at hand, and the popup is held by a weak reference.
    item->Purchase([self = Weak(this), conversion = MakeEvent<DynamicConversionEvent>()](
                       Ref<PurchaseTransaction> transaction) {
        // The popup stays open and nothing is counted if the player can't afford the item.
        if (transaction->PurchaseState == PurchaseState::FAILED_CANNOT_AFFORD) return;
        DomainEvents::Raise(conversion);
        if (self) self->Cancel();
    });
}

// A generic popup doesn't count as closed if the player has followed its link. The others always do.
void LiveOpsPopupContent::OnDestroyed() {
    // popupConfig is tested first because ConfigAs and MakeEvent depend on it.
    const bool isClosed = popupConfig && !(_hasFollowedLink && ConfigAs<LiveOpsPopupConfig>().IsGeneric());
    if (isClosed) DomainEvents::Raise(MakeEvent<DynamicCloseEvent>());
    PopupContent::OnDestroyed();
}

// ---- The promotion of Lexaro Masters ----

void LexaroMastersPromotionPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _finalTile);
    LiveOpsPopupContent::Fields(binder);
}

void LexaroMastersPromotionPopupContent::ProcessConfig() {
    LiveOpsPopupContent::ProcessConfig();
    _finalTile.Set(Service<ILexaroMastersService>()->FinalTilePicture());
    // Without a picture of the tile the promotion makes no sense and is closed again. The base
    // class has published the impression by then.
    if (_finalTile.Value()) return;
    Log::Warn("Lexaro Masters Service is not ready");
    Cancel();
}

void LexaroMastersPromotionPopupContent::FollowLink(const Text& path, const Text& parameters) {
    // Tells the service of the interaction before the base class raises its events and closes the
    // popup.
    Service<ILexaroMastersService>()->ReportInteraction(MastersInteraction::PROMOTION);
    LiveOpsPopupContent::FollowLink(path, parameters);
}

}

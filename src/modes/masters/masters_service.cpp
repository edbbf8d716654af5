/*
 * Picks the Masters event that is running or comes next, loads its texts, tile and art, and passes
 * its state on to the lobby, toasts, reminders and analytics. UpdateEvent is the hub: server
 * changes, level-ups and a timer call it, and it hands a running event to LoadEvent, which reaches
 * BeginEvent once the art has arrived. _event is set there and stays after the event's end, so
 * code that needs a running event asks IsReady, while code that can work with an old one tests
 * _event alone. UpdateEvent and BeginEvent both end in AnnounceChanges, which tells the other
 * features what is new.
 */
#include "modes/masters/masters_service.h"

#include "app/lobby/api/global_popup_manager.h"
#include "app/popups/api/toasts.h"
#include "base/culture.h"
#include "base/unicode.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/local_inventory_event.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/profile_model.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/commodities.h"
#include "metagame/api/records/settings.h"
#include "metagame/api/vanity_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/masters/register.h"
#include "platform/foundation/api/records/prize_boxes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/services/user_service.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "sdk/analytics/api/framework_events.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

namespace Lexaro {

using enum MetagameObjectStatus;
using Texts = LexaroMastersDynConEventDTO;

const RecordType Texts::record = RecordType::Of<Texts>("LexaroMastersDynConEventDTO",
    {RECORD_FIELDS(Texts, EventName = 1, CurrentyCommodityKey = 2, Description = 3, Disclaimer = 4,
        DLCDataAssetName = 5, DLCDataAssetBundleName = 6, EventStartText = 7, EventEndSoonText = 8)});

void LexaroMastersDLCData::Describe(PartFields& f) {
    DLCDataCommon::Describe(f);
    PART_FIELDS(f, LexaroMastersDLCData, CurrencySprite, CurrencyPrefab, CardBGSprite, EventLobbyCardBGSprite,
        EventPopupBGSprite, HomeLobbyBackgroundColor);
}

// Steps are searched in their order in Upgrades. With the statuses OWNED, PENDING_COMPLETION,
// UNLOCKED, the result is the second step. Upgrades must not be empty, because back() needs an
// element.
Ref<MetagameUpgradeableTileModel> MastersEventModel::FirstPendingUpgrade() const {
    auto firstPending = std::ranges::find_if(Tile->Upgrades,
        [](auto& step) { return step->Status() == UNLOCKED || step->Status() == PENDING_COMPLETION; });
    return firstPending == Tile->Upgrades.end() ? Tile->Upgrades.back() : *firstPending;
}

// A step that is merely UNLOCKED still lacks medals and isn't counted, although
// FirstPendingUpgrade may return it.
int MastersEventModel::PendingRewardCount() const {
    return int(
        std::ranges::count(Tile->Upgrades, PENDING_COMPLETION, [](auto& step) { return step->Status(); }));
}

// One instance is registered under both types, so callers of the interface and callers of the
// class share the same _event and connections.
static void RegisterMastersService() {
    auto service = Make<LexaroMastersService>();
    CommonServiceFactory::Register<LexaroMastersService>(service);
    CommonServiceFactory::Register<ILexaroMastersService>(service);
}

Text LocalizedNameOf(const MetagameObjectBase& object) {
    return LocalizableString{"COMMODITY_NAME:" + object.Dto->Key, object.Dto->Name}.Localize();
}

// The currency of the running event, or else of the next one.
static Ref<MetagameLexaroMastersCurrencyModel> FindEventCurrency() {
    Ref<MetagameLexaroMastersCurrencyModel> earliest;
    for (auto& object : Service<ILexaroProfileService>()->Self()->MetagameInventory->GetMetagameObjects()) {
        auto currency = object.As<MetagameLexaroMastersCurrencyModel>();
        // An event counts as over at the very moment of DateEnd, so a timer that fires exactly
        // then already finds the following event.
        if (!currency || !currency->Dto->Active ||
            currency->Dto->DateEnd <= Clock::Instance()->ServerTime()) {
            continue;
        }
        // The earliest start wins. A running event has started in the past and therefore comes
        // before any future one: on day 10, an event of days 5 to 12 is preferred to one of days
        // 12 to 19, and from day 12 on the second is found.
        if (!earliest || currency->Dto->DateStart < earliest->Dto->DateStart) earliest = currency;
    }
    return earliest;
}

static const ComponentKind<Texts> textsKind{DynamicComponentType::LEXARO_MASTERS_EVENT_CONFIG};

// Null if the server has no configuration for this currency. LoadEvent then gives up for now,
// while the reminders fall back to their default texts.
static Ref<Texts> FindTexts(const Text& currencyKey) {
    for (auto& texts : Service<IDynamicConfigService>()->GetAll(textsKind, false)) {
        if (texts->CurrentyCommodityKey == currencyKey) return texts;
    }
    return nullptr;
}

// The callback has to test its argument for null before it uses the art, as both callers here do.
static Connection LoadArt(const Texts& texts, Function<void(const Ref<LexaroMastersDLCData>&)> onLoaded) {
    return Service<IAssetService>()->LoadAsset<LexaroMastersDLCData>(
        {texts.DLCDataAssetName, texts.DLCDataAssetBundleName}, std::move(onLoaded));
}

static ILexaroMastersService::CurrencyArt CurrencyArtOf(const LexaroMastersDLCData& art) {
    return {Make<AssetConfig>(art.CurrencySprite), Make<AssetConfig>(art.CurrencyPrefab)};
}

// ---- Which event runs ----

bool LexaroMastersService::IsConfigEnabled() const {
    return Settings::LexaroMastersFeatureEnabled();
}

// A player exactly at the unlock level is let in. While LevelLocksHold is false, the level doesn't
// matter at all.
bool LexaroMastersService::IsLocked() const {
    return Settings::LevelLocksHold() &&
        Service<ILexaroProfileService>()->Self()->Level < Settings::LexaroMastersFeatureUnlockLevel();
}

bool LexaroMastersService::IsEnabled() const {
    return IsConfigEnabled() && !Service<IStreamlineGameModeService>()->IsGameStreamlineMode() && !IsLocked();
}

// The subscriptions come before the first UpdateEvent, so if texts or tiles aren't there yet,
// their later arrival causes another try. The art loads in the background, which means that _event
// can still be null when the lobby gets to know this service.
void LexaroMastersService::Init() {
    Service<GlobalPopupManager>()->AddPopup(NavigationViews::POPUP_MASTERS,
        [](auto&) { return MastersPopupConfig("LexaroMastersEventPopupContent"); });
    SubscribeToEvents();
    if (IsEnabled()) _autoExchange.Start();
    UpdateEvent();
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
}

// Each handler that calls UpdateEvent stands for something that can alter its result: new texts, a
// level that unlocks the feature, a new amount of medals, or new dates and step statuses. Repeated
// calls do no harm, because AnnounceChanges drops those without a difference.
void LexaroMastersService::SubscribeToEvents() {
    _connections += Service<IDynamicConfigService>()->OnUpdate.Connect([this] { UpdateEvent(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) { UpdateEvent(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) { UpdateEvent(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LocalInventoryEvent>([this](auto& e) { OnCredits(e); });
    _connections += DomainEvents::RegisterDomainEventHandler<MetagameObjectsUpdatedEvent>([this](auto& e) {
        // The loop runs over a copy of the keys, so claiming a tile can't disturb the iteration if
        // it changes the event's own list.
        for (auto& key : std::vector(e.Keys)) _autoExchange.AutoClaimUpgradeableTile(key);
        UpdateEvent();
    });
    _connections +=
        Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Connect([this](bool inFront) {
            // Reminders matter while the player is away, so they are worked out when the
            // application loses the focus, from the dates and statuses known at that time.
            if (!inFront && IsEnabled()) ScheduleNotifications();
        });
}

// Can be called at any time and as often as needed. It finds the event anew, replaces the timer
// for the next start or end, and loads the event if it is running and not yet in _event.
void LexaroMastersService::UpdateEvent() {
    const auto currency = IsEnabled() ? FindEventCurrency() : nullptr;
    // Disposed even if no currency is found, so that no timer of an earlier event remains when the
    // feature gets locked or disabled.
    _eventChangeTimer.Dispose();
    if (currency) {
        const bool isRunning = MetagameObjectInventory::IsActive(*currency);
        const DateTime changesOn = isRunning ? currency->Dto->DateEnd : currency->Dto->DateStart;
        const TimeSpan timeLeft = changesOn - Clock::Instance()->ServerTime();
        // The delay is at least one second. If the change is 0.2 seconds away or has just passed,
        // the timer still waits for 1 second instead of getting a zero or negative delay and
        // firing over and over.
        _eventChangeTimer = TickerTimeout(std::max(timeLeft.TotalSeconds(), 1.0), [this] {
            UpdateEvent();
            _autoExchange.Start();
            // The new manifest has the dates of the following event.
            Service<IMetagameObjectService>()->UpdateManifest(nullptr, NetworkRequestPriority::Background);
        });
        // A future event isn't loaded yet; its timer brings control back here when it starts.
        // While the art is still loading, _event is unchanged, so another UpdateEvent starts the
        // load again.
        if (isRunning && (!_event || _event->Currency != currency)) LoadEvent(currency);
    }
    // Also needed without a currency: this is how the others learn that the event has ended or
    // that the feature has been switched off.
    AnnounceChanges();
}

// Loads everything that belongs to the event. If something is missing, the next UpdateEvent tries again.
void LexaroMastersService::LoadEvent(const Ref<MetagameLexaroMastersCurrencyModel>& currency) {
    const auto collections = currency->GetUpgradeableCollections();
    if (collections.empty()) {
        return Log()
            .WithDimension("currency_event_key", currency->Dto->Key)
            .Error("No collection found for the currency event");
    }
    // The new event is assembled apart from _event, so views keep a complete old event until
    // BeginEvent swaps in a complete new one.
    auto event = Make<MastersEventModel>(
        currency, Service<IHarbixCommodityService>()->GetCommodity(currency->Dto->Key));
    // The event's tile is the one whose parent is the first collection of the currency. Further
    // collections are ignored.
    for (auto& tile : Service<IVanityService>()->GetAllTileModels()) {
        if (tile->ParentId == collections[0]->Dto->Id) event->Tile = tile.As<UpgradeableTileModel>();
    }
    event->Texts = FindTexts(currency->Dto->Key);
    if (!event->Commodity || !event->Tile || !event->Texts) return;
    // The callback holds its own reference to the event, which keeps it alive until the art
    // arrives. Art is set before BeginEvent, which reads it without a check.
    _eventArtLoad = LoadArt(*event->Texts, [this, event](auto& art) {
        event->Art = art;
        if (art) BeginEvent(event);
    });
}

// Expects an event whose fields are all set. _event has to be assigned first, because
// AnnounceChanges at the end reads it through IsReady.
void LexaroMastersService::BeginEvent(const Ref<MastersEventModel>& event) {
    _event = event;
    _dlc.LoadModel(event->Art);
    const auto art = CurrencyArtOf(*event->Art);
    // The commodity gets its pictures before CopyDataFrom below. In the other order, the generic
    // currency would be filled from a commodity that lacks this event's art.
    event->Commodity->Asset = event->Commodity->IconConfig = art.CurrencySprite;
    event->Commodity->PrefabConfig = art.CurrencyPrefab;
    // Chests name the generic currency, which now looks like this event's.
    if (auto generic =
            Service<IHarbixCommodityService>()->GetCommodity(CommodityKeys::LexaroMastersCurrency)) {
        generic->CopyDataFrom(*event->Commodity);
    }
    Service<IIngameBadgesService>()->AddPending(BADGE_CATEGORY, event->BadgeId());
    AnnounceChanges();
}

// Tells the rest of the game about the event, but only if something has changed since the last call.
void LexaroMastersService::AnnounceChanges() {
    // If no event is ready, the state is the default tuple (false, 0, 0, 0). A call before the
    // first event therefore equals the initial state and raises nothing, while a change from
    // (true, 100, 7, 1) to the default announces the end.
    const auto step = IsReady() ? _event->FirstPendingUpgrade() : nullptr;
    const auto state = step ? std::tuple(true, CurrentProgress(), step->Dto->Id, _event->PendingRewardCount())
                            : decltype(_announcedState)();
    // The new state is stored before anything is raised. A handler that leads back to this method
    // then finds the states equal and returns, instead of raising the events again without end.
    const auto previousState = std::exchange(_announcedState, state);
    if (previousState == state) return;
    if (step && step->Status() == PENDING_COMPLETION) ShowToast(*step);
    LexaroMastersEvent::Raise();
    LobbyEventChangedEvent::Raise(LobbyEventId::Masters);
    PendingEventRewardsChangedEvent::Raise();
}

// ---- The currency ----

int LexaroMastersService::CurrentProgress() const {
    // After the event's end this still gives the amount of its currency, as _event is kept. It is
    // 0 if no event has been loaded.
    return _event ? Service<ILexaroProfileService>()->GetInventory(_event->Commodity->CommodityKey) : 0;
}

// Chests credit the generic currency. This adds the same amount to the running event's currency.
void LexaroMastersService::OnCredits(const LocalInventoryEvent& change) {
    for (auto& credit : change.Credits) {
        if (credit.CommodityKey != CommodityKeys::LexaroMastersCurrency || !IsReady()) continue;
        // This event also reaches OnCredits again, but it carries the key of the event's own
        // currency, which fails the test above, so the chain stops there. A credit of 20 generic
        // medals thus gives one further credit of 20.
        DomainEvents::Raise(LocalInventoryEvent{{{_event->Commodity->CommodityKey, credit.Quantity}}});
    }
}

// The generic currency has the art of the running event.
void LexaroMastersService::LoadLexaroMastersDLCData(
    const Text& commodityKey, Function<void(const CurrencyArt&)> ifAny) {
    // Tests _event and not IsReady, so the art of an event that has just ended is still served
    // from memory.
    const bool isOfCurrentEvent = _event &&
        (_event->Commodity->CommodityKey == commodityKey ||
            commodityKey == CommodityKeys::LexaroMastersCurrency);
    // Here the callback runs before the method returns. In the other case it runs when the art has
    // been loaded, and if there are no texts or no art, it isn't called. Callers must cope with
    // all of these.
    if (isOfCurrentEvent) return ifAny(CurrencyArtOf(*_event->Art));
    if (const auto texts = FindTexts(commodityKey)) {
        // Loads are collected and don't replace each other, since the art of several currencies
        // can be wanted at the same time.
        _currencyArtLoads += LoadArt(*texts, [ifAny = std::move(ifAny)](auto& art) {
            if (art) ifAny(CurrencyArtOf(*art));
        });
    }
}

// True if the key names a known commodity, its rewards include medals, and the settings don't list
// it as an exception. An empty or unknown key gives false.
bool LexaroMastersService::HasPrizeBoxLexaroMasterCurrencyReward(const Text& commodityKey) const {
    const auto box =
        commodityKey.Empty() ? nullptr : Service<IHarbixCommodityService>()->GetCommodity(commodityKey);
    if (!box) return false;
    const bool hasNoMedals = std::ranges::none_of(
        box->GetAllPrizeBoxReward(), [](auto& line) { return IsLexaroMastersCurrency(line->CommodityKey); });
    if (hasNoMedals) return false;
    return std::ranges::none_of(Settings::LexaroMastersChestsWithoutBadges(),
        [&](auto& key) { return EqualIgnoreCase(key, commodityKey); });
}

// ---- The tile in the lobby ----

EventFeatureModel LexaroMastersService::GetEventFeatureModel() const {
    return {LobbyEventId::Masters, BADGE_CATEGORY, Settings::UseLobbyEventsV2()};
}

// Requires a loaded event, since _event is read throughout. Each call builds a new model from the
// current statuses and progress, so a view has to ask again after a change.
Ref<EventConfigModel> LexaroMastersService::GetEventConfigModel() {
    auto config = Make<EventConfigModel>();
    config->TimerModel = Make<TimerModel>(_event->Currency->Dto->DateStart, _event->Currency->Dto->DateEnd);
    config->MilestonesListModel = Make<MilestonesListModel>();
    config->MilestonesListModel->MilestoneAsset = _event->Commodity->IconConfig;
    for (auto& step : _event->Tile->Upgrades) {
        auto milestone = Make<MilestoneModel>();
        milestone->Target = step->CurrencyToComplete();
        // The two flags exclude each other: completed means that the step waits to be collected,
        // and collected means that this is done. An UNLOCKED step has neither.
        milestone->IsCompleted = step->Status() == PENDING_COMPLETION;
        milestone->IsCollected = step->Status() == COMPLETED || step->Status() == OWNED;
        milestone->Reward = PictureOf(*step);
        config->Reward = milestone->Reward;  // the last step's picture remains
        config->MilestonesListModel->Add(milestone);
    }
    config->ProgressModel = Make<ProgressModel>(CurrentProgress(), _event->Tile->GetLastUpgradeAmount());
    config->RewardsPendingToCollect = _event->PendingRewardCount();
    config->RewardCategory = HarbixCategoryEnum::LEXARO_MASTERS;
    config->BackgroundAssetConfig = Make<AssetConfig>(_event->Art->EventLobbyCardBGSprite);
    config->CardBackground = Make<AssetConfig>(_event->Art->CardBGSprite);
    config->LobbyColor = _event->Art->HomeLobbyBackgroundColor;
    return config;
}

// The teaser is for the time before any event has been loaded. Otherwise the number of steps is
// put into the translated description.
Text LexaroMastersService::GetDescriptionText() const {
    if (!_event) return "MASTERS_TEASER"_text.Localize();
    return Format("EVENTS_LOBBY_MASTERS_DESCRIPTION"_text.Localize(), int(_event->Tile->Upgrades.size()));
}

// BeginEvent adds the badge under the same category and id. Both places take the id from BadgeId,
// so that they can't drift apart.
bool LexaroMastersService::GetIsNew() const {
    return _event && Service<IIngameBadgesService>()->IsPending(BADGE_CATEGORY, _event->BadgeId());
}

// ---- Popups ----

Ref<PopupConfig> MastersPopupConfig(const char* asset) {
    return Make<PopupConfig>(asset, "popups/lexaromasters.ab");
}

// A running event goes through the navigation, which knows the view from Init. The popup for an
// expired event isn't a view of its own and is opened directly.
void LexaroMastersService::OpenMastersPopup() {
    if (IsReady()) {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_MASTERS);
    } else {
        Service<IPopupsService>()->OpenPopup(MastersPopupConfig(ExpiredMastersEventPopup));
    }
}

void LexaroMastersService::OpenInfoPopup() {
    Service<IPopupsService>()->OpenPopup(
        MastersPopupConfig(IsReady() ? "LexaroMastersInfoPopupContent" : ExpiredMastersEventPopup));
}

// With 120 required and 100 owned, the player is offered 20. Nothing opens if the amount suffices.
// The offer names the generic currency, not the one of this event.
void LexaroMastersService::OpenOutOfCurrencyPopup(const Text& source, int requiredAmount) {
    const int missing = requiredAmount - CurrentProgress();
    if (missing > 0) {
        Service<ILexaroPurchaseService>()->DisplayUpsell(
            CommodityKeys::LexaroMastersCurrency, missing, source);
    }
}

// ---- Reminders ----

// Tells the player that a step can be collected. Once the player has seen this toast, it doesn't appear on
// this device again.
void LexaroMastersService::ShowToast(const MetagameUpgradeableTileModel& step) {
    // The key contains both the player and the step, so another player on the same device still
    // gets the toast.
    const Text seenKey = PlayerKey(Concat("tile_id_ready_to_collect_seen_", step.Dto->Id));
    if (!Settings::LexaroMastersToastTileReadyToCollectEnabled() || PlayerPrefsProxy::HasKey(seenKey)) return;
    auto toast = Make<LexaroToastChallengeModel>();
    toast->ToastType = ToastType::LexaroMasters;
    toast->Theme = ToastUITheme::LEXARO_MASTERS;
    toast->ToastMessage = ToastMessage::LEXARO_MASTERS_TILE_READY_TO_COLLECT;
    toast->MessageParameters = LocalizedNameOf(step);
    toast->Image = PictureOf(step);
    // The step is complete, so progress and goal are equal and the toast shows a full meter.
    toast->Progress = toast->Goal = step.CurrencyToComplete();
    toast->RefId = Concat(step.Dto->Id);
    // The toast may wait in the queue while the player collects the step or the event ends.
    // NumberOfPendingRewards has to be tested first: it is 0 if no event is ready, and then _event
    // isn't touched.
    toast->TestValid = [this, id = step.Dto->Id] {
        return NumberOfPendingRewards() > 0 && _event->FirstPendingUpgrade()->Dto->Id == id;
    };
    toast->ToastSelected = [this] { OpenMastersPopup(); };
    toast->ToastSeen = [seenKey, id = step.Dto->Id] { PlayerPrefsProxy::PutInt(seenKey, id); };
    // AnnounceChanges can come here repeatedly for one step, for example when progress grows from
    // 100 to 110 before it is collected. Removing the earlier toast keeps one per step.
    Service<IToastService>()->DismissToastsForRefId(toast->RefId);
    Service<IToastService>()->QueueToast(toast);
}

// Works from FindEventCurrency and not from _event, so that a coming event, whose art isn't
// loaded, can have its start announced too.
void LexaroMastersService::ScheduleNotifications() {
    const auto currency = FindEventCurrency();
    const auto collections =
        currency ? currency->GetUpgradeableCollections() : decltype(currency->GetUpgradeableCollections())();
    if (collections.empty() || collections[0]->GetTiles().empty()) return;
    // The last tile is the main prize: both reminders name it, and both are dropped once the
    // player owns it.
    const auto prize = collections[0]->GetTiles().back();
    const Text tile = LocalizedNameOf(*prize);
    const auto texts = FindTexts(currency->Dto->Key);
    // Each call either sets or clears its key, so a reminder from an earlier call can't outlive
    // its reason. During a running event, for example, the start lies in the past and the "live"
    // reminder is cleared.
    auto scheduleReminder = [&](const char* key, const Setting<bool>& isEnabled, DateTime when,
                                Text Texts::* eventText, const char* defaultText, auto firstArgument) {
        if (!isEnabled() || prize->Status() == OWNED || when <= Clock::Instance()->ServerTime()) {
            return Service<ILocalNotificationService>()->Clear(key);
        }
        // The configured text is preferred, and an empty one counts as missing. The result is
        // passed as both arguments of LocalizableString below, because it can be the key of a text
        // or the text itself.
        const Text format = texts ? (*texts.*eventText).OrIfEmpty(defaultText) : defaultText;
        Service<ILocalNotificationService>()->Set(key, when,
            Format(LocalizableString{format, format}.Localize(), firstArgument, tile),
            IDeepLinkService::FormatDeepLink("", TopLevelRoute::LEXARO_MASTERS), currency->Dto->DateEnd);
    };
    const auto leadTime = TimeSpan::FromSeconds(Settings::LexaroMastersEndNotificationOffsetSeconds());
    scheduleReminder("lexaro_masters:live", Settings::LexaroMastersStartNotificationEnabled,
        currency->Dto->DateStart, &Texts::EventStartText, "LOCAL_PUSH_MASTERS_LIVE",
        LocalizedNameOf(*collections[0]));
    // The hours are rounded up: an offset of 9000 seconds is 2.5 hours, so the reminder comes 2.5
    // hours before the end and says 3. If less time than the offset is left, the reminder is
    // cleared.
    scheduleReminder("lexaro_masters:ends_soon", Settings::LexaroMastersEndNotificationEnabled,
        currency->Dto->DateEnd - leadTime, &Texts::EventEndSoonText, "LOCAL_PUSH_MASTERS_ENDS_SOON",
        int(std::ceil(leadTime.TotalHours())));
}

// ---- Analytics ----

void LexaroMastersService::ReportInteraction(MastersInteraction interaction) {
    constexpr const char* masters = "masters_currency";
    constexpr const char* eventScreen = "masters_currency_event";
    constexpr const char* detailScreen = "tile individual detail";
    constexpr const char* detail = "masters_tile_detail_view";
    // One row for each MastersInteraction, in the same order.
    static constexpr struct {
        const char *screen, *entity, *button, *category;
        int order;
        const char *flow, *buttonCategory = nullptr;
    } rows[] = {
        // screen, entity, button, category, order in the flow, flow, category of the button
        {"LOBBY_HOME", "carousel", masters, "liveops", 1, masters, "carousel_card"},
        {"event_promo", "promotion", masters, "liveops", 1, masters, "carousel_card"},
        {"Tile Inventory", "tiles", "tile", "tiles", 3, detail},
        {eventScreen, masters, nullptr, "liveops", 2, masters},
        {eventScreen, masters, "close", "close", 3, masters},
        {eventScreen, masters, "collect_tile", "liveops", 3, masters},
        {eventScreen, masters, "equip_tile", "liveops", 3, masters},
        {detailScreen, "tiles", nullptr, "tiles", 2, detail},
        {detailScreen, "tiles", "close", "tiles", 3, detail},
        {detailScreen, "tiles", "collect_tile", "tiles", 3, detail},
        {detailScreen, "tiles", "equip_tile", "tiles", 3, detail},
        {detailScreen, "tiles", masters, "liveops", 1, masters},
    };
    // The enum's value is the index, without a check of the range. A new MastersInteraction
    // therefore needs its row at the same position, or later interactions are reported with the
    // wrong data.
    auto& row = rows[size_t(interaction)];
    ScreenInteractionEvent event;
    // A row without a button stands for a screen that was shown, not clicked. Rows that leave out
    // the last column report a null button category.
    event.InteractionType = row.button ? "CLICK" : "IMPRESSION";
    event.InteractionCategory = row.category;
    event.ScreenName = row.screen;
    event.EntityName = row.entity;
    event.ButtonName = row.button;
    event.ButtonCategory = row.buttonCategory;
    event.FlowOrder = row.order;
    event.FlowIdentifier = row.flow;
    Service<IDataEventService>()->Publish(event);
}

// Connects the service to the program: it is registered first and initialized in the late stage of
// the start.
const Feature MastersFeature{
    .parts = RegisterMasters,
    .services = RegisterMastersService,
    .start = {{StartStage::LATE, Initialize<ILexaroMastersService>}},
    .links = {{.route = TopLevelRoute::LEXARO_MASTERS,
        .find =
            [](auto&, auto&) {
                // The reminders link to this route. If the event is over or still loading when the
                // link is followed, there is no target.
                return Service<ILexaroMastersService>()->IsReady()
                    ? Make<NavigationModel>(NavigationViews::POPUP_MASTERS, "")
                    : nullptr;
            }}},
    // Whether the player owns the last tile of the running event. Without an event, the fact has no value.
    .facts = {{"LexaroMastersTileOwned",
        []() -> Value {
            const auto event = Service<LexaroMastersService>()->CurrentEvent();
            return event ? Value(int(event->Tile->Upgrades.back()->Status() == MetagameObjectStatus::OWNED))
                         : Value();
        }}},
};

}

/*
 * Keeps the current showdown event up to date and leads the player from its card through the lobby
 * into a tournament and back. Overviews come from the disk cache or the server, one event is
 * picked from them, and SetEvent passes it to the lobby, the cards and the art. `_overview`,
 * `_event` and `_lobby` live from InitializeFeature to Cleanup, and `_event` can be null in
 * between. While a tournament runs, expiry and cleanup wait for its end, and
 * FinishShowdownTournament then catches up. How it ended is kept in `_endingToShow` until a screen
 * can tell the player.
 */
#include "modes/showdown/showdown_service.h"

#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/ingame_badges_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/events_lobby_service.h"
#include "modes/api/masters_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/records/showdown_routes.h"
#include "modes/api/showdown_event_card.h"
#include "modes/api/triggers.h"
#include "modes/ladders/ladder_entry.h"
#include "modes/showdown/popups.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/network_health_service.h"
#include "platform/services/disk_cache_proxy.h"
#include "rules/triggers/api/rules_hold.h"

namespace Lexaro {

static constexpr const char* BADGE_CATEGORY = "showdown";
// Kept in the player's preferences, because the cached overview on disk also outlives the program
// and its age must still be known at the next start.
static constexpr const char* LAST_REFRESH_KEY = "showdown-overview-last-refresh-date";

Ref<ShowdownService> TheShowdown() {
    return Service<IShowdownService>().Get().As<ShowdownService>();
}

void ShowdownDLCData::Describe(PartFields& f) {
    DLCDataCommon::Describe(f);
    PART_FIELDS(f, ShowdownDLCData, _lobbyGraphicAssets, _lobbyBackgroundMusic, _lobbyLogo, _carouselCardBg,
        _carouselCardChin, _carouselCardDropShadowColor, _homeLobbyBackgroundColor);
}

// The cards and the lobby look up their art by these keys, through ArtFor.
std::map<DLCDataCommon::Key, AssetConfig> ShowdownDLCData::DynamicData() const {
    using enum ShowdownKeys;
    return {{KeyOf(LobbyGraphicAssetsPrefab), _lobbyGraphicAssets},
        {KeyOf(LobbyBackgroundMusic), _lobbyBackgroundMusic}, {KeyOf(LobbyLogo), _lobbyLogo},
        {KeyOf(CarouselCardBg), _carouselCardBg}, {KeyOf(CarouselCardChin), _carouselCardChin},
        {KeyOf(CarouselCardDropShadowColor), _carouselCardDropShadowColor},
        {KeyOf(HomeLobbyBackgroundColor), _homeLobbyBackgroundColor}};
}

// ---- As a feature ----

bool ShowdownService::FeatureEnabled() const {
    return Service<IFeatureCoordinator>()->IsEnabled(FeatureName::SHOWDOWN);
}
bool ShowdownService::IsLocked() const {
    return Service<IFeatureCoordinator>()->IsLocked(FeatureName::SHOWDOWN);
}
bool ShowdownService::IsConfigEnabled() const {
    return Service<IFeatureCoordinator>()->IsConfigEnabled(FeatureName::SHOWDOWN);
}

// Nothing is fetched here. That begins in InitializeFeature, when the feature is enabled.
void ShowdownService::Init() {
    Service<IEventsLobbyService>()->RegisterLobbyEventService(*this);
}

void ShowdownService::OnTeardown() {
    if (_tournament) _tournament->Dispose();
}

// If the feature is switched off during a tournament, it is cleaned up when the tournament is over.
void ShowdownService::EnabledStatusChange(bool enabled) {
    // Evaluated at each call, so switching the feature on again during the tournament cancels the
    // pending cleanup.
    _isCleanupPending = !enabled && IsPlaying();
    if (_isCleanupPending) return;
    if (enabled) {
        InitializeFeature();
    } else {
        // The lobby must be closed before Cleanup, which drops the `_lobby` that this call needs.
        CloseExpiredLobby();
        Cleanup();
    }
    DomainEvents::Raise(FeatureAvailabilityStatusChangedEvent{FeatureLocks::SHOWDOWN, enabled});
    LobbyEventChangedEvent::Raise(LobbyEventId::Showdown);
}

// An overview is out of date once another event has begun, because it lacks the player's data for that event.
static bool IsStillValid(const ShowdownOverviewResponse& overview) {
    const DateTime fetched = PlayerPrefsProxy::GetDateTime(LAST_REFRESH_KEY, DateTime::Min());
    const DateTime now = ShowdownNow();
    // Suppose the overview was fetched at 10:00 and an event starts at 10:05. At 10:06 the
    // overview is rejected, however long the cache may last. An event that had already started at
    // 10:00 doesn't matter here.
    return IsFresh(fetched, TimeSpan::FromSeconds(Settings::ShowdownCacheExpiringTime()), now) &&
        std::ranges::none_of(overview.Events,
            [&](auto& event) { return event && fetched < event->StartTime && event->StartTime <= now; });
}

void ShowdownService::InitializeFeature() {
    // `_overview` also marks the feature as initialized. Enabling it twice must not connect the
    // handlers twice.
    if (_overview) return;
    _lobby = Make<ShowdownEventLobbyController>([this](auto entryCost) { StartTournament(entryCost); });
    auto proxy = Make<DiskCacheProxy<ShowdownOverviewResponse>>(CacheKey("showdown-event-overview-cache", 1),
        [](NetworkRequestPriority) { return Api::ListShowdowns().At(NetworkRequestPriority::Alone); });
    _overview = std::make_unique<ServiceCache<ShowdownOverviewResponse>>(
        proxy, [this](auto& response, auto store) { OnOverviewReceived(response, std::move(store)); },
        IsStillValid);
    _connections += Clock::Instance()->SecondTicker.Connect([this] { CheckEventExpiry(); });
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& health) {
        // A restored connection triggers a request only while there is no event, so a brief
        // network loss doesn't reload an event that is already known.
        if (!_event && health.Status == NetworkHealthStatus::CONNECTED_HEALTHY) RefreshOverview();
    });
    _overview->GetOrCreateAsync(/*done=*/nullptr, /*lazyLoadOnCache=*/false, NetworkRequestPriority::Low);
}

void ShowdownService::Cleanup() {
    // The tournament is disposed of, but the pointer is not reset: FinishShowdownTournament still
    // reads it after a pending cleanup.
    if (_tournament) _tournament->Dispose();
    _isCleanupPending = false;
    // The ticker and the network handler use the members that are dropped below, so they are
    // disconnected first.
    _connections.Clear();
    // Resetting this lets InitializeFeature build everything again later.
    _overview = nullptr;
    _event = nullptr;
    _lobby = nullptr;
}

// ---- The overview ----

void ShowdownService::RefreshOverview() {
    // Callers needn't check whether the feature is on: without an overview, the call does nothing.
    if (!_overview) return;
    _overview->SetDirty();
    _overview->Refresh(nullptr, NetworkRequestPriority::Low);
}

// Takes the list by value, since it removes entries. Of the events that have not ended and that
// the player is eligible for, the one that starts first wins, even if it is still to come.
static Ref<ShowdownEventResponse> PickEvent(std::vector<Ref<ShowdownEventResponse>> events) {
    std::erase_if(events, [](auto& event) {
        // Null entries must go first, because the checks after this one and the search for the
        // minimum dereference the event.
        if (!event) {
            Log::Error("Empty event response in Events of ShowdownOverviewResponse");
            return true;
        }
        return event->EndTime <= ShowdownNow() || !RulesHold(event->EligibilityRules, OwnUserId());
    });
    // std::ranges::min needs at least one element, so the empty list is handled separately.
    return events.empty() ? nullptr
                          : std::ranges::min(events, {}, [](auto& event) { return event->StartTime; });
}

// An error or an empty answer leaves the current event in place. A valid answer without a suitable
// event clears it and brings back the standard art. Lobby listeners are told in each case.
void ShowdownService::OnOverviewReceived(const ServiceCache<ShowdownOverviewResponse>::Response& response,
    ServiceCache<ShowdownOverviewResponse>::Store store) {
    if (response.IsError()) {
        Log::Error("Showdown overview response has an error", {{"error_code", response.ErrorCode}});
    } else if (!response.Data) {
        Log::Error("Showdown overview response has null Data (ShowdownOverviewResponse)");
    } else if (auto event = PickEvent(response.Data->Events)) {
        // Only an answer from the server sets the date. If a cached one did so too, an old
        // overview would count as new at each start.
        if (!response.IsCache()) PlayerPrefsProxy::PutDateTime(LAST_REFRESH_KEY, ShowdownNow());
        // `store` can be empty, so it is checked before the call.
        if (store) store(response.Data);
        SetEvent(*event, !response.IsCache());
    } else {
        _event = nullptr;
        LoadArt({});
    }
    LobbyEventChangedEvent::Raise(LobbyEventId::Showdown);
}

void ShowdownService::SetEvent(const ShowdownEventResponse& event, bool isFresh) {
    if (event.AckPending) {
        // The inventory is refreshed even if this service is gone by then. The overview is marked
        // dirty because it still says that the acknowledgement is pending.
        ShowdownNetworkModule(event.EventId).SendAck([self = Weak(this)](auto& answer) {
            if (!answer.IsSuccess) return;
            // The player has got free entries, and the lobby that shows their number may be open.
            Service<ILexaroProfileService>()->RefreshInventory();
            if (self && self->_overview) self->_overview->SetDirty();
        });
        Service<IIngameBadgesService>()->AddPending(BADGE_CATEGORY, Concat(event.EventId));
    }
    // If the player was in a tournament when the program ended, that tournament is forfeited now. But if the
    // player has entered it on another device, it may still be going on there.
    auto& player = event.PlayerData;
    const bool isUnclaimed = player && player->ClaimRewardsStatus == ShowdownClaimRewardsType::UNDEFINED;
    // A cached overview is not enough for a forfeit, since the rewards may have been claimed after
    // it was saved. A running tournament is excluded too, as its rewards are unclaimed while the
    // player is still in it.
    if (isFresh && !_tournament && isUnclaimed && ShowdownTournamentLobbyController::WasPlayedHere(*player)) {
        ShowdownNetworkModule(player->EventId).SendForfeitRequest([self = Weak(this)](auto& answer) {
            // Nothing is shown right away. The message waits until the lobby is shown.
            if (self && answer->IsSuccess) self->_endingToShow = Ending::Kicked;
        });
    }
    _event = Make<ShowdownEventModel>(event);
    // Without player data there are no entries to be had for videos.
    _lobby->RefreshController(_event, player ? player->VideoAdsEntriesAvailable : 0);
    LoadArt({event.AssetName, event.BundleName});
}

void ShowdownService::LoadArt(const AssetConfig& config) {
    const AssetConfig standard("ShowdownDLCData", "dlc/showdown/default.ab");
    // An event without art of its own, or no event at all, gets the standard art.
    _artLoad = Service<IAssetService>()->LoadAsset<ShowdownDLCData>(
        config.IsValid() ? config : standard, [this](auto& data) {
            // The art is stored before the check, because the cards use it even when there is no
            // event.
            _art.LoadModel(data);
            if (!_lobby || !_event) return;
            _lobby->Model->LobbyGraphics = ArtFor(ShowdownKeys::LobbyGraphicAssetsPrefab);
            _lobby->Model->LobbyLogo = ArtFor(ShowdownKeys::LobbyLogo);
            _lobby->Model->LobbyMusic = ArtFor(ShowdownKeys::LobbyBackgroundMusic).assetName;
            _lobby->Model->RaiseChange();
            LobbyEventChangedEvent::Raise(LobbyEventId::Showdown);  // the card shows the event's logo
        });
}

// Runs every second. Someone in a tournament may finish it after the event has ended.
void ShowdownService::CheckEventExpiry() {
    if (!_event || ShowdownNow() < _event->EndTime || IsPlaying()) return;
    // An open lobby that is busy may be about to start a tournament, so the expiry is tried again
    // at the next tick.
    const bool isPlayerEntering = _lobby->Model->IsOpen && _lobby->Model->IsBusy;
    if (isPlayerEntering) return;
    // Clearing the event first makes the following ticks return early, so the overview is
    // requested once and not every second.
    _event = nullptr;
    LobbyEventChangedEvent::Raise(LobbyEventId::Showdown);
    RefreshOverview();
    CloseExpiredLobby();
}

void ShowdownService::CloseExpiredLobby() {
    if (!_lobby || !_lobby->Model->IsOpen) return;
    // Popups that were opened on top of the lobby belong to the expired event as well, so they all
    // go.
    Service<IPopupsService>()->DestroyAllPopups();
    Service<IPopupsService>()->OpenPopup(
        Make<PopupConfig>("ShowdownEventExpiredPopupContent", SHOWDOWN_POPUPS_BUNDLE));
}

// ---- Cards ----

AssetConfig ShowdownService::ArtFor(ShowdownKeys key) const {
    auto* asset = _art.GetDynamicAsset(key);
    return asset ? *asset : AssetConfig();
}

Ref<ShowdownHomeCardModel> ShowdownService::GetHomeCardModel() const {
    auto card = Make<ShowdownHomeCardModel>();
    card->IsLive = IsEventActive();
    card->BottomLabel = GetDescriptionText();
    card->Logo = _art.InfoModel->LogoModel;
    // Without an event the card still has its text and logo, but no timer and no rewards.
    if (!_event) return card;
    card->Timer = _event->TimerModel;
    // The card advertises the rewards of the last round in the list.
    if (!_event->Rounds.empty()) card->Rewards = ParseShowdownRewards(_event->Rounds.back()->Rewards);
    return card;
}

Ref<ShowdownEventCardModel> ShowdownService::GetEventCardModel(int sort) const {
    auto card = Make<ShowdownEventCardModel>(GetHomeCardModel(), sort);
    card->ShowdownEventCardBackgroundGradient = ArtFor(ShowdownKeys::CarouselCardBg);
    card->ShowdownEventCardShadow = ArtFor(ShowdownKeys::CarouselCardDropShadowColor);
    card->ShowdownEventCardChin = ArtFor(ShowdownKeys::CarouselCardChin);
    card->ShowdownEventCardLobbyBackgroundColor = ArtFor(ShowdownKeys::HomeLobbyBackgroundColor);
    card->Banner = _art.InfoModel->BannerModel;
    // One chest that can contain masters currency is enough.
    card->RewardsCanHaveMasterPoints =
        std::ranges::any_of(card->ShowdownHomeCardModel->Rewards, [](auto& reward) {
            return reward->IsChest() &&
                Service<ILexaroMastersService>()->HasPrizeBoxLexaroMasterCurrencyReward(reward->CommodityKey);
        });
    return card;
}

EventFeatureModel ShowdownService::GetEventFeatureModel() const {
    return {.Id = LobbyEventId::Showdown, .BadgeCategory = BADGE_CATEGORY};
}
Text ShowdownService::GetDescriptionText() const {
    return "EVENTS_LOBBY_SHOWDOWN_DESCRIPTION"_text.Localize();
}
bool ShowdownService::GetIsNew() const {
    return _event && Service<IIngameBadgesService>()->IsPending(BADGE_CATEGORY, Concat(_event->EventId));
}

Ref<EventConfigModel> ShowdownService::GetEventConfigModel() {
    auto model = Make<EventConfigModel>();
    model->TimerModel = _event->TimerModel;
    // Only the first reward of the first round is used. If there is none, the icon and the
    // category keep their defaults.
    if (auto* first = _event->Round(0); first && !first->Rewards.empty()) {
        const HarbixRewardModel reward(first->Rewards[0]->CommodityKey, first->Rewards[0]->Quantity);
        model->Reward = reward.GetIcon();
        model->RewardCategory = reward.Category();
    }
    return model;
}

// ---- The lobby ----

void ShowdownService::OpenEventLobby(ShowdownEntrance entrance) {
    if (auto config = CreateEventLobbyPopupConfig(entrance)) Service<IPopupsService>()->OpenPopup(config);
}

// Returns null during a tournament and when no event is active. In the second case it also asks
// for a new overview, so a later attempt may succeed.
Ref<PopupConfig> ShowdownService::CreateEventLobbyPopupConfig(ShowdownEntrance entrance) {
    if (IsPlaying()) return nullptr;
    if (!IsEventActive()) {
        RefreshOverview();
        return nullptr;
    }
    ShowdownAnalytics::EnterLobbyFrom(entrance);
    // From here on GetIsNew returns false for this event, as the badge counts as seen once the
    // lobby is requested.
    Service<IIngameBadgesService>()->AddSeen(BADGE_CATEGORY, Concat(_event->EventId));
    return Make<ShowdownEventLobbyPopup::Config>(_lobby, Action<>(this, &ShowdownService::OnLobbyShown));
}

// At most one of three things follows: the first-time trigger, the message about the last
// tournament, or the usual trigger. If the first one fires, `_endingToShow` is untouched and the
// message waits for the next visit.
void ShowdownService::OnLobbyShown() {
    if (Service<ITriggerService>()->CheckTrigger(Triggers::ShowdownLobbyFtue)) return;
    if (!TryShowEnding()) Service<ITriggerService>()->CheckTrigger(Triggers::EnterShowdownLobby);
}

bool ShowdownService::TryShowEnding() {
    // The ending is reset as it is read, so the player sees its message once.
    const Ending ending = std::exchange(_endingToShow, Ending::Regular);
    if (ending == Ending::Refused) ShowLadderFailure(nullptr);
    if (ending == Ending::Kicked) {
        Service<IPopupsService>()->OpenPopup(ShowdownDisconnectionPopup::Config::KickedFromTournament());
    }
    return ending != Ending::Regular;
}

// ---- Tournaments ----

bool ShowdownService::IsRoundRunning() const {
    if (!IsPlaying()) return false;
    const GameplayStates state = _tournament->Model->CurrentState;
    // The presentation of the goal counts as part of the round.
    return state == GameplayStates::GOAL_PRESENTATION || state == GameplayStates::PLAYING;
}

// Removes all popups, and opens the next one, if there is one.
static void ChangeScreen(Ref<PopupConfig> config, Answer<PopupContent*> onOpened = nullptr) {
    Service<IPopupsService>()->DestroyAllPopups();
    if (config) Service<IPopupsService>()->OpenPopup(config, /*forceNew=*/true, std::move(onOpened));
}

void ShowdownService::StartTournament(Ref<LineItemAdjustmentDto> entryCost) {
    // The event may have been cleared before the lobby calls this. Then the popups are closed and
    // no tournament begins.
    if (!_event) return ChangeScreen(nullptr);
    // Entering changes the player's data for the event, which the cached overview doesn't contain.
    _overview->SetDirty();
    _tournament = Make<ShowdownTournamentLobbyController>(_event, _lobby->Model->ShowdownSelectedLanguage,
        [this](Ending ending) { FinishShowdownTournament(ending); });
    _tournament->Model->LobbyLogo = _lobby->Model->LobbyLogo;
    // The game starts only after its screen has opened. If the screen can't be opened, the
    // tournament is quit as refused without StartGame, which is what receives the entry cost. The
    // callback holds its own reference to the tournament for that time.
    ChangeScreen(Make<ShowdownGameplayPopup::Config>(_tournament),
        [tournament = _tournament, entryCost](PopupContent* screen) {
            if (screen) {
                tournament->StartGame(entryCost);
            } else {
                tournament->QuitMatch(DisconnectionType::CRASH, Ending::Refused);
            }
        });
}

// Returns to the event's lobby, unless the player has already left the tournament's screen.
void ShowdownService::FinishShowdownTournament(Ending ending) {
    // Must be set before a lobby is opened below, because OnLobbyShown reads it.
    _endingToShow = ending;
    Service<IAssetService>()->UnloadAssetBundleCacheContext(ShowdownAssets);
    // Runs the postponed cleanup. It clears the event, so no lobby is created afterwards and the
    // popups are just closed.
    if (_isCleanupPending) EnabledStatusChange(false);
    if (_tournament->TournamentPopup) {
        const auto lobby = CreateEventLobbyPopupConfig(ShowdownEntrance::None);
        ChangeScreen(lobby);
        // If the event is over, there is no lobby that could tell the player later.
        if (!lobby) TryShowEnding();
    }
    // The tournament has changed the player's data, so a new overview is requested. After a
    // cleanup this does nothing.
    RefreshOverview();
}

}

#include "app/lobby/lobby_errands.h"

#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/navigation_service.h"
#include "app/lobby/the.h"
#include "app/startup/api/account_service.h"
#include "app/startup/api/config_settings_service.h"
#include "app/startup/deprecation_manager.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/user_local_database.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/reward_popups.h"
#include "metagame/api/reward_service.h"
#include "metagame/api/trigger_service.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/express_service.h"
#include "modes/api/leagues_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/streamline_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"
#include "sdk/analytics/api/event_data_service.h"
#include "social/api/contacts.h"
#include "social/api/game_rooms_service.h"
#include "social/api/inbox_service.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

static void TellOfRefunds() {
    The<IGameDataService>()->ProcessRefunds([](const Ref<RefundDTO>& refund) {
        if (refund) The<IPopupsService>()->OpenPopup(RewardPopups::Refund(refund));
    });
}

static constexpr const char* LAST_LOBBY_FTUE_DATE_KEY = "last-lobby-ftue-date";

static bool IsLeagueOver() { return The<ILeaguesService>()->State() == LeagueState::OVER; }  // its results come first

void LobbyErrands::Listen() {
    _gameListPoller.UpdateIfNeeded();  // the start has just fetched everything: their first wait begins now
    _lobbyPoller.UpdateIfNeeded();
    _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto&) { Poll(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (e.IsPaused || !_scene.IsActiveAndEnabled()) return;
        Poll();
        The<IDeepLinkService>()->SetPaused(false);
        The<ITriggerService>()->CheckTrigger("ON_APP_RESUME_HOME_LOBBY");
    });
    _connections += DomainEvents::RegisterDomainEventHandler<StreamlineStartingPopupsClosedEvent>([this](auto&) {
        CheckInASecond([this] { CheckLobbyTriggers(); });
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& e) {
        if (!_waitingOnLeagues || !e.Popups.empty() || The<ITriggerService>()->FtueRunning()) return;
        if (The<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME) TellOfRefunds();
    });
}

// ---- News ----

void LobbyErrands::Poll() {
    if (_firstLoad || !NetworkHealthHelper::IsInternetReachable()) return;
    _gameListPoller.UpdateIfNeeded();
    _lobbyPoller.UpdateIfNeeded();
}

void LobbyErrands::OnHomeShown() {
    if (!std::exchange(_firstLoad, false) && NetworkHealthHelper::IsInternetReachable()) _gameListPoller.UpdateIfNeeded();
}

void LobbyErrands::RefreshGames() {
    if (_firstLoad) return;
    The<IGameDataService>()->Refresh();
    The<NetworkService>()->Flush();
}

void LobbyErrands::RefreshEverythingElse() {
    if (_firstLoad) return;
    The<IAssetService>()->RefreshManifest([self = Weak(this)] {
        if (!self) return;
        The<IConfigSettingsService>()->RefreshSettings([self] {
            if (self) self->OnSettingsRefreshed();
        }, NetworkRequestPriority::High, true);
    }, NetworkRequestPriority::High);
}

void LobbyErrands::OnSettingsRefreshed() {
    using enum NetworkRequestPriority;
    The<IBotService>()->Refresh(nullptr, Low);
    The<ITriggerService>()->PollForUpdates();
    The<IRewardService>()->UpdateHeader();
    The<DeprecationManager>()->Refresh();
    The<ISocialPlayerService>()->UpdateSuggestedOnlinePlayers();
    The<IHarbixCommodityService>()->RefreshFromServer();
    The<IMetagameObjectService>()->UpdateManifest(nullptr, Low);
    The<IFacebookService>()->LoadFriends();
    The<NetworkService>()->Flush();
    The<IEventDataService>()->ServerPush();
    The<UserLocalDatabase>()->PruneEventOccurrences();
}

// ---- Arriving ----

void LobbyErrands::OnArrived(NavigationViews view) {
    if (The<IPopupsService>()->IsPopupOpen()) return The<IDeepLinkService>()->SetPaused(false);
    if (view == NavigationViews::LOBBY_STORE) The<ITriggerService>()->CheckTrigger("ENTER_SHOP_LOBBY");
    if (view != NavigationViews::LOBBY_HOME) return The<IDeepLinkService>()->SetPaused(false);  // the footer's tabs are links
    if (CheckLobbyTriggers()) return;
    CheckInASecond([] {
        if (!IsLeagueOver() && !The<IPopupsService>()->IsPopupOpen()) The<ITriggerService>()->CheckTrigger("ENTER_LOBBY_POPUP_SHOW");
    });
}

void LobbyErrands::CheckInASecond(Function<void()> check) {
    _delayedCheck.Stop();
    if (_scene.IsActiveAndEnabled()) _delayedCheck = _scene.After(1, std::move(check));
}

// A level that was reached in a match is enough for one arrival: the rest comes with the next. True when there is one.
bool LobbyErrands::CheckLobbyTriggers() {
    auto links = The<IDeepLinkService>();
    bool linkWaits = links->HasPending();
    links->SetPaused(false);
    if (linkWaits) return false;
    return The<ILevelUpService>()->ShowLevelup([self = Weak(this)](LevelUpResult result) {
        const bool isHome = The<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
        if (self && isHome && result == LevelUpResult::NOLEVEL) self->CheckFirstTimeSteps();
    });
}

void LobbyErrands::CheckFirstTimeSteps() {
    _waitingOnLeagues = IsLeagueOver();
    if (_waitingOnLeagues) return;

    bool shown = CanShowLobbyFtues() && ShowFirstTimeSteps();
    _hasArrived = true;
    if (shown) PlayerPrefsProxy::PutDateTime(LAST_LOBBY_FTUE_DATE_KEY, Clock::Instance()->ServerTime());
    if (!The<ICollectionsService>()->ShouldRunFtue() && The<IMultiplayerService>()->IsMultiplayerVisible()) {
        The<ITriggerService>()->CheckTrigger("MULTIPLAYER_ENTER_HOME_LOBBY_REPLAY_DYNCON");
    }
    if (The<ITriggerService>()->FtueRunning()) Preload();
    else if (!shown) TellOfRefunds();
}

// Who has been away for long is not told everything at once.
bool LobbyErrands::CanShowLobbyFtues() const {
    if (The<IAccountService>()->IsSolvingAccountConflict()) return false;
    if (!The<ILexaroProfileService>()->Self()->IsRecentlyReengaged || !PlayerPrefsProxy::HasKey(LAST_LOBBY_FTUE_DATE_KEY)) return true;
    double hours = The<IConfigSettingsService>()->GetSetting("reactivated-user-home-lobby-ftue-cooldown", 1.0);
    return (Clock::Instance()->ServerTime() - PlayerPrefsProxy::GetDateTime(LAST_LOBBY_FTUE_DATE_KEY, {})).TotalHours() >= hours;
}

bool LobbyErrands::ShowFirstTimeSteps() {
    auto popups = The<IPopupsService>();
    bool chest = The<IDailyPointChestService>()->IsReadyToCollect() && !popups->IsPopupOpen() && !popups->IsLoadingAnyPopup();
    bool puzzle = The<IDailyPuzzleService>()->IsReadyAndEnabled() && !The<IHomeLobbyService>()->IsEnabled() &&
                  The<IDynamicEventPromoService>()->GetEventPromos("EVENT_ALERT_SPOT_RIGHT").empty();
    std::pair<const char*, bool> all[] = {
        {"ENTER_HOME_LOBBY", true},
        {"ENTER_LOBBY", !_hasArrived},
        {"DAILY_CHEST", chest},
        {"TOURNAMENT_END", !chest && The<IInboxService>()->HasArenaItem()},
        {"RETURN_TO_LOBBY", _hasArrived},
        {"LOBBY_EXPRESS", The<ILexaroExpressService>()->FeatureEnabled() && !The<IGameRoomsService>()->IsConfigEnabled()},
        {"DAILY_PUZZLE_LOBBY", puzzle},
    };
    std::vector<Text> triggers;
    for (auto [trigger, applies] : all) {
        if (applies) triggers.push_back(trigger);
    }
    return The<ITriggerService>()->CheckTriggers(triggers) || The<IRewardedInvitesService>()->TryShowFtue();
}

// The players whom a first-time step is going to offer.
void LobbyErrands::Preload() {
    auto ask = [](FriendFilters filter, FriendTraits traits, ExpirationCacheType expiration) {
        FriendsQuery query({}, 20, filter, traits, expiration);
        query.Request->Locale = The<ILexaroProfileService>()->PrimaryLanguage();
        The<ISocialPlayerService>()->Get(query, nullptr);
    };
    ask(FriendFilters::RECOMMENDED, The<ILexaroExpressService>()->ModifyTraits(FriendTraits::ONLINE), ExpirationCacheType::SHORT_EXPIRATION);
    ask(FriendFilters::RECOMMENDED, FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION);
    ask(FriendFilters::RECENT_OPPONENTS, FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION);
}

}

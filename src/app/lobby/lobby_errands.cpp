#include "app/lobby/lobby_errands.h"

#include "app/startup/api/config_settings_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/reward_service.h"
#include "metagame/api/trigger_service.h"
#include "modes/api/express_service.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

static constexpr const char* LAST_LOBBY_FTUE_DATE_KEY = "last-lobby-ftue-date";

template <class T>
static Ref<T> The() { return CommonServiceFactory::GetService<T>(); }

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
    The<IConfigSettingsService>()->RefreshSettings([self = Weak(this)] {
        if (!self) return;
        The<IBotService>()->Refresh(nullptr, NetworkRequestPriority::Low);
        The<IRewardService>()->UpdateHeader();
        The<ISocialPlayerService>()->UpdateSuggestedOnlinePlayers();
        The<NetworkService>()->Flush();
    }, NetworkRequestPriority::High, true);
}

// ---- Arriving ----

void LobbyErrands::OnArrived(NavigationViews view) {
    if (The<IPopupsService>()->IsPopupOpen()) return The<IDeepLinkService>()->SetPaused(false);
    if (view == NavigationViews::LOBBY_STORE) The<ITriggerService>()->CheckTrigger("ENTER_SHOP_LOBBY");
    if (view != NavigationViews::LOBBY_HOME) return;
    CheckLobbyTriggers();
    CheckInASecond([] {
        if (!The<IPopupsService>()->IsPopupOpen()) The<ITriggerService>()->CheckTrigger("ENTER_LOBBY_POPUP_SHOW");
    });
}

void LobbyErrands::CheckInASecond(Function<void()> check) {
    _delayedCheck.Stop();
    if (_scene.IsActiveAndEnabled()) _delayedCheck = _scene.After(1, std::move(check));
}

void LobbyErrands::CheckLobbyTriggers() {
    auto links = The<IDeepLinkService>();
    bool linkWaits = links->HasPending();
    links->SetPaused(false);
    if (linkWaits) return;
    The<ILevelUpService>()->CheckLevelup();

    bool shown = CanShowLobbyFtues() && ShowFirstTimeSteps();
    _hasArrived = true;
    if (shown) PlayerPrefsProxy::PutDateTime(LAST_LOBBY_FTUE_DATE_KEY, Clock::Instance()->ServerTime());
    if (The<ITriggerService>()->FtueRunning()) Preload();
    else if (!shown) The<IGameDataService>()->ProcessRefunds(nullptr);
}

// Who has been away for long is not told everything at once.
bool LobbyErrands::CanShowLobbyFtues() const {
    if (!The<ILexaroProfileService>()->Self()->IsRecentlyReengaged || !PlayerPrefsProxy::HasKey(LAST_LOBBY_FTUE_DATE_KEY)) return true;
    double hours = The<IConfigSettingsService>()->GetSetting("reactivated-user-home-lobby-ftue-cooldown", 1.0);
    return (Clock::Instance()->ServerTime() - PlayerPrefsProxy::GetDateTime(LAST_LOBBY_FTUE_DATE_KEY, {})).TotalHours() >= hours;
}

bool LobbyErrands::ShowFirstTimeSteps() {
    std::vector<Text> triggers{"ENTER_HOME_LOBBY", _hasArrived ? "RETURN_TO_LOBBY" : "ENTER_LOBBY"};
    if (The<ILexaroExpressService>()->FeatureEnabled()) triggers.push_back("LOBBY_EXPRESS");
    return The<ITriggerService>()->CheckTriggers(triggers);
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

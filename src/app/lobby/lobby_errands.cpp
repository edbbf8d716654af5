#include "app/lobby/lobby_errands.h"

#include "app/api/triggers.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/records/settings.h"
#include "app/popups/api/interruptions.h"
#include "app/startup/deprecation_manager.h"
#include "engine/player_attention.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/user_local_database.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "metagame/api/records/vanity.h"
#include "metagame/api/reward_popups.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/daily_puzzle_service.h"
#include "modes/api/express_service.h"
#include "modes/api/leagues_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "sdk/analytics/api/event_data_service.h"
#include "sdk/config/api/config_settings_service.h"
#include "social/api/contacts.h"
#include "social/api/game_rooms_service.h"
#include "social/api/inbox_service.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

static void ShowRefunds() {
    Service<IGameDataService>()->ProcessRefunds([](const Ref<RefundDTO>& refund) {
        if (refund) Service<IPopupsService>()->OpenPopup(RewardPopups::Refund(refund));
    });
}

static constexpr const char* LAST_LOBBY_FTUE_DATE_KEY = "last-lobby-ftue-date";

// If so, the player must see the league's results before anything else.
static bool IsLeagueOver() {
    return Service<ILeaguesService>()->State() == LeagueState::OVER;
}

void LobbyErrands::Start() {
    // The start has just fetched everything. Before the first load this fetches nothing, but the pollers'
    // cooldowns begin.
    _gameListPoller.UpdateIfNeeded();
    _lobbyPoller.UpdateIfNeeded();
    _connections +=
        DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto&) { FetchNews(); });
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (e.IsPaused || !_scene.IsActiveAndEnabled()) return;
        FetchNews();
        Service<IDeepLinkService>()->SetPaused(false);
        Service<ITriggerService>()->CheckTrigger(Triggers::OnAppResumeHomeLobby);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<StreamlineStartingPopupsClosedEvent>(
        [this](auto&) { RunWhenIdle([this] { CheckLobbyTriggers(); }); });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& e) {
        if (!e.Popups.empty() ||
            Service<INavigationService>()->Current()->View != NavigationViews::LOBBY_HOME) {
            return;
        }
        if (_isWelcomeDue) {
            RunWhenIdle([this] { OnArrived(NavigationViews::LOBBY_HOME); });
        } else if (_isWaitingForLeagues && !Service<ITriggerService>()->FtueRunning()) {
            ShowRefunds();
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<QuestEvent>([this](auto&) { ShowQuest(); });
}

// ---- News ----

void LobbyErrands::FetchNews() {
    if (_isFirstLoad || !NetworkHealthHelper::IsInternetReachable()) return;
    _gameListPoller.UpdateIfNeeded();
    _lobbyPoller.UpdateIfNeeded();
}

void LobbyErrands::OnHomeShown() {
    const bool wasFirstLoad = std::exchange(_isFirstLoad, false);
    if (!wasFirstLoad && NetworkHealthHelper::IsInternetReachable()) _gameListPoller.UpdateIfNeeded();
}

void LobbyErrands::RefreshGames() {
    if (_isFirstLoad) return;
    Service<IGameDataService>()->Refresh();
    Service<NetworkService>()->Flush();
}

void LobbyErrands::RefreshEverythingElse() {
    if (_isFirstLoad) return;
    Service<IAssetService>()->RefreshManifest(
        [self = Weak(this)] {
            if (!self) return;
            Service<IConfigSettingsService>()->RefreshSettings(
                [self] {
                    if (self) self->OnSettingsRefreshed();
                },
                NetworkRequestPriority::High, true);
        },
        NetworkRequestPriority::High);
}

void LobbyErrands::OnSettingsRefreshed() {
    using enum NetworkRequestPriority;
    Service<IBotService>()->Refresh(nullptr, Low);
    Service<ITriggerService>()->PollForUpdates();
    Service<IRewardService>()->UpdateHeader();
    Service<DeprecationManager>()->Refresh();
    Service<ISocialPlayerService>()->UpdateSuggestedOnlinePlayers();
    Service<IHarbixCommodityService>()->RefreshFromServer();
    Service<IMetagameObjectService>()->UpdateManifest(nullptr, Low);
    Service<IFacebookService>()->LoadFriends();
    Service<NetworkService>()->Flush();
    Service<IEventDataService>()->ServerPush();
    Service<UserLocalDatabase>()->PruneEventOccurrences();
}

// ---- Arriving ----

void LobbyErrands::OnArrived(NavigationViews view) {
    const bool isHome = view == NavigationViews::LOBBY_HOME;
    _isWelcomeDue = isHome && Service<IPopupsService>()->IsPopupOpen();
    Service<IDeepLinkService> links;
    _isLinkPending = links->HasPending();
    if (view == NavigationViews::LOBBY_STORE && !Service<IPopupsService>()->IsPopupOpen()) {
        Service<ITriggerService>()->CheckTrigger(Triggers::EnterShopLobby);
    }
    links->SetPaused(false);  // the lobby's buttons need links, too
    if (isHome && !_isWelcomeDue) WelcomePlayer();
}

void LobbyErrands::WelcomePlayer() {
    // If this has waited for the levels, the player may have opened a page meanwhile.
    if (Service<IPopupsService>()->IsPopupOpen()) {
        _isWelcomeDue = true;
        return;
    }
    // A match is under way in which minutes count. Everything below can wait for the next arrival.
    if (Service<IBlitzService>()->IsFastClockRunning()) return;
    // The program's start doesn't wait for the server to say which levels the player has claimed. Without
    // that, a new level would be overlooked.
    constexpr int maxLevelTries = 10;
    const bool areLevelsMissing =
        !Service<ILevelUpService>()->CheckLevelup() && NetworkHealthHelper::IsInternetReachable();
    if (areLevelsMissing && _levelTries < maxLevelTries) {
        ++_levelTries;
        return RunWhenIdle([this] { WelcomePlayer(); });
    }
    if (CheckLobbyTriggers()) return;
    RunWhenIdle([] {
        if (!IsLeagueOver() && !Service<IPopupsService>()->IsPopupOpen()) {
            Service<ITriggerService>()->CheckTrigger(Triggers::EnterLobbyPopupShow);
        }
    });
}

static bool IsAtHome() {
    return Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
}

// Calls `check` when the player hasn't touched mouse or keyboard for a second, unless the player has left.
static Routine CallWhenIdle(Function<void()> check) {
    co_await Seconds(1);
    co_await Until([] { return SecondsSinceInput() >= 1; });
    if (IsAtHome()) check();
}

void LobbyErrands::RunWhenIdle(Function<void()> check) {
    _delayedCheck.Stop();
    if (_scene.IsActiveAndEnabled()) _delayedCheck = _scene.Start(CallWhenIdle(std::move(check)));
}

// Shows the levels that the player has reached, and returns true if there are any. For this arrival that is
// enough: only the tutorial about the home lobby follows, and the rest waits for the next arrival. Just after
// the program's start the player sees the home lobby first. A level of the last session then comes at the
// next arrival. Several levels don't wait for it: they are left by players who go from match to match, and
// then close the window. Because these players seldom come home, the rest follows at once.
bool LobbyErrands::CheckLobbyTriggers() {
    if (std::exchange(_isLinkPending, false)) return false;
    Service<ILevelUpService> levels;
    const bool hasJustStarted =
        !_hasBeenHome && Service<INavigationService>()->PreviousScene() != NavigationRoute::GAME;
    if (hasJustStarted && levels->CountUnclaimedLevels() < 2) {
        ShowStepsOrNews();
        return false;
    }
    if (std::exchange(_isShowingLevels, true)) return true;
    return levels->ShowLevelup([self = Weak(this), hasJustStarted](LevelUpResult result) {
        if (self) self->_isShowingLevels = false;
        if (!self || !IsAtHome() || result == LevelUpResult::SUCCESS_NAVIGATE) return;
        if (result == LevelUpResult::NOLEVEL || hasJustStarted) return self->ShowStepsOrNews();
        Service<ITriggerService>()->CheckTrigger(
            FtueSequences::LOBBY_FIRST, /*callback=*/nullptr, /*allowDynamic=*/false);
    });
}

void LobbyErrands::ShowStepsOrNews() {
    _isWaitingForLeagues = IsLeagueOver();
    if (_isWaitingForLeagues) return;

    bool hasShownStep = CanShowLobbyFtues() && ShowFirstTimeSteps();
    _hasBeenHome = true;
    if (hasShownStep) {
        PlayerPrefsProxy::PutDateTime(LAST_LOBBY_FTUE_DATE_KEY, Clock::Instance()->ServerTime());
    }
    if (!Service<ICollectionsService>()->ShouldRunFtue() &&
        Service<IMultiplayerService>()->IsMultiplayerVisible()) {
        Service<ITriggerService>()->CheckTrigger(Triggers::MultiplayerEnterHomeLobbyReplayDyncon);
    }
    if (Service<ITriggerService>()->FtueRunning()) {
        PreloadOpponents();
    } else if (!hasShownStep) {
        ShowRefunds();
        ShowQuest();
        Service<ICollectionsService>()->OfferFirstPack();
    }
}

// Opens the popup of a quest that is complete or has run out. If nothing else is going on, it opens at once:
// a quest that has run out is about to be extended, and then there is nothing to show.
void LobbyErrands::ShowQuest() {
    auto show = [] { Service<IQuestService>()->ShowPopup(nullptr); };
    _quest.StopAll();
    if (IsAtHome() && MayInterruptPlayer()) {
        show();
    } else {
        _quest.Start(OnceQuietAtHome(show));
    }
}

// A player who comes back after a long time gets first-time steps only at intervals, not all at once.
bool LobbyErrands::CanShowLobbyFtues() const {
    if (Service<IAccountService>()->IsSolvingAccountConflict()) return false;
    if (!Service<ILexaroProfileService>()->Self()->IsRecentlyReengaged ||
        !PlayerPrefsProxy::HasKey(LAST_LOBBY_FTUE_DATE_KEY)) {
        return true;
    }
    double cooldownHours = Settings::ReactivatedUserHomeLobbyFtueCooldown();
    const TimeSpan sinceLastStep =
        Clock::Instance()->ServerTime() - PlayerPrefsProxy::GetDateTime(LAST_LOBBY_FTUE_DATE_KEY, {});
    return sinceLastStep.TotalHours() >= cooldownHours;
}

static bool IsOneStepAway(const Ref<QuestModel>& quest) {
    return quest && !quest->HasExpired() && quest->ProgressModel->ProgressGoal > 1 &&
        quest->ProgressModel->Progress == quest->ProgressModel->ProgressGoal - 1;
}

bool LobbyErrands::ShowFirstTimeSteps() {
    using enum FtueSequences;
    Service<IPopupsService> popups;
    // A player who has just started the program and has a match running should go on with that first.
    const bool isFree = _hasBeenHome || !Service<IGameDataService>()->HasAnyActivePvPGame();
    bool isChestReady = Service<IDailyPointChestService>()->IsReadyToCollect() && !popups->IsPopupOpen() &&
        !popups->IsLoadingAnyPopup();
    bool isPuzzleReady = Service<IDailyPuzzleService>()->IsReadyAndEnabled() &&
        !Service<IHomeLobbyService>()->IsEnabled() &&
        Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventAlertSpotRight).empty();
    // Each step, and whether it may be shown now
    std::pair<Text, bool> steps[] = {
        {Triggers::EnterHomeLobby, true},
        {Triggers::EnterLobby, !_hasBeenHome},
        {EnumName(DAILY_CHEST), isFree && isChestReady},
        {Triggers::QuestOneAway, isFree && IsOneStepAway(Service<IQuestService>()->GetQuest())},
        {EnumName(TOURNAMENT_END), isFree && !isChestReady && Service<IInboxService>()->HasArenaItem()},
        {Triggers::ReturnToLobby, _hasBeenHome},
        {EnumName(LOBBY_EXPRESS),
            isFree && Service<ILexaroExpressService>()->FeatureEnabled() &&
                !Service<IGameRoomsService>()->IsConfigEnabled()},
        {EnumName(DAILY_PUZZLE_LOBBY), isFree && isPuzzleReady},
    };
    std::vector<Text> triggers;
    for (auto& [trigger, applies] : steps) {
        if (applies) triggers.push_back(trigger);
    }
    return Service<ITriggerService>()->CheckTriggers(triggers) ||
        (isFree && Service<IRewardedInvitesService>()->TryShowFtue());
}

// Loads the players whom the running tutorial is about to offer as opponents.
void LobbyErrands::PreloadOpponents() {
    auto loadPlayers = [](FriendFilters filter, FriendTraits traits, ExpirationCacheType expiration) {
        constexpr int maxPlayers = 20;
        FriendsQuery query({}, maxPlayers, filter, traits, expiration);
        query.Request->Locale = Service<ILexaroProfileService>()->PrimaryLanguage();
        Service<ISocialPlayerService>()->Get(query, nullptr);
    };
    loadPlayers(FriendFilters::RECOMMENDED,
        Service<ILexaroExpressService>()->ModifyTraits(FriendTraits::ONLINE),
        ExpirationCacheType::SHORT_EXPIRATION);
    loadPlayers(FriendFilters::RECOMMENDED, FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION);
    loadPlayers(FriendFilters::RECENT_OPPONENTS, FriendTraits::NONE, ExpirationCacheType::LONG_EXPIRATION);
}

}

/*
 * Keeps the list of opponents who are online and, in the home lobby, points the player to one
 * whose game waits for the player's move. Lobby events lead to CheckOpponents, which asks through
 * LivePresence. The answers go through the player service to SetOnlinePlayers, which sorts and
 * stores them and schedules NotifyPlayer. The time of the last notification is kept in the player
 * prefs.
 */
#include "modes/live/online_opponents.h"

#include "app/popups/api/interruptions.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/place_gone_event.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "modes/live/live_toast.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

static constexpr auto LastShownKey = "livepvp-opponent-online-notification-last-shown";

static constexpr double SecondsBetweenChecks = 30;

static bool IsInHomeLobby() {
    return Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
}

OnlineOpponents::OnlineOpponents(LiveMatches& live) : _live(live) {
    _connections += DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& event) {
        if (event.View == NavigationViews::LOBBY_HOME) CheckOpponents();
    });
    // After a match, the board is only closed now. While it is open, the opponents aren't asked.
    _connections += DomainEvents::RegisterDomainEventHandler<PlaceGoneEvent>([this](auto&) {
        if (IsInHomeLobby()) CheckOpponents();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& event) {
        if (event.Popups.empty() && IsInHomeLobby()) CheckOpponents();
    });
    // After a live match, the player isn't told about online opponents for a while.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LivePVPIsConnectedChangedEvent>([](auto& change) {
            if (!change.IsConnected) {
                // Written as if a notification had been shown, so the usual frequency setting
                // decides how long the quiet lasts.
                PlayerPrefsProxy::PutDateTime(LastShownKey, Clock::Instance()->DeviceTime());
            }
        });
}

std::vector<int> OnlineOpponents::UserIds() const {
    std::vector<int> ids;
    for (auto& player : _onlinePlayers) ids.push_back(player->UserId);
    return ids;
}

// ---- Asking the opponents ----

void OnlineOpponents::CheckOpponents() {
    // The empty list also stops a notification that is still waiting.
    if (!LiveMatches::IsUnlocked()) return SetOnlinePlayers({});
    std::vector<int> opponents;
    for (auto& game : Service<IGameDataService>()->Games()) {
        if (!IsGameLivePVPEligible(game)) continue;
        const int opponent = OpponentOf(*game);
        // An opponent in several games is asked only once.
        if (!std::ranges::count(opponents, opponent)) opponents.push_back(opponent);
    }
    if (opponents.empty()) return SetOnlinePlayers({});
    // LivePresence holds one pair of callbacks, so a request from here would replace one that is
    // still open. The known list stays as it is.
    if (_live.Search.IsSearching() || _live.Session.Board()) return;
    if (_checkPause) {
        _isCheckDue = true;
        // A popup may have held back the notification, so this tries again with the known players.
        SetOnlinePlayers(_onlinePlayers);
        return;
    }
    // Limits the questions to one round in 30 seconds. If a check at 0 seconds is followed by one
    // at 10, the second only sets _isCheckDue, and the opponents are asked at 30 if the player is
    // still in the home lobby.
    _checkPause = TickerTimeout(SecondsBetweenChecks, [this] {
        const bool isDue = std::exchange(_isCheckDue, false);
        if (isDue && IsInHomeLobby()) CheckOpponents();
    });
    // Must come before RequestStatus, which waits only for players who are being watched.
    _live.Model.WatchPlayers(opponents);
    auto onAnswered = [this] {
        std::vector<int> onlineIds;
        for (auto& [user, presence] : _live.Model.Players) {
            if (presence.IsOnline()) onlineIds.push_back(user);
        }
        Service<ILexaroPlayerService>()->GetPlayers(onlineIds, [self = Weak(this)](auto players) {
            if (self) self->SetOnlinePlayers(std::move(players));
        });
    };
    // The same callback serves both outcomes, because some opponents may have answered before the
    // timeout.
    _live.Presence.RequestStatus(opponents, onAnswered, onAnswered);
}

void OnlineOpponents::SetOnlinePlayers(std::vector<Ref<LexaroPlayerModel>> players) {
    std::erase_if(players, [](auto& player) { return player->HasBlockedMe; });
    // Compares the three flags in turn, true first: an address book friend comes before a player
    // who is both an FB friend and a favorite. Players with equal flags keep their order.
    std::ranges::stable_sort(players, std::greater(), [](auto& player) {
        return std::tuple(player->IsAddressBookFriend(), player->IsFBFriend(), player->IsFavorite());
    });
    const auto previousIds = UserIds();
    _onlinePlayers = std::move(players);
    // A change of order alone raises the event too.
    if (UserIds() != previousIds) LivePVPOnOnlineUsersUpdatedEvent::Raise();
    // Drops the notification scheduled for the former list, so that two never wait at once.
    _notification.StopAll();
    if (!_onlinePlayers.empty()) _notification.Start(OnceQuietAtHome([this] { NotifyPlayer(); }));
}

// ---- Telling the player ----

void OnlineOpponents::NotifyPlayer() {
    // The order matters, because the setting holds these values as numbers. A value other than 0
    // and 1 leads to a toast.
    enum { None, Popup, Toast };
    const int type = Settings::LivePvpOpponentOnlineNotificationType();
    const DateTime now = Clock::Instance()->DeviceTime();
    const DateTime lastShown = PlayerPrefsProxy::GetDateTime(LastShownKey, DateTime());
    if (type == None || _onlinePlayers.empty()) return;
    if (IsFresh(
            lastShown, TimeSpan::FromSeconds(Settings::LivePvpOpponentOnlineNotificationFrequency()), now)) {
        return;
    }

    auto [player, game] = FindWaitingOpponent();
    if (!game) return;
    // Stored only once an opponent is found, so a fruitless attempt doesn't start the quiet time.
    PlayerPrefsProxy::PutDateTime(LastShownKey, now);
    if (type == Popup) {
        return Service<IPopupsService>()->OpenPopup(Make<LivePVPOnlinePopupConfig>(player, game));
    }
    auto toast = Make<LivePVPToastModel>(player, game->GameId, LivePVPToastType::INVITE_ONLINENOW);
    // OnCancel stays empty, which makes _canReject false in the toast's view.
    toast->OnAccept = [game] { Service<INavigationService>()->NavigateToGame(game); };
    Service<IToastService>()->QueueToast(toast);
}

// Leaves out games in which the opponent is to move, because the player could only watch there.
std::pair<Ref<LexaroPlayerModel>, Ref<GameDetailDto>> OnlineOpponents::FindWaitingOpponent() const {
    auto& games = Service<IGameDataService>()->Games();
    // The list is sorted, so friends are preferred.
    for (auto& player : _onlinePlayers) {
        auto found = std::ranges::find_if(games, [&](auto& game) {
            return IsGameLivePVPEligible(game) && game->Player(player->UserId) &&
                game->CurrentPlayerId == OwnUserId();
        });
        if (found != games.end()) return {player, *found};
    }
    return {};
}

}

/*
 * Takes the player into a server session for the game on the board, and keeps the device's view of
 * sessions in line with the server's. EnterSession asks the opponents for their status; their
 * answer or silence decides whether a session is opened at once or after a question to the player.
 * The outcome comes back through OnSessionEntered or OnSessionNotEntered. The model's LOADING
 * state marks this time, and late status answers are dropped once it has ended. RefreshState and
 * OnState then sort out sessions and invitations that this device has missed.
 */
#include "modes/live/live_matches.h"

#include "app/games/game_records.h"
#include "app/startup/api/auth_service.h"
#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/game_service.h"
#include "match/core/player_data.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/streamline_service.h"
#include "modes/live/live_toast.h"
#include "platform/foundation/domain_events.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "platform/network/api/pusher_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

bool IsAgainstPerson(const Ref<GameDetailDto>& game) {
    return game && game->Players.size() == 2 && std::ranges::all_of(game->Players, [](auto& player) {
        return player->PlayerType == PlayerType::Human;
    });
}

// Needs a game with two players, which IsAgainstPerson guarantees. With the players 7 and 9,
// player 9 gets 7 (the first), and player 7 gets 9.
int OpponentOf(const GameDetailDto& game) {
    const int first = game.Players[0]->UserId;
    return first == OwnUserId() ? game.Players[1]->UserId : first;
}

// IsAgainstPerson has to come first, because it also rejects a null game, and the other checks
// dereference it.
bool IsGameLivePVPEligible(const Ref<GameDetailDto>& game) {
    return IsAgainstPerson(game) && GameModeExtensions::IsModern(game->GameMode) &&
        GetGameRoomId(*game).Null() && !game->IsGameOver();
}

LiveMatches::LiveMatches() {
    _commands = AddLiveCommands(*this);
    auto refreshAfter = [this]<class Event>(bool (*isOver)(const Event&)) {
        return DomainEvents::RegisterDomainEventHandler<Event>([this, isOver](const Event& event) {
            // The player may be in a live match on another device, so unknown sessions aren't left.
            if (isOver(event)) RefreshState(/*leavesUnknown=*/false);
        });
    };
    // The plus sign turns the lambda into a function pointer, from whose parameter `refreshAfter`
    // deduces the event type. A lambda itself wouldn't match that parameter.
    _connections += refreshAfter(+[](const AdsOverlayChangedEvent& event) { return !event.IsOpening; });
    _connections += refreshAfter(+[](const ApplicationPauseEvent& event) { return !event.IsPaused; });
    _connections += refreshAfter(+[](const NewsMissedEvent&) { return true; });
    _connections += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>(
        [this](auto&) { RefreshState(); });
}

// ---- Starting a session ----

void LiveMatches::EnterSession() {
    // Raised before anything is asked, so that popups opened from here on carry the new number.
    ++_attemptCount;
    Model.SetState(LivePVPState::LOADING);
    Presence.RequestStatus({}, [this] { OnOpponentsAnswered(); }, [this] { OnOpponentsSilent(); });
}

void LiveMatches::OnOpponentsAnswered() {
    using enum LivePVPStatus;
    // The player may have given up while the request was under way.
    if (!Model.Is(LivePVPState::LOADING)) return;
    // An empty context is ruled out first, since it would equal an empty game id or rematch id and
    // look like a match.
    const bool isOpponentAtGame = std::ranges::any_of(Model.Players, [&](auto& entry) {
        auto& player = entry.second;
        return (player.Value == PLAYING_LIVEPVP || player.Value == ADS) && !player.Context.Empty() &&
            (player.Context == Session.GameId() || player.Context == Session.RematchGameId);
    });
    // An opponent who plays live in another game is neither at this game nor in the list, so the
    // player is asked first. NONE is in the list: an opponent of unknown status doesn't hold up
    // the session.
    if (isOpponentAtGame || Search.IsSearching() || Model.IsAnyOpponent({NONE, AVAILABLE, READY})) {
        return Connection.OpenSession(/*useExtendedTime=*/isOpponentAtGame);
    }
    ShowInviteQuestion(
        LivePVPInfoType::OPPONENT_BUSY, [this] { Connection.OpenSession(/*useExtendedTime=*/true); });
}

void LiveMatches::OnOpponentsSilent() {
    if (!Model.Is(LivePVPState::LOADING)) return;
    // During a search no popup is shown, and the search itself deals with the silence.
    if (Search.IsSearching()) return Search.OnOpponentSilent();
    ShowInviteQuestion(IsNavigatingToBoard() ? LivePVPInfoType::OPPONENT_OFFLINE_FROM_TOAST_INVITE
                                             : LivePVPInfoType::OPPONENT_OFFLINE,
        [this] {
            // The opponents are asked a second time, because they may have come online while the
            // popup was open. If they stay silent, the session is opened all the same.
            Presence.RequestStatus(
                {}, [this] { OnOpponentsAnswered(); },
                [this] {
                    Connection.OpenSession(
                        /*useExtendedTime=*/true, Service<ILexaroGameService>()->OpponentsIds());
                });
        });
}

void LiveMatches::ShowInviteQuestion(LivePVPInfoType type, Action<> onConfirmed) {
    // The state alone isn't enough: if the player cancels attempt 1 and starts attempt 2, the
    // state is LOADING again, but a button of the first popup still carries 1 and does nothing.
    auto ifStillLoading = [this, attempt = _attemptCount](Action<> action) {
        return [self = Weak(this), attempt, action] {
            if (self && self->_attemptCount == attempt && self->Model.Is(LivePVPState::LOADING)) action();
        };
    };
    OpenPopup(type, {.ok = ifStillLoading(std::move(onConfirmed)), .cancel = ifStillLoading([this] {
                         AcceptedGameId = {};
                         Session.SetAvailable();
                         // Leaves the session of an accepted invitation, so that the opponent doesn't wait.
                         RefreshState();
                     })});
}

void LiveMatches::OnSessionEntered(const LivePVPOpenSessionResponse& answer) {
    // Cleared even if the answer comes too late, or IsNavigatingToBoard would stay true and keep
    // IsHidden from returning true.
    AcceptedGameId = {};
    if (!Model.Is(LivePVPState::LOADING)) return;
    // AlreadyOpen means that there is nobody to wait for, so the match starts, and no invitation
    // is counted.
    if (answer.Status == LivePVPSessionStatus::AlreadyOpen) return Session.Start(answer.SessionId);
    Session.WaitForOpponent(answer);
    Analytics.OnInviteSent();
}

void LiveMatches::OnSessionNotEntered() {
    AcceptedGameId = {};
    Session.SetAvailable();
    RefreshState();
}

bool LiveMatches::IsHidden() const {
    const bool isInMatch = Search.IsSearching() || Model.Is(LivePVPState::LOADING) || Model.IsWaiting() ||
        Model.IsConnected() || IsNavigatingToBoard();
    // A rematch can be under way while the state is none of those above, so it is checked
    // separately.
    const bool isRematchComing =
        Session.IsRematchComing() || Rematch.IsRequested() || Model.IsOpponentTryingRematch;
    const auto self = Service<ILexaroProfileService>()->Self();
    return !isInMatch && !isRematchComing && (self->PrivacyAppearOffline || self->RestrictLivePVPGames);
}

// ---- The state on the server ----

static constexpr auto UnlockedKey = "livepvp-feature-unlock";

bool LiveMatches::IsUnlocked() {
    return PlayerPrefsProxy::GetBool(PlayerKey(UnlockedKey)) &&
        !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
}
void LiveMatches::Unlock() {
    PlayerPrefsProxy::PutBool(PlayerKey(UnlockedKey), true);
}

void LiveMatches::RefreshState(bool leavesUnknown) {
    // Without an own user id there is nobody to ask for; the handler of
    // AuthenticationCompleteEvent makes the request after the login.
    if (OwnUserId()) Connection.RequestState(leavesUnknown);
}

// Unknown sessions are left so that the opponent doesn't wait for this player. While the player is entering a
// session, they are kept, because one of them may be that session.
void LiveMatches::OnState(const LivePVPStateResponse& state, bool leavesUnknown) {
    Invites.Reconcile(state.Invites);
    const bool mayLeave = leavesUnknown && !Model.Is(LivePVPState::LOADING);
    const bool isKnown = std::ranges::count(state.OpenSessions, Model.SessionId) > 0;
    for (auto& id : state.OpenSessions) {
        const bool isInvitation =
            std::ranges::any_of(state.Invites, [&](auto& invite) { return invite->SessionId == id; });
        // With the open sessions A, B and C, A in the model and an invitation for B, only C is
        // left. B must stay open, or the player could no longer accept.
        if (!mayLeave || id == Model.SessionId || isInvitation) continue;
        Connection.LeaveSession(id);
        Analytics.OnSessionEnded(LivePVPEndSessionContext::SESSION_INTERRUPTED, id);
        if (!Session.Board()) OfferToContinue();
    }
    // The server no longer lists the session that the model takes for connected, so its end was
    // missed here. This doesn't depend on `leavesUnknown`.
    if (Model.IsConnected() && !isKnown) Session.OnClosed(Model.SessionId, /*wasNotified=*/false);
}

// Called if the program has ended in the middle of a live match.
void LiveMatches::OfferToContinue() {
    const auto game = Service<IGameDataService>()->GetGameById(Session.GameId());
    // Also covers a game that wasn't found, and makes sure of the two players that OpponentOf
    // needs.
    if (!IsGameLivePVPEligible(game)) return;
    Service<ILexaroPlayerService>()->GetPlayer(
        OpponentOf(*game), [self = Weak(this), game](const Ref<LexaroPlayerModel>& player) {
            if (!self || !player) return;
            auto toast = Make<LivePVPToastModel>(player, game->GameId, LivePVPToastType::GO_ON);
            toast->OnCancel = [] {};
            toast->OnAccept = [self, game] {
                Service<INavigationService>()->NavigateToGame(
                    game, /*isRejoined=*/false, [self](bool opened) {
                        // Opening the board sets the state anew, and it may turn out that the game
                        // can't be played live now. EnterSession is called only from AVAILABLE.
                        if (self && opened && self->Model.Is(LivePVPState::AVAILABLE)) self->EnterSession();
                    });
            };
            Service<IToastService>()->QueueToast(toast);
        });
}

// ---- Popups ----

void LiveMatches::OpenPopup(LivePVPInfoType type, PopupActions actions) {
    // A blocked popup counts as a refusal, so that callers waiting for a choice still go on.
    if (BlockedPopups.HasFlag(type)) {
        if (actions.cancel) actions.cancel();
        return;
    }
    auto config = Make<LivePVPGenericInfoPopupConfig>(type);
    config->AcceptButtonAction = std::move(actions.ok);
    // `cancel` is copied here, not moved, because the close button and the callback below need it
    // too.
    config->RejectButtonAction = actions.cancel;
    config->CloseButtonAction = actions.close ? std::move(actions.close) : actions.cancel;
    if (auto opponent = Service<ILexaroGameService>()->Opponent()) {
        config->Opponent = Service<ILexaroPlayerService>()->GetPlayer(opponent->UserId);
    }
    config->Timer = std::move(actions.timer);
    config->DisableCloseFromBlackout = actions.mustChoose;
    // The callback gets null if no popup was opened. `cancel` may be empty, as in the overload
    // without actions, so it is tested before the call.
    Service<IPopupsService>()->OpenPopup(
        config, /*forceNew=*/true, [cancel = actions.cancel](PopupContent* popup) {
            if (!popup && cancel) cancel();
        });
}

}

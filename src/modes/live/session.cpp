#include "modes/live/session.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/hud/api/hint_service.h"
#include "match/board/api/board_events.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "modes/live/live_toast.h"
#include "modes/live/tile_previews.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/turn_actions.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

static constexpr auto LastGameKey = "last-game-id";

LiveSession::LiveSession(LiveMatches& live)
    : _live(live),
      _lastGameId(PlayerPrefsProxy::GetString(LastGameKey)),
      _leaveCondition([this] { return TryLeaveBoard(); }, ELeaveBoardPriority::MEDIUM) {
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [this](auto& change) { OnBoardState(change); });
    // If the game was created because the opponent is online, suggest playing it live. At first, the versus
    // screen covers the board.
    _connections += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([this](auto& event) {
        auto* board = _board ? _board->BoardModel() : nullptr;
        if (!event.Popups.empty() || !board || !_live.Model.Is(LivePVPState::AVAILABLE)) return;
        auto& rules = board->Rules();
        if (rules.Game->StartContext == StartContext::LiveOnlineNow && !rules.Classic->TurnCount()) {
            DomainEvents::Raise(HintCheckEvent{"HINT_IN_MATCH_OPPONENT_ONLINE", /*IgnoreConditions=*/true});
        }
    });
}

LiveSession::~LiveSession() = default;

bool LiveSession::IsMyTurn() const {
    return _board && _board->BoardModel() && _board->BoardModel()->IsMyTurn();
}
Text LiveSession::GameId() const {
    return _live.Model.GameId.Empty() ? _lastGameId : _live.Model.GameId;
}

// ---- The board ----

void LiveSession::OnBoardState(const LexaroBoardStateEvent& change) {
    const bool isOwnBoard = _board && change.BoardManager == _board.Get();
    if (change.IsLoadingFinished()) {
        OnOpenBoard(*change.BoardManager);
    } else if (change.IsUnloading() && isOwnBoard) {
        OnCloseBoard();
    } else if (change.State == BoardManagerStates::REMATCH && isOwnBoard &&
        (_live.Model.IsConnected() || _live.Rematch.IsRequested())) {
        _isRematchComing = true;
        RematchGameId = _live.Model.GameId;
    }
}

void LiveSession::OnOpenBoard(IBoardManager& board) {
    Service<ILexaroGameService> game;
    if (!_isRematchComing) RematchGameId = {};
    if (!IsGameLivePVPEligible(Service<ILexaroTurnService>()->GameDetailDto())) {
        _isRematchComing = false;
        return;
    }
    _board = Weak(&board);
    _lastGameId = board.BoardModel()->GameId();
    PlayerPrefsProxy::PutString(LastGameKey, _lastGameId);
    _live.Model.OnOpenBoard(_lastGameId);
    _live.Presence.OnOpenBoard(game->OpponentsIds());
    SetAvailable();
    _live.Blocks.OnOpenBoard();
    const bool isRematch = std::exchange(_isRematchComing, false);
    if (isRematch) return _live.EnterSession();

    // The player may have missed the invitation's toast on the way to the board. Show the invitation again.
    auto invite = _live.Invites.Find(_lastGameId);
    if (!invite || _live.IsNavigatingToBoard()) return;
    Service<IToastService>()->DismissToastsForRefId(_lastGameId);
    _live.Invites.Show(invite);
}

void LiveSession::OnCloseBoard() {
    if (_live.Model.IsConnected()) {
        Leave(_isRematchComing ? LivePVPEndSessionContext::REMATCH : LivePVPEndSessionContext::NONE,
            /*showAds=*/true);
    } else if (_live.Model.IsWaiting()) {
        Leave(LivePVPEndSessionContext::SELF_LEAVE, /*showAds=*/false);
    }
    _board = nullptr;
    // The player has left before the accepted live match has begun.
    if (_live.AcceptedGameId == _live.Model.GameId) _live.AcceptedGameId = {};
    _live.Rematch.OnCloseBoard();
    _live.Presence.OnCloseBoard();
    _live.Model.OnCloseBoard();
    _live.Blocks.OnCloseBoard();
    _live.Model.SetState(LivePVPState::DISABLED);
}

void LiveSession::SetAvailable() {
    _inviteExpiry.Stop();
    const bool isImpossible = !_board || _live.Blocks.IsCurrentGameBlocked();
    _live.Model.SetState(isImpossible ? LivePVPState::DISABLED : LivePVPState::AVAILABLE);
}

// ---- The invitation ----

void LiveSession::WaitForOpponent(const LivePVPOpenSessionResponse& invitation) {
    _live.Model.SetWaiting(invitation.SessionId, invitation.ExpirationTime);
    _inviteExpiry.Start(invitation.ExpirationTime);
}

void LiveSession::OnInviteExpired() {
    Leave(LivePVPEndSessionContext::SELF_LEAVE, /*showAds=*/false);
    _live.OpenPopup(LivePVPInfoType::OPPONENT_TIMEOUT);
}

void LiveSession::OnInviteAnswer(int playerId, const Text& gameId, bool isAccepted) {
    const bool isInviting = _live.Model.IsWaiting() || _live.Model.Is(LivePVPState::LOADING);
    if (!isInviting || gameId != GameId() || _live.Search.HasGivenUp(gameId)) return;
    if (isAccepted) {
        if (_live.Model.IsWaiting()) {
            Start(_live.Model.SessionId);
        } else {
            // The opponent's answer has come before the server's answer to OpenSession. Ask the server again:
            // it now knows that both players want to play live.
            _live.Connection.OpenSession(/*useExtendedTime=*/false);
        }
        return;
    }
    _live.Blocks.OnDeclined(playerId);
    Leave(LivePVPEndSessionContext::INVITE_DECLINED, /*showAds=*/false);
    _live.OpenPopup(LivePVPInfoType::OPPONENT_DECLINED);
}

// ---- While both players are connected ----

void LiveSession::Start(Guid sessionId) {
    if (!_board) return;
    const bool isRematch = !RematchGameId.Empty() || _live.Model.IsOpponentTryingRematch;
    _inviteExpiry.Stop();
    _live.Model.SetConnected(sessionId);
    _startTime = Clock::Instance()->ServerTime();
    _live.Model.SetIsMyTurn(IsMyTurn(), /*force=*/true);
    _live.Presence.OnSessionStarted();
    _sessionConnections = {};
    _sessionConnections += Clock::Instance()->SecondTicker.Connect([this] { UpdateClocks(); });
    _sessionConnections += Service<IDailyPointChestService>()->Model->OnChange([this] { CollectChest(); });
    if (!_live.Search.IsSearching()) {
        Service<IAdsService>()->ShowInterstitial(isRematch ? "game.livepvp.rematch" : "game.livepvp.before");
    }
    Service<ILexaroGameService>()->Boosts().UseCustomBoosts("LivePVPGameSessionBoost");
    if (Settings::LivePvpShowOpponentPlayPreview()) {
        _opponentTiles = std::make_unique<OpponentTiles>(_live, *_board);
        _ownTiles = std::make_unique<OwnTiles>(_live, *_board);
    }
    _live.Invites.AnswerAll(GameId(), /*isAccepted=*/true);
    _live.Analytics.OnSessionStarted();
    _live.Rematch.OnSessionStarted();
    LivePVPIsConnectedChangedEvent::Raise(true);
}

// Updates the clocks of both players. They are calculated from the dates of the moves, which both clients
// have. So both players see the same times, however long a move takes to arrive.
void LiveSession::UpdateClocks() {
    _live.Model.SetIsMyTurn(IsMyTurn(), /*force=*/false);
    double ownSeconds = 0, opponentSeconds = 0;
    DateTime turnStart = _startTime;
    auto addTime = [&](bool isOwn, DateTime until) {
        if (until <= turnStart) return;
        double& clock = isOwn ? ownSeconds : opponentSeconds;
        clock += (until - turnStart).TotalSeconds();
        turnStart = until;
    };
    if (auto* board = _board ? _board->BoardModel() : nullptr) {
        // If the opponent's move arrives while the chat covers the board, the opponent's clock runs on until
        // the board has shown the move. From then on, all the time since the move counts for the player. The
        // opponent's client has counted it like that from the beginning.
        auto& rules = board->Rules();
        auto& actions = rules.Classic->Actions;
        for (auto& action : actions) {
            // The action that ends the game isn't a turn. It has the id of the winner.
            if (action.Is<CompleteTurnActionBase>()) addTime(action->UserId == OwnUserId(), action->TurnDate);
        }
        const DateTime until =
            board->IsGameOver() ? actions.back()->TurnDate : Clock::Instance()->ServerTime();
        addTime(rules.Game->CurrentPlayerId == OwnUserId() && !board->HasTurnToShow(), until);
    }
    _live.Model.SetTimes(float(ownSeconds), float(opponentSeconds));
}

void LiveSession::CollectChest() {
    Service<IDailyPointChestService> chest;
    if (chest->IsReadyToCollect() && !chest->IsBusy()) chest->Collect(nullptr);
}

void LiveSession::OnTiles(int playerId, const LivePVPTilesDto& tiles) {
    if (tiles.GameId != GameId() || !_live.Model.IsConnected()) return;
    _live.Model.SetOpponentTiles(tiles.TilesIndexes, tiles.HighlightIndexes, tiles.UpdateTime);
    _live.Presence.OnTiles(playerId);
}

void LiveSession::OnTilesRequested() {
    if (_ownTiles) _ownTiles->OnTilesRequested();
}

// ---- The end of the live match ----

void LiveSession::Leave(LivePVPEndSessionContext reason, bool showAds) {
    const bool wasConnected = _live.Model.IsConnected();
    _live.Connection.LeaveSession(_live.Model.SessionId);
    // An invitation has a session, too, which ends if the opponent declines or doesn't answer.
    if (_live.Model.SessionId != Guid()) _live.Analytics.OnSessionEnded(reason);
    EndLocally();
    if (wasConnected) AfterSession(showAds);
}

void LiveSession::EndLocally() {
    const bool wasConnected = _live.Model.IsConnected();
    _sessionConnections = {};
    _ownTiles = nullptr;
    _opponentTiles = nullptr;
    SetAvailable();
    _live.Presence.OnSessionEnded();
    _live.Rematch.OnSessionLeft();
    _live.Model.ClearSession();
    if (!wasConnected) return;
    Service<ILexaroGameService>()->Boosts().UseStandardBoosts();
    LivePVPIsConnectedChangedEvent::Raise(false);
}

void LiveSession::AfterSession(bool showAds) {
    if (_live.Model.IsOpponentTryingRematch || _isRematchComing) return;
    if (showAds) Service<IAdsService>()->ShowInterstitial("game.livepvp.after");
}

void LiveSession::OnClosed(Guid sessionId, bool wasNotified) {
    if (!_live.Model.IsConnected() || sessionId != _live.Model.SessionId) return;
    _live.Analytics.OnSessionEnded(LivePVPEndSessionContext::OPPONENT_LEAVE);
    EndLocally();
    const bool isOver = !_board || _board->BoardModel()->IsGameOver();
    if (isOver) return AfterSession(/*showAds=*/true);
    Action<> showAd{[live = Weak(&_live)] {
        if (live) live->Session.AfterSession(/*showAds=*/true);
    }};
    _live.OpenPopup(wasNotified ? LivePVPInfoType::OPPONENT_LEFT : LivePVPInfoType::CONNECTION_LOST,
        {.ok = showAd, .close = showAd});
}

// ---- Leaving the board ----

bool LiveSession::TryLeaveBoard() {
    if (_isRematchComing) return true;
    switch (_live.Model.State) {
        case LivePVPState::SHORT_WAIT:
            _live.OpenPopup(LivePVPInfoType::WAIT_BEFORE_LEAVING,
                {.timer = Make<TimerModel>(_live.Model.InviteExpirationTime)});
            return false;
        case LivePVPState::LOADING: _live.OpenPopup(LivePVPInfoType::LOADING); return false;
        case LivePVPState::CONNECTED:
            if (_board->BoardModel()->IsGameOver()) {
                Leave(LivePVPEndSessionContext::SELF_LEAVE, /*showAds=*/true);
                return true;
            }
            // In this popup, the `cancel` button says "Leave".
            _live.OpenPopup(LivePVPInfoType::LEAVING_CONFIRMATION,
                {.cancel =
                        [live = Weak(&_live)] {
                            if (live) live->Session.LeaveSessionAndBoard();
                        },
                    .close = [] {},
                    .mustChoose = true});
            return false;
        // With LONG_WAITING, OnCloseBoard withdraws the invitation.
        default: return true;
    }
}

void LiveSession::LeaveSessionAndBoard() {
    Leave(LivePVPEndSessionContext::SELF_LEAVE, /*showAds=*/true);
    _leaveCondition.LaunchRetryLeaveBoard();
}

}

// The views of live matches on the match screen: the button that invites the opponent, and the header with
// the players' clocks and the opponent's status.
#include "engine/parts.h"
#include "framework/mvvm/observable_behaviour.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/api/board_events.h"
#include "match/hud/api/hint_service.h"
#include "match/core/board_model.h"
#include "match/core/player_data.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/player_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "modes/live/live_service.h"
#include "modes/live/register.h"

namespace Lexaro {
namespace {

enum class OpponentLiveState : int32_t {
    NONE,
    OPPONENT_APP_BACKGROUND,
    OPPONENT_THINKING,
    OPPONENT_WATCHING_AD,
    OPPONENT_TILES_LEFT,
    OPPONENT_INACTIVE,
};
// The names must repeat the enumerators above, so a new state has to be added in both places.
ENUM_NAMES(OpponentLiveState, NONE, OPPONENT_APP_BACKGROUND, OPPONENT_THINKING, OPPONENT_WATCHING_AD,
    OPPONENT_TILES_LEFT, OPPONENT_INACTIVE)

// Shows how much time each player has used in the live match. During the opponent's turn, a line in the place
// of the boosters says what the opponent is doing.
class LivePVPHeader final : public ObservableBehaviour {
    // Also the answer of TilesLeft when no board is open, which keeps the OPPONENT_TILES_LEFT line
    // hidden.
    static constexpr int RACK_SIZE = BoardLayout::RACK_TILE_MAX;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _playingLivePVP, _selfTime, _opponentTime, _opponentLiveState,
            _opponentTilesLeft, _opponentName, _opponentTileIcon, _isSelfWaiting, _isOpponentWaiting);
        ObservableBehaviour::Fields(binder);
    }
    void OnEnabled() override {
        ObservableBehaviour::OnEnabled();
        // Dropping the old connections first means that a second call can't leave two handlers for
        // the same event.
        _connections = {};
        _connections += DomainEvents::RegisterDomainEventHandler<LivePVPIsConnectedChangedEvent>(
            [this](auto&) { FollowSession(); });
        // The event only reports later changes, so a session that is already connected has to be
        // picked up here.
        FollowSession();
    }
    void OnDisabled() override {
        _connections = {};
        _sessionConnections = {};
        ObservableBehaviour::OnDisabled();
    }
    // Brings the whole header in line with the current session. It runs when the view is enabled
    // and whenever the connection changes, and it starts by dropping the handlers of the previous
    // session.
    void FollowSession() {
        _sessionConnections = {};
        auto* live = TheLiveMatches();
        _playingLivePVP.Set(live && live->Model.IsConnected());
        // Clears the line that a previous session may have left. The next turn or status change
        // fills it again.
        ShowOpponentState(OpponentLiveState::NONE);
        ShowTurn();
        // The methods below use TheLiveMatches() without a null check, so they may only run once a
        // connected session has been found. Without one, the old times and names stay in their
        // fields while _playingLivePVP is false.
        if (!_playingLivePVP) return;
        ShowTimes();
        ShowOpponentNameAndTile();
        // The header has no connection to the board, so ShowTurn also runs with the clocks. That
        // way it notices when a board opens or the game ends without a change of turn.
        _sessionConnections += live->Model.OnSessionTimesChanged.Connect([this] {
            ShowTimes();
            ShowTurn();
        });
        _sessionConnections += live->Model.OnTurnChanged.Connect([this] {
            ShowTurn();
            ShowOpponentStatus();
        });
        _sessionConnections +=
            live->Model.OnOpponentStatusChanged.Connect([this](int) { ShowOpponentStatus(); });
    }
    // During a running game exactly one of the two flags is true. Without a session or a board, or
    // after the game, both are false. The test of isPlaying comes first in each line because
    // TheLiveMatches() may be null otherwise, so _playingLivePVP must be set before this is
    // called.
    void ShowTurn() {
        auto* board = Service<ILexaroGameService>()->BoardModel();
        const bool isPlaying = _playingLivePVP && board && !board->IsGameOver();
        _isSelfWaiting.Set(isPlaying && !TheLiveMatches()->Model.IsMyTurn);
        _isOpponentWaiting.Set(isPlaying && TheLiveMatches()->Model.IsMyTurn);
    }
    // If the opponent's seat or profile can't be found, the name and tile shown so far are kept.
    void ShowOpponentNameAndTile() {
        const auto seat = Service<ILexaroGameService>()->Opponent();
        const auto opponent = seat ? Service<ILexaroPlayerService>()->GetPlayer(seat->UserId) : nullptr;
        if (!opponent) return;
        _opponentName.Set(opponent->DisplayName());
        const auto equippedTiles = opponent->GetEquipped("Tiles");
        const auto tileStyle = Service<IVanityService>()->GetTileModelOrDefault(
            equippedTiles ? equippedTiles->CommodityKey : Text());
        _opponentTileIcon.Set(tileStyle ? Make<AssetConfig>(tileStyle->SmallTileAssetConfig) : nullptr);
    }
    void ShowTimes() {
        // The value is widened to 64 bits before it is multiplied: 3,000,000 becomes
        // 3,000,000,000, which would overflow a 32-bit integer.
        _selfTime.Set(LongToMinutes(int64_t(TheLiveMatches()->Model.PlayerSessionTime) * 1000));
        _opponentTime.Set(LongToMinutes(int64_t(TheLiveMatches()->Model.OpponentSessionTime) * 1000));
    }

    // The order of the branches decides what is shown. An opponent who is away or watching an ad
    // is reported in both players' turns, whereas THINKING and INACTIVE count only in the
    // opponent's turn. In the player's own turn, THINKING therefore falls through to the last
    // branch, where hasLaidTiles is false, and the line is cleared.
    void ShowOpponentStatus() {
        using enum LivePVPStatus;
        auto& model = TheLiveMatches()->Model;
        // Only the first entry of Players is read, and an empty map counts as NONE. Because of the
        // using declaration above, NONE is a LivePVPStatus here, which is why the states of the
        // header are written with their full names.
        const auto status = model.Players.Empty() ? NONE : model.Players.begin()->second.Value;
        const bool isOpponentsTurn = !model.IsMyTurn;
        if (status == NOT_FULL_RACK || status == BACKGROUND) {
            ShowOpponentState(OpponentLiveState::OPPONENT_APP_BACKGROUND);
        } else if (status == ADS) {
            ShowOpponentState(OpponentLiveState::OPPONENT_WATCHING_AD);
        } else if (status == THINKING && isOpponentsTurn) {
            ShowOpponentState(OpponentLiveState::OPPONENT_THINKING);
        } else if (status == INACTIVE && isOpponentsTurn) {
            ShowOpponentState(OpponentLiveState::OPPONENT_INACTIVE);
        } else {
            const bool hasLaidTiles = isOpponentsTurn && TilesLeft() < RACK_SIZE;
            ShowOpponentState(
                hasLaidTiles ? OpponentLiveState::OPPONENT_TILES_LEFT : OpponentLiveState::NONE);
        }
    }
    static int TilesLeft() {
        auto* board = Service<ILexaroGameService>()->BoardModel();
        return board ? int(board->Tiles.GetTilesOfLayer(TileLayer::UI).size()) : RACK_SIZE;
    }
    // The count is set before the state, so whatever reacts to OPPONENT_TILES_LEFT already finds
    // the current number.
    void ShowOpponentState(OpponentLiveState state) {
        _opponentTilesLeft.Set(TilesLeft());
        _opponentLiveState.Set(state);
    }

    Observable<bool> _playingLivePVP, _isSelfWaiting, _isOpponentWaiting;
    Observable<Text> _selfTime, _opponentTime, _opponentName;
    Observable<Ref<AssetConfig>> _opponentTileIcon;
    Observable<OpponentLiveState> _opponentLiveState;
    Observable<int> _opponentTilesLeft;
    // FollowSession is called from a handler in _connections and resets only _sessionConnections.
    // With a single group, it would destroy the handler that is still running.
    Connections _connections, _sessionConnections;
};

enum class LivePVPButtonStates : int32_t {
    DEFAULT,
    WAITING_OFFLINE,
    WAITING_ONLINE,
    READY_TO_START,
    DISABLED,
    LOADING
};
ENUM_NAMES(LivePVPButtonStates, DEFAULT, WAITING_OFFLINE, WAITING_ONLINE, READY_TO_START, DISABLED, LOADING)

// The button that invites the opponent to play this game live.
class LivePVPButtonVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isOffered, _buttonState, _isButtonDisabled, _isWaiting, _inviteExpirationTime,
            _isOpponentOnline, _onPressed, _showRequestSentTooltip, _onCloseRequestSentTooltip);
        ObservableBehaviour::Fields(binder);
    }
    void OnEnabled() override {
        ObservableBehaviour::OnEnabled();
        Service<ILivePVPService> service;
        _connections = {};
        _connections += service->OnFeatureAvailabilityChanged.Connect([this](bool) { FollowSession(); });
        // The end of the game is reported by the board, so the session's own signals aren't enough
        // to keep the button up to date.
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& change) {
            if (change.State == BoardManagerStates::GAME_OVER) UpdateButton();
        });
        FollowSession();
    }
    void OnDisabled() override {
        _connections = {};
        _sessionConnections = {};
        ObservableBehaviour::OnDisabled();
    }
    // TheLiveMatches() is looked up anew because its result can change with the availability of
    // the feature. UpdateButton runs even if it is null, to hide and disable the button.
    void FollowSession() {
        _sessionConnections = {};
        if (auto* live = TheLiveMatches()) {
            _sessionConnections += live->Model.OnSessionStatusChanged.Connect([this] { UpdateButton(); });
            _sessionConnections +=
                live->Model.OnOpponentStatusChanged.Connect([this](int) { UpdateButton(); });
        }
        UpdateButton();
    }

    // AVAILABLE is the only state that depends on more than itself: it gives READY_TO_START if the
    // game is ready, and DEFAULT if not. States without a case of their own, including ones added
    // later, disable the button.
    static LivePVPButtonStates StateOf(const LivePVPSessionModel& model) {
        using enum LivePVPButtonStates;
        switch (model.State) {
            case LivePVPState::LOADING: return LOADING;
            case LivePVPState::LONG_WAITING: return WAITING_OFFLINE;
            case LivePVPState::SHORT_WAIT: return WAITING_ONLINE;
            case LivePVPState::AVAILABLE: return model.IsGameReady() ? READY_TO_START : DEFAULT;
            default: return DISABLED;
        }
    }
    void UpdateButton() {
        auto* live = TheLiveMatches();
        _isOffered.Set(live && Service<ILivePVPService>()->IsOfferedInGame() && !live->Model.IsConnected());
        // The old state is needed to raise the hint only on the change. DEFAULT followed by
        // READY_TO_START raises it, but another update that finds READY_TO_START again doesn't.
        const auto previousState = _buttonState.Value();
        _buttonState.Set(live ? StateOf(live->Model) : LivePVPButtonStates::DISABLED);
        // This can't be true without live matches, since the state is DISABLED then. So the
        // condition below can use `live` before the null check further down.
        const bool isReadyNow =
            _buttonState != previousState && _buttonState == LivePVPButtonStates::READY_TO_START;
        // A player who comes to play live needs no hint.
        if (isReadyNow && !live->IsNavigatingToBoard()) {
            DomainEvents::Raise(HintCheckEvent{"HINT_IN_MATCH_OPPONENT_ONLINE"});
        }
        _isButtonDisabled.Set(_buttonState == LivePVPButtonStates::DISABLED);
        // The remaining fields keep their last values, but the button is no longer offered by now.
        if (!live) return;
        _isWaiting.Set(live->Model.IsWaiting());
        _showRequestSentTooltip.Set(live->Model.IsWaiting());
        _inviteExpirationTime.Set(live->Model.InviteExpirationTime);
        _isOpponentOnline.Set(
            std::ranges::any_of(live->Model.Players, [](auto& player) { return player.second.IsOnline(); }));
    }
    // The button isn't disabled while an invitation is waiting, so a press can arrive in that
    // state too. It then closes the hint and sends nothing, because only AVAILABLE, shown as
    // DEFAULT or READY_TO_START, leads to EnterSession.
    void InviteOpponent() {
        // The hint that points to this button may be opening just now.
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
        if (auto* live = TheLiveMatches(); live && live->Model.Is(LivePVPState::AVAILABLE)) {
            live->EnterSession();
        }
    }

    Observable<bool> _isOffered, _isButtonDisabled, _isWaiting, _isOpponentOnline, _showRequestSentTooltip;
    Observable<LivePVPButtonStates> _buttonState;
    Observable<DateTime> _inviteExpirationTime;
    Observable<Action<>> _onPressed{{this, &LivePVPButtonVM::InviteOpponent}};
    // Hides the tooltip without touching the invitation. An update that finds the session still
    // waiting sets it to true again.
    Observable<Action<>> _onCloseRequestSentTooltip{[this] { _showRequestSentTooltip.Set(false); }};
    Connections _connections, _sessionConnections;
};

}

// The views are in an unnamed namespace, so other files can only make them available through this
// function.
void RegisterLiveViews() {
    REGISTER_PARTS(LivePVPHeader, LivePVPButtonVM);
    RegisterLiveToast();
}

}

/*
 * Shows the page of one tournament and leads the player from match to match. The controller's
 * model is the source of all content: each change runs UpdatePage, which fills the fields of the
 * screen and starts the routines that turn pages or open a match. View models for brackets,
 * matches and seats draw the rest from their own parts of the model. After a match the model can
 * hold back its news; ShowProgress then reveals it in steps, and the next match opens only after
 * that. The winner popup also holds these routines up while it is due.
 */
#include "modes/tournaments/tournament_lobby.h"

#include "engine/parts.h"
#include "framework/assets/time_format.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/room_tournament_routes.h"
#include "modes/api/records/settings.h"
#include "modes/api/triggers.h"
#include "modes/tournaments/register.h"
#include "modes/tournaments/tournament_popups.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/records/chat_json.h"
#include "social/api/records/chat_room_ids.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/group_chat.h"

namespace Lexaro {

using enum LexaroTournamentStatus;

// ---- Opening ----

void TournamentLobbyPopup::ProcessConfig() {
    PopupContent::ProcessConfig();
    _tournament.Set(Controller().Model);
    _matchSubscription = Controller().SubscribeToMatches();
    // Requested after subscribing, so that a change between the two steps isn't lost.
    Controller().Sync();
    // A game that was there before the page opened isn't new and must not open by itself. While
    // progress is shown the field starts empty, as the next match is still to be opened.
    _lastGameId = Tournament().IsShowingProgress() ? Text("") : Tournament().GameId;
    _connections += Tournament().OnChange([this] { UpdatePage(); });
    // Whether the button is shown, and where it points, depends on the open page as well as on the
    // model.
    _connections += _bracketIndex.AddListener([this](int) { ShowQuickAccess(); });
    _commands = AddTournamentCommands(*this, Controller().Model);
    // Shows what the model already has, without waiting for the answer to Sync.
    UpdatePage();
}

void TournamentLobbyPopup::OnIntroComplete() {
    PopupContent::OnIntroComplete();
    // Progress waits for the intro, so that the player doesn't miss its start. The trigger is
    // checked only without progress and with a loaded tournament.
    if (Tournament().IsShowingProgress()) {
        _routines.Start(ShowProgress());
    } else if (!Tournament().Id.Empty()) {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::FtueGameRoomsTournaments, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

void TournamentLobbyPopup::Settle() {
    if (auto chat = _chat.Value()) chat->Leave();
    // The model belongs to the controller and can outlive this popup. If ShowProgress was cut
    // short, the model would otherwise go on holding back the result.
    Tournament().EndProgress();
}

void TournamentLobbyPopup::OnClose() {
    PopupContent::OnClose();
    if (_isWinnerPopupDue) OpenWinnerPopup();
}

// Only players who are in the tournament's game room can use the chat.
void TournamentLobbyPopup::OpenChat() {
    const Text room = Service<GameRoomsService>()->FindRoomOfTournament(Controller().Id);
    if (room.Empty() || !Settings::GameRoomsTournamentsChatEnabled()) return;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::EnterTournamentChat(Controller().Id), nullptr);
    // These values are a fallback, used if the settings have no configuration for this chat.
    auto config = ChatRoomController::DefaultConfig("Group");
    config->CharacterLimit = 120;
    config->CopyPasteEnabled = true;
    Service<ChatRoomService> chats;
    auto chat = chats->GetOrCreateChatRoomModel(
        ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::LexaroTournament, Controller().Id), {},
        {EMessageChannelSubscriptionMethod::Manual});
    // The chat's channels were set to Manual above, so they need this call.
    chats->SubscribeToPusherChannels({chat});
    _chat.Set(Make<GroupChatRoomController>(
        chat, Settings::ChatOfTournaments.Or(config), room, popupConfig->assetName));
    _isChatEnabled.Set(true);
}

// ---- The content of the page ----

void TournamentLobbyPopup::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _tournament, _brackets, _bracketIndex, _remark, _facts, _canJoin, _canPlay,
        _hasPages, _isChatEnabled, _quickAccessState, _chat, _onJoin, _onPlay, _quickAccess, _onInfoPressed);
    PopupContent::Fields(binder);
}

TournamentLobbyPopup::Remark TournamentLobbyPopup::CurrentRemark() const {
    auto& tournament = Tournament();
    // Must come before the check for an empty id. A tournament that wasn't found on the first
    // request has no id either, and would be shown as loading for good.
    if (tournament.NotAvailable) return Remark::NOT_AVAILABLE;
    if (tournament.Id.Empty()) return Remark::LOADING;
    if (tournament.Status == FINISHED) {
        return tournament.IsTournamentWinner() ? Remark::WON : Remark::FINISHED;
    }
    if (tournament.Status == CANCELLED) return Remark::CANCELLED;
    // Checked before ACTIVE, which would otherwise hide that it is the player's turn.
    if (Controller().IsPlayersTurn()) return Remark::YOUR_TURN;
    if (tournament.Status == ACTIVE) return Remark::ACTIVE;
    return tournament.HasJoined() ? Remark::WAITING : Remark::OPEN;
}

void TournamentLobbyPopup::UpdatePage() {
    auto& tournament = Tournament();
    // Tried again with each update until there is a chat, since the player's room may become known
    // while the page is open.
    if (!_chat.Value()) OpenChat();
    _canJoin.Set(tournament.CanJoin());
    // During progress the bracket still shows the last match, so the button for the next one would
    // come too early.
    _canPlay.Set(!tournament.GameId.Empty() && !tournament.IsShowingProgress());
    _remark.Set(CurrentRemark());
    _brackets.Update(tournament.Brackets(), false);
    _hasPages.Set(tournament.Brackets().size() > 1);
    ShowFacts();
    ShowQuickAccess();
    // Done once, either on opening or after joining. Later updates leave the page alone, so that
    // the player can look at other brackets.
    if (!_hasShownPlayersBracket && tournament.HasJoined()) {
        _hasShownPlayersBracket = true;
        ShowPlayersBracket();
    }

    const int players = tournament.TotalPlayersInTournament();
    if (tournament.CanJoin() && players > _lastPlayerCount) _routines.Start(ShowFreePlace(players));
    // The id is stored with each update, even if no match is opened. When it changes from one game
    // to none and then to another, only the last change opens a match.
    const bool isAnotherGame = std::exchange(_lastGameId, tournament.GameId) != tournament.GameId;
    if (isAnotherGame && !tournament.GameId.Empty() && !tournament.IsShowingProgress()) {
        _routines.Start(OpenNextMatch());
    }
}

void TournamentLobbyPopup::ShowFacts() {
    auto& tournament = Tournament();
    const int championId = tournament.Matches().empty() ? 0 : tournament.Matches().back()->WinnerId;
    // The champion is looked up once. Otherwise each update would add one more listener to the
    // player.
    if (championId && !_champion) {
        _champion = Service<ILexaroPlayerService>()->GetPlayer(championId);
        _connections += _champion->OnChange([this] { UpdatePage(); });  // the name may arrive later
    }
    const Text championName = _champion ? _champion->DisplayName() : Text("");
    // The list keeps its five entries in this order in every state. The champion's name is empty
    // until there is one.
    _facts.Set({Concat(tournament.TotalPlayersInTournament()), Concat(tournament.MaxPlayers),
        FormatTime(tournament.PlayerTime, TimeRangeDisplay::AUTOMATIC, /*lexicalDisplay=*/true),
        Concat(tournament.PlayersLeft), championName});
}

void TournamentLobbyPopup::ShowQuickAccess() {
    using enum QuickAccessState;
    const int ownBracket = Tournament().BracketOf(Tournament().UserId);
    // The button leads to the player's own bracket, so it is hidden without a place, without a
    // current game, or when that bracket is already open. With the own bracket at 2 and page 0
    // open, it points to the right.
    if (ownBracket < 0 || ownBracket == _bracketIndex || Tournament().GameId.Empty()) {
        _quickAccessState.Set(Hidden);
    } else {
        _quickAccessState.Set(ownBracket > _bracketIndex ? Right : Left);
    }
}

void TournamentLobbyPopup::ShowPlayersBracket() {
    if (const int ownBracket = Tournament().BracketOf(Tournament().UserId); ownBracket >= 0) {
        _bracketIndex.Set(ownBracket);
    }
}

// While the player can join, each new player turns the page to the next free place, but is seen first.
Routine TournamentLobbyPopup::ShowFreePlace(int players) {
    // There is no wait if no count was known before, since then the page has just been filled and
    // nobody has newly arrived.
    if (std::exchange(_lastPlayerCount, players) > 0) co_await Seconds(1.5);
    // If another player arrives during the wait, the count no longer matches and the later routine
    // turns the page. With arrivals 5 and 6 in quick succession, the routine for 5 does nothing.
    if (players == _lastPlayerCount && Tournament().CanJoin()) {
        // The number of players is also the index of the next free place. The cap keeps it within
        // the last page.
        _bracketIndex.Set(
            std::min(players, Tournament().MaxPlayers - 1) / TournamentModel::PLAYERS_PER_BRACKET);
    }
}

// ---- On to the next match ----

// Another popup may be in front or about to open, such as the winner popup or the one for a new level. The
// player closes that one first.
Routine TournamentLobbyPopup::WaitUntilSeenFor(double seconds) {
    auto isInFront = [this] {
        return !_isWinnerPopupDue && Service<IPopupsService>()->CurrentPopupName() == popupConfig->assetName;
    };
    // If another popup is in front when the time is up, the wait starts again in full. With 2
    // seconds, a popup that opens after 1 second and stays costs the player nothing: once it is
    // closed, the page is seen for 2 more seconds.
    do {
        co_await Until(isInFront);
        co_await Seconds(seconds);
    } while (!isInFront());
}

// The bracket first looks as it did before the last match. Then the player sees who has won, and moves on to
// the next place.
Routine TournamentLobbyPopup::ShowProgress() {
    co_await WaitUntilSeenFor(0.4);
    Tournament().ShowResult();
    co_await WaitUntilSeenFor(0.8);
    Tournament().EndProgress();
    // UpdatePage has already stored the id of the next game during progress, without opening it.
    // Clearing the field makes the game count as new, so the call below starts OpenNextMatch.
    _lastGameId = "";
    UpdatePage();
}

Routine TournamentLobbyPopup::OpenNextMatch() {
    // Kept to compare after the wait. By then the game may be over or replaced, and this routine
    // must not open a different one.
    const Text gameId = Tournament().GameId;
    co_await WaitUntilSeenFor(2);  // the player sees the next opponent
    if (gameId == Tournament().GameId) Controller().PlayMatch();
}

void TournamentLobbyPopup::OnPositionClicked(const TournamentPositionModel& position) {
    // Each of the player's own seats leads to the current match, even a seat from an earlier
    // round. Without a current match, PlayMatch does nothing.
    if (position.UserId == Tournament().UserId) {
        Controller().PlayMatch();
    } else if (!position.IsEmpty()) {
        Service<ILexaroPlayerService>()->ShowPlayerProfile(position.UserId);
    }
}

// The player first sees the own name on the winner's seat. If this popup closes before, the winner popup opens
// after it. If this popup was removed because the player goes to another place, the winner popup doesn't open.
void TournamentLobbyPopup::ShowWinnerPopup() {
    // Set at once and not after the delay. It keeps WaitUntilSeenFor waiting, and tells OnClose
    // that the popup still has to be opened.
    _isWinnerPopupDue = true;
    if (!_beingDestroyed) _routines.Start(OpenWinnerPopupSoon());
}

Routine TournamentLobbyPopup::OpenWinnerPopupSoon() {
    co_await Seconds(0.8);
    if (_beingDestroyed) co_return;
    // Cleared before the popup opens, so that OnClose doesn't open it a second time.
    _isWinnerPopupDue = false;
    OpenWinnerPopup();
}

// The second argument tells the popup whether the player has won the whole tournament or just a
// bracket. The callback holds this page weakly, because the winner popup may be opened while the
// page closes.
void TournamentLobbyPopup::OpenWinnerPopup() {
    Service<IPopupsService>()->OpenPopup(Make<TournamentWinnerPopup::Config>(
        Tournament().UserId, Tournament().IsTournamentWinner(), Action<>([self = Weak(this)] {
            if (self) self->ShowPlayersBracket();
        })));
}

void TournamentLobbyPopup::ShowInfo() {
    Service<IPopupsService>()->OpenPopup(
        Make<PopupConfig>("GameRooms_HowToPlay_Tournaments", "popups/gamerooms.ab"));
}

// ---- The bracket ----

ENUM_NAMES(TournamentPositionModel::FrameType, Default, Finalist, Winner)

namespace {

// One seat of the bracket. _hasPlayer says what the seat shows, while HasArrived says what the
// model has; a difference between them is an arrival. In the same way _look may lag behind LookOf
// while the change is animated.
class TournamentPositionVM final : public ViewModel<TournamentPositionModel> {
public:
    // The order counts: ShowsPlayer and ShowsResult compare with SEATED and WON, so looks with a
    // player must come after NEXT, and those with a result must come last.
    enum class Look : int32_t { EMPTY = 0, NEXT = 1, SEATED = 2, WINNING = 3, WON = 4, LOST = 5 };

private:
    static bool ShowsPlayer(Look look) { return look >= Look::SEATED; }
    static bool ShowsResult(Look look) { return look >= Look::WON; }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _player, _look, _frame, _hasPlayer, _showScore, _score, _name, _number, _onClick);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _frame.Set(Model()->Frame);
        _hasPlayer.Set(HasArrived());  // a player who is already there doesn't arrive again
        // An animation that began for the former seat must not go on with this one.
        _lookAnimation.Stop();
        // A newly bound seat gets its look without animation. _hasPlayer must be set before, as
        // LookOf reads it.
        _look.Set(LookOf(*Model()));
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Only an arrival has to wait for the name. Changes to a seat that already shows its
        // player, or is still empty, appear at once.
        if (_hasPlayer || !HasArrived()) return ShowSeat();
        // A new player arrives as soon as the name is known.
        Service<ILexaroPlayerService>()->GetPlayer(
            Model()->UserId, [self = Weak(this), seat = Model()](const auto&) {
                // Meanwhile the view may be gone or stand for another seat.
                if (self && self->Model() == seat) self->ShowSeat();
            });
    }
    void ShowSeat() {
        auto& seat = *Model();
        const bool hasPlayer = HasArrived();
        // Must be found out before the next line overwrites _hasPlayer.
        const bool arrives = hasPlayer && !_hasPlayer;
        _hasPlayer.Set(hasPlayer);
        ShowPlayer(hasPlayer ? Service<ILexaroPlayerService>()->GetPlayer(seat.UserId) : nullptr);
        // Numbers appear on seats without a player and count from 1, so Number 4 is shown as 5. A
        // negative Number means that the seat has none.
        _number.Set(hasPlayer || seat.Number < 0 ? "" : Concat(seat.Number + 1));
        _score.Set(seat.Score);
        _showScore.Set(hasPlayer && !seat.IsWinnerPosition && seat.Score > 0);
        // When the model stops hiding the result, the seat takes its new look directly, and
        // UpdateLook finds nothing left to animate. The stored flag has to follow each update for
        // this.
        if (std::exchange(_hidesResult, seat.HidesResult) && !seat.HidesResult) _look.Set(LookOf(seat));
        UpdateLook();
        // Only the arrival of the own player on a winner's seat opens the popup. If the page is
        // opened later, OnModelBind has already set _hasPlayer, so the popup doesn't come again.
        if (arrives && seat.IsWinnerPosition && LexaroPlayerServiceHelper::GetIsSelf(seat.UserId)) {
            node->GetInParents<TournamentLobbyPopup>()->ShowWinnerPopup();
        }
    }
    void ShowPlayer(const Ref<LexaroPlayerModel>& player) {
        if (player != _player.Value()) {
            _player.Set(player);
            // The name may change or arrive later. Without a player, an empty connection replaces
            // the one to the former player.
            _profileChanges = player
                ? player->OnChange([this] { _name.Set(_player.Value()->DisplayNameOrYou()); })
                : Connection();
        }
        _name.Set(player ? player->DisplayNameOrYou() : Text(""));
    }
    // A player whom the model holds back counts as absent, so a seat in the next round looks empty
    // until the progress gets there.
    bool HasArrived() const { return !Model()->IsEmpty() && !Model()->IsHeldBack(); }
    Look LookOf(const TournamentPositionModel& seat) const {
        using enum Look;
        if (!_hasPlayer) return seat.IsNextToFill ? NEXT : EMPTY;
        // Checked before the results, which would otherwise be given away while the model still
        // hides them.
        if (seat.HidesResult) return seat.IsWinning ? WINNING : SEATED;
        if (seat.IsMatchWinner || seat.IsWinnerPosition) return WON;
        if (seat.IsEliminated) return LOST;
        return seat.IsWinning ? WINNING : SEATED;
    }

    // Only changes between two looks with a player are animated.
    void UpdateLook() {
        const Look look = LookOf(*Model());
        // A running animation isn't started again. It reads the model once more at its end and so
        // takes in later changes.
        if (look == _look.Value() || _lookAnimation.IsRunning()) return;
        if (ShowsPlayer(look) && ShowsPlayer(_look.Value()) && IsActiveAndEnabled()) {
            _lookAnimation = Start(AnimateLook());
        } else {
            _look.Set(look);
        }
    }
    // The player first sees the new score, then who is leading, and later who has won and who is out.
    Routine AnimateLook() {
        // Decided at the start. If the result arrives during the first wait, the step in between
        // is left out and the last line shows the result directly.
        const bool isDecided = ShowsResult(LookOf(*Model()));
        co_await Seconds(0.6);
        if (isDecided) {
            // The winner is shown as leading even if the seat isn't marked so. After a decided
            // match the winner's seat thus goes to WINNING after 0.6 seconds and to WON 2 seconds
            // later.
            _look.Set(Model()->IsWinning || Model()->IsMatchWinner ? Look::WINNING : Look::SEATED);
            co_await Seconds(2);
        }
        _look.Set(LookOf(*Model()));
    }
    void OnDisabled() override {
        // The animation may not reach its end once the view is disabled, so the final look is set
        // here.
        if (Model()) _look.Set(LookOf(*Model()));
    }

    Connection _profileChanges;
    bool _hidesResult = false;
    RoutineHandle _lookAnimation;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Observable<Look> _look;
    Observable<TournamentPositionModel::FrameType> _frame;
    Observable<bool> _hasPlayer, _showScore;
    Observable<int> _score;
    Observable<Text> _number;  // helps the player to find the winner of this page on the last page
    Observable<Action<>> _onClick{
        [this] { node->GetInParents<TournamentLobbyPopup>()->OnPositionClicked(*Model()); }};
};
ENUM_NAMES(TournamentPositionVM::Look, EMPTY, NEXT, SEATED, WINNING, WON, LOST)

class TournamentMatchVM final : public ViewModel<TournamentMatchModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _positions);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // The list is filled when the match is bound. Later changes reach each seat through its
        // own model.
        _positions.Update(Model()->Positions, false);
    }
    ObservableList<Ref<TournamentPositionModel>> _positions{true};
};

class TournamentBracketVM final : public ViewModel<TournamentBracketModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _matches, _bracketWinner);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _matches.Update(Model()->Matches, false);
        // The winner's seat isn't part of the list of matches, so it is bound separately.
        _bracketWinner.Set(Model()->BracketWinnerPosition);
    }
    ObservableList<Ref<TournamentMatchModel>> _matches{true};
    Observable<Ref<TournamentPositionModel>> _bracketWinner;
};

}

void RegisterTournamentLobby() {
    REGISTER_PARTS(TournamentLobbyPopup, TournamentPositionVM, TournamentMatchVM, TournamentBracketVM);
}

}

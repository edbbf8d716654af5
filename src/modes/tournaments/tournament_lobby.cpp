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
    _listening = Controller().Listen();
    Controller().Sync();
    _lastGameId = Tournament().IsShowingProgress() ? Text("") : Tournament().GameId;
    _connections += Tournament().OnChange([this] { Show(); });
    _connections += _bracketIndex.AddListener([this](int) { ShowQuickAccess(); });
    _commands = AddTournamentCommands(*this, Controller().Model);
    Show();
}

void TournamentLobbyPopup::OnIntroComplete() {
    PopupContent::OnIntroComplete();
    if (Tournament().IsShowingProgress()) {
        _routines.Start(ShowProgress());
    } else {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::FtueGameRoomsTournaments, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
}

void TournamentLobbyPopup::Settle() {
    if (auto chat = _chat.Value()) chat->Leave();
    Tournament().EndProgress();
}

void TournamentLobbyPopup::OnClose() {
    PopupContent::OnClose();
    if (_owesWinnerPopup) ShowWinner();
}

// Only players who are in the tournament's game room can use the chat.
void TournamentLobbyPopup::OpenChat() {
    const Text room = Service<GameRoomsService>()->FindRoomOfTournament(Controller().Id);
    if (room.Empty() || !Settings::GameRoomsTournamentsChatEnabled()) return;
    Service<INetworkRequestService>()->SendNetworkRequest(Api::EnterTournamentChat(Controller().Id), nullptr);
    auto config = ChatRoomController::DefaultConfig("Group");
    config->CharacterLimit = 120;
    config->CopyPasteEnabled = true;
    Service<ChatRoomService> chats;
    auto chat = chats->GetOrCreateChatRoomModel(
        ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::LexaroTournament, Controller().Id), {},
        {EMessageChannelSubscriptionMethod::Manual});
    chats->SubscribeToPusherChannels({chat});
    _chat.Set(Make<GroupChatRoomController>(
        chat, Settings::ChatOfTournaments.Or(config), room, popupConfig->assetName));
    _isChatEnabled.Set(true);
}

// ---- The content of the page ----

void TournamentLobbyPopup::Fields(ObservableBinder& binder) {
    FIELDS(binder, _tournament, _brackets, _bracketIndex, _remark, _facts, _canJoin, _canPlay, _hasPages,
        _isChatEnabled, _quickAccessState, _chat, _onJoin, _onPlay, _quickAccess, _onInfoPressed);
    PopupContent::Fields(binder);
}

TournamentLobbyPopup::Remark TournamentLobbyPopup::WhatToSay() const {
    auto& t = Tournament();
    if (t.NotAvailable) return Remark::NOT_AVAILABLE;
    if (t.Id.Empty()) return Remark::LOADING;
    if (t.Status == FINISHED) return t.IsTournamentWinner() ? Remark::WON : Remark::FINISHED;
    if (t.Status == CANCELLED) return Remark::CANCELLED;
    if (Controller().IsPlayersTurn()) return Remark::YOUR_TURN;
    if (t.Status == ACTIVE) return Remark::ACTIVE;
    return t.HasJoined() ? Remark::WAITING : Remark::OPEN;
}

void TournamentLobbyPopup::Show() {
    auto& t = Tournament();
    if (!_chat.Value()) OpenChat();
    _canJoin.Set(t.CanJoin());
    _canPlay.Set(!t.GameId.Empty() && !t.IsShowingProgress());
    _remark.Set(WhatToSay());
    _brackets.Update(t.Brackets(), false);
    _hasPages.Set(t.Brackets().size() > 1);
    ShowFacts();
    ShowQuickAccess();
    if (!_hasFoundPlayer && t.HasJoined()) {
        _hasFoundPlayer = true;
        ShowPlayersBracket();
    }

    // While the player can join, each new player turns the page to the next free place.
    if (t.CanJoin()) {
        const int players = t.TotalPlayersInTournament();
        const int lastPlayers = std::exchange(_lastPlayers, players);
        if (lastPlayers < players) {
            _bracketIndex.Set(std::min(players, t.MaxPlayers - 1) / t.PLAYERS_PER_BRACKET);
        }
    }
    const bool isAnotherGame = std::exchange(_lastGameId, t.GameId) != t.GameId;
    if (isAnotherGame && !t.GameId.Empty() && !t.IsShowingProgress()) _routines.Start(LeadToMatch());
}

void TournamentLobbyPopup::ShowFacts() {
    auto& tournament = Tournament();
    const int championId = tournament.Matches().empty() ? 0 : tournament.Matches().back()->WinnerId;
    if (championId && !_champion) {
        _champion = Service<ILexaroPlayerService>()->GetPlayer(championId);
        _connections += _champion->OnChange([this] { Show(); });  // the name may arrive later
    }
    const Text championName = _champion ? _champion->DisplayName() : Text("");
    _facts.Set({Concat(tournament.TotalPlayersInTournament()), Concat(tournament.MaxPlayers),
        FormatTime(tournament.PlayerTime, TimeRangeDisplay::AUTOMATIC, /*lexicalDisplay=*/true),
        Concat(tournament.PlayersLeft), championName});
}

void TournamentLobbyPopup::ShowQuickAccess() {
    using enum QuickAccessState;
    const int own = Tournament().BracketOf(Tournament().UserId);
    if (own < 0 || own == _bracketIndex) {
        _quickAccessState.Set(Hidden);
    } else {
        _quickAccessState.Set(own > _bracketIndex ? Right : Left);
    }
}

void TournamentLobbyPopup::ShowPlayersBracket() {
    if (const int own = Tournament().BracketOf(Tournament().UserId); own >= 0) _bracketIndex.Set(own);
}

// ---- On to the next match ----

// Another popup may be in front, such as the one for a new level. The player closes that one first.
Routine TournamentLobbyPopup::BeSeenFor(double seconds) {
    auto isInFront = [this] {
        return Service<IPopupsService>()->CurrentPopupName() == popupConfig->assetName;
    };
    do {
        co_await Until(isInFront);
        co_await Seconds(seconds);
    } while (!isInFront());
}

// The bracket first looks as it did before the last match. Then the winners move on to their next places.
Routine TournamentLobbyPopup::ShowProgress() {
    co_await BeSeenFor(1.2);
    Tournament().EndProgress();
    ShowPlayersBracket();
    _lastGameId = "";
    Show();
}

Routine TournamentLobbyPopup::LeadToMatch() {
    const Text game = Tournament().GameId;
    co_await BeSeenFor(2);  // the player sees the next opponent
    if (game == Tournament().GameId) Controller().PlayMatch();
}

void TournamentLobbyPopup::OnPositionClicked(const TournamentPositionModel& position) {
    if (position.UserId == Tournament().UserId) {
        Controller().PlayMatch();
    } else if (!position.IsEmpty()) {
        Service<ILexaroPlayerService>()->ShowPlayerProfile(position.UserId);
    }
}

// If this popup is already closing, the winner popup opens after it. If this popup was removed because the
// player goes to another place, the winner popup doesn't open.
void TournamentLobbyPopup::ShowWinnerPopup() {
    if (_beingDestroyed) {
        _owesWinnerPopup = true;
    } else {
        ShowWinner();
    }
}

void TournamentLobbyPopup::ShowWinner() {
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

namespace {

class TournamentPositionVM final : public ViewModel<TournamentPositionModel> {
    enum class Look : int32_t { EMPTY = 0, NEXT = 1, SEATED = 2, WINNING = 3, WON = 4, LOST = 5 };
    static bool ShowsPlayer(Look look) { return look >= Look::SEATED; }
    static bool ShowsResult(Look look) { return look >= Look::WON; }

    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _player, _look, _hasPlayer, _showScore, _score, _name, _number, _onClick);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _hasPlayer.Set(HasArrived());  // a player who is already there doesn't arrive again
        _change.Stop();
        _look.Set(LookOf(*Model()));
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& seat = *Model();
        const bool hasPlayer = HasArrived();
        const bool arrives = hasPlayer && !_hasPlayer;
        _hasPlayer.Set(hasPlayer);
        ShowPlayer(hasPlayer ? Service<ILexaroPlayerService>()->GetPlayer(seat.UserId) : nullptr);
        _number.Set(hasPlayer || seat.Number < 0 ? "" : Concat(seat.Number + 1));
        _score.Set(seat.Score);
        _showScore.Set(hasPlayer && !seat.IsWinnerPosition && seat.Score > 0);
        UpdateLook();
        if (arrives && seat.IsWinnerPosition && LexaroPlayerServiceHelper::GetIsSelf(seat.UserId)) {
            node->GetInParents<TournamentLobbyPopup>()->ShowWinnerPopup();
        }
    }
    void ShowPlayer(const Ref<LexaroPlayerModel>& player) {
        if (player != _player.Value()) {
            _player.Set(player);
            _profile = player ? player->OnChange([this] { _name.Set(_player.Value()->DisplayNameOrYou()); })
                              : Connection();
        }
        _name.Set(player ? player->DisplayNameOrYou() : Text(""));
    }
    bool HasArrived() const { return !Model()->IsEmpty() && !Model()->IsHeldBack(); }
    Look LookOf(const TournamentPositionModel& seat) const {
        using enum Look;
        if (!_hasPlayer) return seat.IsNextToFill ? NEXT : EMPTY;
        if (seat.IsMatchWinner || seat.IsWinnerPosition) return WON;
        if (seat.IsEliminated) return LOST;
        return seat.IsWinning ? WINNING : SEATED;
    }

    // Only changes between two looks with a player are animated.
    void UpdateLook() {
        const Look look = LookOf(*Model());
        if (look == _look.Value() || _change.Running()) return;
        if (ShowsPlayer(look) && ShowsPlayer(_look.Value()) && IsActiveAndEnabled()) {
            _change = Start(ChangeLook());
        } else {
            _look.Set(look);
        }
    }
    // The player first sees the new score, then who is leading, and later who has won and who is out.
    Routine ChangeLook() {
        const bool isDecided = ShowsResult(LookOf(*Model()));
        co_await Seconds(0.6);
        if (isDecided) {
            _look.Set(Model()->IsWinning || Model()->IsMatchWinner ? Look::WINNING : Look::SEATED);
            co_await Seconds(2);
        }
        _look.Set(LookOf(*Model()));
    }
    void OnDisabled() override {
        if (Model()) _look.Set(LookOf(*Model()));
    }

    Connection _profile;
    RoutineHandle _change;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _name;
    Observable<Look> _look;
    Observable<bool> _hasPlayer, _showScore;
    Observable<int> _score;
    Observable<Text> _number;  // helps the player to find the winner of this page on the last page
    Observable<Action<>> _onClick{
        [this] { node->GetInParents<TournamentLobbyPopup>()->OnPositionClicked(*Model()); }};
};

class TournamentMatchVM final : public ViewModel<TournamentMatchModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _positions);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _positions.Update(Model()->Positions, false);
    }
    ObservableList<Ref<TournamentPositionModel>> _positions{true};
};

class TournamentBracketVM final : public ViewModel<TournamentBracketModel> {
    void Fields(ObservableBinder& binder) override {
        FIELDS(binder, _matches, _bracketWinner);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _matches.Update(Model()->Matches, false);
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

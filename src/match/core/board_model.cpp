#include "match/core/board_model.h"

#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/rack_order.h"
#include "match/core/turn_data.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

namespace {

std::vector<Ref<TransferTile>> ToTransfer(const BoardTiles::TileList& tiles) {
    std::vector<Ref<TransferTile>> sent;
    for (auto& tile : tiles) {
        sent.push_back(TransferTile::FromTile(*tile->Data));
        sent.back()->BoardIndex = uint16_t(tile->Index);
    }
    return sent;
}

}

// ---- Setting up ----

BoardModel::BoardModel() : Squares(*_game->Game()->BoardLayout(), _game->Game()->GameMode()) {
    auto game = _game->Game()->GameDetailDto;
    _turns->RegisterDto(game);
    _turns->Init();
    Take(game);
    HoldBackUnseenTurn();
    LayBoard();
    FillRack();
    _turns->RegisterGameOverCallback([self = Weak(this)](auto&) {
        if (self) self->_routines.Start(self->EndGame());
    });
    _connections += Tiles.DirtyTiles.AddListener([this](bool dirty) {
        if (!dirty) CurrentScorePip.ClearValues();
    });
    _connections += Tiles.OnRackOrder.Connect([this] {
        auto rack = Tiles.GetRackTiles();
        std::ranges::sort(rack, {}, [](auto& tile) { return tile->Index; });
        std::vector<Text> letters;
        for (auto& tile : rack) letters.push_back(tile->Content);
        SaveRackOrder(GameId(), letters);
    });
}

bool BoardModel::IsMyTurn() const { return _game->Game()->CurrentPlayer() == CurrentPlayer::SELF; }

void BoardModel::Take(const Ref<GameDetailDto>& game) {
    _game->Refresh(game);
    _rules = std::make_unique<BoardRules>(game, _dictionaries->GetManager(game->GameLocale().value_or(GameLocale::Unknown), false));
    _game->RefreshUI();
}

void BoardModel::Reinit() {
    Take(_turns->GameDetailDto());
    _pendingTurn = nullptr;
    Tiles.Tiles.Clear();
    LayBoard();
    FillRack();
}

// The board remembers how many turns of the opponents it has shown. One more is shown when the player comes back.
void BoardModel::HoldBackUnseenTurn() {
    int shown = std::max(0, _turns->GetTurnIndex(GameId())), made = CountOpponentTurns();
    auto last = _turns->GetLastNoticableTurn();
    if (shown == made - 1 && last->CurrentPlayer() == CurrentPlayer::OPPONENT) _pendingTurn = last;
    else _turns->SaveTurn(GameId(), Concat(made));
}

int BoardModel::CountOpponentTurns() const {
    return int(std::ranges::count_if(_turns->Turns(), [](auto& turn) { return turn->IsCompleteTurn() && turn->CurrentPlayer() == CurrentPlayer::OPPONENT; }));
}

void BoardModel::LayBoard() {
    std::vector<int> heldBack;
    for (auto& action : _rules->Classic->Actions) {
        auto play = action.As<PlayTilesAction>();
        if (!play || !_pendingTurn || play->Id != _pendingTurn->ActionId) continue;
        for (auto& tile : play->Tiles) heldBack.push_back(tile->BoardIndex.value_or(0));
    }
    for (auto& tile : _rules->Classic->BoardState->Tiles()) {
        if (std::ranges::count(heldBack, tile->BoardIndex) == 0) AddTile(tile, TileLayer::BOARD, TileAnimationType::SNAP);
    }
}

void BoardModel::AddTile(const Ref<Tile>& tile, TileLayer layer, TileAnimationType anim, int delay) {
    auto model = Make<TileModel>(Tiles, tile, layer);
    model->SetAnimationState(anim, false, float(delay));
    Tiles.Tiles.Add(model);
}

// ---- The player's turn ----

Ref<LexaroTurnData> BoardModel::PlaceTurn(bool commit, bool forcedPlay) {
    auto turn = TryPlay(commit, forcedPlay);
    OnTurnUpdate.Raise(turn);
    return turn;
}

Ref<LexaroTurnData> BoardModel::TryPlay(bool commit, bool forcedPlay) {
    if (commit) Tiles.CancelDrag();
    auto laid = Tiles.GetBoardPlayableTiles();
    if (laid.empty()) return Refuse(PlayWordStatus::ERROR_NO_TILES);
    auto play = Make<PlayTilesAction>();
    play->Tiles = ToTransfer(laid);
    play->UserId = _game->Game()->SelfUserId;
    play->ForcedAction = forcedPlay;
    auto placement = _rules->Preview(play);
    UpdateCurrentBubble(placement);
    if (!IsMyTurn()) return Refuse(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    if (!commit || placement.State != BoardSubmitState::OK) {
        return Make<LexaroTurnData>(-1, _game->Self(), placement, *_rules->Classic->BoardLayout, _rules->Dictionary->Locale());
    }
    auto turn = Complete(play);
    if (turn->HasErrorStatus()) return turn;
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(true, *turn);  // from now on they stay
    CurrentScorePip.ClearValues();
    return turn;
}

Ref<LexaroTurnData> BoardModel::SwapTurn(const BoardTiles::TileList& tiles) {
    if (tiles.empty()) return Refuse(PlayWordStatus::ERROR_NO_TILES);
    auto swap = Make<SwapTilesAction>();
    swap->Tiles = ToTransfer(tiles);
    auto turn = Complete(swap);
    if (turn->HasErrorStatus()) return turn;
    Tiles.Tiles.RemoveAll([&](auto& tile) { return std::ranges::count(tiles, tile) > 0; });
    return turn;
}

Ref<LexaroTurnData> BoardModel::PassTurn() {
    Tiles.RackRecall(TileAnimationType::RECALL);
    return Complete(Make<PassTurnAction>());
}

Ref<LexaroTurnData> BoardModel::Refuse(PlayWordStatus status) const { return Make<LexaroTurnData>(_game->Self(), status); }

Ref<LexaroTurnData> BoardModel::Complete(const Ref<ActionBase>& action) {
    if (!IsMyTurn()) return Refuse(PlayWordStatus::ERROR_NOT_YOUR_TURN);
    action->UserId = _game->Game()->SelfUserId;
    action->TurnDate = Clock::Instance()->ServerTime();
    if (!_rules->Apply(action)) return Refuse(PlayWordStatus::ERROR);
    auto turn = Make<LexaroTurnData>(_turns->GetSelfCompleteTurnIndex(), _game->Self(), action, _rules->Dictionary->Locale());
    _turns->SetPendingLocalTurn(turn);
    Post();
    return turn;
}

// Boosts that were used before leave with the turn, in their order.
void BoardModel::Post() {
    auto game = _rules->Game;
    auto request = _rules->TakeRequest();
    if (game->GameMode == GameMode::DUEL) {
        _gameData->PlayTurnNotCached(game, request, [turns = _turns](const auto& response) {
            if (response->IsSuccess) turns->OnDtoHydrate(response);
        });
    } else {
        _gameData->PlayTurn(game, request);
        _turns->OnDtoHydrate(Response::Success<GameDetailDto>(game));
    }
    _game->Refresh(game);
    _game->RefreshUI();
}

Ref<LexaroTurnData> BoardModel::ForfeitTurn() {
    int self = _game->Game()->SelfUserId;
    Ref<ActionBase> action;
    if (_game->IsMultiplayer()) {
        if (_rules->Game->CurrentPlayerId == self) action = Make<PlayerLeaveByResignAction>();
        else action = Make<PlayerLeaveByResignOutOfTurnAction>();
        action->UserId = self;
        if (!_rules->Apply(action)) return Refuse(PlayWordStatus::ERROR);
    } else {
        action = _rules->Forfeit(self);
    }
    auto turn = Make<LexaroTurnData>(-1, _game->Self(), action, _rules->Dictionary->Locale());
    Post();
    return turn;
}

int BoardModel::UpdateRack(const Ref<LexaroTurnData>& turn) {
    if (turn->HasErrorStatus()) return 0;
    size_t before = Tiles.GetRackTiles().size();
    FillRack();
    return int(Tiles.GetRackTiles().size() - before);
}

// Letters of the record for which there is no tile yet, into free slots.
void BoardModel::FillRack() {
    auto letters = _rules->RackOf(_game->Game()->SelfUserId);
    for (auto tile : Tiles.Tiles) {
        if (!tile->IsPlayable) continue;
        auto known = std::ranges::find(letters, tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
        if (known != letters.end()) letters.erase(known);
    }
    if (Tiles.GetRackTiles().empty()) letters = InRackOrder(GameId(), letters);
    int added = 0;
    for (auto& letter : letters) {
        int slot = Tiles.GetOpenIndex(TileLayer::RACK);
        if (slot < 0) return;
        std::vector tile{Tile::CreateFromLocaleLetter({_rules->Dictionary->Locale(), letter})};
        _rules->Dictionary->SetupTiles(tile);
        tile[0]->BoardIndex = slot;
        AddTile(tile[0], TileLayer::RACK, TileAnimationType::NEW_TILE, added++);
    }
}

// Beside the last letter of all words.
void BoardModel::UpdateCurrentBubble(const TilePlacement& placement) {
    int index = -1, score = 0;
    for (auto* words : {&placement.Success, &placement.Failure}) {
        for (auto& word : *words) {
            index = std::max(index, word.EndIndex);
            score += word.WordScore;
        }
    }
    if (index < 0) {
        CurrentScorePip.ClearValues();
        PreviousScorePip.ChangeState(ScorePipAnimationStates::IDLE);
        return;
    }
    PreviousScorePip.ChangeState(PreviousScorePip.Index == index ? ScorePipAnimationStates::HIDDEN : ScorePipAnimationStates::IDLE);
    CurrentScorePip.SetValues(index, score, false, placement.State);
}

// ---- The opponent's ----

void BoardModel::GetOpponentsTurn(const Text& afterActionId, TurnCallback callback) {
    _turns->GetOpponentTurn(afterActionId, [self = Weak(this), callback = std::move(callback)](const TurnUpdateModel& update) {
        if (!self) return;
        self->Take(update.dto);
        self->ShowOpponentsTurn(update.turn);
        callback(update.turn);
    });
}

void BoardModel::ShowPendingTurn() {
    if (auto turn = std::exchange(_pendingTurn, nullptr)) ShowOpponentsTurn(turn);
}

void BoardModel::ShowOpponentsTurn(const Ref<LexaroTurnData>& turn) {
    if (!turn->IsCompleteTurn()) return;
    Tiles.RackRecall(TileAnimationType::SNAP);
    Tiles.IsBusy.Set(true);
    for (auto tile : Tiles.Tiles) tile->UpdateVisualStatesFromTurn(false, *turn);
    int laid = 0;
    for (int index : turn->CalculateTileIndicies(WordRequestType::VALID)) {
        if (Tiles.GetTile(index, TileLayer::BOARD)) continue;
        AddTile(turn->GetTileData(index)->Data, TileLayer::BOARD, TileAnimationType::NEW_BOARD_TILE, ++laid);
        Tiles.GetTile(index, TileLayer::BOARD)->SetTurnStartState(TileVisualState::RECENTLY_PLAYED);
    }
    auto squares = turn->CalculateTileIndiciesForSmartCamera();
    PreviousScorePip.SetValues(squares.empty() ? -1 : squares.back(), turn->TurnScore, true, BoardSubmitState::OK);
    _turns->SaveTurn(GameId(), Concat(CountOpponentTurns()));
}

Routine BoardModel::EndGame() {
    co_await Until([this] { return !_pendingTurn && !Tiles.IsBusy.Value(); });
    co_await Seconds(2);
    if (IsGameOver()) OnGameOver.Raise();
}

}

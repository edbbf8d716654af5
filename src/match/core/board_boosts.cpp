/*
 * Carries out the boosters on the open board and shows what they yield. A use is first looked for
 * among the turns since the last complete one; only if none is still valid does an action go to
 * the board, with the cached moves of the rack where the action can take them. The turn that comes
 * back is then shown as a laid word, as radar marks or as a changed rack. Apart from that, a
 * routine replays the match to find the best move for the player's last turn, and ghost tiles can
 * show such a move until they are removed.
 */
#include "match/core/board_boosts.h"

#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/core/api/game_modes.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/game_simulator.h"
#include "match/core/turn_data.h"
#include "modes/api/gauntlet_service.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/boost_module.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro {

void BoardBoosts::Init() {
    _game->Boosts().EnterMatch(_board);
    _connections += _game->OnRefreshUI.Connect([this] {
        UpdateCache();
        _game->Boosts().Refresh();
    });
    // The moves aren't searched for again here, because UpdateCache reads rack and board from the
    // rules and not from the tiles on show.
    _connections += _board.Tiles.DirtyTiles.AddListener([this](bool) { _game->Boosts().Refresh(); });
    UpdateCache();
}

// ---- The moves of the rack ----

void BoardBoosts::UpdateCache() {
    // Moves cached earlier stay in place on this path, so users of the cache must check for
    // themselves whose turn it is.
    if (!_game->Game() || !_board.IsMyTurn() || _board.IsGameOver()) return;
    auto& rules = _board.Rules();
    // The rack is built again only when its letters differ from those of the last call.
    if (auto letters = rules.RackOf(_game->Game()->SelfUserId); letters != _rackLetters) {
        _rackLetters = letters;
        _rack = BotMoveHelper::CreateRack(rules.Dictionary->Locale(), letters);
    }
    // A search still under way may have started from an older rack or board, so it is dropped
    // before the new one.
    if (_moves.CacheState() == MoveCacheStates::CACHING) _moves.Clear();
    _moves.Cache(rules.Dictionary->Dawg(), *rules.Classic->BoardLayout, *rules.Classic->BoardState, _rack,
        [this](auto& moves) {
            // The answer can arrive when the cache has been cleared or the match has been left.
            if (!_moves.HasCache() || !_game->Game()) return;
            _game->Boosts().SetPossibleWordCount(int(moves.size()));
            // Finding no move matters only in modes that reshuffle. Listeners hear of it only if
            // the board did reshuffle.
            if (!moves.empty() || !GameModeExtensions::ShouldReshuffle(_board.GameMode())) return;
            if (_board.Reshuffle()) OnReshuffle.Raise();
        });
}

// Gives a booster the moves that have been found already, so that it doesn't have to search for them.
// Boosters that lay a word search for themselves, because they leave out moves that form an offensive word
// across.
void BoardBoosts::PassMovesTo(ActionBase& use) {
    UpdateCache();
    // If the search hasn't finished yet, the action goes out without moves.
    if (!_board.IsMyTurn() || !_moves.HasCache()) return;
    auto giveTo = [this](auto* action) {
        if (action) action->CachedMoves = _moves.Moves();
    };
    // A cast to a type that the action doesn't have gives null, which giveTo skips.
    giveTo(dynamic_cast<WordRadarAction*>(&use));
    giveTo(dynamic_cast<WordHintAction*>(&use));
    giveTo(dynamic_cast<VadiRiveerRadarAction*>(&use));
}

// ---- Uses ----

// Whether a booster changes the rack or the board. Moves that were shown before are no longer valid then.
static bool ChangesMoves(BoostType type) {
    return ChangesRack(type) || type == BoostType::SwapBoard;
}

// Goes back from the newest turn to the last complete one and returns the use that is still valid,
// or null. If VadiRiveerBoost was used and then SwapBoard, a search for VadiRiveerBoost meets
// SwapBoard first and ends with null, so the booster can be used afresh.
BoardBoosts::Turn BoardBoosts::FindUse(BoostType type) const {
    for (auto& turn : std::views::reverse(_turns->Turns())) {
        if (turn->IsCompleteTurn()) break;
        // The turn that ended a round can also stand here, if the round was extended.
        if (turn->TurnType != TurnType::BOOST) continue;
        // This comparison must come before the next one, or a booster that changes the moves could
        // never find its own use.
        if (turn->BoostType == type) return turn;
        if (ChangesMoves(turn->BoostType)) break;
    }
    return nullptr;
}

BoardBoosts::Turn BoardBoosts::UseOnce(LexaroBoostModel& boost) {
    if (auto used = FindUse(boost.BoostType)) return used;
    auto use = boost.CreateAction();
    PassMovesTo(*use);
    return _board.UseBoost(use);
}

// Takes the first word only. The turn must have one, since at throws otherwise.
static std::vector<Ref<Tile>> TilesOf(const LexaroTurnData& turn) {
    std::vector<Ref<Tile>> tiles;
    for (auto& tile : turn.Words.at(0)->Tiles) tiles.push_back(tile->Data);
    return tiles;
}

// Pressing again before the turn ends lays the same word once more, because UseOnce returns the
// earlier use.
BoardBoosts::Turn BoardBoosts::QuickWordBoost(LexaroBoostModel& boost) {
    auto turn = UseOnce(boost);
    if (turn) LayWord(TilesOf(*turn));
    return turn;
}

BoardBoosts::Turn BoardBoosts::RadarBoost(LexaroBoostModel& boost) {
    auto turn = UseOnce(boost);
    if (!turn) return nullptr;
    // Must be worked out before HideRadar, which empties _shownRadar. The first press finds
    // nothing shown and gives true, a second press of the same booster gives false, and another
    // radar gives true and replaces the first.
    boost.ToggleStatus = _shownRadar != boost.BoostType;
    HideRadar();
    if (boost.ToggleStatus) _shownRadar = boost.BoostType;
    // The word finder has marks of its own.
    if (boost.ToggleStatus && boost.BoostType != BoostType::VadiRiveerBoost) {
        auto squares = turn->CalculateTileIndicies(WordRequestType::VALID);
        for (int index : squares) _board.Squares.GetSquare(index)->CalculateWordRadar(squares);
    }
    _game->Boosts().Refresh();
    return turn;
}

void BoardBoosts::HideRadar() {
    // The exchange reads and clears the mark in one step, so the squares are visited only if a
    // radar was on.
    if (!std::exchange(_shownRadar, std::nullopt)) return;
    for (auto& square : _board.Squares.Squares) {
        if (square->WordRadar.Hide()) square->RaiseChange();
    }
}

// Builds a turn from the newest selection that has tiles, or returns null. It reads the actions of
// the rules, and stops where FindUse would: at a complete turn or at a booster that changes the
// moves. The turn is made for the caller and isn't added to the list of turns.
BoardBoosts::Turn BoardBoosts::LastSelectedWord() const {
    auto& rules = _board.Rules();
    for (auto& action : std::views::reverse(rules.Classic->Actions)) {
        auto use = action.As<BoostUsageAction>();
        if (action.Is<CompleteTurnActionBase>() || (use && ChangesMoves(use->BoostType()))) break;
        auto selection = action.As<VadiRiveerSelectAction>();
        if (!selection || selection->WordTiles.empty()) continue;
        auto turn = Make<LexaroTurnData>(/*index=*/-1, _game->Self(), TurnType::BOOST);
        turn->HydrateVadiRiveerSelect(action, rules.Dictionary->Locale());
        return turn;
    }
    return nullptr;
}

BoardBoosts::Turn BoardBoosts::VadiRiveerSelectBoost(LexaroBoostModel& boost, int boardIndex) {
    auto found = FindUse(boost.BoostType);
    if (!found) return nullptr;
    // Only the first tap on a found word makes a selection. Later taps, on whatever square, lay
    // the word already selected.
    if (!LastSelectedWord() && found->GetTileData(boardIndex)) {
        auto selection = Make<VadiRiveerSelectAction>();
        selection->SelectedTile = Make<TransferTile>();
        selection->SelectedTile->BoardIndex = uint16_t(boardIndex);
        _board.UseBoost(selection);
    }
    // Asked again, because the selection may just have been made. It is still null if the tap
    // missed the found tiles.
    auto turn = LastSelectedWord();
    if (turn) LayWord(TilesOf(*turn));
    return turn;
}

BoardBoosts::Turn BoardBoosts::BlankTileBoost(LexaroBoostModel& boost, const Ref<TileModel>& tile) {
    auto action = boost.CreateAction().As<BlankTileBoostAction>();
    action->Tile = TransferTile::FromTile(*tile->Data);
    auto turn = _board.UseBoost(action);
    // The tile leaves the rack only after the boost has gone through; without a turn, the rack
    // stays as it was.
    if (!turn) return nullptr;
    _board.FlyTilesAway({tile});
    _board.UpdateRack(turn);
    _game->Boosts().Refresh();
    return turn;
}

BoardBoosts::Turn BoardBoosts::SwapBoardBoost(LexaroBoostModel& boost) {
    // A repeated call ends here, so the event isn't raised a second time for the same swap.
    if (auto used = FindUse(boost.BoostType)) return used;
    auto turn = _board.UseBoost(boost.CreateAction());
    if (turn) GauntletTurnEvent::Raise(_board.Rules().Game);
    return turn;
}

// Doesn't look for an earlier use, so each press is a new undo. The trigger is checked even if the
// undo then yields no turn.
BoardBoosts::Turn BoardBoosts::UndoBoost(LexaroBoostModel& boost) {
    Service<ITriggerService>()->CheckTrigger(Triggers::EducationUndoPressed);
    return _board.UseBoost(boost.CreateAction());
}

void BoardBoosts::LayWord(const std::vector<Ref<Tile>>& word) {
    std::vector<Ref<LexaroTileData>> places;
    for (auto& tile : word) places.push_back(Make<LexaroTileData>(tile, 0));
    _board.Tiles.MoveTilesFromRackToBoard(places);
    _game->Boosts().Refresh();
}

void BoardBoosts::ResetBoosters() {
    HideRadar();
    _routines.StopAll();  // a search for the best move of an older turn may still be running
    // Cleared after the routines have stopped, so that an older search can't fill it again.
    _lastBestMove = nullptr;
    OnReset.Raise();
}

// ---- What the server has prepared ----

const DataParcels& BoardBoosts::Parcels() const {
    return _board.Rules().Game->Data;
}

// Only two boosters depend on prepared moves. WordSpyBoost needs at least one of its two lists
// filled and QuickWordV2Boost needs its sorted list; other types count as prepared.
bool BoardBoosts::IsPrepared(BoostType type) const {
    if (type == BoostType::WordSpyBoost) {
        auto spy = PreparedParcel<WordSpyDataParcel>();
        return spy && (!spy->HighScoringWordMoves.empty() || !spy->WordMoves.empty());
    }
    auto wheel = PreparedParcel<QuickWordV2DataParcel>();
    return type != BoostType::QuickWordV2Boost || (wheel && !wheel->SortedWordMoves.empty());
}

// Empties the lists but leaves the parcels in place. IsPrepared then answers false for both
// boosters that it checks, until new moves arrive.
void BoardBoosts::ForgetPreparedMoves() {
    if (auto spy = PreparedParcel<WordSpyDataParcel>()) spy->HighScoringWordMoves = spy->WordMoves = {};
    if (auto wheel = PreparedParcel<QuickWordV2DataParcel>()) wheel->SortedWordMoves.clear();
    if (auto swap = PreparedParcel<SwapTilesV2DataParcel>()) swap->UserContexts = {};
}

// ---- Suggestions ----

void BoardBoosts::GetPreviousTurnBestMove(Answer<Turn> callback) {
    // A failed search is remembered too, as a turn with the status ERROR, so it isn't repeated
    // before ResetBoosters.
    if (_lastBestMove) return callback(_lastBestMove);
    _routines.Start(FindBestMove(std::move(callback)));
}

Routine BoardBoosts::FindBestMove(Answer<Turn> callback) {
    const int self = _game->Game()->SelfUserId;
    auto best = Make<LexaroTurnData>(_game->Self(), PlayWordStatus::ERROR);
    try {
        auto dictionary = _board.Rules().Dictionary;
        auto simulator = Make<LexaroGameSimulator>(_board.Rules().Game, dictionary);
        simulator->SimulateTurns(simulator->CountTurnsBeforeLastTurnOf(self));
        // The lambda holds its own reference to the simulator, which keeps it alive while the
        // worker scans.
        auto moves = co_await Worker([simulator, self] { return simulator->ScanPlayerMoveList(self); });
        // The largest element of an empty list couldn't be dereferenced. The exception is caught
        // below and leaves the ERROR turn as the answer.
        if (moves.empty()) throw InvalidOperation("There are no moves to select from for the last turn");
        // Of several moves with the highest score the first wins: with 12, 30 and 30, the second
        // move is taken.
        auto play =
            simulator->GetPlayTilesActionFromMove(self, *std::ranges::max_element(moves, {}, &Move::score));
        auto placement = simulator->SimulatePlayTilesAction(play);
        best = Make<LexaroTurnData>(
            /*index=*/-1, _game->Self(), placement, *simulator->Position().BoardLayout, dictionary->Locale());
    } catch (const std::exception& failure) {
        Log::Warn(failure, {{"game_id", _board.GameId()}});
    }
    // Stands outside the try block, so success and failure both reach the callback, and an
    // exception from the callback isn't taken for a failed search.
    _lastBestMove = best;
    callback(_lastBestMove);
}

void BoardBoosts::AddGhostTile(const Tile& tile, int square, float delay) {
    // The ghost gets a copy of the tile, so it shares no data with the move.
    auto ghost = Make<TileModel>(_board.Tiles, Make<Tile>(tile), TileLayer::GHOST, square);
    ghost->SetAnimationState(TileAnimationType::BOARD_SCHOLAR, /*update=*/false, delay);
    _board.Tiles.Tiles.Add(ghost);
}

// The new tiles of the move appear one after the other. Then the tiles that were on the board before are
// marked.
void BoardBoosts::CreateScholarTiles(const LexaroTurnData& move) {
    auto squares = move.CalculateTileIndicies(WordRequestType::ALL);
    const auto played = _board.LastProcessedTurn();
    BoardTiles::TileList used;
    float delay = 0.35f;
    for (int index : squares) {
        auto lying = _board.Tiles.GetTile(index, TileLayer::BOARD);
        // A tile laid by the last processed turn doesn't count as old, since the move is an
        // alternative to that turn. Its square gets a ghost tile instead.
        if (lying && std::ranges::count(played->LaidSquares, index) == 0) {
            used.push_back(lying);
        } else {
            AddGhostTile(*move.GetTileData(index)->Data, index, delay);
            // With three new tiles the delays are 0.35, 0.45 and 0.55; the old tiles then follow
            // together at 0.65.
            delay += 0.1f;
        }
        _board.Squares.GetSquare(index)->SetLayer(SquareLayer::HIGHLIGHT);
        _board.Squares.GetSquare(index)->CalculateOutline(squares);
    }
    for (auto& tile : used) tile->SetAnimationState(TileAnimationType::BOARD_SCHOLAR_ONBOARD, true, delay);
}

void BoardBoosts::RemoveGhostTiles() {
    for (auto& square : _board.Squares.Squares) {
        if (square->Layer != SquareLayer::HIGHLIGHT) continue;
        square->SetLayer(SquareLayer::DEFAULT);
        // Occupation and radar marks don't come from the suggestion, so they are kept.
        square->ResetStamp(/*resetOccupied=*/false, /*resetWordRadar=*/false);
    }
    for (auto tile : _board.Tiles.Tiles) {
        if (tile->AnimateState == TileAnimationType::BOARD_SCHOLAR_ONBOARD) {
            tile->SetAnimationState(TileAnimationType::SNAP, true);
        }
    }
    // Done after the loop, which would otherwise run over a list that is being changed.
    _board.Tiles.Tiles.RemoveAll([](auto& tile) { return tile->IsIn(TileLayer::GHOST); });
}

}

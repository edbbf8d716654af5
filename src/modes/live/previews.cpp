/*
 * Shares squares, not letters, between two live players in both directions. On the sending side,
 * board events only set a flag; the frame tick turns it into a queued message once typing has
 * paused, and sends the queue one message at a time with a pause after each. On the receiving
 * side, the lists in `_live.Model` are drawn as tiles on a board layer of their own, and drawn
 * again after each change. Both sides hold the board weakly and do nothing once it is gone, but
 * their constructors need its model.
 */
#include "modes/live/previews.h"

#include "engine/input.h"
#include "match/core/board_model.h"
#include "match/core/turn_data.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/random.h"

namespace Lexaro {

// ---- The player's own ----

OwnTiles::OwnTiles(LiveMatches& live, IBoardManager& board) : _live(live), _board(&board) {
    auto& model = *board.BoardModel();
    _live.Model.TilesRequiredFeedback = true;
    _connections += model.Tiles.OnTileMove.Connect([this](auto&) { _hasChanged = true; });
    _connections += model.OnTurnUpdate.Connect([this](auto&&) { _hasChanged = true; });
    _connections += model.OnTurnOver.Connect([this] { Forget(), _hasChanged = true; });  // as the other does
    _connections += Clock::Instance()->UpdateTicker.Connect([this](float seconds) { OnFrame(seconds); });
    Record(true);
}

void OwnTiles::OnAsked() {
    Forget();  // told once more, if there are any
    Record(true);
}

// Empties what Record compares with, so that squares already told count as new and are queued
// again.
void OwnTiles::Forget() {
    _squares.clear(), _highlighted.clear();
}

// Each letter that is typed may lay the whole word elsewhere: where it lies is told once he pauses.
void OwnTiles::OnFrame(float seconds) {
    constexpr float pause = 0.5f;
    // With frames of 0.25 s, a keystroke sets 0.5, and the next two frames without one bring it to
    // 0.25 and 0. Tiles moved without typing are recorded on the next frame.
    _typing = Input::Keystrokes().empty() ? std::max(_typing - seconds, 0.f) : pause;
    // The order matters: as long as he types, the flag isn't read, so the change isn't lost.
    if (_typing == 0 && std::exchange(_hasChanged, false)) Record(false);
    Send(seconds);
}

// The squares of a word that would be valid; none otherwise.
static std::vector<int> SquaresOfWord(const LexaroTurnData* turn) {
    const bool isLaid =
        turn && turn->TurnType == TurnType::PLAY && turn->PlayWordStatus != PlayWordStatus::PLAYED;
    if (!isLaid || !turn->CalculateTileIndicies(WordRequestType::ERROR).empty()) return {};
    return turn->CalculateTileIndicies(WordRequestType::VALID);
}

void OwnTiles::Record(bool evenInOthersTurn) {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    // what was played is no preview any more
    if (!evenInOthersTurn && !model->IsMyTurn()) return _queue.clear();
    std::vector<int> squares;
    for (auto& tile : model->Tiles.GetBoardPlayableTiles()) squares.push_back(tile->Index);
    auto highlighted = squares.empty() ? std::vector<int>() : SquaresOfWord(_board->PlayedTurn().Get());
    // Taking all tiles back differs from the last squares, so an empty message is queued, which
    // clears the preview. If nothing was laid before either, nothing is queued.
    if (squares == _squares && highlighted == _highlighted) return;
    _squares = std::move(squares);
    _highlighted = std::move(highlighted);
    auto& message = *_queue.emplace_back(Make<LivePVPTilesDto>());
    message.GameId = model->GameId();
    message.TilesIndexes = _squares;
    message.HighlightIndexes = _highlighted;
}

void OwnTiles::Send(float seconds) {
    _pause = std::max(_pause - seconds, 0.f);
    // The pause also runs down while the queue is empty, so the first change after a quiet time
    // goes out in the same frame.
    if (_pause > 0 || _queue.empty()) return;
    auto next = _queue.front();
    _queue.pop_front();
    _live.Connection.SendTiles(next);
    const float least = Settings::LivePvpSendTilesIntervalMin(),
                most = Settings::LivePvpSendTilesIntervalMax();
    // If the settings were 1 and 3 seconds, a random 0.25 would give a pause of 1 + 0.25 * 2 = 1.5
    // seconds.
    _pause = least + float(ThreadSafeRandom::Random().NextDouble()) * (most - least);
}

// ---- The opponent's ----

OpponentTiles::OpponentTiles(LiveMatches& live, IBoardManager& board) : _live(live), _board(&board) {
    auto& model = *board.BoardModel();
    _connections += _live.Model.OnTileBoardChanged.Connect([this] { Show(); });
    _connections += model.Tiles.OnTileMove.Connect([this](const TileModel& tile) {
        // The player's own tiles decide whether the preview is shown, so their moves draw it
        // again. Moves on the preview's own layer don't.
        if (!tile.IsIn(TileLayer::OPPONENT_BOARD)) Show();
    });
    _connections += model.OnTurnOver.Connect([this] { Show(); });
    // The model may already hold squares, for which no event will come any more.
    Show();
}

OpponentTiles::~OpponentTiles() {
    Remove({});
}

// In his turn, as long as the player tries no word of his own. What arrives later than his word is no preview any more.
void OpponentTiles::Show() {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    if (model->IsMyTurn() || model->IsGameOver()) {
        // The lists themselves are emptied here, so this preview can't come back. When the player
        // merely lays tiles of his own, the lists stay, and the preview returns once he takes them
        // back.
        _live.Model.OpponentTiles.clear(), _live.Model.HighlightedSquares.clear();
    }
    const auto wanted =
        model->Tiles.GetBoardPlayableTiles().empty() ? _live.Model.OpponentTiles : std::vector<int>();
    // Tiles on squares that are still wanted stay and are used again below. If 3 and 4 are shown
    // and 4 and 5 are wanted, 3 is removed, 4 is kept and 5 is made.
    Remove(wanted);
    for (int square : wanted) {
        if (!model->Squares.Contains(square)) continue;
        auto tile = model->Tiles.GetTile(square, TileLayer::OPPONENT_BOARD);
        if (!tile) {
            tile = Make<TileModel>(model->Tiles, nullptr, TileLayer::OPPONENT_BOARD, square);
            tile->SetAnimationState(TileAnimationType::OPPONENT_BOARD, false);
            model->Tiles.Tiles.Add(tile);
        }
        const bool isInWord = std::ranges::count(_live.Model.HighlightedSquares, square) > 0;
        if (tile->IsHighlightLayer != isInWord) tile->SetHighlight(isInWord);
    }
}

void OpponentTiles::Remove(const std::vector<int>& but) {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    // Goes backwards, because RemoveAt shifts the later tiles, and a forward loop would skip one.
    for (int i = model->Tiles.Tiles.Count() - 1; i >= 0; --i) {
        const auto tile = model->Tiles.Tiles[i];
        if (tile->IsIn(TileLayer::OPPONENT_BOARD) && !std::ranges::count(but, tile->Index)) {
            model->Tiles.Tiles.RemoveAt(i);
        }
    }
}

}

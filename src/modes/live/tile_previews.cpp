#include "modes/live/tile_previews.h"

#include "engine/input.h"
#include "match/core/board_model.h"
#include "match/core/turn_data.h"
#include "modes/api/records/live_pvp.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/foundation/random.h"

namespace Lexaro {

// ---- The player's own tiles ----

OwnTiles::OwnTiles(LiveMatches& live, IBoardManager& board) : _live(live), _board(&board) {
    auto& model = *board.BoardModel();
    _live.Model.TilesRequiredFeedback = true;
    _connections += model.Tiles.OnTileMove.Connect([this](auto&) { _hasChanged = true; });
    _connections += model.OnTurnUpdate.Connect([this](auto&&) { _hasChanged = true; });
    _connections += model.OnTurnOver.Connect([this] {
        // The opponent's client removes the tiles at the end of a turn, too.
        ForgetQueuedTiles();
        _hasChanged = true;
    });
    _connections += Clock::Instance()->UpdateTicker.Connect([this](float seconds) { OnFrame(seconds); });
    QueueChanges(/*evenInOthersTurn=*/true);
}

void OwnTiles::OnTilesRequested() {
    ForgetQueuedTiles();
    QueueChanges(/*evenInOthersTurn=*/true);
}

void OwnTiles::ForgetQueuedTiles() {
    _queuedSquares.clear();
    _queuedHighlights.clear();
}

// While the player types a word, each letter can move the whole word to another place. So the place is only
// sent after a pause.
void OwnTiles::OnFrame(float seconds) {
    constexpr float typingPauseSeconds = 0.5f;
    _typingSeconds =
        Input::Keystrokes().empty() ? std::max(_typingSeconds - seconds, 0.f) : typingPauseSeconds;
    if (_typingSeconds == 0 && _hasChanged) {
        _hasChanged = false;
        QueueChanges(/*evenInOthersTurn=*/false);
    }
    SendNext(seconds);
}

// The squares of the laid word if it is valid, otherwise none.
static std::vector<int> SquaresOfValidWord(const LexaroTurnData* turn) {
    const bool isLaid =
        turn && turn->TurnType == TurnType::PLAY && turn->PlayWordStatus != PlayWordStatus::PLAYED;
    if (!isLaid || !turn->CalculateTileIndicies(WordRequestType::ERROR).empty()) return {};
    return turn->CalculateTileIndicies(WordRequestType::VALID);
}

void OwnTiles::QueueChanges(bool evenInOthersTurn) {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    // The player's turn is over, so the previews that are still queued are out of date.
    if (!evenInOthersTurn && !model->IsMyTurn()) return _queue.clear();
    std::vector<int> squares;
    for (auto& tile : model->Tiles.GetBoardPlayableTiles()) squares.push_back(tile->Index);
    auto highlighted = squares.empty() ? std::vector<int>() : SquaresOfValidWord(_board->PlayedTurn().Get());
    if (squares == _queuedSquares && highlighted == _queuedHighlights) return;
    _queuedSquares = std::move(squares);
    _queuedHighlights = std::move(highlighted);
    auto& message = *_queue.emplace_back(Make<LivePVPTilesDto>());
    message.GameId = model->GameId();
    message.TilesIndexes = _queuedSquares;
    message.HighlightIndexes = _queuedHighlights;
}

void OwnTiles::SendNext(float seconds) {
    _sendPause = std::max(_sendPause - seconds, 0.f);
    if (_sendPause > 0 || _queue.empty()) return;
    auto next = _queue.front();
    _queue.pop_front();
    _live.Connection.SendTiles(next);
    const float minPause = Settings::LivePvpSendTilesIntervalMin();
    const float maxPause = Settings::LivePvpSendTilesIntervalMax();
    _sendPause = minPause + float(ThreadSafeRandom::Random().NextDouble()) * (maxPause - minPause);
}

// ---- The opponent's tiles ----

OpponentTiles::OpponentTiles(LiveMatches& live, IBoardManager& board) : _live(live), _board(&board) {
    auto& model = *board.BoardModel();
    _connections += _live.Model.OnTileBoardChanged.Connect([this] { ShowTiles(); });
    _connections += model.Tiles.OnTileMove.Connect([this](const TileModel& tile) {
        if (!tile.IsIn(TileLayer::OPPONENT_BOARD)) ShowTiles();
    });
    _connections += model.OnTurnOver.Connect([this] { ShowTiles(); });
    ShowTiles();
}

OpponentTiles::~OpponentTiles() {
    RemoveTilesExcept({});
}

// The opponent's tiles are only shown in the opponent's turn, and only while the player has laid no tiles.
// Messages that arrive after the opponent's word are dropped.
void OpponentTiles::ShowTiles() {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    if (model->IsMyTurn() || model->IsGameOver()) {
        _live.Model.OpponentTiles.clear();
        _live.Model.HighlightedSquares.clear();
    }
    const auto shownSquares =
        model->Tiles.GetBoardPlayableTiles().empty() ? _live.Model.OpponentTiles : std::vector<int>();
    RemoveTilesExcept(shownSquares);
    for (int square : shownSquares) {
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

void OpponentTiles::RemoveTilesExcept(const std::vector<int>& squares) {
    auto* model = _board ? _board->BoardModel() : nullptr;
    if (!model) return;
    for (int i = model->Tiles.Tiles.Count() - 1; i >= 0; --i) {
        const auto tile = model->Tiles.Tiles[i];
        if (tile->IsIn(TileLayer::OPPONENT_BOARD) && !std::ranges::count(squares, tile->Index)) {
            model->Tiles.Tiles.RemoveAt(i);
        }
    }
}

}

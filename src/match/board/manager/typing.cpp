#include "match/board/manager/typing.h"

#include "engine/camera.h"
#include "match/aids/letter_count.h"
#include "match/board/manager/board_manager.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "rules/board/tile.h"

namespace Lexaro {

using enum BoardManagerStates;

// Null for anything else, and for what the language does not have.
static Text LetterOf(const Text& typed, GameLocale locale) {
    if (Trim(typed.Str()).empty()) return {};
    for (auto letter : CharacterMappings::CharacterMap(locale)) {
        if (ReadableWord(locale, letter) == ReadableWord(locale, typed)) return letter;
    }
    return {};
}

void Typing::Press(const Keystroke& stroke) {
    const Text letter = LetterOf(stroke.text, _manager.Game->GameLocale);
    if (!letter.Empty() && _manager.Panels.ChooseBlankLetter(letter)) return;
    if (!_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC) || _manager.IsBusy() || _manager.Board.Tiles.IsEscrowOpen) return;
    auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (!letter.Empty()) return Lay(letter);
    if (laid.empty()) return;
    if (stroke.key == Key::Enter) _manager.Turn.PlayPress();
    if (stroke.key == Key::Backspace) (*std::ranges::max_element(laid, {}, &TileModel::Index))->RecallToRack(TileAnimationType::RECALL);
}

void Typing::Lay(const Text& letter) {
    auto& tiles = _manager.Board.Tiles;
    const auto rack = tiles.GetRackTiles();
    auto tile = std::ranges::find(rack, letter, &TileModel::Content);
    if (tile == rack.end()) tile = std::ranges::find_if(rack, &TileModel::IsBlank);
    const int square = tile == rack.end() || !(*tile)->IsMovable ? -1 : NextSquare();
    if (square < 0) return;
    (*tile)->DragStart();
    if ((*tile)->IsBlank) tiles.SetBlankTileLetterValue(**tile, letter);
    (*tile)->Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
}

int Typing::NextSquare() const {
    auto& tiles = _manager.Board.Tiles;
    auto& squares = tiles.Squares;
    auto laid = tiles.GetBoardPlayableTiles();
    if (laid.empty()) return FirstSquare();
    std::ranges::sort(laid, {}, &TileModel::Index);
    const int last = laid.back()->Index;
    auto isTaken = [&](EdgeType edge) {
        const int neighbor = squares.GetNeighborIndex(last, edge);
        return neighbor >= 0 && tiles.GetTile(neighbor, TileLayer::BOARD);
    };
    const bool isColumn = laid.size() > 1 ? (last - laid.front()->Index) % squares.Width == 0
                                          : !isTaken(EdgeType::LEFT) && !isTaken(EdgeType::RIGHT) && isTaken(EdgeType::UP);
    int next = last;
    do next = squares.GetNeighborIndex(next, isColumn ? EdgeType::DOWN : EdgeType::RIGHT);
    while (next >= 0 && tiles.GetTile(next, TileLayer::BOARD));
    return next >= 0 && laid.back()->CanLieOn(next) ? next : -1;
}

int Typing::FirstSquare() const {
    auto& tiles = _manager.Board.Tiles;
    if (auto* grid = TileDropManager::GetGrid(TileLayer::BOARD)) {
        const Vec2 mouse = Camera::Of(*grid->node).ScreenToWorld(Input::MousePosition()).Flat();
        const int square = grid->Contains(mouse, 0) ? grid->GetIndexFromPosition(mouse) : -1;
        if (square >= 0 && CanBeginAt(square)) return square;
    }
    return tiles.GetTilesOfLayer(TileLayer::BOARD).empty() ? tiles.Squares.StartIndex() : SquareAtLastWord();
}

// A word from here to the right meets a tile, or the star of an empty board.
bool Typing::CanBeginAt(int square) const {
    auto& tiles = _manager.Board.Tiles;
    auto isTaken = [&](int place) { return place >= 0 && tiles.GetTile(place, TileLayer::BOARD); };
    auto isHole = [&](int place) { return tiles.Squares.GetSquare(place)->IsDisabled; };
    if (isTaken(square)) return false;
    const bool isEmpty = tiles.GetTilesOfLayer(TileLayer::BOARD).empty();
    for (size_t left = tiles.GetRackTiles().size(); square >= 0 && left > 0 && !isHole(square); --left) {
        if (isEmpty && square == tiles.Squares.StartIndex()) return true;
        for (EdgeType edge : {EdgeType::LEFT, EdgeType::RIGHT, EdgeType::UP, EdgeType::DOWN}) {
            if (isTaken(tiles.Squares.GetNeighborIndex(square, edge))) return true;
        }
        square = tiles.Squares.GetNeighborIndex(square, EdgeType::RIGHT);
    }
    return false;
}

// Across its last letter, which then begins the new word.
int Typing::SquareAtLastWord() const {
    auto& tiles = _manager.Board.Tiles;
    std::vector<int> word;
    for (auto& tile : tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        if (tile->TurnStartState == TileVisualState::RECENTLY_PLAYED) word.push_back(tile->Index);
    }
    if (word.empty()) return -1;
    std::ranges::sort(word);
    const bool isColumn = (word.back() - word.front()) % tiles.Squares.Width == 0;
    for (EdgeType edge : {isColumn ? EdgeType::RIGHT : EdgeType::DOWN, isColumn ? EdgeType::DOWN : EdgeType::RIGHT}) {
        const int next = tiles.Squares.GetNeighborIndex(word.back(), edge);
        if (next >= 0 && !tiles.GetTile(next, TileLayer::BOARD) && !tiles.Squares.GetSquare(next)->IsDisabled) return next;
    }
    return -1;
}

}

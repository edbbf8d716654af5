#include "match/board/manager/typing.h"

#include "engine/camera.h"
#include "match/hud/letter_count.h"
#include "match/board/manager/board_manager.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "rules/board/tile.h"

namespace Lexaro {

using enum BoardManagerStates;

namespace {

// Where an alphabet has no tile for an accent, the letter without it is meant.
std::string_view WithoutAccent(std::string_view capital) {
    static constexpr std::pair<std::string_view, std::string_view> plain[] = {
        {"ÀÁÂÃÄÅ", "A"}, {"Ç", "C"}, {"ÈÉÊË", "E"}, {"ÌÍÎÏİ", "I"}, {"Ñ", "N"}, {"ÒÓÔÕÖ", "O"}, {"ÙÚÛÜ", "U"}, {"ÝŸ", "Y"}};
    for (auto& [accented, letter] : plain) {
        if (capital.size() == 2 && accented.find(capital) != accented.npos) return letter;
    }
    return capital;
}

// Null for anything else, and for what the language does not have.
Text LetterOf(const Text& typed, GameLocale locale) {
    if (Trim(typed.Str()).empty()) return {};
    const Text capital = ReadableWord(locale, typed.View());
    for (std::string_view wanted : {capital.View(), WithoutAccent(capital.View())}) {
        for (auto letter : CharacterMappings::CharacterMap(locale)) {
            if (ReadableWord(locale, letter) == wanted) return letter;
        }
    }
    return {};
}

}

Typing::Typing(BoardManager& manager) : BoardFlow(manager) {
    _takenBack = manager.Board.Tiles.DirtyTiles.AddListener([this](bool isAnyLaid) {
        if (!isAnyLaid) _said = {-1, ""};
    });
}

bool Typing::IsLocked() const {
    return !_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC) || _manager.IsBusy() || _manager.Board.Tiles.IsEscrowOpen;
}

bool Typing::IsFree(int square) const {
    auto& tiles = _manager.Board.Tiles;
    return tiles.Squares.Contains(square) && !tiles.GetTile(square, TileLayer::BOARD) && !tiles.Squares.GetSquare(square)->IsDisabled;
}

void Typing::Press(const Keystroke& stroke) {
    const Text letter = LetterOf(stroke.text, _manager.Game->GameLocale);
    if (!letter.Empty() && _manager.Panels.ChooseBlankLetter(letter)) return;
    if (IsLocked()) return;
    if (!letter.Empty()) {
        _manager.Panels.CloseAllVMs();  // nobody lays tiles under a window
        return Type(letter);
    }
    switch (stroke.key) {
    case Key::Left: return Turn(EdgeType::LEFT);
    case Key::Right: return Turn(EdgeType::RIGHT);
    case Key::Up: return Turn(EdgeType::UP);
    case Key::Down: return Turn(EdgeType::DOWN);
    default: break;
    }
    auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (laid.empty()) return;
    _half = {};
    if (stroke.key == Key::Enter) _manager.Turn.PlayPress();
    if (stroke.key == Key::Backspace) (*std::ranges::max_element(laid, {}, &TileModel::Index))->RecallToRack(TileAnimationType::RECALL);
}

// ---- Letters ----

Ref<TileModel> Typing::TileFor(std::string_view letter) const {
    for (auto& tile : _manager.Board.Tiles.GetRackTiles()) {
        if (tile->Content == letter && tile->IsPlayable && tile->IsMovable && !tile->IsBusy() && tile->VisualState != TileVisualState::DISABLE) return tile;
    }
    return nullptr;
}

void Typing::Type(const Text& typed) {
    const auto locale = _manager.Game->GameLocale;
    const Text half = std::exchange(_half, {});
    if (!half.Empty() && JoinLast(Concat(half, typed))) return;
    _isTyping = true;
    auto place = Next();
    const bool hasNoPlace = place.square < 0 && _manager.Board.Tiles.GetBoardPlayableTiles().empty();
    if (hasNoPlace) {
        Begin(FirstSquare());
        place = Next();
    }
    if (place.square < 0 || IsThere(typed, place)) return;
    if (hasNoPlace) _square = -1;
    auto tile = TileFor(typed.View());
    for (auto letter : CharacterMappings::CharacterMap(locale)) {
        if (!CharacterMappings::IsMultiCharacter(locale, letter) || !letter.starts_with(typed.View())) continue;
        _half = typed;
        if (!tile) tile = TileFor(letter);  // there is only the one that begins so
    }
    if (!tile) tile = TileFor(Tile::BLANK_LETTER);
    if (tile) Lay(*tile, typed, place.square);
}

void Typing::Lay(TileModel& tile, const Text& letter, int square) {
    tile.DragStart();
    if (tile.IsBlank) _manager.Board.Tiles.SetBlankTileLetterValue(tile, letter);
    tile.Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
}

// Some type only the letters that they lay, others the whole word. Whether this one is of those that lie right before the cursor.
bool Typing::IsThere(const Text& typed, TypingCursor::Place place) {
    const auto locale = _manager.Game->GameLocale;
    const std::string letter = ReadableWord(locale, typed.View()).Str();
    const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    std::string said = _said.first == place.square ? _said.second : "";
    if (laid.size() == 1 && _said.first != laid[0]->Index) {  // behind SEA, S makes SEAS; but SE means to say SEA
        const TypingCursor::Place before{laid[0]->Index, place.isDown};
        const std::string first = ReadableWord(locale, laid[0]->Content.View()).Str();
        if (WordBefore(before).starts_with(first + letter)) {
            laid[0]->RecallToRack(TileAnimationType::RECALL);
            place = before, said = first;
            _square = place.square, _isDown = place.isDown;
        }
    }
    const std::string word = WordBefore(place);
    const bool isDoubtful = laid.empty() && said.empty() && word != letter;  // the next one will tell
    if (isDoubtful || !word.starts_with(said + letter)) return false;
    _said = {place.square, said + letter};
    return true;
}

std::string Typing::WordBefore(TypingCursor::Place place) const {
    auto& tiles = _manager.Board.Tiles;
    std::string word;
    for (int square = place.square;;) {
        square = tiles.Squares.GetNeighborIndex(square, place.isDown ? EdgeType::UP : EdgeType::LEFT);
        const auto tile = square < 0 ? nullptr : tiles.GetTile(square, TileLayer::BOARD);
        if (!tile || tile->IsPlayable) return word;
        word.insert(0, ReadableWord(_manager.Game->GameLocale, tile->Content.View()).Str());
    }
}

// "l" and then "l" again: the tile LL, if there is one.
bool Typing::JoinLast(const Text& letter) {
    auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (laid.empty()) return false;
    auto last = *std::ranges::max_element(laid, {}, &TileModel::Index);
    if (last->Content == letter) return true;  // it was laid for the first half
    auto joined = TileFor(letter.View());
    if (!joined) return false;
    const int square = last->Index;
    last->RecallToRack(TileAnimationType::RECALL);
    Lay(*joined, letter, square);
    return true;
}

// ---- The cursor ----

TypingCursor::Place Typing::Next() const {
    const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (IsLocked() || _manager.Board.Tiles.GetRackTiles().empty()) return {};
    if (laid.empty()) return IsFree(_square) ? TypingCursor::Place{_square, RunsDownFrom(_square)} : TypingCursor::Place();
    const auto [first, last] = std::ranges::minmax(laid, {}, &TileModel::Index);
    const bool isDown = laid.size() > 1 ? (last->Index - first->Index) % _manager.Board.Squares.Width == 0 : RunsDownFrom(last->Index);
    return {Beyond(last->Index, isDown), isDown};
}

void Typing::Aim(int square) {
    if (IsLocked() || !IsFree(square)) return;
    _isTyping = true;
    if (square == Next().square) _isDown = !Next().isDown;
    else if (_manager.Board.Tiles.GetBoardPlayableTiles().empty()) Begin(square);
}

// As it fits, or downwards, where only such a word would meet a tile.
void Typing::Begin(int square) {
    _said = {-1, ""};
    _square = square;
    _isDown = !CanBeginAt(square, false) && CanBeginAt(square, true) ? std::optional(true) : std::nullopt;
}

void Typing::Turn(EdgeType arrow) {
    const bool isDown = arrow == EdgeType::UP || arrow == EdgeType::DOWN;
    const bool isBegun = !_manager.Board.Tiles.GetBoardPlayableTiles().empty();
    const auto now = std::exchange(_isTyping, true) ? Next() : TypingCursor::Place();
    if (now.square < 0 && !isBegun) {
        Begin(FirstSquare());
        _isDown = isDown;
    } else if (now.isDown != isDown) {
        _isDown = isDown;
    } else if (!isBegun) {
        int next = _square;
        do next = _manager.Board.Squares.GetNeighborIndex(next, arrow);
        while (next >= 0 && !IsFree(next));
        if (next >= 0) _square = next;
    }
}

int Typing::Beyond(int square, bool isDown) const {
    auto& tiles = _manager.Board.Tiles;
    do square = tiles.Squares.GetNeighborIndex(square, isDown ? EdgeType::DOWN : EdgeType::RIGHT);
    while (square >= 0 && tiles.GetTile(square, TileLayer::BOARD));
    return IsFree(square) ? square : -1;
}

bool Typing::RunsDownFrom(int square) const {
    auto& tiles = _manager.Board.Tiles;
    if (_isDown) return *_isDown;
    auto isTaken = [&](EdgeType edge) {
        const int neighbor = tiles.Squares.GetNeighborIndex(square, edge);
        return neighbor >= 0 && tiles.GetTile(neighbor, TileLayer::BOARD);
    };
    return !isTaken(EdgeType::LEFT) && !isTaken(EdgeType::RIGHT) && isTaken(EdgeType::UP);
}

// ---- Where a word begins by itself ----

int Typing::FirstSquare() const {
    auto& tiles = _manager.Board.Tiles;
    if (auto* grid = TileDropManager::GetGrid(TileLayer::BOARD)) {
        const Vec2 mouse = Camera::Of(*grid->node).ScreenToWorld(Input::MousePosition()).Flat();
        const int square = grid->Contains(mouse, 0) ? grid->GetIndexFromPosition(mouse) : -1;
        if (square >= 0 && (CanBeginAt(square, false) || CanBeginAt(square, true))) return square;
    }
    return tiles.GetTilesOfLayer(TileLayer::BOARD).empty() ? tiles.Squares.StartIndex() : SquareAtLastWord();
}

// A word from here on meets a tile, or the star of an empty board.
bool Typing::CanBeginAt(int square, bool isDown) const {
    auto& tiles = _manager.Board.Tiles;
    auto isTaken = [&](int place) { return place >= 0 && tiles.GetTile(place, TileLayer::BOARD); };
    if (isTaken(square)) return false;
    const bool isEmpty = tiles.GetTilesOfLayer(TileLayer::BOARD).empty();
    for (size_t left = tiles.GetRackTiles().size(); left > 0 && IsFree(square); --left) {
        if (isEmpty && square == tiles.Squares.StartIndex()) return true;
        for (EdgeType edge : {EdgeType::LEFT, EdgeType::RIGHT, EdgeType::UP, EdgeType::DOWN}) {
            if (isTaken(tiles.Squares.GetNeighborIndex(square, edge))) return true;
        }
        square = tiles.Squares.GetNeighborIndex(square, isDown ? EdgeType::DOWN : EdgeType::RIGHT);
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
        if (IsFree(next)) return next;
    }
    return -1;
}

}

#include "match/board/manager/typing.h"

#include "base/unicode.h"
#include "engine/camera.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/key_tap.h"
#include "match/board/manager/board_manager.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/hud/footer.h"
#include "match/hud/letter_count.h"
#include "rules/board/spelling.h"
#include "rules/board/tile.h"

namespace Lexaro {

using enum BoardManagerStates;

namespace {

// The typed letter as tiles spell it. Null if the game's language has no tile for it.
Text LetterOf(std::string_view typed, GameLocale locale) {
    const std::string letter = SpellWithTiles(locale, typed);
    return letter != Tile::BLANK_LETTER && CharacterMappings::LetterId(locale, letter) ? letter : Text();
}

bool CanBeTouched(const TileModel& tile) {
    return tile.IsPlayable && tile.IsMovable && !tile.IsBusy() &&
        tile.VisualState != TileVisualState::DISABLE;
}

bool IsAboutTiles(const Keystroke& stroke) {
    return stroke.key == Key::Enter || stroke.key == Key::Backspace;
}

// Whether it is a letter of any language. The game's language may have no tile for it.
bool IsLetter(const Text& typed) {
    return !typed.Empty() && Base::IsLetter(CodePoints(typed)[0]);
}

}

bool Typing::IsLocked() const {
    return !_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC) || _manager.IsBusy() ||
        _manager.Board.Tiles.IsEscrowOpen;
}

// During the player's own turn, a turn that hasn't been shown can only mean that another player has left the
// match. That is shown at the end of the turn, so typing doesn't wait for it.
bool Typing::AwaitsTurn() const {
    return !_manager.IsIn(READY_SELF_PLAYER) && _manager.Board.HasTurnToShow();
}

bool Typing::IsFree(int square) const {
    auto& tiles = _manager.Board.Tiles;
    return tiles.Squares.Contains(square) && !tiles.GetTile(square, TileLayer::BOARD) &&
        !tiles.Squares.GetSquare(square)->IsDisabled;
}

// A key that writes a letter arrives twice: first without its text, then with it. An input method may write
// several letters at once.
void Typing::Press(const Keystroke& stroke) {
    if (stroke.text.Empty()) return PressOne(stroke);
    for (char32_t c : CodePoints(SpellWithTiles(_manager.Game->GameLocale, stroke.text))) {
        Keystroke one = stroke;
        one.text = FromCodePoints(std::u32string_view(&c, 1));
        PressOne(one);
    }
}

void Typing::PressOne(const Keystroke& stroke) {
    const Text letter = LetterOf(stroke.text, _manager.Game->GameLocale);
    if (!letter.Empty() && _manager.Panels.ChooseBlankLetter(letter)) return;
    if (Exchange(letter, stroke.key)) return;
    if (HasToWait(stroke)) {
        // The key waits for the opponent's word, which isn't shown behind a panel, or for the scholar to let
        // go of the board. So the panels are closed.
        if (!IsLocked() || _manager.Scholar.Model->IsVisible()) _manager.Panels.CloseAllVMs();
        return Await(stroke);
    }
    if (!IsLocked()) TakeKey(stroke);
}

void Typing::TakeKey(const Keystroke& stroke) {
    if (IsLetter(stroke.text)) {
        _manager.Panels.CloseAllVMs();  // or the tile would be laid behind a panel
        return Type(CodePoints(stroke.text)[0]);
    }
    // A panel covers the board, and the laid tiles are set aside until it closes. Only keys for the menu do
    // something then.
    if (_manager.Turn.IsAside()) return _manager.Panels.ChooseByKey(stroke);
    switch (stroke.key) {
        case Key::Left: return Turn(EdgeType::LEFT);
        case Key::Right: return Turn(EdgeType::RIGHT);
        case Key::Up: return Turn(EdgeType::UP);
        case Key::Down: return Turn(EdgeType::DOWN);
        case Key::Backspace: return TakeBackLast();
        case Key::Enter: break;
        default: return _manager.Panels.ChooseByKey(stroke);
    }
    if (NameMissing()) return;
    if (!_laid.empty()) return _manager.Turn.PlayPress();
    // No tile is laid. Enter presses the button, which may say "More games" now.
    if (auto* button = _manager.Views.Footer->node->Find("Bar/Playing/Play")) TapByKey(*button);
}

// ---- Keys that come too early ----

bool Typing::MayBeTaken(const Keystroke& stroke) const {
    const bool isEnter = stroke.key == Key::Enter;
    if (IsLocked() || (isEnter && _manager.IsIn(SYNC))) return false;
    return !AwaitsTurn() || !(IsAboutTiles(stroke) || IsLetter(stroke.text));
}

// If other keys are waiting already, this one waits behind them, so that all of them keep their order.
// Otherwise, Enter and Backspace wait only if tiles are laid.
bool Typing::HasToWait(const Keystroke& stroke) const {
    using enum Key;
    const bool isArrow = stroke.key == Left || stroke.key == Right || stroke.key == Up || stroke.key == Down;
    if (IsAnyWaiting()) return IsLetter(stroke.text) || IsAboutTiles(stroke) || isArrow;
    const auto laid = Laid();
    // The board may be busy only because a blank needs a letter. Waiting for the board would be no use then.
    const bool isChoosing = std::ranges::count(laid | std::views::values, Text(Tile::BLANK_LETTER)) > 0;
    return !MayBeTaken(stroke) &&
        (IsLetter(stroke.text) || (IsAboutTiles(stroke) && !laid.empty() && !isChoosing));
}

void Typing::Await(const Keystroke& stroke) {
    // The routine ended without taking these keys, so they were meant for a board that was reset since.
    if (!_taking.Running()) _waiting.clear();
    _waiting.push_back(stroke);
    if (!_taking.Running()) _taking = _manager.Start(TakeWaiting());
}

// Takes the waiting keys, each as soon as the board is ready for it. After a long wait, the player no longer
// expects them to do anything, so they are dropped.
Routine Typing::TakeWaiting() {
    constexpr double patience = 15;  // seconds
    const auto isReady = [this] { return _waiting.empty() || MayBeTaken(_waiting.front()); };
    while (!_waiting.empty()) {
        if (!isReady()) {
            co_await Until(isReady, patience);
            if (!isReady()) _waiting.clear();
            // The word will lie elsewhere now. Enter mustn't play it before the player has seen where.
            if (HasLostPlace()) {
                std::erase_if(_waiting, [](auto& stroke) { return stroke.key == Key::Enter; });
            }
            continue;
        }
        const Keystroke stroke = std::move(_waiting.front());
        _waiting.pop_front();
        // The word for which Enter was pressed has been played already.
        const bool isForNothing = stroke.key == Key::Enter && Laid().empty() && !LastMissing();
        if (!isForNothing) TakeKey(stroke);
    }
}

bool Typing::HasLostPlace() const {
    const auto isOthers = [this](int square) {
        const auto tile = _manager.Board.Tiles.GetTile(square, TileLayer::BOARD);
        return tile && !tile->IsPlayable;
    };
    return (_square >= 0 && isOthers(_square)) || std::ranges::any_of(_laid | std::views::keys, isOthers);
}

// At the end of a match, the keys could no longer do anything, so dropping them doesn't count.
bool Typing::ForgetWaiting() {
    if (!IsAnyWaiting()) return false;
    _waiting.clear();
    return !_manager.IsIn(GAME_OVER);
}

// While the player exchanges tiles, a letter puts its tile aside, and Backspace takes back the rightmost tile
// that was put aside.
bool Typing::Exchange(const Text& letter, Key key) {
    Ref<TileModel> chosen;
    bool isOpen = false;
    for (auto tile : _manager.Board.Tiles.Tiles) {
        const bool isExchanged = tile->VisualState == TileVisualState::EXCHANGE_SALE ||
            tile->VisualState == TileVisualState::EXCHANGE_ESCROW;
        // Tiles that have been exchanged may still exist, but the player can't use them any more.
        if (!isExchanged || !tile->IsPlayable) continue;
        isOpen = true;
        const bool isMeant = tile->IsRack()
            ? !letter.Empty() && tile->Content == letter
            : key == Key::Backspace && (!chosen || tile->Index > chosen->Index);
        if (isMeant && tile->IsMovable && !tile->IsBusy()) chosen = tile;
    }
    if (!chosen) return isOpen;
    chosen->DragStart();
    TileTouch::Exchange(*chosen);
    // If no panel has taken the tile, it goes back to its place.
    chosen->DragCancel(TileAnimationType::ANIMATE, /*recallToRack=*/false);
    return true;
}

// ---- Letters ----

std::map<int, Text> Typing::Laid() const {
    std::map<int, Text> laid;
    for (auto& tile : _manager.Board.Tiles.GetBoardPlayableTiles()) laid[tile->Index] = tile->Content;
    return laid;
}

bool Typing::IsTyped(const TileModel& tile) const {
    return tile.IsBoard() && std::ranges::count(_reading.tiles, tile.Index, &TypedReading::Tile::square);
}

TypingBoard Typing::Around() const {
    auto& rules = _manager.Board.Rules();
    TypingBoard around{
        *rules.Classic->BoardLayout, *rules.Classic->BoardState, *rules.Dictionary, {}, {}, {}};
    for (auto tile : _manager.Board.Tiles.Tiles) {
        if (!tile->IsPlayable) continue;
        if (tile->IsBoard() && !IsTyped(*tile)) {
            around.byHand[tile->Index] = tile->Content;
        } else if ((tile->IsBoard() || tile->IsRack()) && CanBeTouched(*tile)) {
            around.rack.push_back(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
        }
    }
    for (auto& square : _manager.Board.Squares.Squares) {
        if (square->IsDisabled) around.closed.push_back(square->Index);
    }
    return around;
}

void Typing::CatchUp() {
    if (Laid() == _laid) return;
    _reading.missing.clear();  // they belonged to another word
    LetLie();
    _next = -1;
}

// If any tile is laid, the missing letters are kept, so that the player still hears about them.
void Typing::LetLie() {
    _laid = Laid();
    TypedWord left{.square = TypedWord::Nowhere};
    std::vector<TypedReading::Missing> missing;
    for (auto letter : _reading.missing) {
        if (_laid.empty()) break;
        left.keys += _typed.keys[letter.key];
        letter.key = missing.size();
        missing.push_back(letter);
    }
    _typed = left;
    _reading = {};
    _reading.missing = std::move(missing);
    const auto& said = _manager.Turn.Preview;
    if (said && (_laid.empty() || said->WasTried)) _manager.Turn.UpdateTurnAttempt();
}

void Typing::Type(char32_t letter) {
    _isTyping = true;
    CatchUp();
    // After a refused word, this letter may begin another one.
    if (_manager.Turn.Preview && _manager.Turn.Preview->WasTried) _typed.refused = _typed.keys.size();
    const bool areAllMissing = _typed.keys.size() == _reading.missing.size();
    if (areAllMissing) BeginWord();
    Show(TypeLetter(_typed, letter, Around()));
    if (IsLastKeyMissing(_typed, _reading)) Shake();
}

// Begins the word at the cursor. If no word can begin there, it may lie anywhere.
void Typing::BeginWord() {
    const bool isAnywhere = _laid.empty() && !CanBeginAt(Next().square);
    if (isAnywhere) Begin(FirstSquare());
    const auto start = Next();
    if (isAnywhere) {
        _typed.square = -1;  // wherever the word scores most
    } else {
        _typed.square = start.square < 0 ? TypedWord::Nowhere : start.square;
    }
    _typed.near = start.square;
    _typed.isDown = start.isDown;
    if (isAnywhere) _square = -1;
}

// Lays the typed tiles as this reading says, but leaves those alone that lie there already.
void Typing::Show(TypedReading reading) {
    auto& tiles = _manager.Board.Tiles;
    const auto liesThere = [&](const TypedReading::Tile& typed) {
        const auto tile = tiles.GetTile(typed.square, TileLayer::BOARD);
        return tile && IsTyped(*tile) && tile->Content == typed.letter && tile->IsBlank == typed.isBlank;
    };
    std::vector<TypedReading::Tile> others;
    std::ranges::copy_if(reading.tiles, std::back_inserter(others), std::not_fn(liesThere));
    for (auto& tile : tiles.GetBoardPlayableTiles()) {
        const auto typed = std::ranges::find(reading.tiles, tile->Index, &TypedReading::Tile::square);
        if (IsTyped(*tile) && (typed == reading.tiles.end() || !liesThere(*typed))) {
            tile->RecallToRack(TileAnimationType::RECALL);
        }
    }
    for (auto& typed : others) {
        const auto rack = tiles.GetRackTiles();
        const auto fitting = std::ranges::find_if(rack, [&](auto& tile) {
            return CanBeTouched(*tile) && tile->IsBlank == typed.isBlank &&
                (tile->IsBlank || tile->Content == typed.letter);
        });
        if (fitting == rack.end()) continue;
        (*fitting)->DragStart();
        if (typed.isBlank) tiles.SetBlankTileLetterValue(**fitting, typed.letter);
        (*fitting)->Move(typed.square, TileLayer::BOARD, TileAnimationType::ANIMATE);
    }
    if (!others.empty()) LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
    _reading = std::move(reading);
    _laid = Laid();
    if (MayLieAnywhere() && !_reading.tiles.empty()) _isDown = _reading.isDown;
    // If the letter is on the board already, no tile has moved, so nothing else has called this.
    _manager.Turn.UpdateTurnAttempt();
}

void Typing::Shake() {
    for (auto& tile : _manager.Board.Tiles.GetRackTiles()) {
        const auto look = tile->VisualState;
        tile->SetVisualState(TileVisualState::INVALID);
        tile->SetVisualState(look);
    }
    LexaroAudioConfig::PlaySound(LexaroAudioType::InvalidWord);
}

static Routine TimeToRead() {
    co_await Seconds(1);
}

bool Typing::NameMissing() {
    CatchUp();
    const bool isOffered = IsRestOffered();
    if (!LastMissing() || (isOffered && !_naming.Running())) return false;
    if (!isOffered) _naming = _manager.Start(TimeToRead());
    RefuseWord(_typed, _reading);
    _manager.Turn.UpdateTurnAttempt();
    Shake();
    _manager.Turn.Preview->WasTried = true;
    WordPlayedEvent::Raise(PlayWordStatus::ERROR);
    _manager.Panels.ShowInvalidPlay();
    return true;
}

void Typing::TakeBackLast() {
    CatchUp();
    if (!_typed.keys.empty()) return Show(TakeBackLetter(_typed, Around()));
    if (_laid.empty()) {
        Cancel();
        return;
    }
    const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    (*std::ranges::max_element(laid, {}, &TileModel::Index))->RecallToRack(TileAnimationType::RECALL);
}

// ---- What the player is told about the word ----

// Enter doesn't offer that during the opponent's turn, so the letter has to be named again in the player's
// own turn.
bool Typing::IsRestOffered() const {
    const auto& said = _manager.Turn.Preview;
    return said && said->WasTried && said->Typed.MayPlayRest;
}

// Whether the typed word has no place on the board. Another player's word may have changed that.
bool Typing::FitsNowhere() const {
    if (!MayLieAnywhere() || _reading.tiles.empty() || AwaitsTurn()) return false;
    const auto* missing = LastMissing();
    const bool isMeant = missing ? missing->lacksRoom && _reading.canBecomeWord : _reading.isWord;
    return isMeant && !ReadTyped(_typed, Around()).hasPlace;
}

// If the laid tiles are valid, they may form another word with their neighbours than the typed one. Then only
// a missing letter is a fault.
TypedFault Typing::Fault(PlayWordStatus asItLies) const {
    using enum ErrorTurnInfoState;
    if (Laid() != _laid) return {};
    const auto fault = [this](ErrorTurnInfoState reason, std::string_view about, bool mayGoOn) {
        return TypedFault{reason, ReadableWord(_manager.Game->GameLocale, about), mayGoOn};
    };
    const auto* missing = LastMissing();
    const bool isValid = asItLies == PlayWordStatus::VALID;
    const bool isOfBoardSoFar = _reading.tiles.empty();
    if (!isValid && FitsNowhere()) return fault(ERROR_FITS_NOWHERE, _reading.word, !missing);
    const bool isUnknown =
        !isValid && !_reading.word.Empty() && (isOfBoardSoFar || (MayLieAnywhere() && !_reading.isWord));
    // For a misspelt word, it doesn't matter that it lacks room, too.
    const bool isMisspelt = isUnknown && !_reading.canBecomeWord;
    if (missing && !(missing->lacksRoom && isMisspelt)) {
        auto letter = fault(missing->lacksRoom ? ERROR_NO_ROOM : ERROR_MISSING_LETTER,
            FromCodePoints(_typed.keys.substr(missing->key, 1)), /*mayGoOn=*/false);
        letter.MayPlayRest = isValid && _reading.missing.size() == 1;
        return letter;
    }
    if (isUnknown && asItLies != PlayWordStatus::ERROR_NOT_YOUR_TURN) {
        return fault(CURRENT_TURN_INVALID_SINGULAR, _reading.word, _reading.canBecomeWord);
    }
    return {};
}

// ---- Clicks ----

void Typing::Take(TileModel& tile) {
    if (IsLocked()) return;
    const auto place = Cursor();
    if (place.square < 0) return tile.SetAnimationState(TileAnimationType::EXCHANGE_TILE_ESCROW, true);
    LayOn(place.square, tile);
    CatchUp();
    _isDown = place.isDown;
    _next = place.square;
}

// A held-up tile is known by its animation. If it has been moved in any way since, it isn't held up any more.
Ref<TileModel> Typing::PutDown() {
    const auto rack = _manager.Board.Tiles.GetRackTiles();
    const auto held =
        std::ranges::find(rack, TileAnimationType::EXCHANGE_TILE_ESCROW, &TileModel::AnimateState);
    if (held == rack.end()) return nullptr;
    (*held)->SetAnimationState(TileAnimationType::EXCHANGE_TILE_SALE, true);
    return *held;
}

void Typing::LayOn(int square, TileModel& tile) {
    tile.DragStart();
    tile.Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
}

bool Typing::Cancel() {
    const bool isTold = _manager.Turn.Preview != nullptr;
    const bool wasHeldUp = PutDown() != nullptr;
    const bool isAny = wasHeldUp || Cursor().square >= 0 || isTold;
    EndWord();
    if (isTold) _manager.Turn.UpdateTurnAttempt();
    return isAny;
}

// ---- The cursor ----

TypingCursor::Place Typing::Next() const {
    const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (IsLocked() || _manager.Board.Tiles.GetRackTiles().empty()) return {};
    if (laid.empty()) {
        return IsFree(_square) ? TypingCursor::Place{_square, RunsDownFrom(_square)} : TypingCursor::Place();
    }
    const bool goesOn = _next >= 0 && Laid() == _laid;
    if (goesOn && IsFree(_next)) return {_next, RunsDownFrom(_next)};
    const auto [first, last] = std::ranges::minmax(laid, {}, &TileModel::Index);
    const int from = goesOn ? _next : last->Index;
    const bool isDown = laid.size() > 1 ? (last->Index - first->Index) % _manager.Board.Squares.Width == 0
                                        : RunsDownFrom(from);
    return {Beyond(from, isDown), isDown};
}

// If the word was just typed, the whole word moves to the clicked square.
void Typing::Aim(int square) {
    const auto held = PutDown();
    if (IsLocked() || !IsFree(square)) return;
    if (held) {
        _isTyping = false;  // no cursor: the player may click a square for each tile
        return LayOn(square, *held);
    }
    CatchUp();
    _isTyping = true;
    const bool isTyped = !_reading.tiles.empty() && _reading.tiles.size() == _laid.size();
    if (square == Next().square && _laid.empty() && _isTurned) {
        EndWord();
    } else if (square == Next().square && (_laid.empty() || isTyped || square == _next)) {
        _isDown = !Next().isDown;
        _isTurned = true;
    } else if (isTyped) {
        const TypedWord typed{.keys = _typed.keys};
        Show({});
        EndWord();
        Begin(square);
        _typed = typed;
        BeginWord();
        return Show(ReadAgain(_typed, Around()));
    } else if (_laid.empty()) {
        Begin(square);
    } else {
        _isDown.reset();
        _next = square;
    }
    LetLie();
}

void Typing::EndWord() {
    PutDown();
    _typed = {};
    _reading = {};
    _laid.clear();
    _square = _next = -1;
    _isDown.reset();
    // Keys that play or take back tiles were meant for this word.
    while (!_waiting.empty() && IsAboutTiles(_waiting.front())) _waiting.pop_front();
}

// The direction stays open, unless only a word that runs down would touch a tile.
void Typing::Begin(int square) {
    _square = square;
    _isTurned = false;
    const bool hasToRunDown = !CanBeginAt(square, /*isDown=*/false) && CanBeginAt(square, /*isDown=*/true);
    _isDown = hasToRunDown ? std::optional(true) : std::nullopt;
}

void Typing::Turn(EdgeType arrow) {
    const bool isDown = arrow == EdgeType::UP || arrow == EdgeType::DOWN;
    CatchUp();
    LetLie();
    const bool isBegun = !_laid.empty();
    const bool wasTyping = std::exchange(_isTyping, true);
    const auto now = wasTyping ? Next() : TypingCursor::Place();
    if (now.square < 0 && !isBegun) {
        Begin(FirstSquare());
        _isDown = isDown;
    } else if (now.isDown != isDown) {
        _isDown = isDown;
    } else if (!isBegun) {
        int next = _square;
        do {
            next = _manager.Board.Squares.GetNeighborIndex(next, arrow);
        } while (next >= 0 && !IsFree(next));
        if (next >= 0) _square = next;
    }
}

int Typing::Beyond(int square, bool isDown) const {
    auto& tiles = _manager.Board.Tiles;
    do {
        square = tiles.Squares.GetNeighborIndex(square, isDown ? EdgeType::DOWN : EdgeType::RIGHT);
    } while (square >= 0 && tiles.GetTile(square, TileLayer::BOARD));
    return IsFree(square) ? square : -1;
}

bool Typing::RunsDownFrom(int square) const {
    auto& tiles = _manager.Board.Tiles;
    if (_isDown) return *_isDown;
    auto isTaken = [&](EdgeType edge) {
        const int neighbor = tiles.Squares.GetNeighborIndex(square, edge);
        return neighbor >= 0 && tiles.GetTile(neighbor, TileLayer::BOARD);
    };
    return !isTaken(EdgeType::LEFT) && !isTaken(EdgeType::RIGHT) &&
        (isTaken(EdgeType::UP) || isTaken(EdgeType::DOWN));
}

// ---- Where a word begins if the player hasn't clicked a square ----

int Typing::FirstSquare() const {
    auto& tiles = _manager.Board.Tiles;
    if (auto* grid = TileDropManager::GetGrid(TileLayer::BOARD)) {
        const Vec2 mouse = Camera::Of(*grid->node).ScreenToWorld(Input::MousePosition()).Flat();
        const int square = grid->Contains(mouse, 0) ? grid->GetIndexFromPosition(mouse) : -1;
        if (square >= 0 && CanBeginAt(square)) return square;
    }
    if (tiles.GetTilesOfLayer(TileLayer::BOARD).empty()) return tiles.Squares.StartIndex();
    if (const int square = SquareAtLastWord(); square >= 0) return square;
    const auto any =
        std::ranges::find_if(tiles.Squares.Squares, [&](auto& square) { return CanBeginAt(square->Index); });
    return any == tiles.Squares.Squares.end() ? -1 : (*any)->Index;
}

// Whether a word that begins here can touch a tile or, on an empty board, cover the start square.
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

// The square after the last letter of the newest word, in the direction that crosses this word, so that a new
// word can begin with that letter. If the square is taken, the next one in the word's own direction.
int Typing::SquareAtLastWord() const {
    auto& tiles = _manager.Board.Tiles;
    std::vector<int> word;
    for (auto& tile : tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        if (tile->TurnStartState == TileVisualState::RECENTLY_PLAYED) word.push_back(tile->Index);
    }
    if (word.empty()) return -1;
    std::ranges::sort(word);
    const bool isColumn = (word.back() - word.front()) % tiles.Squares.Width == 0;
    const EdgeType across = isColumn ? EdgeType::RIGHT : EdgeType::DOWN;
    const EdgeType along = isColumn ? EdgeType::DOWN : EdgeType::RIGHT;
    for (EdgeType edge : {across, along}) {
        const int next = tiles.Squares.GetNeighborIndex(word.back(), edge);
        if (IsFree(next)) return next;
    }
    return -1;
}

}

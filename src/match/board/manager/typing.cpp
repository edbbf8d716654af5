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
Text ToTileLetter(std::string_view typed, GameLocale locale) {
    const std::string letter = SpellWithTiles(locale, typed);
    return letter != Tile::BLANK_LETTER && CharacterMappings::LetterId(locale, letter) ? letter : Text();
}

bool CanBeTouched(const TileModel& tile) {
    return tile.IsPlayable && tile.IsMovable && !tile.IsBusy() &&
        tile.VisualState != TileVisualState::DISABLE;
}

bool IsTileKey(const Keystroke& stroke) {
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
bool Typing::MustShowTurnFirst() const {
    return !_manager.IsIn(READY_SELF_PLAYER) && _manager.Board.HasTurnToShow();
}

bool Typing::IsFree(int square) const {
    auto& tiles = _manager.Board.Tiles;
    return tiles.Squares.Contains(square) && !tiles.GetTile(square, TileLayer::BOARD) &&
        !tiles.Squares.GetSquare(square)->IsDisabled;
}

// A key that writes a letter arrives twice: first without its text, then with it. An input method may write
// several letters at once.
void Typing::OnKeystroke(const Keystroke& stroke) {
    if (stroke.code == ' ' && !stroke.control) return ShuffleOrRecallBySpace();
    if (stroke.text.Empty()) return HandleOneKey(stroke);
    for (char32_t c : CodePoints(SpellWithTiles(_manager.Game->GameLocale, stroke.LatinText()))) {
        Keystroke singleKey = stroke;
        singleKey.text = FromCodePoints(std::u32string_view(&c, 1));
        HandleOneKey(singleKey);
    }
}

void Typing::HandleOneKey(const Keystroke& stroke) {
    const Text letter = ToTileLetter(stroke.text, _manager.Game->GameLocale);
    if (!letter.Empty() && _manager.Panels.ChooseBlankLetter(letter)) return;
    if (ExchangeByKey(letter, stroke.key)) return;
    if (HasToWait(stroke)) {
        // The key waits for the opponent's word, which isn't shown behind a panel, or for the scholar to let
        // go of the board. So the panels are closed.
        if (!IsLocked() || _manager.Scholar.Model->IsVisible()) _manager.Panels.CloseAllVMs();
        return QueueKey(stroke);
    }
    if (!IsLocked()) ApplyKey(stroke);
}

void Typing::ApplyKey(const Keystroke& stroke) {
    if (IsLetter(stroke.text)) {
        _manager.Panels.CloseAllVMs();  // or the tile would be laid behind a panel
        return AddLetter(CodePoints(stroke.text)[0]);
    }
    // A panel covers the board, and the laid tiles are set aside until it closes. Only keys for the menu do
    // something then.
    if (_manager.Turn.HasTilesAside()) return _manager.Panels.ChooseMenuEntryByKey(stroke);
    switch (stroke.key) {
        case Key::Left: return TurnOrMoveCursor(EdgeType::LEFT);
        case Key::Right: return TurnOrMoveCursor(EdgeType::RIGHT);
        case Key::Up: return TurnOrMoveCursor(EdgeType::UP);
        case Key::Down: return TurnOrMoveCursor(EdgeType::DOWN);
        case Key::Backspace: return TakeBackLastTile();
        case Key::Enter: break;
        default: return _manager.Panels.ChooseMenuEntryByKey(stroke);
    }
    if (ShowMissingLetter()) return;
    if (!_lastLaidLetters.empty()) return _manager.Turn.PlayPress();
    // No tile is laid. Enter presses the button, which may say "More games" now.
    if (auto* button = _manager.Views.Footer->node->Find("Bar/Playing/Play")) TapByKey(*button);
}

void Typing::ShuffleOrRecallBySpace() {
    const bool isWordTyped = !_reading.tiles.empty() && LaidLetters() == _lastLaidLetters;
    const bool isRefused = _manager.Turn.Preview && _manager.Turn.Preview->WasSubmitted;
    auto* button = _manager.Views.Footer->node->Find("Bar/Playing/ShuffleRecall");
    if (button && (!isWordTyped || isRefused)) TapByKey(*button);
}

// ---- Keys that come too early ----

bool Typing::CanApply(const Keystroke& stroke) const {
    const bool isEnter = stroke.key == Key::Enter;
    if (IsLocked() || (isEnter && _manager.IsIn(SYNC))) return false;
    return !MustShowTurnFirst() || !(IsTileKey(stroke) || IsLetter(stroke.text));
}

// If other keys are waiting already, this one waits behind them, so that all of them keep their order.
// Otherwise, Enter and Backspace wait only if tiles are laid.
bool Typing::HasToWait(const Keystroke& stroke) const {
    using enum Key;
    const bool isArrow = stroke.key == Left || stroke.key == Right || stroke.key == Up || stroke.key == Down;
    if (HasWaitingKeys()) return IsLetter(stroke.text) || IsTileKey(stroke) || isArrow;
    const auto laidLetters = LaidLetters();
    // The board may be busy only because a blank needs a letter. Waiting for the board would be no use then.
    const bool isChoosingBlankLetter =
        std::ranges::count(laidLetters | std::views::values, Text(Tile::BLANK_LETTER)) > 0;
    return !CanApply(stroke) &&
        (IsLetter(stroke.text) || (IsTileKey(stroke) && !laidLetters.empty() && !isChoosingBlankLetter));
}

void Typing::QueueKey(const Keystroke& stroke) {
    // The routine ended without taking these keys, so they were meant for a board that was reset since.
    if (!_keyRoutine.IsRunning()) _waitingKeys.clear();
    _waitingKeys.push_back(stroke);
    if (!_keyRoutine.IsRunning()) _keyRoutine = _manager.Start(ApplyWaitingKeys());
}

// Takes the waiting keys, each as soon as the board is ready for it. After a long wait, the player no longer
// expects them to do anything, so they are dropped.
Routine Typing::ApplyWaitingKeys() {
    constexpr double maxWait = 15;  // seconds
    const auto isReady = [this] { return _waitingKeys.empty() || CanApply(_waitingKeys.front()); };
    while (!_waitingKeys.empty()) {
        if (!isReady()) {
            co_await Until(isReady, maxWait);
            if (!isReady()) _waitingKeys.clear();
            // The word will lie elsewhere now. Enter mustn't play it before the player has seen where.
            if (HasLostPlace()) {
                std::erase_if(_waitingKeys, [](auto& stroke) { return stroke.key == Key::Enter; });
            }
            continue;
        }
        const Keystroke stroke = std::move(_waitingKeys.front());
        _waitingKeys.pop_front();
        // The word for which Enter was pressed has been played already.
        const bool isObsolete = stroke.key == Key::Enter && LaidLetters().empty() && !LastMissingLetter();
        if (!isObsolete) ApplyKey(stroke);
    }
}

bool Typing::HasLostPlace() const {
    const auto isOthersTile = [this](int square) {
        const auto tile = _manager.Board.Tiles.GetTile(square, TileLayer::BOARD);
        return tile && !tile->IsPlayable;
    };
    return (_chosenStart >= 0 && isOthersTile(_chosenStart)) ||
        std::ranges::any_of(_lastLaidLetters | std::views::keys, isOthersTile);
}

// At the end of a match, the keys could no longer do anything, so dropping them doesn't count.
bool Typing::DropWaitingKeys() {
    if (!HasWaitingKeys()) return false;
    _waitingKeys.clear();
    return !_manager.IsIn(GAME_OVER);
}

// While the player exchanges tiles, a letter puts its tile aside, and Backspace takes back the rightmost tile
// that was put aside.
bool Typing::ExchangeByKey(const Text& letter, Key key) {
    Ref<TileModel> chosenTile;
    bool isPanelOpen = false;
    for (auto tile : _manager.Board.Tiles.Tiles) {
        const bool isExchanged = tile->VisualState == TileVisualState::EXCHANGE_SALE ||
            tile->VisualState == TileVisualState::EXCHANGE_ESCROW;
        // Tiles that have been exchanged may still exist, but the player can't use them any more.
        if (!isExchanged || !tile->IsPlayable) continue;
        isPanelOpen = true;
        const bool isChosenByKey = tile->IsRack()
            ? !letter.Empty() && tile->Content == letter
            : key == Key::Backspace && (!chosenTile || tile->Index > chosenTile->Index);
        if (isChosenByKey && tile->IsMovable && !tile->IsBusy()) chosenTile = tile;
    }
    if (!chosenTile) return isPanelOpen;
    chosenTile->DragStart();
    TileTouch::ToggleExchanged(*chosenTile);
    // If no panel has taken the tile, it goes back to its place.
    chosenTile->DragCancel(TileAnimationType::ANIMATE, /*recallToRack=*/false);
    return true;
}

// ---- Letters ----

std::map<int, Text> Typing::LaidLetters() const {
    std::map<int, Text> laidLetters;
    for (auto& tile : _manager.Board.Tiles.GetBoardPlayableTiles()) laidLetters[tile->Index] = tile->Content;
    return laidLetters;
}

bool Typing::IsTyped(const TileModel& tile) const {
    return tile.IsBoard() && std::ranges::count(_reading.tiles, tile.Index, &TypedReading::Tile::square);
}

TypingBoard Typing::CreateTypingBoard() const {
    auto& rules = _manager.Board.Rules();
    TypingBoard typingBoard{
        *rules.Classic->BoardLayout, *rules.Classic->BoardState, *rules.Dictionary, {}, {}, {}};
    for (auto tile : _manager.Board.Tiles.Tiles) {
        if (!tile->IsPlayable) continue;
        if (tile->IsBoard() && !IsTyped(*tile)) {
            typingBoard.tilesLaidByHand[tile->Index] = tile->Content;
        } else if ((tile->IsBoard() || tile->IsRack()) && CanBeTouched(*tile)) {
            typingBoard.rack.push_back(tile->IsBlank ? Text(Tile::BLANK_LETTER) : tile->Content);
        }
    }
    for (auto& square : _manager.Board.Squares.Squares) {
        if (square->IsDisabled) typingBoard.closedSquares.push_back(square->Index);
    }
    return typingBoard;
}

void Typing::NoticeMovedTiles() {
    if (LaidLetters() == _lastLaidLetters) return;
    _reading.missingLetters.clear();  // they belonged to another word
    ReleaseTypedTiles();
    _chosenNext = -1;
}

// If any tile is laid, the missing letters are kept, so that the player still hears about them.
void Typing::ReleaseTypedTiles() {
    _lastLaidLetters = LaidLetters();
    TypedWord remainingWord{.startSquare = TypedWord::Nowhere};
    std::vector<TypedReading::MissingLetter> missing;
    for (auto letter : _reading.missingLetters) {
        if (_lastLaidLetters.empty()) break;
        remainingWord.keys += _typed.keys[letter.keyIndex];
        letter.keyIndex = missing.size();
        missing.push_back(letter);
    }
    _typed = remainingWord;
    _reading = {};
    _reading.missingLetters = std::move(missing);
    const auto& preview = _manager.Turn.Preview;
    if (preview && (_lastLaidLetters.empty() || preview->WasSubmitted)) _manager.Turn.UpdateTurnAttempt();
}

void Typing::AddLetter(char32_t letter) {
    _isTyping = true;
    NoticeMovedTiles();
    // After a refused word, this letter may begin another one.
    if (_manager.Turn.Preview && _manager.Turn.Preview->WasSubmitted) {
        _typed.refusedKeyCount = _typed.keys.size();
    }
    const bool areAllMissing = _typed.keys.size() == _reading.missingLetters.size();
    if (areAllMissing) BeginWord();
    LayTypedTiles(TypeLetter(_typed, letter, CreateTypingBoard()));
    if (IsLastKeyMissing(_typed, _reading)) ShakeRack();
}

// Begins the word at the cursor. If no word can begin there, it may lie anywhere.
void Typing::BeginWord() {
    const bool mayLieAnywhere = _lastLaidLetters.empty() && !CanBeginAt(NextPlace().square);
    if (mayLieAnywhere) BeginAt(FindFirstSquare());
    const auto start = NextPlace();
    if (mayLieAnywhere) {
        _typed.startSquare = -1;  // wherever the word scores most
    } else {
        _typed.startSquare = start.square < 0 ? TypedWord::Nowhere : start.square;
    }
    _typed.nearSquare = start.square;
    _typed.isDown = start.isDown;
    if (mayLieAnywhere) _chosenStart = -1;
}

// Lays the typed tiles as this reading says, but leaves those alone that lie there already.
void Typing::LayTypedTiles(TypedReading reading) {
    auto& tiles = _manager.Board.Tiles;
    const auto liesThere = [&](const TypedReading::Tile& typed) {
        const auto tile = tiles.GetTile(typed.square, TileLayer::BOARD);
        return tile && IsTyped(*tile) && tile->Content == typed.letter && tile->IsBlank == typed.isBlank;
    };
    std::vector<TypedReading::Tile> newTiles;
    std::ranges::copy_if(reading.tiles, std::back_inserter(newTiles), std::not_fn(liesThere));
    for (auto& tile : tiles.GetBoardPlayableTiles()) {
        const auto typed = std::ranges::find(reading.tiles, tile->Index, &TypedReading::Tile::square);
        if (IsTyped(*tile) && (typed == reading.tiles.end() || !liesThere(*typed))) {
            tile->RecallToRack(TileAnimationType::RECALL);
        }
    }
    for (auto& typed : newTiles) {
        const auto rack = tiles.GetRackTiles();
        const auto fittingTile = std::ranges::find_if(rack, [&](auto& tile) {
            return CanBeTouched(*tile) && tile->IsBlank == typed.isBlank &&
                (tile->IsBlank || tile->Content == typed.letter);
        });
        if (fittingTile == rack.end()) continue;
        (*fittingTile)->DragStart();
        if (typed.isBlank) tiles.SetBlankTileLetterValue(**fittingTile, typed.letter);
        (*fittingTile)->Move(typed.square, TileLayer::BOARD, TileAnimationType::ANIMATE);
    }
    if (!newTiles.empty()) LexaroAudioConfig::PlaySound(LexaroAudioType::TileDrop);
    _reading = std::move(reading);
    _lastLaidLetters = LaidLetters();
    if (MayLieAnywhere() && !_reading.tiles.empty()) _wantsDown = _reading.isDown;
    // If the letter is on the board already, no tile has moved, so nothing else has called this.
    _manager.Turn.UpdateTurnAttempt();
}

void Typing::ShakeRack() {
    for (auto& tile : _manager.Board.Tiles.GetRackTiles()) {
        const auto visualState = tile->VisualState;
        tile->SetVisualState(TileVisualState::INVALID);
        tile->SetVisualState(visualState);
    }
    LexaroAudioConfig::PlaySound(LexaroAudioType::InvalidWord);
}

static Routine ReadingPause() {
    co_await Seconds(1);
}

bool Typing::ShowMissingLetter() {
    NoticeMovedTiles();
    const bool isRestOffered = IsRestOffered();
    if (!LastMissingLetter() || (isRestOffered && !_readingPause.IsRunning())) return false;
    if (!isRestOffered) _readingPause = _manager.Start(ReadingPause());
    RefuseWord(_typed, _reading);
    _manager.Turn.UpdateTurnAttempt();
    ShakeRack();
    _manager.Turn.Preview->WasSubmitted = true;
    WordPlayedEvent::Raise(PlayWordStatus::ERROR);
    _manager.Panels.ShowInvalidPlay();
    return true;
}

void Typing::TakeBackLastTile() {
    NoticeMovedTiles();
    if (!_typed.keys.empty()) return LayTypedTiles(RemoveLastLetter(_typed, CreateTypingBoard()));
    if (_lastLaidLetters.empty()) {
        Cancel();
        return;
    }
    const auto laidTiles = _manager.Board.Tiles.GetBoardPlayableTiles();
    (*std::ranges::max_element(laidTiles, {}, &TileModel::Index))->RecallToRack(TileAnimationType::RECALL);
}

// ---- What the player is told about the word ----

// Enter doesn't offer that during the opponent's turn, so the letter has to be named again in the player's
// own turn.
bool Typing::IsRestOffered() const {
    const auto& preview = _manager.Turn.Preview;
    return preview && preview->WasSubmitted && preview->TypingFault.CanPlayRest;
}

// Whether the typed word has no place on the board. Another player's word may have changed that.
bool Typing::FitsNowhere() const {
    if (!MayLieAnywhere() || _reading.tiles.empty() || MustShowTurnFirst()) return false;
    const auto* missing = LastMissingLetter();
    const bool isPlayable = missing ? missing->lacksRoom && _reading.canBecomeWord : _reading.isWord;
    return isPlayable && !ReadTypedWord(_typed, CreateTypingBoard()).hasValidPlace;
}

// If the laid tiles are valid, they may form another word with their neighbours than the typed one. Then only
// a missing letter is a fault.
TypedFault Typing::FindFault(PlayWordStatus laidStatus) const {
    using enum ErrorTurnInfoState;
    if (LaidLetters() != _lastLaidLetters) return {};
    const auto createFault = [this](ErrorTurnInfoState reason, std::string_view about, bool mayGoOn) {
        return TypedFault{reason, ReadableWord(_manager.Game->GameLocale, about), mayGoOn};
    };
    const auto* missing = LastMissingLetter();
    const bool isValid = laidStatus == PlayWordStatus::VALID;
    const bool usesOnlyBoardLetters = _reading.tiles.empty();
    if (!isValid && FitsNowhere()) return createFault(ERROR_FITS_NOWHERE, _reading.word, !missing);
    const bool isUnknown = !isValid && !_reading.word.Empty() &&
        (usesOnlyBoardLetters || (MayLieAnywhere() && !_reading.isWord));
    // For a misspelt word, it doesn't matter that it lacks room, too.
    const bool isMisspelt = isUnknown && !_reading.canBecomeWord;
    if (missing && !(missing->lacksRoom && isMisspelt)) {
        auto letter = createFault(missing->lacksRoom ? ERROR_NO_ROOM : ERROR_MISSING_LETTER,
            FromCodePoints(_typed.keys.substr(missing->keyIndex, 1)), /*mayGoOn=*/false);
        letter.CanPlayRest = isValid && _reading.missingLetters.size() == 1;
        return letter;
    }
    if (isUnknown && laidStatus != PlayWordStatus::ERROR_NOT_YOUR_TURN) {
        return createFault(CURRENT_TURN_INVALID_SINGULAR, _reading.word, _reading.canBecomeWord);
    }
    return {};
}

// ---- Clicks ----

void Typing::OnRackTileClicked(TileModel& tile) {
    if (IsLocked()) return;
    const auto place = CursorPlace();
    if (place.square < 0) return tile.SetAnimationState(TileAnimationType::EXCHANGE_TILE_ESCROW, true);
    LayTileOn(place.square, tile);
    NoticeMovedTiles();
    _wantsDown = place.isDown;
    _chosenNext = place.square;
}

// A held-up tile is known by its animation. If it has been moved in any way since, it isn't held up any more.
Ref<TileModel> Typing::PutDownTile() {
    const auto rack = _manager.Board.Tiles.GetRackTiles();
    const auto heldTile =
        std::ranges::find(rack, TileAnimationType::EXCHANGE_TILE_ESCROW, &TileModel::AnimateState);
    if (heldTile == rack.end()) return nullptr;
    (*heldTile)->SetAnimationState(TileAnimationType::EXCHANGE_TILE_SALE, true);
    return *heldTile;
}

void Typing::LayTileOn(int square, TileModel& tile) {
    tile.DragStart();
    tile.Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
}

bool Typing::Cancel() {
    const bool hadPreview = _manager.Turn.Preview != nullptr;
    const bool wasHeldUp = PutDownTile() != nullptr;
    const bool wasAnythingActive = wasHeldUp || CursorPlace().square >= 0 || hadPreview;
    ForgetWord();
    if (hadPreview) _manager.Turn.UpdateTurnAttempt();
    return wasAnythingActive;
}

// ---- The cursor ----

TypingCursor::Place Typing::NextPlace() const {
    const auto laidTiles = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (IsLocked() || _manager.Board.Tiles.GetRackTiles().empty()) return {};
    if (laidTiles.empty()) {
        return IsFree(_chosenStart) ? TypingCursor::Place{_chosenStart, RunsDownFrom(_chosenStart)}
                                    : TypingCursor::Place();
    }
    const bool isNextChosen = _chosenNext >= 0 && LaidLetters() == _lastLaidLetters;
    if (isNextChosen && IsFree(_chosenNext)) return {_chosenNext, RunsDownFrom(_chosenNext)};
    const auto [first, last] = std::ranges::minmax(laidTiles, {}, &TileModel::Index);
    const int from = isNextChosen ? _chosenNext : last->Index;
    const bool isDown = laidTiles.size() > 1
        ? (last->Index - first->Index) % _manager.Board.Squares.Width == 0
        : RunsDownFrom(from);
    return {NextFreeSquare(from, isDown), isDown};
}

// If the word was just typed, the whole word moves to the clicked square.
void Typing::OnSquareClicked(int square) {
    const auto heldTile = PutDownTile();
    if (IsLocked() || !IsFree(square)) return;
    if (heldTile) {
        _isTyping = false;  // no cursor: the player may click a square for each tile
        return LayTileOn(square, *heldTile);
    }
    NoticeMovedTiles();
    _isTyping = true;
    const bool isWholeWordTyped = !_reading.tiles.empty() && _reading.tiles.size() == _lastLaidLetters.size();
    if (square == NextPlace().square && _lastLaidLetters.empty() && _isTurned) {
        ForgetWord();
    } else if (square == NextPlace().square &&
        (_lastLaidLetters.empty() || isWholeWordTyped || square == _chosenNext)) {
        _wantsDown = !NextPlace().isDown;
        _isTurned = true;
    } else if (isWholeWordTyped) {
        const TypedWord retypedWord{.keys = _typed.keys};
        LayTypedTiles({});
        ForgetWord();
        BeginAt(square);
        _typed = retypedWord;
        BeginWord();
        return LayTypedTiles(RereadTypedWord(_typed, CreateTypingBoard()));
    } else if (_lastLaidLetters.empty()) {
        BeginAt(square);
    } else {
        _wantsDown.reset();
        _chosenNext = square;
    }
    ReleaseTypedTiles();
}

void Typing::ForgetWord() {
    PutDownTile();
    _typed = {};
    _reading = {};
    _lastLaidLetters.clear();
    _chosenStart = _chosenNext = -1;
    _wantsDown.reset();
    // Keys that play or take back tiles were meant for this word.
    while (!_waitingKeys.empty() && IsTileKey(_waitingKeys.front())) _waitingKeys.pop_front();
}

// The direction stays open, unless only a word that runs down would touch a tile.
void Typing::BeginAt(int square) {
    _chosenStart = square;
    _isTurned = false;
    const bool hasToRunDown = !CanBeginAt(square, /*isDown=*/false) && CanBeginAt(square, /*isDown=*/true);
    _wantsDown = hasToRunDown ? std::optional(true) : std::nullopt;
}

void Typing::TurnOrMoveCursor(EdgeType arrow) {
    const bool isDown = arrow == EdgeType::UP || arrow == EdgeType::DOWN;
    NoticeMovedTiles();
    ReleaseTypedTiles();
    const bool hasBegun = !_lastLaidLetters.empty();
    const bool wasTyping = std::exchange(_isTyping, true);
    const auto currentPlace = wasTyping ? NextPlace() : TypingCursor::Place();
    if (currentPlace.square < 0 && !hasBegun) {
        BeginAt(FindFirstSquare());
        _wantsDown = isDown;
    } else if (currentPlace.isDown != isDown) {
        _wantsDown = isDown;
    } else if (!hasBegun) {
        int next = _chosenStart;
        do {
            next = _manager.Board.Squares.GetNeighborIndex(next, arrow);
        } while (next >= 0 && !IsFree(next));
        if (next >= 0) _chosenStart = next;
    }
}

int Typing::NextFreeSquare(int square, bool isDown) const {
    auto& tiles = _manager.Board.Tiles;
    do {
        square = tiles.Squares.GetNeighborIndex(square, isDown ? EdgeType::DOWN : EdgeType::RIGHT);
    } while (square >= 0 && tiles.GetTile(square, TileLayer::BOARD));
    return IsFree(square) ? square : -1;
}

bool Typing::RunsDownFrom(int square) const {
    auto& tiles = _manager.Board.Tiles;
    if (_wantsDown) return *_wantsDown;
    auto isTaken = [&](EdgeType edge) {
        const int neighbor = tiles.Squares.GetNeighborIndex(square, edge);
        return neighbor >= 0 && tiles.GetTile(neighbor, TileLayer::BOARD);
    };
    return !isTaken(EdgeType::LEFT) && !isTaken(EdgeType::RIGHT) &&
        (isTaken(EdgeType::UP) || isTaken(EdgeType::DOWN));
}

// ---- Where a word begins if the player hasn't clicked a square ----

int Typing::FindFirstSquare() const {
    auto& tiles = _manager.Board.Tiles;
    if (auto* grid = TileDropManager::GetGrid(TileLayer::BOARD)) {
        const Vec2 mouse = Camera::Of(*grid->node).ScreenToWorld(Input::MousePosition()).Flat();
        const int square = grid->Contains(mouse, 0) ? grid->GetIndexFromPosition(mouse) : -1;
        if (square >= 0 && CanBeginAt(square)) return square;
    }
    if (tiles.GetTilesOfLayer(TileLayer::BOARD).empty()) return tiles.Squares.StartIndex();
    if (const int square = FindSquareAtLastWord(); square >= 0) return square;
    const auto firstPossible =
        std::ranges::find_if(tiles.Squares.Squares, [&](auto& square) { return CanBeginAt(square->Index); });
    return firstPossible == tiles.Squares.Squares.end() ? -1 : (*firstPossible)->Index;
}

// Whether a word that begins here can touch a tile or, on an empty board, cover the start square.
bool Typing::CanBeginAt(int square, bool isDown) const {
    auto& tiles = _manager.Board.Tiles;
    auto isTaken = [&](int place) { return place >= 0 && tiles.GetTile(place, TileLayer::BOARD); };
    if (isTaken(square)) return false;
    const bool isEmpty = tiles.GetTilesOfLayer(TileLayer::BOARD).empty();
    for (size_t tilesLeft = tiles.GetRackTiles().size(); tilesLeft > 0 && IsFree(square); --tilesLeft) {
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
int Typing::FindSquareAtLastWord() const {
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

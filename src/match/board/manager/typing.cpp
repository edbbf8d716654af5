#include "match/board/manager/typing.h"

#include "base/culture.h"
#include "base/unicode.h"
#include "engine/camera.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/binders/key_tap.h"
#include "match/board/manager/board_manager.h"
#include "match/board/tiles/tile_touch.h"
#include "match/board/view/drop_targets.h"
#include "match/core/board_model.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "match/hud/footer.h"
#include "match/hud/letter_count.h"
#include "rules/board/spelling.h"
#include "rules/board/tile.h"
#include "rules/play/tile_placement.h"
#include "rules/words/move_generator.h"

namespace Lexaro {

using enum BoardManagerStates;

namespace {

// Null for what the language does not have.
Text LetterOf(std::string_view typed, GameLocale locale) {
    const std::string letter = SpellWithTiles(locale, typed);
    return letter != Tile::BLANK_LETTER && CharacterMappings::LetterId(locale, letter) ? letter : Text();
}

// As word lists have it.
std::string InSmallLetters(const std::string& keys, GameLocale locale) {
    return CharacterMappings::ConvertAllMultiCharacters(locale, Culture::Of(ToIsoString(locale)).ToLower(keys));
}

// Of any language, so also one for which this game has no tile.
bool IsLetter(const Text& typed) { return !typed.Empty() && Base::IsLetter(CodePoints(typed)[0]); }

}

bool Typing::IsLocked() const {
    return !_manager.IsIn(READY_SELF_PLAYER, READY_OPPONENT_PLAYER, SYNC) || _manager.IsBusy() || _manager.Board.Tiles.IsEscrowOpen;
}

// Who leaves during the player's own turn is told of at its end.
bool Typing::AwaitsTurn() const { return !_manager.IsIn(READY_SELF_PLAYER) && _manager.Board.HasTurnToShow(); }

bool Typing::IsFree(int square) const {
    auto& tiles = _manager.Board.Tiles;
    return tiles.Squares.Contains(square) && !tiles.GetTile(square, TileLayer::BOARD) && !tiles.Squares.GetSquare(square)->IsDisabled;
}

std::map<int, Text> Typing::Laid() const {
    std::map<int, Text> laid;
    for (auto& tile : _manager.Board.Tiles.GetBoardPlayableTiles()) laid[tile->Index] = tile->Content;
    return laid;
}

// A key that writes comes twice: first without its text. An input method writes several letters at once.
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
    if (HasToWait(stroke)) return Await(stroke);
    if (!IsLocked()) TakeKey(stroke);
}

void Typing::TakeKey(const Keystroke& stroke) {
    if (IsLetter(stroke.text)) {
        _manager.Panels.CloseAllVMs();  // nobody lays tiles under a window
        return Type(LetterOf(stroke.text, _manager.Game->GameLocale).Or(stroke.text));
    }
    if (_manager.Turn.IsAside()) return _manager.Panels.ChooseByKey(stroke);  // what was typed lies there again when the panel closes
    switch (stroke.key) {
    case Key::Left: return Turn(EdgeType::LEFT);
    case Key::Right: return Turn(EdgeType::RIGHT);
    case Key::Up: return Turn(EdgeType::UP);
    case Key::Down: return Turn(EdgeType::DOWN);
    case Key::Enter:
    case Key::Backspace: break;
    default: return _manager.Panels.ChooseByKey(stroke);
    }
    if (stroke.key == Key::Backspace) return TakeBackLast();
    CatchUp();
    if (NameLeftOut()) return;
    if (!_laid.empty()) return _manager.Turn.PlayPress();
    if (auto* button = _manager.Views.Footer->node->Find("Bar/Playing/Play")) TapByKey(*button);  // it may say "More games" by now
}

// ---- Keys that come too early ----

bool Typing::MayBeTaken(const Keystroke& stroke) const {
    const bool isEnter = stroke.key == Key::Enter;
    if (IsLocked() || (isEnter && _manager.IsIn(SYNC))) return false;
    return !AwaitsTurn() || !(isEnter || IsLetter(stroke.text));
}

// Behind others each keeps its place. Enter and Backspace by themselves are about tiles that lie there.
bool Typing::HasToWait(const Keystroke& stroke) const {
    using enum Key;
    const bool isOfTiles = stroke.key == Enter || stroke.key == Backspace;
    const bool isArrow = stroke.key == Left || stroke.key == Right || stroke.key == Up || stroke.key == Down;
    if (IsAnyWaiting()) return IsLetter(stroke.text) || isOfTiles || isArrow;
    return !MayBeTaken(stroke) && (IsLetter(stroke.text) || (isOfTiles && !Laid().empty()));
}

void Typing::Await(const Keystroke& stroke) {
    if (!_taking.Running()) _waiting.clear();  // they were for a board that has gone
    _waiting.push_back(stroke);
    if (!_taking.Running()) _taking = _manager.Start(TakeWaiting());
}

// Whoever typed it long ago doesn't mean it any more.
Routine Typing::TakeWaiting() {
    constexpr double patience = 15;
    const auto isReady = [this] { return _waiting.empty() || MayBeTaken(_waiting.front()); };
    while (!_waiting.empty()) {
        if (!isReady()) {
            co_await Until(isReady, patience);
            if (!isReady()) _waiting.clear();
            if (HasLostPlace()) std::erase_if(_waiting, [](auto& stroke) { return stroke.key == Key::Enter; });  // nobody plays unseen elsewhere
            continue;
        }
        const Keystroke stroke = std::move(_waiting.front());
        _waiting.pop_front();
        const bool isForNothing = stroke.key == Key::Enter && Laid().empty() && LastLeftOut().empty();  // what it was for has been played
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

bool Typing::ForgetWaiting() { return IsAnyWaiting() && (_waiting.clear(), true); }

// Backspace takes back the rightmost one that was put aside.
bool Typing::Exchange(const Text& letter, Key key) {
    Ref<TileModel> chosen;
    bool isOpen = false;
    for (auto tile : _manager.Board.Tiles.Tiles) {
        const bool isExchanged = tile->VisualState == TileVisualState::EXCHANGE_SALE || tile->VisualState == TileVisualState::EXCHANGE_ESCROW;
        if (!isExchanged || !tile->IsPlayable) continue;  // one that has been given away may still be there
        isOpen = true;
        const bool isMeant = tile->IsRack() ? !letter.Empty() && tile->Content == letter : key == Key::Backspace && (!chosen || tile->Index > chosen->Index);
        if (isMeant && tile->IsMovable && !tile->IsBusy()) chosen = tile;
    }
    if (!chosen) return isOpen;
    chosen->DragStart();
    TileTouch::Exchange(*chosen);
    chosen->DragCancel(TileAnimationType::ANIMATE, false);  // if nothing took it
    return true;
}

// ---- Letters ----

void Typing::CatchUp() {
    if (Laid() != _laid) {
        LetLie();
        _next = -1;
    }
}

// Whoever types on doesn't mean the letter that Enter has named.
void Typing::LeaveRefused() {
    if (!_manager.Turn.Preview || !_manager.Turn.Preview->WasTried) return;
    for (const std::string named = LeftOut(); !named.empty() && LeftOut() == named;) _typed.pop_back();
    _tried = _typed.size();
}

void Typing::Type(const Text& letter) {
    _isTyping = true;
    CatchUp();
    LeaveRefused();
    const std::string key = ReadableWord(_manager.Game->GameLocale, letter.View()).Str();
    std::string begun;
    if (BeginsAnother(key)) {
        begun = AllKeys(_tried);
        TakeBack();
    }
    Add(begun + key);
}

// The letter can't go on with the refused one, but with those typed since, when its tiles are his again.
bool Typing::BeginsAnother(const std::string& key) const {
    const std::string keys = Keys(), begun = Keys(_tried);
    if (_tried == 0 || (CanBeWord(keys + key) && HasTile(key, _word))) return false;
    Word tiles = _word;
    std::erase_if(tiles, [&](auto& letter) { return letter.from < keys.size() - begun.size(); });
    return CanBeWord(begun + key) && HasTile(key, tiles);
}

void Typing::Add(std::string_view keys) {
    while (!keys.empty()) {
        const std::string key(FirstCharacter(keys)), leftOut = LeftOut();
        keys.remove_prefix(key.size());
        if (key == leftOut && !LacksRoom()) continue;  // pressed once more, or still
        const bool isOfOther = !leftOut.empty() && !CanBeWord(Keys() + key) && CanBeWord(leftOut + key);
        if (isOfOther) {
            _typed.back().key += key;  // of a word of which he lacks the beginning
            continue;
        }
        const bool isLaid = Join(key);
        if (isLaid) ForgetSlips(key);
        _typed.push_back({key, !isLaid});
    }
    Tell();
}

// He has begun anew, if no word goes on from what was left out with the next letter. Of what he types behind other tiles nobody can
// say that: it needn't begin a word.
void Typing::ForgetSlips(const std::string& next) {
    const int before = _manager.Board.Squares.GetNeighborIndex(_start.square, _start.isDown ? EdgeType::UP : EdgeType::LEFT);
    if (!Keys().empty() || !CanBeWord(next) || (!_isAnywhere && before >= 0 && TileAt(before))) return;
    while (!_typed.empty() && !CanBeWord(AllKeys() + next)) _typed.pop_back();
    _tried = 0;
}

bool Typing::Join(const std::string& key) {
    const std::string keys = Keys();
    if (keys.empty()) {
        _isAnywhere = _laid.empty() && !CanBeginAt(Next().square);  // nobody chooses a square that leads to nothing
        if (_isAnywhere) Begin(FirstSquare());
        _start = Next();
    }
    if (_start.square < 0) return false;
    bool isLaid = Place(keys + key);
    if (!isLaid && !keys.empty() && _word.empty() && Place(key)) {  // the letters of the board were not what he thought of
        for (auto& typed : _typed) typed.isLeftOut = true;
        isLaid = true;
    }
    _laid = Laid();
    if (_isAnywhere) _square = -1;
    return isLaid;
}

bool Typing::NameLeftOut() {
    const auto last = std::ranges::find(_typed.rbegin(), _typed.rend(), true, &Typed::isLeftOut);
    if (last == _typed.rend()) return false;
    std::rotate(last.base() - 1, last.base(), _typed.end());  // as if it had just been typed
    Tell();
    _manager.Turn.Preview->WasTried = true;
    WordPlayedEvent::Raise(PlayWordStatus::ERROR);
    _manager.Panels.ShowInvalidPlay();
    return true;
}

void Typing::TakeBackLast() {
    if (_manager.Turn.Preview && !_manager.Turn.Preview->RefusedLetter.Empty() && !LeftOut().empty()) {  // it is what he means
        auto letters = CodePoints(LeftOut());  // with those behind it
        if (letters.size() > 1) letters.pop_back(), _typed.back().key = FromCodePoints(letters);
        else _typed.pop_back();
        return _manager.Turn.UpdateTurnAttempt();
    }
    CatchUp();
    if (_laid.empty()) return _typed.empty() ? void(Cancel()) : LetLie();
    if (_word.empty()) {  // laid by hand
        const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
        return (*std::ranges::max_element(laid, {}, &TileModel::Index))->RecallToRack(TileAnimationType::RECALL);
    }
    const Letter last = _word.back();
    _word.pop_back();
    while (Keys().size() > last.from) _typed.pop_back();
    _tried = 0;
    last.tile->RecallToRack(TileAnimationType::RECALL);
    const bool isAllHis = _word.size() == CodePoints(Keys()).size();  // or elsewhere it might take more tiles
    if (_isAnywhere && isAllHis && !_word.empty()) Place(Keys());
    _laid = Laid();
    if (Keys().empty()) LetLie();
    else if (_word.empty()) _tried = _typed.size();  // letters of the board alone: he may go on with them, or not mean them any more
    _manager.Turn.UpdateTurnAttempt();
}

// As if the hand had laid it. Where nothing does, nothing was typed.
void Typing::LetLie() {
    _laid = Laid();
    _word.clear();
    _tried = 0;
    std::erase_if(_typed, [this](auto& typed) { return !typed.isLeftOut || _laid.empty(); });
    const auto& said = _manager.Turn.Preview;
    if (said && (_laid.empty() || said->WasTried)) _manager.Turn.UpdateTurnAttempt();
}

std::string Typing::Keys(size_t from) const {
    std::string keys;
    for (auto& typed : _typed | std::views::drop(from)) {
        if (!typed.isLeftOut) keys += typed.key;
    }
    return keys;
}

std::string Typing::AllKeys(size_t from) const {
    std::string keys;
    for (auto& typed : _typed | std::views::drop(from)) keys += typed.key;
    return keys;
}

std::string Typing::Meant() const { return LacksRoom() ? AllKeys() : Keys(); }

std::string Typing::LeftOut() const { return _typed.empty() || !_typed.back().isLeftOut ? "" : _typed.back().key; }

std::string Typing::LastLeftOut() const {
    const auto last = std::ranges::find(_typed.rbegin(), _typed.rend(), true, &Typed::isLeftOut);
    return last == _typed.rend() ? "" : last->key;
}

bool Typing::IsWord(const std::string& keys) const {
    auto& words = *_manager.Board.Rules().Dictionary->Dawg();
    return words.HasWord(InSmallLetters(keys, words.Locale()));
}

bool Typing::CanBeWord(const std::string& keys) const {
    auto& words = *_manager.Board.Rules().Dictionary->Dawg();
    const std::string typed = InSmallLetters(keys, words.Locale());
    return words.HasPrefix(typed) || std::ranges::any_of(CharacterMappings::CharacterConversion(words.Locale()), [&](auto& two) {
        return typed.ends_with(two.letter[0]) && words.HasPrefix(typed.substr(0, typed.size() - 1).append(two.character));  // half of it
    });
}

bool Typing::Place(const std::string& keys) {
    const auto best = _isAnywhere ? BestPlace(keys) : std::nullopt;
    if (best) {
        _start = *best;
        _isDown = best->isDown;
    }
    if (!_isAnywhere || best || !CanBeWord(keys)) return Read(keys);

    // It is no word yet, or one that fits nowhere. That one lies for itself, so that all see what was typed, and nobody reads
    // that it makes wrong words with others.
    auto& squares = _manager.Board.Squares;
    const auto before = _start;
    const auto distance = [&](const TypingCursor::Place& place) {
        return std::abs(place.square / squares.Width - before.square / squares.Width) + std::abs(place.square % squares.Width - before.square % squares.Width);
    };
    std::vector<TypingCursor::Place> places;
    for (int square = 0; square < squares.Count(); ++square) places.insert(places.end(), {{square, before.isDown}, {square, !before.isDown}});
    std::ranges::stable_sort(places, {}, distance);
    const bool isWhole = IsWord(keys);
    for (auto allowed : {Touching::NOTHING, Touching::SIDEWAYS, Touching::ANYTHING}) {
        if (allowed != Touching::ANYTHING && !isWhole) continue;
        for (auto& place : places) {
            _start = place;
            if (ReadWhole(keys, allowed)) return true;
        }
    }
    _start = before;
    return false;
}

// What is no word yet may become one with the next key. If it can't, he types only what he lays between other tiles.
std::optional<TypingCursor::Place> Typing::BestPlace(const std::string& keys) const {
    auto& board = _manager.Board;
    auto& rules = board.Rules();
    auto& layout = *rules.Classic->BoardLayout;
    auto& state = *rules.Classic->BoardState;
    auto& words = *rules.Dictionary->Dawg();
    const auto locale = words.Locale();
    const std::string typed = InSmallLetters(keys, locale);
    const bool isWhole = words.HasWord(typed);
    if ((!isWhole && CanBeWord(keys)) || AwaitsTurn()) return std::nullopt;

    RackLetters letters, blanks;
    for (auto tile : board.Tiles.Tiles) {
        if (!tile->IsPlayable) continue;
        const std::string letter = CharacterMappings::ConvertAllMultiCharacters(locale, tile->Content.View());
        if (tile->IsBlank) blanks.push_back(Dawg::Blank);
        else if (typed.find(letter) != typed.npos) letters.push_back(Dawg::LetterToIndex(letter, locale));
    }
    float most = -1;
    std::optional<TypingCursor::Place> best;
    const auto search = [&] {
        AllValidMovesFilter found(layout);
        GenerateMoves(words, layout, state.FlagsBySquare(layout), letters, found);
        for (auto& move : found.Moves) {
            const auto squares = move.GetBoardIndexes(locale, layout.Width);
            const auto word = CodePoints(move.word.View());
            TypingCursor::Place place{.square = -1, .isDown = move.isVertical};
            std::u32string laid;
            for (size_t i = 0; i < squares.size(); ++i) {
                if (state.HasTileOnIndex(squares[i])) continue;
                if (laid.empty()) place.square = squares[i];
                laid += word[i];
            }
            const bool isMeant = FromCodePoints(isWhole ? word : laid) == typed;
            if (!isMeant || move.score < most || (move.score == most && place != _start)) continue;
            most = move.score;
            best = place;
        }
    };
    search();
    if (!best && !blanks.empty()) {  // spent only on a word that needs them
        letters.insert(letters.end(), blanks.begin(), blanks.end());
        search();
    }
    return best;
}

Text Typing::WordWithoutRoom() const {
    if (!_isAnywhere || _word.empty() || Laid() != _laid || AwaitsTurn()) return "";
    const std::string leftOut = LeftOut(), word = Keys() + leftOut;
    const bool isMeant = leftOut.empty() ? LastLeftOut().empty() && IsWord(word) : LacksRoom() && CanBeWord(word);
    return isMeant && !BestPlace(word) ? word : "";
}

Text Typing::UnknownWord() const {
    const std::string keys = Keys().empty() ? "" : Meant();
    const bool isOfBoard = _word.empty();  // so far
    return Laid() == _laid && (isOfBoard || (_isAnywhere && !IsWord(keys))) ? keys : "";
}

// The way that alone makes valid words is the one he means; if both do, or none, the whole word.
bool Typing::Read(const std::string& keys) {
    Word whole, own;
    const bool canBeWhole = Spell(keys, 0, WordStart(), true, whole) || Spell(keys, 0, _start.square, true, whole);
    const bool canBeOwn = Spell(keys, 0, _start.square, false, own);
    if (!canBeWhole && !canBeOwn) return false;
    Lay(!canBeWhole || (canBeOwn && MakesWords(own) && !MakesWords(whole)) ? own : whole);
    return true;
}

// With those that lie there already, but never only his own between them.
bool Typing::ReadWhole(const std::string& keys, Touching allowed) {
    Word word;
    const bool canBeLonger = allowed == Touching::ANYTHING;
    const bool isAllSeen = canBeLonger && Spell(keys, 0, _start.square, true, word);  // best, while nobody knows where it will lie
    if (!isAllSeen && !Spell(keys, 0, WordStart(), true, word)) return false;
    const auto isTaken = [&](int square, EdgeType edge) {
        const int neighbor = _manager.Board.Squares.GetNeighborIndex(square, edge);
        return neighbor >= 0 && TileAt(neighbor);
    };
    if (!canBeLonger && (word.empty() || isTaken(word.back().square, _start.isDown ? EdgeType::DOWN : EdgeType::RIGHT))) return false;
    const auto touches = [&](const Letter& letter) {
        return std::ranges::any_of(std::array{EdgeType::LEFT, EdgeType::RIGHT, EdgeType::UP, EdgeType::DOWN}, [&](EdgeType edge) { return isTaken(letter.square, edge); });
    };
    if (allowed == Touching::NOTHING && std::ranges::any_of(word, touches)) return false;
    Lay(std::move(word));
    return true;
}

// His own tiles, or also those that lie there already; but not what he has laid by hand. A letter of two characters is typed
// by both, and lies there from the first on when there is no other that begins so.
bool Typing::Spell(std::string_view keys, size_t from, int square, bool isWhole, Word& word) const {
    if (from >= keys.size()) return true;
    const auto rest = keys.substr(from);
    auto& squares = _manager.Board.Squares;
    if (!squares.Contains(square) || squares.GetSquare(square)->IsDisabled) return false;
    const int next = squares.GetNeighborIndex(square, _start.isDown ? EdgeType::DOWN : EdgeType::RIGHT);
    const auto locale = _manager.Game->GameLocale;
    if (const auto tile = TileAt(square)) {
        const std::string lying = isWhole && !tile->IsPlayable ? ReadableWord(locale, tile->Content.View()).Str() : "";
        return lying.starts_with(rest) || (rest.starts_with(lying) && Spell(keys, from + lying.size(), next, isWhole, word));
    }
    std::vector<std::pair<std::string, Text>> letters;
    for (auto letter : CharacterMappings::CharacterMap(locale)) {
        const std::string typed = ReadableWord(locale, letter).Str();
        if (letter != Tile::BLANK_LETTER && (rest.starts_with(typed) || typed.starts_with(rest))) letters.emplace_back(typed, letter);
    }
    std::ranges::stable_sort(letters, std::greater(), [&](auto& letter) { return rest.starts_with(letter.first) ? letter.first.size() : 0; });
    for (auto& [typed, letter] : letters) {
        const auto tile = TileFor(letter, square, word);
        if (!tile || (tile->IsBlank && !rest.starts_with(typed))) continue;
        word.push_back({tile, letter, square, from});
        if (Spell(keys, from + typed.size(), next, isWhole, word)) return true;
        word.pop_back();
    }
    return false;
}

Ref<TileModel> Typing::TileAt(int square) const {
    auto tile = _manager.Board.Tiles.GetTile(square, TileLayer::BOARD);
    return std::ranges::count(_word, tile, &Letter::tile) ? nullptr : tile;
}

int Typing::WordStart() const {
    for (int square = _start.square;;) {
        const int before = _manager.Board.Squares.GetNeighborIndex(square, _start.isDown ? EdgeType::UP : EdgeType::LEFT);
        const auto tile = before < 0 ? nullptr : TileAt(before);
        if (!tile || tile->IsPlayable) return square;
        square = before;
    }
}

// Best the one that lies there already.
Ref<TileModel> Typing::TileFor(const Text& letter, int square, const Word& word) const {
    auto tiles = _manager.Board.Tiles.GetRackTiles();
    for (auto& typed : _word) {
        if (typed.tile->IsBoard()) tiles.push_back(typed.tile);
    }
    std::erase_if(tiles, [&](auto& tile) {
        const bool canBeTouched = tile->IsPlayable && tile->IsMovable && !tile->IsBusy() && tile->VisualState != TileVisualState::DISABLE;
        return !canBeTouched || (!tile->IsBlank && tile->Content != letter) || std::ranges::count(word, tile, &Letter::tile);
    });
    const auto best = std::ranges::min_element(tiles, {}, [&](auto& tile) {
        const bool isThere = tile->IsBoard() && tile->Index == square && tile->Content == letter;
        return std::tuple(!isThere, tile->IsBlank, tile->IsBoard());
    });
    return best == tiles.end() ? nullptr : *best;
}

bool Typing::HasTile(const std::string& key, const Word& besides) const {
    const Text letter = LetterOf(FirstCharacter(key), _manager.Game->GameLocale);
    return !letter.Empty() && TileFor(letter, -1, besides);
}

bool Typing::MakesWords(const Word& word) const {
    auto& rules = _manager.Board.Rules();
    std::vector<Ref<Tile>> tiles;
    auto add = [&](const Text& letter, int square) {
        tiles.push_back(Tile::CreateFromLocaleLetter({_manager.Game->GameLocale, letter}));
        tiles.back()->BoardIndex = square;
    };
    for (auto& letter : word) add(letter.letter, letter.square);
    for (auto& tile : _manager.Board.Tiles.GetBoardPlayableTiles()) {
        if (!std::ranges::count(_word, tile, &Letter::tile)) add(tile->Content, tile->Index);
    }
    rules.Dictionary->SetupTiles(tiles);
    return PlaceTiles(*rules.Classic->BoardLayout, *rules.Classic->BoardState, tiles, rules.Dictionary.Get(), false).State == BoardSubmitState::OK;
}

void Typing::Lay(Word word) {
    for (auto& typed : _word) {
        const bool stays = std::ranges::any_of(word, [&](auto& letter) {
            return letter.tile == typed.tile && letter.square == typed.tile->Index && letter.letter == typed.tile->Content;
        });
        if (!stays) typed.tile->RecallToRack(TileAnimationType::RECALL);
    }
    _word = std::move(word);
    for (auto& [tile, letter, square, from] : _word) {
        if (tile->IsBoard()) continue;
        tile->DragStart();
        if (tile->IsBlank) _manager.Board.Tiles.SetBlankTileLetterValue(*tile, letter);
        tile->Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
    }
}

Text Typing::RefusedLetter() const { return Laid() == _laid ? FirstCharacter(LastLeftOut()) : ""; }

void Typing::Tell() {
    _manager.Turn.UpdateTurnAttempt();  // a letter of the board has moved no tile
    if (LeftOut().empty()) return;
    for (auto& tile : _manager.Board.Tiles.GetRackTiles()) {
        const auto look = tile->VisualState;
        tile->SetVisualState(TileVisualState::INVALID);  // it shakes
        tile->SetVisualState(look);
    }
    LexaroAudioConfig::PlaySound(LexaroAudioType::InvalidWord);
}

void Typing::TakeBack() {
    for (auto& typed : std::exchange(_word, {})) typed.tile->RecallToRack(TileAnimationType::RECALL);
    EndWord();
    _laid = Laid();
}

// ---- Clicks ----

void Typing::Take(TileModel& tile) {
    if (IsLocked()) return;
    const auto place = Cursor();
    if (place.square < 0) return tile.SetAnimationState(TileAnimationType::EXCHANGE_TILE_ESCROW, true);
    LayOn(place.square, tile);
    _isDown = place.isDown;
    _next = place.square;
    LetLie();
}

// Any other movement has put it down already.
Ref<TileModel> Typing::PutDown() {
    const auto rack = _manager.Board.Tiles.GetRackTiles();
    const auto held = std::ranges::find(rack, TileAnimationType::EXCHANGE_TILE_ESCROW, &TileModel::AnimateState);
    if (held == rack.end()) return nullptr;
    (*held)->SetAnimationState(TileAnimationType::EXCHANGE_TILE_SALE, true);
    return *held;
}

void Typing::LayOn(int square, TileModel& tile) {
    tile.DragStart();
    tile.Move(square, TileLayer::BOARD, TileAnimationType::ANIMATE);
}

bool Typing::Cancel() {
    const bool isTold = _manager.Turn.Preview != nullptr, isAny = PutDown() || Cursor().square >= 0 || isTold;
    EndWord();
    if (isTold) _manager.Turn.UpdateTurnAttempt();
    return isAny;
}

// ---- The cursor ----

TypingCursor::Place Typing::Next() const {
    const auto laid = _manager.Board.Tiles.GetBoardPlayableTiles();
    if (IsLocked() || _manager.Board.Tiles.GetRackTiles().empty()) return {};
    if (laid.empty()) return IsFree(_square) ? TypingCursor::Place{_square, RunsDownFrom(_square)} : TypingCursor::Place();
    const bool goesOn = _next >= 0 && Laid() == _laid;
    if (goesOn && IsFree(_next)) return {_next, RunsDownFrom(_next)};
    const auto [first, last] = std::ranges::minmax(laid, {}, &TileModel::Index);
    const int from = goesOn ? _next : last->Index;
    const bool isDown = laid.size() > 1 ? (last->Index - first->Index) % _manager.Board.Squares.Width == 0 : RunsDownFrom(from);
    return {Beyond(from, isDown), isDown};
}

// A word that was just typed comes along.
void Typing::Aim(int square) {
    const auto held = PutDown();
    if (IsLocked() || !IsFree(square)) return;
    if (held) {
        _isTyping = false;  // he says of each tile where it goes
        return LayOn(square, *held);
    }
    CatchUp();
    _isTyping = true;
    const bool isTyped = !_word.empty() && _word.size() == _laid.size();
    const std::string keys = AllKeys();
    if (square == Next().square && _laid.empty() && _isTurned) {
        EndWord();
    } else if (square == Next().square && (_laid.empty() || isTyped || square == _next)) {
        _isDown = !Next().isDown;
        _isTurned = true;
    } else if (isTyped) {
        TakeBack();
        Begin(square);
        return Add(keys);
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
    _typed.clear();
    _word.clear();
    _laid.clear();
    _tried = 0;
    _square = _next = -1;
    _isDown.reset();
}

// As it fits, or downwards, where only such a word would meet a tile.
void Typing::Begin(int square) {
    _square = square;
    _isTurned = false;
    _isDown = !CanBeginAt(square, false) && CanBeginAt(square, true) ? std::optional(true) : std::nullopt;
}

void Typing::Turn(EdgeType arrow) {
    const bool isDown = arrow == EdgeType::UP || arrow == EdgeType::DOWN;
    CatchUp();
    LetLie();
    const bool isBegun = !_laid.empty();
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
    return !isTaken(EdgeType::LEFT) && !isTaken(EdgeType::RIGHT) && (isTaken(EdgeType::UP) || isTaken(EdgeType::DOWN));
}

// ---- Where a word begins by itself ----

int Typing::FirstSquare() const {
    auto& tiles = _manager.Board.Tiles;
    if (auto* grid = TileDropManager::GetGrid(TileLayer::BOARD)) {
        const Vec2 mouse = Camera::Of(*grid->node).ScreenToWorld(Input::MousePosition()).Flat();
        const int square = grid->Contains(mouse, 0) ? grid->GetIndexFromPosition(mouse) : -1;
        if (square >= 0 && CanBeginAt(square)) return square;
    }
    if (tiles.GetTilesOfLayer(TileLayer::BOARD).empty()) return tiles.Squares.StartIndex();
    if (const int square = SquareAtLastWord(); square >= 0) return square;
    const auto any = std::ranges::find_if(tiles.Squares.Squares, [&](auto& square) { return CanBeginAt(square->Index); });
    return any == tiles.Squares.Squares.end() ? -1 : (*any)->Index;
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

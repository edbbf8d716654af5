#pragma once
#include "engine/input.h"
#include "match/board/manager/flows.h"
#include "match/board/view/typing_cursor.h"
#include "match/core/board_squares.h"
#include "match/core/turn_data.h"
#include "match/core/typed_word.h"

namespace Lexaro {

// What the keyboard does in a match: a letter lays its tile where the cursor stands, Backspace takes back the last, Enter plays
// them. The arrows move the cursor while nothing is laid, and turn the word: across first, then down. While a blank waits for
// its letter, that is chosen; while tiles are exchanged, they are. Tiles that can't be touched can't be typed.
//
// Whoever has clicked no square finds his word where it brings most, as soon as it is one that fits somewhere. Until then it
// lies under the mouse, where one can begin there, else on the star or beside the last word. A click puts it elsewhere, if a word can begin there.
//
// Some type only the letters that they lay, others the whole word, with those that lie there: with each key all of them are read
// anew, in both ways. Keys that come while the board shows something wait for it, Enter and Backspace too.
//
// What one sees on the board is what Play, Enter and Backspace are about. A letter that can't be laid is felt, left out and named
// until it is taken back; all others are laid. Enter names it, too; once he has read that, a second Enter plays the rest, unless two are
// missing. But one that came first was a slip, and is forgotten, if no word goes on from it as he does. Backspace takes it back if
// nothing was laid since, or else the last tile with all that was typed since.
// After a refused word, or one of which all tiles were taken back, the next letters go on with it if they can, else they begin another
// one in its place.
//
// Clicks lay tiles, too. One on the rack lays its tile where the cursor stands; where none does, it holds the tile up for the
// square that is clicked next.
class Typing : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void Press(const Keystroke& stroke);
    // a click: the next tile goes there; on the same one again the word turns, then the cursor goes
    void Aim(int square);
    void Take(TileModel& tile);  // a click on the rack
    Ref<TileModel> PutDown();  // the one that was held up, or null
    bool Cancel();  // whether there was such a tile, or a cursor
    bool ForgetWaiting();  // whether there were keys that came too early
    void EndWord();  // what was chosen for it holds for no other

    TypingCursor::Place Cursor() const { return _isTyping ? Next() : TypingCursor::Place(); }
    TypedFault Fault(PlayWordStatus asItLies) const;  // of the typed word
    // in place of playing the rest; false: none is missing, or he means the rest
    bool NameMissing();

private:
    void PressOne(const Keystroke& stroke);  // one letter at most
    void TakeKey(const Keystroke& stroke);
    bool Exchange(const Text& letter, Key key);  // false: there is no panel for it

    bool IsLocked() const;
    bool AwaitsTurn() const;  // of another player
    bool MayBeTaken(const Keystroke& stroke) const;
    bool HasToWait(const Keystroke& stroke) const;
    bool IsAnyWaiting() const { return _taking.Running() && !_waiting.empty(); }
    void Await(const Keystroke& stroke);
    Routine TakeWaiting();
    bool HasLostPlace() const;  // to a word of another player

    std::map<int, Text> Laid() const;
    bool IsTyped(const TileModel& tile) const;
    TypingBoard Around() const;  // the typed word
    void CatchUp();  // with what the hand has done since the last key
    void LetLie();  // the next letters are no longer read together with those that lie there
    void Type(char32_t letter);
    void BeginWord();
    void Show(TypedReading reading);
    void Shake();
    void TakeBackLast();
    const TypedReading::Missing* LastMissing() const {
        return _reading.missing.empty() ? nullptr : &_reading.missing.back();
    }
    bool FitsNowhere() const;
    bool IsRestOffered() const;  // Enter has said that it plays the others

    void LayOn(int square, TileModel& tile);

    TypingCursor::Place Next() const;  // of the next letter
    void Turn(EdgeType arrow);
    void Begin(int square);
    int Beyond(int square, bool isDown) const;  // the next free one; -1: none
    bool RunsDownFrom(int square) const;
    bool IsFree(int square) const;
    int FirstSquare() const;
    bool CanBeginAt(int square) const { return CanBeginAt(square, false) || CanBeginAt(square, true); }
    bool CanBeginAt(int square, bool isDown) const;
    int SquareAtLastWord() const;

    TypedWord _typed;
    TypedReading _reading;
    std::map<int, Text> _laid;  // after the last key or click

    bool _isTyping = false;  // or else a cursor would only be in the way
    int _square = -1;  // where the player wants to begin
    // where he wants to go on, or beyond the tile there, as long as he changes nothing else
    int _next = -1;
    std::optional<bool> _isDown;  // as he wants it; none: as it fits
    bool _isTurned = false;  // by a click

    std::deque<Keystroke> _waiting;  // until the board is free for them, in their order
    RoutineHandle _taking;
    RoutineHandle _naming;  // a missing letter: nobody can have read yet which
};

}

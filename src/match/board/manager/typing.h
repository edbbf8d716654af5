// What the keyboard and clicks do on the board of a match.
#pragma once
#include "engine/input.h"
#include "match/board/manager/flows.h"
#include "match/board/view/typing_cursor.h"
#include "match/core/board_squares.h"
#include "match/core/turn_data.h"
#include "match/core/typed_word.h"

namespace Lexaro {

// Lays tiles for the letters that the player types, and for clicks.
//
// A letter lays its tile at the cursor. Backspace takes the last one back, and Enter plays the word. An arrow
// key turns the word, or moves the cursor along if no tile is laid yet. While a blank needs a letter, keys
// choose it, and while the player exchanges tiles, they put tiles aside. Tiles that the player can't touch
// can't be typed either.
//
// Space shuffles the rack, or takes back tiles that were laid by hand or refused. It leaves a word alone that
// is being typed, because typing hands easily touch the space bar.
//
// Where the word lies: as soon as the typed letters are a word that fits somewhere, they move to the place
// where it scores most. Until then they lie under the mouse pointer, if a word can begin there, or else on
// the start square or beside the last word. If the player clicks a square where a word can begin, the word
// begins there.
//
// What counts as typed: players may type only the letters that they lay, or the whole word, including letters
// that are on the board already. With each key, all typed letters are read again in both ways (see
// typed_word.h). Keys that are pressed while the board is busy wait until it is free. So do Enter and
// Backspace.
//
// Missing letters: if the player has no tile for a letter, or no room for it, the rack shakes, and the header
// names the letter. The other letters are laid without it. Enter then names the letter, too, instead of
// playing. Once the player has had time to read that, another Enter plays the other letters, unless two are
// missing. A missing letter at the beginning is taken for a slip and forgotten, if no word can begin with it
// and the letter that follows. Backspace removes a missing letter if that was typed last, or if Enter has
// just named it. Otherwise, it removes the last tile and everything typed after it.
//
// After a refused word, or when all its tiles were taken back, the next letters continue that word if
// possible. Otherwise they replace it.
//
// Clicks: a click on a tile of the rack lays it at the cursor. Without a cursor, the tile is held up, and the
// next click on a square lays it there.
class Typing : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void OnKeystroke(const Keystroke& stroke);
    // Called for a click on a square. The next tile goes there. A second click on the same square turns the
    // word, and a third one removes the cursor.
    void OnSquareClicked(int square);
    void OnRackTileClicked(TileModel& tile);  // called for a click on a tile of the rack
    Ref<TileModel> PutDownTile();  // puts a held-up tile back on the rack; returns null if there is none
    bool Cancel();  // ForgetWord() and PutDownTile(); returns false if there was nothing to cancel
    bool DropWaitingKeys();  // drops the keys that wait for the board, and returns whether there were any
    void ForgetWord();  // forgets the typed letters, and the place and direction chosen for them

    TypingCursor::Place CursorPlace() const { return _isTyping ? NextPlace() : TypingCursor::Place(); }
    // What is wrong with the typed word. `laidStatus` is the status of the laid tiles.
    TypedFault FindFault(PlayWordStatus laidStatus) const;
    // Tells the player which typed letter is missing. Returns false if the word can be played: no letter is
    // missing, or the player has been told and wants to play the others.
    bool ShowMissingLetter();

private:
    void HandleOneKey(const Keystroke& stroke);  // with at most one letter
    void ApplyKey(const Keystroke& stroke);
    void ShuffleOrRecallBySpace();
    bool ExchangeByKey(const Text& letter, Key key);  // returns false if the player isn't exchanging tiles

    bool IsLocked() const;
    bool MustShowTurnFirst() const;  // another player's turn has to be shown first
    bool CanApply(const Keystroke& stroke) const;
    bool HasToWait(const Keystroke& stroke) const;
    bool HasWaitingKeys() const { return _keyRoutine.IsRunning() && !_waitingKeys.empty(); }
    void QueueKey(const Keystroke& stroke);
    Routine ApplyWaitingKeys();
    bool HasLostPlace() const;  // another player has laid a tile where this word lies or begins

    std::map<int, Text> LaidLetters() const;  // the letters of the player's laid tiles, by square
    bool IsTyped(const TileModel& tile) const;
    TypingBoard CreateTypingBoard() const;  // the board and the rack as they would be without the typed tiles
    void NoticeMovedTiles();  // takes notice of tiles that were moved by hand since the last key
    void ReleaseTypedTiles();  // from now on, treats the typed tiles as if they had been laid by hand
    void AddLetter(char32_t letter);
    void BeginWord();
    void LayTypedTiles(TypedReading reading);
    void ShakeRack();
    void TakeBackLastTile();
    const TypedReading::MissingLetter* LastMissingLetter() const {
        return _reading.missingLetters.empty() ? nullptr : &_reading.missingLetters.back();
    }
    bool MayLieAnywhere() const { return _typed.startSquare == -1; }  // the word goes wherever it scores most
    bool FitsNowhere() const;
    bool IsRestOffered() const;  // the player was told that Enter plays the other letters

    void LayTileOn(int square, TileModel& tile);

    TypingCursor::Place NextPlace() const;  // where the next letter goes
    void TurnOrMoveCursor(EdgeType arrow);
    void BeginAt(int square);
    int NextFreeSquare(int square, bool isDown) const;  // the next free square in this direction, or -1
    bool RunsDownFrom(int square) const;
    bool IsFree(int square) const;
    int FindFirstSquare() const;
    bool CanBeginAt(int square) const { return CanBeginAt(square, false) || CanBeginAt(square, true); }
    bool CanBeginAt(int square, bool isDown) const;
    int FindSquareAtLastWord() const;

    TypedWord _typed;
    TypedReading _reading;
    std::map<int, Text> _lastLaidLetters;  // LaidLetters() after the last key or click

    bool _isTyping = false;  // if false, no cursor is shown
    int _chosenStart = -1;  // where the player wants the word to begin, or -1
    // The square on which the player wants to go on with the word, or -1. If a tile lies there, the cursor is
    // behind it. Ignored once any other tile has changed.
    int _chosenNext = -1;
    std::optional<bool> _wantsDown;  // the direction that the player wants; none: whichever fits
    bool _isTurned = false;  // by a click on the cursor

    std::deque<Keystroke> _waitingKeys;  // keys that wait until the board is free, the oldest first
    RoutineHandle _keyRoutine;
    RoutineHandle _readingPause;  // runs until the player can have read which letter is missing
};

}

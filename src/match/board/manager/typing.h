#pragma once
#include "engine/input.h"
#include "match/board/manager/flows.h"
#include "match/board/view/typing_cursor.h"
#include "match/core/board_squares.h"

namespace Lexaro {

// What the keyboard does in a match: a letter lays its tile where the cursor stands, Backspace takes back the last, Enter plays
// them. The arrows move the cursor while nothing is laid, and turn the word: across first, then down. Without a cursor a word
// begins under the mouse, where one can begin there, else on the star or beside the last word. While a blank waits for its
// letter, that is chosen. Tiles that can't be touched can't be typed.
class Typing : BoardFlow {
public:
    explicit Typing(BoardManager& manager);

    void Press(const Keystroke& stroke);
    void Aim(int square);  // begins there; on the same one again the word turns

    TypingCursor::Place Cursor() const { return _isTyping ? Next() : TypingCursor::Place(); }

private:
    bool IsLocked() const;
    TypingCursor::Place Next() const;  // of the next letter
    bool IsFree(int square) const;
    Ref<TileModel> TileFor(std::string_view letter) const;  // of the rack; or null
    void Type(const Text& typed);
    bool IsThere(const Text& typed, TypingCursor::Place place);
    std::string WordBefore(TypingCursor::Place place) const;  // as it lies on the board
    void Lay(TileModel& tile, const Text& letter, int square);
    bool JoinLast(const Text& letter);
    void Turn(EdgeType arrow);
    void Begin(int square);
    int Beyond(int square, bool isDown) const;  // the next free one; -1: none
    bool RunsDownFrom(int square) const;
    int FirstSquare() const;
    bool CanBeginAt(int square, bool isDown) const;
    int SquareAtLastWord() const;

    bool _isTyping = false;       // or else a cursor would only be in the way
    int _square = -1;             // where the player wants to begin
    std::optional<bool> _isDown;  // as he wants it; none: as it fits
    std::pair<int, std::string> _said{-1, ""};  // what was typed before this square, of the word that lies there
    Connection _takenBack;
    Text _half;                   // typed last, and the beginning of a letter of two characters
};

}

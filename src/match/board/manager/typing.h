#pragma once
#include "engine/input.h"
#include "match/board/manager/flows.h"

namespace Lexaro {

// What the keyboard does in a match: a letter lays its tile beside those that are laid (the first one under the mouse, where a
// word can begin there, else on the star or beside the last word), Backspace takes back the last, Enter plays them. While a blank waits for its letter, that is chosen.
class Typing : BoardFlow {
public:
    using BoardFlow::BoardFlow;

    void Press(const Keystroke& stroke);

private:
    void Lay(const Text& letter);
    int NextSquare() const;  // or -1
    int FirstSquare() const;
    bool CanBeginAt(int square) const;
    int SquareAtLastWord() const;
};

}

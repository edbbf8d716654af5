// Where the parts of a match stand. In a narrow window they lie above each other, as their files say. In a wide one the board
// takes the window's height, and the column of all others stands beside it; the hole that the board leaves there shows what
// has no room otherwise.
#pragma once
#include "framework/binders/screen_follower.h"

namespace Lexaro {

// Its node lies in one that fills the screen.
class MatchPlace final : public ScreenFollower {
public:
    // ROOM is all that the board leaves: in a narrow window the whole screen.
    enum class Part : int32_t { COLUMN = 0, BOARD = 1, ROOM = 2 };

    static void Describe(PartFields& f);
    static float ColumnMiddle(const IDisplayService& display);  // from the screen's
    void SetSquares(int across);                                // a board of few leaves room around it

private:
    void OnCreated() override;
    void OnResize(const IDisplayService& display) override;

    Part _part = Part::COLUMN;
    Weak<Node> _whenWide;  // is seen only beside the board
    int _squares = 0;      // in a row; 0: not known
    bool _atMatch = false;  // in a popup that may open elsewhere: only over a match it makes room for the board
    Weak<Node> _ground;    // of a ROOM: lies over the whole screen all the same
    Vec2 _place;           // as in a narrow window:
    float _left = 0, _right = 0;
};
ENUM_NAMES(MatchPlace::Part, COLUMN, BOARD, ROOM)

}

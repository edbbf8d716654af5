// Where the parts of a match stand. In a narrow window they lie above each other, as their files say. In a wide one the board
// takes the window's height, and the column of all others stands beside it; the hole that the board leaves there shows what
// has no room otherwise.
#pragma once
#include "framework/binders/screen_follower.h"

namespace Lexaro {

// Its node lies in one that fills the screen.
class MatchPlace final : public ScreenFollower {
public:
    // ROOM is all that the board leaves: in a narrow window the whole screen. PLAY takes the board's place in other games.
    enum class Part : int32_t { COLUMN = 0, BOARD = 1, ROOM = 2, PLAY = 3 };

    static void Describe(PartFields& f);
    static float ColumnMiddle(const IDisplayService& display);  // from the screen's
    void SetSquares(int across);  // a board of few leaves room around it

private:
    void OnCreated() override;
    void OnResize(const IDisplayService& display) override;

    Part _part = Part::COLUMN;
    Weak<Node> _whenWide, _whenNarrow;  // is seen only beside the board, or only where that has no room
    int _squares = 0;  // of the BOARD, in a row; 0: not known
    float _span = 0;  // of a PLAY: so much of it fills the place, with air around it
    // in a popup that may open elsewhere: only over a match it makes room for the board
    bool _atMatch = false;
    Weak<Node> _ground;  // of a ROOM: lies over the whole screen all the same
    Vec2 _place;  // as in a narrow window:
    float _left = 0, _right = 0;
};
ENUM_NAMES(MatchPlace::Part, COLUMN, BOARD, ROOM, PLAY)

}

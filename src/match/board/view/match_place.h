// Places the parts of a match on the screen. In a narrow window they lie above each other, as the screen
// files say. In a wide window the board takes the full height, and the column with all other parts stands
// beside it. The gap that the board leaves in the column is used for parts that have no room in a narrow
// window.
#pragma once
#include "framework/binders/screen_follower.h"

namespace Lexaro {

// Its node has to lie in a node that fills the screen.
class MatchPlace final : public ScreenFollower {
public:
    // COLUMN: a part of the column. BOARD: the board. ROOM: all the space beside the board, or the whole
    // screen in a narrow window. PLAY: what takes the board's place in other games.
    enum class Part : int32_t { COLUMN = 0, BOARD = 1, ROOM = 2, PLAY = 3 };

    static void Describe(PartFields& f);
    static float ColumnMiddle(const IDisplayService& display);  // relative to the middle of the screen
    void SetSquares(int squaresPerRow);  // a board with few squares doesn't fill its place

private:
    void OnCreated() override;
    void OnResize(const IDisplayService& display) override;

    Part _part = Part::COLUMN;
    // _whenWide is visible only in a wide window, _whenNarrow only in a narrow one.
    Weak<Node> _whenWide, _whenNarrow;
    int _squares = 0;  // for BOARD: how many squares are in a row; 0: unknown
    float _span = 0;  // for PLAY: how many units of the node fit into the place of the board
    // For a popup that also opens outside a match: it makes room for the board only if there is one.
    bool _atMatch = false;
    Weak<Node> _ground;  // for ROOM: covers the whole screen in any case
    // Position and anchors in a narrow window, as the screen file has them.
    Vec2 _narrowPosition;
    float _narrowLeft = 0, _narrowRight = 0;
};
ENUM_NAMES(MatchPlace::Part, COLUMN, BOARD, ROOM, PLAY)

}

/*
 * Scales and moves the parts of a match to suit the shape of the window. OnCreated keeps the
 * position and anchors of the screen file, and OnResize starts from these instead of the current
 * ones, so repeated calls don't add up. SetSquares runs the same layout again when the number of
 * squares is known.
 */
#include "match/board/view/match_place.h"

#include "engine/parts.h"
#include "framework/mvvm/geometry.h"
#include "framework/shell/api/navigation_service.h"

namespace Lexaro {

// In units of the screen files, which are made for a screen of 732 × 1300.
static constexpr float ColumnWidth = 732, MaxColumnWidth = 975, BoardSize = 716, BoardOffsetY = 68,
                       PartMargin = 32, MaxSquareSize = 144;

// The smaller of the free height and the width left beside the column. A screen of 2000 × 1300
// gives min(1300 - 64, 2000 - 732 - 96) = 1172.
static float BoardSide(const IDisplayService& display) {
    return IsWide(display)
        ? std::min(display.Height() - 2 * PartMargin, display.Width() - ColumnWidth - 3 * PartMargin)
        : BoardSize;
}

// Board, margin and column are centred together. With a board of 1172 the column's middle is at
// 602 and the board's at -382, which leaves 32 between them.
float MatchPlace::ColumnMiddle(const IDisplayService& display) {
    return IsWide(display) ? (BoardSide(display) + PartMargin) / 2 : 0;
}

void MatchPlace::Describe(PartFields& f) {
    PART_FIELDS(f, MatchPlace, _part, _whenWide, _whenNarrow, _ground, _atMatch, _span);
}

void MatchPlace::OnCreated() {
    _narrowPosition = Rect()->anchoredPosition;
    _narrowLeft = Rect()->anchorMin->x;
    _narrowRight = Rect()->anchorMax->x;
}

void MatchPlace::SetSquares(int squaresPerRow) {
    _squares = squaresPerRow;
    // Without a display service the number is only kept, and the next OnResize uses it.
    if (auto display = CommonServiceFactory::GetServiceIfExists<IDisplayService>()) OnResize(*display);
}

void MatchPlace::OnResize(const IDisplayService& display) {
    const float width = display.Width();
    const bool isWide = IsWide(display) &&
        (!_atMatch || Service<INavigationService>()->Current()->Route == NavigationRoute::GAME);
    if (_whenWide) _whenWide->SetActive(isWide);
    if (_whenNarrow) _whenNarrow->SetActive(!isWide);
    if (_part == Part::BOARD) {
        float side = BoardSide(display);
        // With 5 squares in a row the board gets at most 720 units.
        if (isWide && _squares) side = std::min(side, MaxSquareSize * float(_squares));
        const float scale = side / BoardSize;
        const Vec2 middle = isWide ? Vec2{-(ColumnWidth + PartMargin) / 2, 0} : Vec2{0, BoardOffsetY};
        // The node's own offset from the middle of the board grows with the board.
        Rect()->anchoredPosition = middle + (_narrowPosition - Vec2{0, BoardOffsetY}) * scale;
        Place()->scale = Vec3(scale, scale, 1);
        return;
    }
    if (_part == Part::PLAY) {
        const float scale = isWide ? BoardSide(display) / _span : 1;
        Rect()->anchoredPosition = isWide ? Vec2{-(ColumnWidth + PartMargin) / 2, 0} : _narrowPosition;
        Place()->scale = Vec3(scale, scale, 1);
        return;
    }
    if (_part == Part::ROOM) {
        const float roomStart = isWide ? 0.5f + (ColumnMiddle(display) - ColumnWidth / 2) / width : 0;
        SetAxis(Rect()->anchorMin, &Vec2::x, roomStart);
        // Anchors count in the room's width, which begins at roomStart. If that is 0.618, the
        // screen's left edge is at -0.618 / 0.382, about -1.618.
        if (_ground) SetAxis(_ground->Rect()->anchorMin, &Vec2::x, -roomStart / (1 - roomStart));
        return;
    }
    const float column = isWide ? ColumnWidth : std::min(width, MaxColumnWidth);
    const float middle = isWide ? ColumnMiddle(display) : 0;
    // Turns an anchor within the column into one within the screen. If the column is as wide as
    // the screen, the anchor stays as it is.
    auto anchorInColumn = [&](float anchor) { return 0.5f + (middle + (anchor - 0.5f) * column) / width; };
    SetAxis(Rect()->anchorMin, &Vec2::x, anchorInColumn(_narrowLeft));
    SetAxis(Rect()->anchorMax, &Vec2::x, anchorInColumn(_narrowRight));
}

}

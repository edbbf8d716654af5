#include "match/board/view/match_place.h"

#include "engine/parts.h"
#include "framework/mvvm/geometry.h"
#include "framework/shell/api/navigation_service.h"

namespace Lexaro {

// In units of the screen files, which are made for a screen of 732 × 1300.
static constexpr float ColumnWidth = 732, WidestColumn = 975, BoardSize = 716, BoardHeight = 68, Air = 32,
                       LargestSquare = 144;

static float BoardSide(const IDisplayService& display) {
    return IsWide(display) ? std::min(display.Height() - 2 * Air, display.Width() - ColumnWidth - 3 * Air)
                           : BoardSize;
}

float MatchPlace::ColumnMiddle(const IDisplayService& display) {
    return IsWide(display) ? (BoardSide(display) + Air) / 2 : 0;
}

void MatchPlace::Describe(PartFields& f) {
    PART_FIELDS(f, MatchPlace, _part, _whenWide, _whenNarrow, _ground, _atMatch, _span);
}

void MatchPlace::OnCreated() {
    _place = Rect()->anchoredPosition;
    _left = Rect()->anchorMin->x;
    _right = Rect()->anchorMax->x;
}

void MatchPlace::SetSquares(int across) {
    _squares = across;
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
        if (isWide && _squares) side = std::min(side, LargestSquare * float(_squares));
        const float scale = side / BoardSize;
        const Vec2 middle = isWide ? Vec2{-(ColumnWidth + Air) / 2, 0} : Vec2{0, BoardHeight};
        Rect()->anchoredPosition = middle + (_place - Vec2{0, BoardHeight}) * scale;
        Place()->scale = Vec3(scale, scale, 1);
        return;
    }
    if (_part == Part::PLAY) {
        const float scale = isWide ? BoardSide(display) / _span : 1;
        Rect()->anchoredPosition = isWide ? Vec2{-(ColumnWidth + Air) / 2, 0} : _place;
        Place()->scale = Vec3(scale, scale, 1);
        return;
    }
    if (_part == Part::ROOM) {
        const float begin = isWide ? 0.5f + (ColumnMiddle(display) - ColumnWidth / 2) / width : 0;
        SetAxis(Rect()->anchorMin, &Vec2::x, begin);
        if (_ground) SetAxis(_ground->Rect()->anchorMin, &Vec2::x, -begin / (1 - begin));
        return;
    }
    const float column = isWide ? ColumnWidth : std::min(width, WidestColumn);
    const float middle = isWide ? ColumnMiddle(display) : 0;
    auto within = [&](float anchor) { return 0.5f + (middle + (anchor - 0.5f) * column) / width; };
    SetAxis(Rect()->anchorMin, &Vec2::x, within(_left));
    SetAxis(Rect()->anchorMax, &Vec2::x, within(_right));
}

}

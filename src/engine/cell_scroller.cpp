/*
 * Shows a long list with only as many cells as the view needs. Reload asks the source for all
 * sizes and stores where each cell ends; from then on, ShowCells finds the range in view by binary
 * search, recycles cells that left it and gets new ones from the source. Scrolling, a resized view
 * and jumps all end in ShowCells. Positions count from the top or left edge of the content, and a
 * range of −1 to −2 stands for no visible cells.
 */
#include "engine/cell_scroller.h"

#include "engine/app.h"
#include "engine/parts.h"

namespace Engine {

// ---- The ScrollRect ----

void CellScroller::SetUp() {
    auto& scroll = *_scroll;
    const bool isVertical = *direction == Direction::Vertical;
    scroll.vertical = isVertical;
    scroll.horizontal = !isVertical;
    // Content that is already set keeps its own anchors and pivot.
    if (scroll.content) return;
    auto& container = *Node::New("Container", &scroll.View().node).Rect();
    if (isVertical) {
        // With the pivot and anchors at the top edge, the container grows downwards when Reload
        // sets its height, and the first cell stays in place.
        container.pivot = Vec2{0.5f, 1};
        container.SetEdges({0, 1}, {1, 1}, {}, {});
    } else {
        container.pivot = Vec2{0, 0.5f};
        container.SetEdges({0, 0}, {0, 1}, {}, {});
    }
    scroll.content = &container;
}

ScrollRect& CellScroller::OwnScrollRect() {
    if (!_scroll) {
        _scroll = &node->GetOrAdd<ScrollRect>();
        SetUp();
        _scrolled = _scroll->changed.Connect([this](Vec2) { UpdateAfterMovement(); });
    }
    return *_scroll;
}
RectTransform& CellScroller::Container() {
    return *OwnScrollRect().content;
}

void CellScroller::OnEnabled() {
    OwnScrollRect();
}
void CellScroller::OnDisabled() {
    // The jump ends with the component's other routines. What should have followed it, such as a question
    // about the cell, makes no sense for a hidden list.
    _jumpAnswer.Forget();
}

float CellScroller::ViewSize() const {
    if (!_scroll) return 0;
    Vec2 size = _scroll->View().Size();
    return *direction == Direction::Vertical ? size.y : size.x;
}
// How far the content can move: 1000 units in a view of 400 leave 600, and content that fits
// leaves 0.
float CellScroller::ScrollSize() const {
    if (!_scroll) return 0;
    Vec2 size = _scroll->content->Size();
    return std::max(0.f, (*direction == Direction::Vertical ? size.y : size.x) - ViewSize());
}
float CellScroller::Position() const {
    if (ScrollSize() == 0) return 0;
    // NormalizedY is 1 at the top, but positions grow downwards. With a ScrollSize of 600, a
    // NormalizedY of 0.75 is position 150.
    const float part =
        *direction == Direction::Vertical ? 1 - _scroll->NormalizedY() : _scroll->NormalizedX();
    return part * ScrollSize();
}
void CellScroller::SetPosition(float position) {
    float part = ScrollSize() > 0 ? position / ScrollSize() : 0;
    if (*direction == Direction::Vertical) {
        OwnScrollRect().SetNormalizedY(1 - part);
    } else {
        OwnScrollRect().SetNormalizedX(part);
    }
    ShowCells();
}

// ---- The data ----

void CellScroller::Reload(float factor) {
    // Also resets the visible range. Otherwise ShowCells would return early if the range stayed
    // the same, and the old cells would remain despite new data.
    RecycleAll();
    _cellEnds.clear();
    float end = LeadingPadding();
    const int count = _source ? _source->CellCount() : 0;
    for (int i = 0; i < count; ++i) {
        if (i > 0) end += spacing;
        // A leading padding of 10, a spacing of 5 and sizes of 100 and 50 give the ends 110 and
        // 165.
        end += _source->CellSize(i);
        _cellEnds.push_back(end);
    }
    if (*direction == Direction::Vertical) {
        Container().SetSizeKeepingAnchors(1, end + padding->bottom);
    } else {
        Container().SetSizeKeepingAnchors(0, end + padding->right);
    }
    OwnScrollRect().Stop();
    // Must follow the new container size, on which ScrollSize depends. A factor of 0 shows the
    // start of the list, 1 its end.
    SetPosition(factor * ScrollSize());
}

int CellScroller::IndexAt(float position) const {
    // Finds the first cell that ends after the position. With the ends 110 and 165, position 112
    // lies in the space between and gives 1, while 165 gives 2, which is past the last cell;
    // ShowCells has to allow for that.
    return int(std::ranges::upper_bound(_cellEnds, position) - _cellEnds.begin());
}

// ---- The cells in view ----

void CellScroller::ShowCells() {
    const float from = Position();
    const float to = from + ViewSize();
    // OnLateTick compares with this to notice a resized view.
    _shownViewSize = ViewSize();
    int first = IndexAt(from);
    int last = std::min(IndexAt(to), int(_cellEnds.size()) - 1);
    if (_cellEnds.empty() || first > last) {
        first = -1;
        last = -2;
    }
    // The view may end in the space before the last cell.
    if (last >= 0 && StartOf(last) >= to && last > first) --last;
    if (first == _firstVisible && last == _lastVisible) return;

    auto shownBefore = std::exchange(_visibleCells, {});
    // The cell at place k of shownBefore has the index firstBefore + k. Both must be taken
    // together, or kept cells would show the wrong data.
    const int firstBefore = std::exchange(_firstVisible, first);
    _lastVisible = last;
    // Recycling comes before new cells are requested, so that ProvideCell can hand out the same
    // ones at once.
    for (int i = 0; i < int(shownBefore.size()); ++i) {
        auto& cell = shownBefore[size_t(i)];
        const int index = firstBefore + i;
        if (cell && (index < first || index > last)) RecycleCell(*cell);
    }
    for (int i = first; first >= 0 && i <= last; ++i) {
        // If cells 3 to 6 were visible and now 5 to 8 are, 5 and 6 are kept from places 2 and 3,
        // and the source provides 7 and 8. A kept cell that was destroyed meanwhile is provided
        // anew, too.
        const int place = i - firstBefore;
        const bool isShown = place >= 0 && place < int(shownBefore.size()) && shownBefore[size_t(place)];
        auto& cell = isShown ? *shownBefore[size_t(place)] : _source->CellFor(i);
        if (!isShown) PlaceCell(cell, i);
        _visibleCells.push_back(&cell);
    }
}

void CellScroller::PlaceCell(ScrollerCell& cell, int index) {
    cell.dataIndex = index;
    auto& rect = *cell.node->Rect();
    const float start = StartOf(index);
    const float end = _cellEnds[size_t(index)];
    if (*direction == Direction::Vertical) {
        // The y axis points up, so a cell from 115 to 165 lies between −165 and −115.
        rect.SetEdges({0, 1}, {1, 1}, {padding->left, -end}, {-padding->right, -start});
    } else {
        rect.SetEdges({0, 0}, {0, 1}, {start, padding->bottom}, {end, -padding->top});
    }
}

// Takes a recycled cell with the same identifier, or else makes one from the template. Listeners
// of both events get an active cell that has no valid index yet, since ShowCells places it only
// after the source has returned it.
ScrollerCell& CellScroller::ProvideCell(const Template& from, int identifier) {
    for (size_t i = 0; i < _recycledCells.size(); ++i) {
        auto* cell = _recycledCells[i].Get();
        if (!cell || cell->cellIdentifier != identifier) continue;
        _recycledCells.erase(_recycledCells.begin() + long(i));
        cell->node->SetActive(true);
        cellReused.Raise(*cell);
        return *cell;
    }
    auto& made = from.Instantiate(&Container().node).GetOrAdd<ScrollerCell>();
    made.cellIdentifier = identifier;
    made.node->SetActive(true);
    cellCreated.Raise(made);
    return made;
}

void CellScroller::RecycleCell(ScrollerCell& cell) {
    // The cell stays below the container, inactive, until ProvideCell picks it or ClearAll
    // destroys it.
    cell.dataIndex = -1;
    cell.node->SetActive(false);
    _recycledCells.push_back(&cell);
}

void CellScroller::RecycleAll() {
    _firstVisible = -1;
    _lastVisible = -2;
    for (auto& cell : std::exchange(_visibleCells, {})) {
        if (cell) RecycleCell(*cell);
    }
}

// The stored ends remain, so the next ShowCells asks the source for cells again.
void CellScroller::ClearAll() {
    RecycleAll();
    for (auto& cell : std::exchange(_recycledCells, {})) {
        if (cell) cell->node->Destroy();
    }
}

static std::vector<ScrollerCell*> ExistingCells(const std::vector<Weak<ScrollerCell>>& cells) {
    std::vector<ScrollerCell*> living;
    for (auto& cell : cells) {
        if (cell) living.push_back(cell.Get());
    }
    return living;
}
std::vector<ScrollerCell*> CellScroller::RecycledCells() const {
    return ExistingCells(_recycledCells);
}
std::vector<ScrollerCell*> CellScroller::VisibleCells() const {
    return ExistingCells(_visibleCells);
}

// ---- Movement ----

void CellScroller::OnLateTick() {
    if (ViewSize() != _shownViewSize) UpdateAfterMovement();
}

void CellScroller::UpdateAfterMovement() {
    const float at = Position();
    const bool isMoving = _scroll->IsDragging() || _scroll->velocity != Vec2();
    const bool wasMoving = std::exchange(_isMoving, isMoving);
    // Raised only when movement starts or ends, unlike `scrolled`, which is raised at each update.
    if (wasMoving != isMoving) scrolling.Raise(isMoving);
    // A player who drags the list takes over from a running jump.
    if (_scroll->IsDragging()) EndJump();
    ShowCells();
    scrolled.Raise({_scroll->NormalizedX(), _scroll->NormalizedY()}, at);
}

void CellScroller::JumpToIndex(
    int index, float viewOffset, float cellOffset, bool useSpacing, Ease ease, float seconds, Answer<> done) {
    EndJump();
    _jumpAnswer = std::move(done);
    if (index >= 0 && index < int(_cellEnds.size())) {
        const float extent = SizeOf(index) + (useSpacing ? *spacing : 0);
        // cellOffset picks a point of the cell and viewOffset the point of the view where it
        // should appear. A cell at 1000 of size 100 with spacing 20, both offsets 0.5 and a view
        // of 400 give 1000 + 60 − 200 = 860.
        const float wantedPosition = StartOf(index) + cellOffset * extent - viewOffset * ViewSize();
        const float to = std::clamp(wantedPosition, 0.f, ScrollSize());
        OwnScrollRect().Stop();
        if (ease != Ease::Immediate && seconds > 0 && IsActiveAndEnabled()) {
            tweening.Raise(true);
            _glide = Start(GlideTo(to, ease, seconds));
            return;
        }
        SetPosition(to);
    }
    // Reached by immediate jumps, and by an index out of range, which moves nothing. The answer is
    // taken out before it is called, so that it may start another jump and store a new one.
    std::exchange(_jumpAnswer, {})();
}

// Each curve leads from 0 to 1. At t = 0.5, EaseIn gives 0.25, EaseOut 0.75 and EaseInOut 0.5.
static float Eased(CellScroller::Ease ease, float t) {
    switch (ease) {
        case CellScroller::Ease::EaseIn: return t * t;
        case CellScroller::Ease::EaseOut: return t * (2 - t);
        case CellScroller::Ease::EaseInOut: return t * t * (3 - 2 * t);
        default: return t;
    }
}

Routine CellScroller::GlideTo(float to, Ease ease, float seconds) {
    float from = Position();
    for (float t = 0; t < 1;) {
        co_await NextFrame();
        // A jump of 0.4 seconds at 0.1 seconds per frame advances t by 0.25. The limit of 1 keeps
        // a long last frame from overshooting the target.
        t = std::min(1.f, t + Time::UnscaledDelta() / seconds);
        SetPosition(Lerp(from, to, Eased(ease, t)));
    }
    // Cleared before the answer is called: if that starts another jump, EndJump must not find this
    // routine still running.
    _glide = {};
    tweening.Raise(false);
    std::exchange(_jumpAnswer, {})();
}

// Stops a glide where it is and still calls its answer, so whoever waits for the jump goes on.
// Without a running glide it does nothing.
void CellScroller::EndJump() {
    if (!_glide.IsRunning()) return;
    std::exchange(_glide, {}).Stop();
    tweening.Raise(false);
    std::exchange(_jumpAnswer, {})();
}

void CellScroller::Describe(PartFields& f) {
    PART_FIELDS(f, CellScroller, direction, spacing, padding);
}

}

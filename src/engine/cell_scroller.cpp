#include "engine/cell_scroller.h"

#include "engine/app.h"
#include "engine/parts.h"

namespace Engine {

// ---- The scroll view around it ----

void CellScroller::SetUp() {
    auto& scroll = *_scroll;
    bool upright = *direction == Direction::Vertical;
    scroll.vertical = upright;
    scroll.horizontal = !upright;
    if (scroll.content) return;
    auto& container = *Node::New("Container", &scroll.View().node).Rect();
    container.pivot = upright ? Vec2{0.5f, 1} : Vec2{0, 0.5f};
    container.SetEdges(upright ? Vec2{0, 1} : Vec2{0, 0}, upright ? Vec2{1, 1} : Vec2{0, 1}, {}, {});
    scroll.content = &container;
}

ScrollRect& CellScroller::Scroll() {
    if (!_scroll) {
        _scroll = &node->GetOrAdd<ScrollRect>();
        SetUp();
        _scrolled = _scroll->changed.Connect([this](Vec2) { Follow(); });
    }
    return *_scroll;
}
RectTransform& CellScroller::Container() {
    return *Scroll().content;
}

void CellScroller::OnEnabled() {
    Scroll();
}
void CellScroller::OnDisabled() {
    EndJump();
}

float CellScroller::ViewSize() const {
    if (!_scroll) return 0;
    Vec2 size = _scroll->View().Size();
    return *direction == Direction::Vertical ? size.y : size.x;
}
float CellScroller::ScrollSize() const {
    if (!_scroll) return 0;
    Vec2 size = _scroll->content->Size();
    return std::max(0.f, (*direction == Direction::Vertical ? size.y : size.x) - ViewSize());
}
float CellScroller::Position() const {
    if (ScrollSize() == 0) return 0;
    return (*direction == Direction::Vertical ? 1 - _scroll->NormalizedY() : _scroll->NormalizedX()) *
        ScrollSize();
}
void CellScroller::SetPosition(float position) {
    float part = ScrollSize() > 0 ? position / ScrollSize() : 0;
    if (*direction == Direction::Vertical) {
        Scroll().SetNormalizedY(1 - part);
    } else {
        Scroll().SetNormalizedX(part);
    }
    ShowCells();
}

// ---- The data ----

void CellScroller::Reload(float factor) {
    RecycleAll();
    _ends.clear();
    float end = Before();
    for (int i = 0, count = _source ? _source->CellCount() : 0; i < count; ++i) {
        if (i > 0) end += spacing;
        end += _source->CellSize(i);
        _ends.push_back(end);
    }
    bool upright = *direction == Direction::Vertical;
    Container().SetSizeKeepingAnchors(upright ? 1 : 0, end + (upright ? padding->bottom : padding->right));
    Scroll().Stop();
    SetPosition(factor * ScrollSize());
}

int CellScroller::At(float position) const {
    return int(std::ranges::upper_bound(_ends, position) - _ends.begin());
}

// ---- The cells in view ----

void CellScroller::ShowCells() {
    float from = Position(), to = from + ViewSize();
    _shownSize = ViewSize();
    int first = At(from), last = std::min(At(to), int(_ends.size()) - 1);
    if (_ends.empty() || first > last) first = -1, last = -2;
    if (last >= 0 && StartOf(last) >= to && last > first) --last;
    if (first == _first && last == _last) return;

    auto before = std::exchange(_visible, {});
    int start = std::exchange(_first, first);
    _last = last;
    for (int i = 0; i < int(before.size()); ++i) {
        if (before[size_t(i)] && (start + i < first || start + i > last)) PutAside(*before[size_t(i)]);
    }
    for (int i = first; first >= 0 && i <= last; ++i) {
        bool here = i >= start && i < start + int(before.size()) && before[size_t(i - start)];
        auto& cell = here ? *before[size_t(i - start)] : _source->CellFor(i);
        if (!here) Place(cell, i);
        _visible.push_back(&cell);
    }
}

void CellScroller::Place(ScrollerCell& cell, int index) {
    cell.dataIndex = index;
    auto& rect = *cell.node->Rect();
    float start = StartOf(index), end = _ends[size_t(index)];
    if (*direction == Direction::Vertical) {
        rect.SetEdges({0, 1}, {1, 1}, {padding->left, -end}, {-padding->right, -start});
    } else {
        rect.SetEdges({0, 0}, {0, 1}, {start, padding->bottom}, {end, -padding->top});
    }
}

ScrollerCell& CellScroller::Cell(const Template& from, int identifier) {
    for (size_t i = 0; i < _recycled.size(); ++i) {
        auto* cell = _recycled[i].Get();
        if (!cell || cell->cellIdentifier != identifier) continue;
        _recycled.erase(_recycled.begin() + long(i));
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

void CellScroller::PutAside(ScrollerCell& cell) {
    cell.dataIndex = -1;
    cell.node->SetActive(false);
    _recycled.push_back(&cell);
}

void CellScroller::RecycleAll() {
    _first = -1, _last = -2;
    for (auto& cell : std::exchange(_visible, {})) {
        if (cell) PutAside(*cell);
    }
}

void CellScroller::ClearAll() {
    RecycleAll();
    for (auto& cell : std::exchange(_recycled, {})) {
        if (cell) cell->node->Destroy();
    }
}

static std::vector<ScrollerCell*> Living(const std::vector<Weak<ScrollerCell>>& cells) {
    std::vector<ScrollerCell*> living;
    for (auto& cell : cells) {
        if (cell) living.push_back(cell.Get());
    }
    return living;
}
std::vector<ScrollerCell*> CellScroller::Recycled() const {
    return Living(_recycled);
}
std::vector<ScrollerCell*> CellScroller::Visible() const {
    return Living(_visible);
}

// ---- Movement ----

void CellScroller::OnLateTick() {
    if (ViewSize() != _shownSize) Follow();
}

void CellScroller::Follow() {
    float at = Position();
    bool moving = _scroll->Dragging() || _scroll->velocity != Vec2();
    if (std::exchange(_moving, moving) != moving) scrolling.Raise(moving);
    if (_scroll->Dragging()) EndJump();
    ShowCells();
    scrolled.Raise({_scroll->NormalizedX(), _scroll->NormalizedY()}, at);
}

void CellScroller::Jump(
    int index, float viewOffset, float cellOffset, bool useSpacing, Ease ease, float seconds, Answer<> done) {
    EndJump();
    _jumped = std::move(done);
    if (index >= 0 && index < int(_ends.size())) {
        float extent = SizeOf(index) + (useSpacing ? *spacing : 0);
        float to =
            std::clamp(StartOf(index) + cellOffset * extent - viewOffset * ViewSize(), 0.f, ScrollSize());
        Scroll().Stop();
        if (ease != Ease::Immediate && seconds > 0 && IsActiveAndEnabled()) {
            tweening.Raise(true);
            _glide = Start(Glide(to, ease, seconds));
            return;
        }
        SetPosition(to);
    }
    std::exchange(_jumped, {})();
}

static float Eased(CellScroller::Ease ease, float t) {
    switch (ease) {
        case CellScroller::Ease::EaseIn: return t * t;
        case CellScroller::Ease::EaseOut: return t * (2 - t);
        case CellScroller::Ease::EaseInOut: return t * t * (3 - 2 * t);
        default: return t;
    }
}

Routine CellScroller::Glide(float to, Ease ease, float seconds) {
    float from = Position();
    for (float t = 0; t < 1;) {
        co_await NextFrame();
        t = std::min(1.f, t + Time::UnscaledDelta() / seconds);
        SetPosition(Lerp(from, to, Eased(ease, t)));
    }
    _glide = {};
    tweening.Raise(false);
    std::exchange(_jumped, {})();
}

void CellScroller::EndJump() {
    if (!_glide.Running()) return;
    std::exchange(_glide, {}).Stop();
    tweening.Raise(false);
    std::exchange(_jumped, {})();
}

void CellScroller::Describe(PartFields& f) {
    PART_FIELDS(f, CellScroller, direction, spacing, padding);
}

}

// A long list in a ScrollRect. Only the cells in view exist; cells that leave the view are reused.
#pragma once
#include "base/answer.h"
#include "engine/scroll_rect.h"
#include "engine/template.h"

namespace Engine {

// Belongs to the root node of each cell. CellScroller adds it if the cell's template has none.
class ScrollerCell : public Component {
public:
    int cellIdentifier = 0;  // tells which template the cell was made from
    int dataIndex = -1;      // the item that the cell shows; −1 while the cell waits to be reused
};

class CellScroller : public Component {
public:
    enum class Direction : uint8_t { Vertical, Horizontal };
    enum class Ease : uint8_t { Immediate, Linear, EaseIn, EaseOut, EaseInOut };

    // Provides the items of the list.
    struct ISource {
        virtual int CellCount() = 0;
        virtual float CellSize(int dataIndex) = 0;  // the height in a vertical list, or else the width
        // Returns a cell that ProvideCell() has returned, filled with the item.
        virtual ScrollerCell& CellFor(int dataIndex) = 0;
    };

    Property<Direction> direction{this, Direction::Vertical};
    Property<float> spacing{this, 0};
    Property<Edges> padding{this};

    void SetSource(ISource* source) { _source = source; }
    // Asks the source for everything again. Then shows the start of the list (0), its end (1) or a place
    // between.
    void Reload(float factor = 0);
    void RecycleAll();  // hides all cells and keeps them for reuse
    void ClearAll();    // destroys all cells
    // Returns an unused cell with this identifier, or a new copy of the template.
    ScrollerCell& ProvideCell(const Template& from, int identifier);

    // The data indices of the first and last cell in view. They are −1 and −2 when there is none.
    int FirstVisible() const { return _firstVisible; }
    int LastVisible() const { return _lastVisible; }
    float Position() const;  // how far the list is scrolled, in units
    void SetPosition(float position);
    float ScrollSize() const;  // the largest position
    float ViewSize() const;
    Vec2 Velocity() const { return _scroll ? _scroll->velocity : Vec2(); }
    void SetVelocity(Vec2 velocity) { OwnScrollRect().velocity = velocity; }

    // Scrolls a cell to a place in the view. viewOffset is a part of the view's size and cellOffset a part
    // of the cell's: 0 and 0 put the cell's start at the view's start, 0.5 and 0.5 centre the cell.
    // useSpacing counts the space behind the cell as a part of it. `done` is also called when a drag or
    // another jump ends the movement, but not if the list is hidden before its end.
    void JumpToIndex(int dataIndex, float viewOffset = 0, float cellOffset = 0, bool useSpacing = true,
        Ease ease = Ease::Immediate, float seconds = 0, Answer<> done = {});

    Signal<bool> scrolling;  // true when the list begins to move, false when it stops
    Signal<Vec2, float> scrolled;  // the ScrollRect's normalised position, and Position()
    Signal<bool> tweening;  // true when an animated jump begins, false when it ends
    Signal<ScrollerCell&> cellCreated, cellReused;

    ScrollRect& OwnScrollRect();
    RectTransform& Container();
    std::vector<ScrollerCell*> RecycledCells() const;
    std::vector<ScrollerCell*> VisibleCells() const;

    static void Describe(PartFields& f);

protected:
    // Sets the direction of the ScrollRect, and its content if the screen file has set none.
    virtual void SetUp();
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateTick() override;

private:
    float SizeOf(int index) const { return _cellEnds[size_t(index)] - StartOf(index); }
    float StartOf(int index) const {
        return index == 0 ? LeadingPadding() : _cellEnds[size_t(index) - 1] + spacing;
    }
    float LeadingPadding() const { return *direction == Direction::Vertical ? padding->top : padding->left; }
    int IndexAt(float position) const;  // the first cell that ends after this position
    void UpdateAfterMovement();  // called when the content has moved or the view has another size
    void ShowCells();
    void PlaceCell(ScrollerCell& cell, int index);
    void RecycleCell(ScrollerCell& cell);
    Routine GlideTo(float to, Ease ease, float seconds);
    void EndJump();

    ISource* _source = nullptr;
    std::vector<float> _cellEnds;  // where each cell ends, from the start of the content
    int _firstVisible = -1, _lastVisible = -2;
    std::vector<Weak<ScrollerCell>> _visibleCells;  // the cells from _firstVisible to _lastVisible
    std::vector<Weak<ScrollerCell>> _recycledCells;  // hidden, for reuse
    Weak<ScrollRect> _scroll;
    RoutineHandle _glide;
    Answer<> _jumpAnswer;
    bool _isMoving = false;
    float _shownViewSize = -1;  // ViewSize() when the cells were last shown
    Connection _scrolled;
};
ENUM_NAMES(CellScroller::Direction, Vertical, Horizontal)

}

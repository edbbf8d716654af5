// A long list in a ScrollRect of which only the rows in view exist. Rows that leave it are kept and used again.
#pragma once
#include "base/answer.h"
#include "engine/scroll_rect.h"
#include "engine/template.h"

namespace Engine {

// On the root of each cell's template; added when it is missing.
class ScrollerCell : public Component {
public:
    int cellIdentifier = 0;  // which template it came from
    int dataIndex = -1;  // what it shows; −1 while it is put aside
};

class CellScroller : public Component {
public:
    enum class Direction : uint8_t { Vertical, Horizontal };
    enum class Ease : uint8_t { Immediate, Linear, EaseIn, EaseOut, EaseInOut };

    struct ISource {
        virtual int CellCount() = 0;
        virtual float CellSize(int dataIndex) = 0;  // along the list
        virtual ScrollerCell& CellFor(int dataIndex) = 0;  // made by Cell() below and filled
    };

    Property<Direction> direction{this, Direction::Vertical};
    Property<float> spacing{this, 0};
    Property<Edges> padding{this};

    void SetSource(ISource* source) { _source = source; }
    // asks for everything anew and shows the start (0), the end (1) or what lies between
    void Reload(float factor = 0);
    void RecycleAll();  // puts all cells aside
    void ClearAll();  // destroys them
    // A cell put aside that came from this template, or a new copy.
    ScrollerCell& Cell(const Template& from, int identifier);

    int FirstVisible() const { return _first; }  // data indices; −1 and −2 when the list is empty
    int LastVisible() const { return _last; }
    float Position() const;  // how far from the start
    void SetPosition(float position);
    float ScrollSize() const;  // the farthest position
    float ViewSize() const;
    Vec2 Velocity() const { return _scroll ? _scroll->velocity : Vec2(); }
    void SetVelocity(Vec2 velocity) { Scroll().velocity = velocity; }

    // Brings a cell to a place in the view. Offsets are parts of the view and of the cell: 0 and 0 put its start at the
    // start, 0.5 and 0.5 centre it. `done` is called also when something else ends the movement.
    void Jump(int dataIndex, float viewOffset = 0, float cellOffset = 0, bool useSpacing = true,
        Ease ease = Ease::Immediate, float seconds = 0, Answer<> done = {});

    Signal<bool> scrolling;  // begins, ends
    Signal<Vec2, float> scrolled;  // normalised, position
    Signal<bool> tweening;
    Signal<ScrollerCell&> cellCreated, cellReused;

    ScrollRect& Scroll();
    RectTransform& Container();
    std::vector<ScrollerCell*> Recycled() const;
    std::vector<ScrollerCell*> Visible() const;

    static void Describe(PartFields& f);

protected:
    virtual void SetUp();  // gives the ScrollRect a content, unless the file did
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateTick() override;

private:
    float SizeOf(int index) const { return _ends[size_t(index)] - StartOf(index); }
    float StartOf(int index) const { return index == 0 ? Before() : _ends[size_t(index) - 1] + spacing; }
    float Before() const { return *direction == Direction::Vertical ? padding->top : padding->left; }
    int At(float position) const;  // the first cell that ends behind it
    void Follow();
    void ShowCells();
    void Place(ScrollerCell& cell, int index);
    void PutAside(ScrollerCell& cell);
    Routine Glide(float to, Ease ease, float seconds);
    void EndJump();

    ISource* _source = nullptr;
    std::vector<float> _ends;  // of each cell, from the content's start
    int _first = -1, _last = -2;
    std::vector<Weak<ScrollerCell>> _visible;  // from _first to _last
    std::vector<Weak<ScrollerCell>> _recycled;
    Weak<ScrollRect> _scroll;
    RoutineHandle _glide;
    Answer<> _jumped;
    bool _moving = false;
    float _shownSize = -1;
    Connection _scrolled;
};
ENUM_NAMES(CellScroller::Direction, Vertical, Horizontal)

}

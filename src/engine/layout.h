// Arranges rectangles automatically: in rows and columns, and with sizes that depend on what is inside.
//
// Along a row, a node with a fixed width keeps it. A text, a picture or another group gets the width that
// it needs. Everything else, such as a rectangle that fills its parent, shares the space that is left. If
// there is too little space, nodes shrink down to their smallest sizes, and the row begins at the edge.
// Across the row, rectangles that fill their parent still do so, and the others are aligned. A
// LayoutElement changes these rules for its node.
#pragma once
#include "engine/component.h"

namespace Engine {

// Implemented by components that have a size of their own: texts, pictures and groups.
struct ILayoutSized {
    // Returns the width (axis 0) or the height (axis 1), or nothing if any size will do. The node's width
    // is set before the height is asked for.
    virtual std::optional<float> NaturalSize(int axis) = 0;
};

// Implemented by components that set the rectangle of their node or those of its children. LayoutAxis is
// called for the width (0) first, then for the height (1), and for parents before their children.
struct ILayoutController {
    virtual void LayoutAxis(int axis) = 0;
};

class Layout {
public:
    static float MinSize(const Node& node, int axis);
    static float PreferredSize(const Node& node, int axis);
    static Vec2 PreferredSize(const Node& node) { return {PreferredSize(node, 0), PreferredSize(node, 1)}; }

    static void Rebuild(Node& node);  // arranges it at once, not only before the frame is drawn
    static void MarkResized(Node& node);  // called when the node's rectangle has another size
    // To be called after a change that affects the size of the node or the places of its children.
    static void MarkChanged(Node& node);

    struct Sizes {
        float min = 0, preferred = 0, flexible = 0;
    };
};

class LayoutElement : public Component {
public:
    // −1 leaves a value as the node has it without this component.
    Property<float> minWidth{this, -1}, minHeight{this, -1};
    Property<float> preferredWidth{this, -1}, preferredHeight{this, -1};
    Property<float> flexibleWidth{this, -1}, flexibleHeight{this, -1};  // shares of the space that is left
    Property<bool> ignoreLayout{this, false};
    Property<int> layoutPriority{this, 1};  // if a node has several elements, the highest one counts

    static void Describe(PartFields& f);
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

class LayoutGroup : public Component, public ILayoutSized, public ILayoutController {
public:
    enum class Direction : uint8_t { Row, Column };

    Property<Direction> direction{this, Direction::Column};
    Property<float> spacing{this, 0};
    Property<Edges> padding{this};
    Property<Align> childAlignment{this, Align::UpperLeft};

    static void Describe(PartFields& f);
    std::optional<float> NaturalSize(int axis) override;
    void LayoutAxis(int axis) override;
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnChildrenChanged() override;

private:
    std::vector<Node*> ArrangedChildren() const;
    float TotalPadding(int axis) const;
};
ENUM_NAMES(LayoutGroup::Direction, Row, Column)

// Gives its node the size that its content needs.
class SizeFitter : public Component {
public:
    enum class Fit : uint8_t { Unconstrained, MinSize, PreferredSize };

    Property<Fit> horizontalFit{this, Fit::Unconstrained};
    Property<Fit> verticalFit{this, Fit::Unconstrained};

    static void Describe(PartFields& f);
    virtual void LayoutAxis(int axis);  // called before the node's group arranges its children
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
ENUM_NAMES(SizeFitter::Fit, Unconstrained, MinSize, PreferredSize)

}

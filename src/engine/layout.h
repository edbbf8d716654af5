// Rectangles that arrange themselves: rows and columns, and sizes that follow what is inside.
//
// Along a row, a node with a width keeps it; a text, a picture or another group takes what it needs; anything else (a
// rectangle that fills its parent) shares the space that is left. Across the row, rectangles that fill their parent do so
// and the others are aligned. LayoutElement says otherwise for one node.
#pragma once
#include "engine/component.h"

namespace Engine {

// What has a size of its own: texts, pictures, groups. Nothing: it takes any.
struct ILayoutSized {
    // 0 width, 1 height; the width is settled before the height
    virtual std::optional<float> NaturalSize(int axis) = 0;
};

// What sets the rectangles of its node or children. Called for the width first, for parents before their children.
struct ILayoutController {
    virtual void LayoutAxis(int axis) = 0;
};

class Layout {
public:
    static float MinSize(const Node& node, int axis);
    static float PreferredSize(const Node& node, int axis);
    static Vec2 PreferredSize(const Node& node) { return {PreferredSize(node, 0), PreferredSize(node, 1)}; }

    static void Rebuild(Node& node);  // now; otherwise changes are arranged before the frame is drawn
    static void Resized(Node& node);
    // something that counts for the size of the node or the place of its children
    static void Changed(Node& node);

    struct Sizes {
        float min = 0, preferred = 0, flexible = 0;
    };
};

class LayoutElement : public Component {
public:
    // −1: as the node is by itself.
    Property<float> minWidth{this, -1}, minHeight{this, -1};
    Property<float> preferredWidth{this, -1}, preferredHeight{this, -1};
    Property<float> flexibleWidth{this, -1}, flexibleHeight{this, -1};  // shares of the space that is left
    Property<bool> ignoreLayout{this, false};
    Property<int> layoutPriority{this, 1};  // of several on a node the highest counts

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
    std::vector<Node*> Arranged() const;
    float Padding(int axis) const;
};
ENUM_NAMES(LayoutGroup::Direction, Row, Column)

// Gives its node the size of what is in it.
class SizeFitter : public Component {
public:
    enum class Fit : uint8_t { Unconstrained, MinSize, PreferredSize };

    Property<Fit> horizontalFit{this, Fit::Unconstrained};
    Property<Fit> verticalFit{this, Fit::Unconstrained};

    static void Describe(PartFields& f);
    virtual void LayoutAxis(int axis);  // before the node's group arranges what is inside
    void OnPropertyChanged(const void* property) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};
ENUM_NAMES(SizeFitter::Fit, Unconstrained, MinSize, PreferredSize)

}

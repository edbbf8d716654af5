#include "engine/layout.h"

#include "engine/app.h"
#include "engine/parts.h"

namespace Engine {

namespace {

float Along(Vec2 v, int axis) {
    return axis == 0 ? v.x : v.y;
}

// Whether the rectangle follows the size of its parent, and so takes any size.
bool Stretches(const Node& node, int axis) {
    auto& rect = *const_cast<Node&>(node).Rect();
    return Along(rect.anchorMin, axis) != Along(rect.anchorMax, axis);
}

// The node's first enabled component of this type.
template <class T>
T* FindEnabled(const Node& node) {
    for (auto* part : node.GetAll<T>()) {
        if (dynamic_cast<Component&>(*part).IsActiveAndEnabled()) return part;
    }
    return nullptr;
}

LayoutElement* ElementOf(const Node& node) {
    LayoutElement* best = nullptr;
    for (auto* element : node.GetAll<LayoutElement>()) {
        if (element->IsActiveAndEnabled() && (!best || *element->layoutPriority > *best->layoutPriority)) {
            best = element;
        }
    }
    return best;
}

std::optional<float> NaturalSize(const Node& node, int axis) {
    std::optional<float> largest;
    for (auto* part : node.GetAll<ILayoutSized>()) {
        if (!dynamic_cast<Component&>(*part).IsActiveAndEnabled()) continue;
        if (auto size = part->NaturalSize(axis)) largest = std::max(largest.value_or(0), *size);
    }
    return largest;
}

bool HasFitter(const Node& node, int axis) {
    auto* fitter = FindEnabled<SizeFitter>(node);
    if (!fitter) return false;
    auto& fit = axis == 0 ? fitter->horizontalFit : fitter->verticalFit;
    return *fit != SizeFitter::Fit::Unconstrained;
}

// ---- Sizes ----

// The sizes that a node asks for: its own size, or any if it has none, as changed by its LayoutElement. If
// `isFixed`, the own size is also the smallest one.
Layout::Sizes RequestedSizes(const Node& node, int axis, std::optional<float> own, bool isFixed) {
    Layout::Sizes sizes{.min = isFixed ? *own : 0, .preferred = own.value_or(0), .flexible = own ? 0.f : 1.f};
    auto* element = ElementOf(node);
    if (!element) return sizes;
    float min = axis == 0 ? element->minWidth : element->minHeight;
    float preferred = axis == 0 ? element->preferredWidth : element->preferredHeight;
    float flexible = axis == 0 ? element->flexibleWidth : element->flexibleHeight;
    if (preferred >= 0) sizes = {0, preferred, 0};
    if (min >= 0) {
        sizes.min = min;
        sizes.preferred = std::max(sizes.preferred, min);
    }
    if (flexible >= 0) sizes.flexible = flexible;
    return sizes;
}

// The sizes of a node as the group around it sees them. A size that was set counts more than the content's.
Layout::Sizes SizesInGroup(Node& node, int axis) {
    const bool isFixed = !Stretches(node, axis) && !HasFitter(node, axis);
    return RequestedSizes(
        node, axis, isFixed ? Along(node.Rect()->Size(), axis) : NaturalSize(node, axis), isFixed);
}

}

float Layout::MinSize(const Node& node, int axis) {
    return RequestedSizes(node, axis, NaturalSize(node, axis), false).min;
}
float Layout::PreferredSize(const Node& node, int axis) {
    return RequestedSizes(node, axis, NaturalSize(node, axis), false).preferred;
}

// ---- When nodes are arranged ----

namespace {

std::vector<Weak<Node>> changedLayouts;
// The node whose group is setting the rectangles of its children, or whose fitter is setting its own. These
// new sizes are no reason to arrange anything again.
const Node* nodeBeingPlaced = nullptr;

struct Placing {
    explicit Placing(const Node* node) { nodeBeingPlaced = node; }
    ~Placing() { nodeBeingPlaced = nullptr; }
};

void ArrangeNode(Node& node, int axis) {
    if (auto* fitter = FindEnabled<SizeFitter>(node)) fitter->LayoutAxis(axis);
    for (auto* controller : node.GetAll<ILayoutController>()) {
        auto& component = dynamic_cast<Component&>(*controller);
        if (component.IsActiveAndEnabled()) controller->LayoutAxis(axis);
    }
}

void ArrangeTree(Node& node, int axis) {
    try {
        ArrangeNode(node, axis);
    } catch (...) {
        MainThread::Report(Concat(node.Path(), ": layout"));
    }
    for (size_t i = 0; i < node.ChildCount(); ++i) {
        if (node.Child(i).ArrangesChildren() && node.Child(i).ActiveInHierarchy()) {
            ArrangeTree(node.Child(i), axis);
        }
    }
}

void ArrangeChangedLayouts() {
    // The content may change with its size, so several passes may be needed.
    constexpr int maxPasses = 5;
    for (int pass = 0; pass < maxPasses && !changedLayouts.empty(); ++pass) {
        for (auto& node : std::exchange(changedLayouts, {})) {
            if (node && node->ActiveInHierarchy()) Layout::Rebuild(*node);
        }
    }
}

}

void Layout::MarkResized(Node& node) {
    const bool isBeingPlaced =
        nodeBeingPlaced && (&node == nodeBeingPlaced || node.Parent() == nodeBeingPlaced);
    if (!isBeingPlaced) MarkChanged(node);
}

void Layout::MarkChanged(Node& node) {
    // Nested layouts depend on each other, so the outermost one is arranged.
    Node* top = node.ArrangesChildren() ? &node : nullptr;
    for (Node* parent = node.Parent(); parent && parent->ArrangesChildren(); parent = parent->Parent()) {
        top = parent;
    }
    if (!top || std::ranges::find(changedLayouts, top) != changedLayouts.end()) return;
    App::CallInEachFrame(App::Point::Layout, &ArrangeChangedLayouts);
    changedLayouts.push_back(top);
}

void Layout::Rebuild(Node& node) {
    std::erase(changedLayouts, &node);
    for (int axis : {0, 1}) ArrangeTree(node, axis);
}

// ---- Groups ----

// A group without content takes no room, and there is no space beside it either.
static bool IsEmptyGroup(Node& node, int axis) {
    if (!node.Get<ILayoutController>() || !node.Get<ILayoutSized>()) return false;
    auto sizes = SizesInGroup(node, axis);
    return sizes.preferred <= 0 && sizes.flexible <= 0;
}

std::vector<Node*> LayoutGroup::ArrangedChildren() const {
    std::vector<Node*> nodes;
    for (size_t i = 0; i < node->ChildCount(); ++i) {
        Node& child = node->Child(i);
        auto* element = ElementOf(child);
        const bool isIgnored = element && *element->ignoreLayout;
        if (child.ActiveSelf() && child.Rect() && !isIgnored && !IsEmptyGroup(child, int(*direction))) {
            nodes.push_back(&child);
        }
    }
    return nodes;
}

float LayoutGroup::TotalPadding(int axis) const {
    return axis == 0 ? padding->left + padding->right : padding->bottom + padding->top;
}

std::optional<float> LayoutGroup::NaturalSize(int axis) {
    float sum = 0, largest = 0;
    auto nodes = ArrangedChildren();
    for (Node* child : nodes) {
        float size = SizesInGroup(*child, axis).preferred;
        sum += size + spacing;
        largest = std::max(largest, size);
    }
    const bool isAlong = axis == int(*direction);
    return (isAlong ? std::max(0.f, sum - spacing) : largest) + TotalPadding(axis);
}

void LayoutGroup::LayoutAxis(int axis) {
    auto nodes = ArrangedChildren();
    float space = Along(Rect()->Size(), axis) - TotalPadding(axis);
    int alignment = axis == 0 ? Column(childAlignment) : Row(childAlignment);
    const bool isAlong = axis == int(*direction);
    std::vector<Layout::Sizes> sizes;
    float minSum = 0, preferredSum = 0, flexibleSum = 0;
    for (Node* child : nodes) {
        auto size = sizes.emplace_back(SizesInGroup(*child, axis));
        minSum += size.min;
        preferredSum += size.preferred;
        flexibleSum += size.flexible;
    }
    if (isAlong) space -= spacing * float(std::max<size_t>(nodes.size(), 1) - 1);
    float spareSpace = space - preferredSum;  // less than 0 if the nodes have to shrink
    // 1: all nodes get the size that they prefer; 0: all get their smallest one.
    float squeeze = spareSpace < 0 && preferredSum > minSum
        ? std::max(0.f, (space - minSum) / (preferredSum - minSum))
        : 1;

    float start = flexibleSum > 0 || spareSpace < 0 ? 0 : spareSpace * float(alignment) / 2;
    const Placing placing(node);
    for (size_t i = 0; i < nodes.size(); ++i) {
        auto& [min, preferred, flexible] = sizes[i];
        float size;
        if (!isAlong) {
            size = Stretches(*nodes[i], axis) || flexible > 0 ? std::max(space, min) : preferred;
            start = (space - size) * float(alignment) / 2;
        } else if (spareSpace < 0) {
            size = Lerp(min, preferred, squeeze);
        } else {
            size = preferred + (flexibleSum > 0 ? spareSpace * flexible / flexibleSum : 0);
        }
        // `start` counts from the left or from the top, SetSpan from the left or from the bottom.
        const float low = axis == 0 ? padding->left + start : Rect()->Size().y - padding->top - start - size;
        nodes[i]->Rect()->SetSpan(axis, low, size);
        if (isAlong) start += size + spacing;
    }
}

void LayoutGroup::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::MarkChanged(*node);
}
void LayoutGroup::OnEnabled() {
    node->ChangeArrangerCount(1);
}
void LayoutGroup::OnDisabled() {
    node->ChangeArrangerCount(-1);
}
void LayoutGroup::OnChildrenChanged() {
    Layout::MarkChanged(*node);
}

// ---- Fitters and elements ----

void SizeFitter::LayoutAxis(int axis) {
    auto fit = axis == 0 ? *horizontalFit : *verticalFit;
    if (fit == Fit::Unconstrained) return;
    float size = fit == Fit::MinSize ? Layout::MinSize(*node, axis) : Layout::PreferredSize(*node, axis);
    const Placing placing(node);
    Rect()->SetSizeKeepingAnchors(axis, size);
}
void SizeFitter::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::MarkChanged(*node);
}
void SizeFitter::OnEnabled() {
    node->ChangeArrangerCount(1);
}
void SizeFitter::OnDisabled() {
    node->ChangeArrangerCount(-1);
}

void LayoutElement::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::MarkChanged(*node);
}
void LayoutElement::OnEnabled() {
    Layout::MarkChanged(*node);
}
void LayoutElement::OnDisabled() {
    Layout::MarkChanged(*node);
}

// ---- In files ----

void LayoutElement::Describe(PartFields& f) {
    PART_FIELDS(f, LayoutElement, minWidth, minHeight, preferredWidth, preferredHeight, flexibleWidth,
        flexibleHeight, ignoreLayout, layoutPriority);
}
void LayoutGroup::Describe(PartFields& f) {
    PART_FIELDS(f, LayoutGroup, direction, spacing, padding, childAlignment);
}
void SizeFitter::Describe(PartFields& f) {
    PART_FIELDS(f, SizeFitter, horizontalFit, verticalFit);
}

}

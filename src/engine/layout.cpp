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
T* Running(const Node& node) {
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

bool Fitted(const Node& node, int axis) {
    auto* fitter = Running<SizeFitter>(node);
    if (!fitter) return false;
    auto& fit = axis == 0 ? fitter->horizontalFit : fitter->verticalFit;
    return *fit != SizeFitter::Fit::Unconstrained;
}

// ---- Sizes ----

// The sizes that a node asks for: its own size, or any if it has none, as changed by its LayoutElement. If
// `isFixed`, the own size is also the smallest one.
Layout::Sizes Asked(const Node& node, int axis, std::optional<float> own, bool isFixed) {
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
Layout::Sizes InGroup(Node& node, int axis) {
    const bool isFixed = !Stretches(node, axis) && !Fitted(node, axis);
    return Asked(node, axis, isFixed ? Along(node.Rect()->Size(), axis) : NaturalSize(node, axis), isFixed);
}

}

float Layout::MinSize(const Node& node, int axis) {
    return Asked(node, axis, NaturalSize(node, axis), false).min;
}
float Layout::PreferredSize(const Node& node, int axis) {
    return Asked(node, axis, NaturalSize(node, axis), false).preferred;
}

// ---- When nodes are arranged ----

namespace {

std::vector<Weak<Node>> changed;
// The node whose group is setting the rectangles of its children, or whose fitter is setting its own. These
// new sizes are no reason to arrange anything again.
const Node* placing = nullptr;

void Arrange(Node& node, int axis) {
    if (auto* fitter = Running<SizeFitter>(node)) fitter->LayoutAxis(axis);
    for (auto* controller : node.GetAll<ILayoutController>()) {
        auto& component = dynamic_cast<Component&>(*controller);
        if (component.IsActiveAndEnabled()) controller->LayoutAxis(axis);
    }
    for (size_t i = 0; i < node.ChildCount(); ++i) {
        if (node.Child(i).Arranges() && node.Child(i).ActiveInHierarchy()) Arrange(node.Child(i), axis);
    }
}

void ArrangeChanged() {
    // The content may change with its size, so several passes may be needed.
    constexpr int maxPasses = 5;
    for (int pass = 0; pass < maxPasses && !changed.empty(); ++pass) {
        for (auto& node : std::exchange(changed, {})) {
            if (node && node->ActiveInHierarchy()) Layout::Rebuild(*node);
        }
    }
}

}

void Layout::Resized(Node& node) {
    const bool isBeingPlaced = placing && (&node == placing || node.Parent() == placing);
    if (!isBeingPlaced) Changed(node);
}

void Layout::Changed(Node& node) {
    // Nested layouts depend on each other, so the outermost one is arranged.
    Node* top = node.Arranges() ? &node : nullptr;
    for (Node* parent = node.Parent(); parent && parent->Arranges(); parent = parent->Parent()) top = parent;
    if (!top || std::ranges::find(changed, top) != changed.end()) return;
    App::At(App::Point::Layout, &ArrangeChanged);
    changed.push_back(top);
}

void Layout::Rebuild(Node& node) {
    std::erase(changed, &node);
    for (int axis : {0, 1}) Arrange(node, axis);
}

// ---- Groups ----

// A group without content takes no room, and there is no space beside it either.
static bool IsEmptyGroup(Node& node, int axis) {
    if (!node.Get<ILayoutController>() || !node.Get<ILayoutSized>()) return false;
    auto sizes = InGroup(node, axis);
    return sizes.preferred <= 0 && sizes.flexible <= 0;
}

std::vector<Node*> LayoutGroup::Arranged() const {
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

float LayoutGroup::Padding(int axis) const {
    return axis == 0 ? padding->left + padding->right : padding->bottom + padding->top;
}

std::optional<float> LayoutGroup::NaturalSize(int axis) {
    float sum = 0, largest = 0;
    auto nodes = Arranged();
    for (Node* child : nodes) {
        float size = InGroup(*child, axis).preferred;
        sum += size + spacing;
        largest = std::max(largest, size);
    }
    const bool isAlong = axis == int(*direction);
    return (isAlong ? std::max(0.f, sum - spacing) : largest) + Padding(axis);
}

void LayoutGroup::LayoutAxis(int axis) {
    auto nodes = Arranged();
    float space = Along(Rect()->Size(), axis) - Padding(axis);
    int aligned = axis == 0 ? Column(childAlignment) : Row(childAlignment);
    const bool isAlong = axis == int(*direction);
    std::vector<Layout::Sizes> sizes;
    float least = 0, wanted = 0, shares = 0;
    for (Node* child : nodes) {
        auto size = sizes.emplace_back(InGroup(*child, axis));
        least += size.min;
        wanted += size.preferred;
        shares += size.flexible;
    }
    if (isAlong) space -= spacing * float(std::max<size_t>(nodes.size(), 1) - 1);
    float rest = space - wanted;
    // 1: all nodes get the size that they prefer; 0: all get their smallest one.
    float squeeze = rest < 0 && wanted > least ? std::max(0.f, (space - least) / (wanted - least)) : 1;

    float at = shares > 0 || rest < 0 ? 0 : rest * float(aligned) / 2;
    placing = node;
    for (size_t i = 0; i < nodes.size(); ++i) {
        auto& [min, preferred, flexible] = sizes[i];
        float size;
        if (!isAlong) {
            size = Stretches(*nodes[i], axis) || flexible > 0 ? std::max(space, min) : preferred;
            at = (space - size) * float(aligned) / 2;
        } else if (rest < 0) {
            size = Lerp(min, preferred, squeeze);
        } else {
            size = preferred + (shares > 0 ? rest * flexible / shares : 0);
        }
        // `start` counts from the left or from the top, SetSpan from the left or from the bottom.
        const float low = axis == 0 ? padding->left + at : Rect()->Size().y - padding->top - at - size;
        nodes[i]->Rect()->SetSpan(axis, low, size);
        if (isAlong) at += size + spacing;
    }
    placing = nullptr;
}

void LayoutGroup::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::Changed(*node);
}
void LayoutGroup::OnEnabled() {
    node->SetArranges(1);
}
void LayoutGroup::OnDisabled() {
    node->SetArranges(-1);
}
void LayoutGroup::OnChildrenChanged() {
    Layout::Changed(*node);
}

// ---- Fitters and elements ----

void SizeFitter::LayoutAxis(int axis) {
    auto fit = axis == 0 ? *horizontalFit : *verticalFit;
    if (fit == Fit::Unconstrained) return;
    float size = fit == Fit::MinSize ? Layout::MinSize(*node, axis) : Layout::PreferredSize(*node, axis);
    placing = node;
    Rect()->SetSizeKeepingAnchors(axis, size);
    placing = nullptr;
}
void SizeFitter::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::Changed(*node);
}
void SizeFitter::OnEnabled() {
    node->SetArranges(1);
}
void SizeFitter::OnDisabled() {
    node->SetArranges(-1);
}

void LayoutElement::OnPropertyChanged(const void* property) {
    Component::OnPropertyChanged(property);
    if (node) Layout::Changed(*node);
}
void LayoutElement::OnEnabled() {
    Layout::Changed(*node);
}
void LayoutElement::OnDisabled() {
    Layout::Changed(*node);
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

#include "engine/layout.h"

#include "engine/app.h"
#include "engine/parts.h"

namespace Engine {

namespace {

float Along(Vec2 v, int axis) {
    return axis == 0 ? v.x : v.y;
}

// Whether the rectangle spans its parent, and so takes any size.
bool Stretches(const Node& node, int axis) {
    auto& rect = *const_cast<Node&>(node).Rect();
    return Along(rect.anchorMin, axis) != Along(rect.anchorMax, axis);
}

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
    return fitter &&
        *(axis == 0 ? fitter->horizontalFit : fitter->verticalFit) != SizeFitter::Fit::Unconstrained;
}

// ---- Sizes ----

// What a node asks for, given its own size (none: it takes any) and what its LayoutElement says.
Layout::Sizes Asked(const Node& node, int axis, std::optional<float> own, bool firm) {
    Layout::Sizes sizes{firm ? *own : 0, own.value_or(0), own ? 0.f : 1.f};
    auto* element = ElementOf(node);
    if (!element) return sizes;
    float min = axis == 0 ? element->minWidth : element->minHeight;
    float preferred = axis == 0 ? element->preferredWidth : element->preferredHeight;
    float flexible = axis == 0 ? element->flexibleWidth : element->flexibleHeight;
    if (preferred >= 0) sizes = {0, preferred, 0};
    if (min >= 0) sizes.min = min, sizes.preferred = std::max(sizes.preferred, min);
    if (flexible >= 0) sizes.flexible = flexible;
    return sizes;
}

// As the group around it sees it: a size that was set counts more than what is inside.
Layout::Sizes InGroup(Node& node, int axis) {
    bool firm = !Stretches(node, axis) && !Fitted(node, axis);
    return Asked(node, axis, firm ? Along(node.Rect()->Size(), axis) : NaturalSize(node, axis), firm);
}

}

float Layout::MinSize(const Node& node, int axis) {
    return Asked(node, axis, NaturalSize(node, axis), false).min;
}
float Layout::PreferredSize(const Node& node, int axis) {
    return Asked(node, axis, NaturalSize(node, axis), false).preferred;
}

// ---- When ----

namespace {

std::vector<Weak<Node>> changed;
// its group sets the rectangles of its children, or its fitter its own: no news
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
    for (int pass = 0; pass < 5 && !changed.empty(); ++pass) {  // what is inside may change with its size
        for (auto& node : std::exchange(changed, {})) {
            if (node && node->ActiveInHierarchy()) Layout::Rebuild(*node);
        }
    }
}

}

void Layout::Resized(Node& node) {
    if (&node != placing && (!placing || node.Parent() != placing)) Changed(node);
}

void Layout::Changed(Node& node) {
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

// A list without entries takes no room, nor a space beside it.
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
        if (child.ActiveSelf() && child.Rect() && !(element && *element->ignoreLayout) &&
            !IsEmptyGroup(child, int(*direction))) {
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
    bool main = axis == int(*direction);
    return (main ? std::max(0.f, sum - spacing) : largest) + Padding(axis);
}

void LayoutGroup::LayoutAxis(int axis) {
    auto nodes = Arranged();
    float space = Along(Rect()->Size(), axis) - Padding(axis);
    int aligned = axis == 0 ? Column(childAlignment) : Row(childAlignment);
    bool main = axis == int(*direction);
    std::vector<Layout::Sizes> sizes;
    float least = 0, wanted = 0, shares = 0;
    for (Node* child : nodes) {
        auto size = sizes.emplace_back(InGroup(*child, axis));
        least += size.min, wanted += size.preferred, shares += size.flexible;
    }
    if (main) space -= spacing * float(std::max<size_t>(nodes.size(), 1) - 1);
    float rest = space - wanted;
    // 0: everything at its least
    float squeeze = rest < 0 && wanted > least ? std::max(0.f, (space - least) / (wanted - least)) : 1;

    float at = shares > 0 || rest < 0 ? 0 : rest * float(aligned) / 2;
    placing = node;
    for (size_t i = 0; i < nodes.size(); ++i) {
        auto& [min, preferred, flexible] = sizes[i];
        float size;
        if (main) {
            size = rest < 0 ? Lerp(min, preferred, squeeze)
                            : preferred + (shares > 0 ? rest * flexible / shares : 0);
        } else {
            size = Stretches(*nodes[i], axis) || flexible > 0 ? std::max(space, min) : preferred;
            at = (space - size) * float(aligned) / 2;
        }
        // From the left, and from the top.
        float low = axis == 0 ? padding->left + at : Rect()->Size().y - padding->top - at - size;
        nodes[i]->Rect()->SetSpan(axis, low, size);
        if (main) at += size + spacing;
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

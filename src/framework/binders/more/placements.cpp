// Components that place nodes in special ways: on a circle, in another parent, slanted, or moving with a
// scroll view.
#include "engine/layout.h"
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/mvvm/geometry.h"

namespace Harbix {

namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;  // a full circle in radians

// Arranges its children on a circle, clockwise from the top.
class CircularLayout final : public Component {
public:
    Property<float> Radius{this, 100};
    Property<float> InitialDegree{this, 0};
    bool RepositionObjectsOnEnable = true;

    static void Describe(PartFields& f) {
        f.Field("_radius", &CircularLayout::Radius);
        f.Field("_initialDegree", &CircularLayout::InitialDegree);
        PART_FIELDS(f, CircularLayout, RepositionObjectsOnEnable);
    }
    void OnPropertyChanged(const void* property) override {
        Component::OnPropertyChanged(property);
        if (property != &enabled && IsActiveAndEnabled()) RepositionObjects();
    }

private:
    void OnEnabled() override {
        if (RepositionObjectsOnEnable) RepositionObjects();
    }
    void OnChildrenChanged() override { RepositionObjects(); }
    void RepositionObjects() {
        auto children = node->Children();
        std::erase_if(children, [](auto* child) { return !child->ActiveSelf(); });
        for (size_t i = 0; i < children.size(); ++i) {
            float angle = FullTurn * (InitialDegree / 360 + float(i) / float(children.size()));
            children[i]->Place().position = Vec3(Radius * std::sin(angle), Radius * std::cos(angle));
        }
    }
};

// ---- In another parent ----

// Moves its _children into _activeHolder while the state is on, and back to their own parents when it is off.
class MoveLayoutBinder final : public StateBinderBase {
public:
    static void Describe(PartFields& f) {
        StateBinderBase::Describe(f);
        PART_FIELDS(f, MoveLayoutBinder, _activeHolder, _group, _children);
    }
    int Group() const { return _group; }
    void SetHolder(Node* holder) {
        _activeHolder = holder;
        if (_lastState) MoveChildren();
    }

private:
    void OnStart() override {
        for (auto& child : _children) _inactiveHolders.push_back(child ? child->Parent() : nullptr);
    }
    void OnBind(bool state) override {
        const bool previous = std::exchange(_lastState, state);
        if (previous != state) MoveChildren();
    }
    void MoveChildren() {
        for (size_t i = 0; i < _inactiveHolders.size(); ++i) {
            auto* holder = (_lastState ? _activeHolder : _inactiveHolders[i]).Get();
            if (holder && _children[i]) _children[i]->SetParent(holder);
        }
    }
    Weak<Node> _activeHolder;
    int _group = 0;
    std::vector<Weak<Node>> _children;
    std::vector<Weak<Node>> _inactiveHolders;  // the parent of each child at the start
    bool _lastState = false;
};

// While it is enabled, its node is the active holder of the nearest MoveLayoutBinder above that has the same
// _group.
class MoveLayoutHolderBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MoveLayoutHolderBinder, _group); }

private:
    void OnEnabled() override {
        for (Node* above = node; above && !_layoutBinder; above = above->Parent()) {
            for (auto* binder : above->GetAll<MoveLayoutBinder>()) {
                if (!_layoutBinder && binder->Group() == _group) _layoutBinder = binder;
            }
        }
        if (_layoutBinder) _layoutBinder->SetHolder(node);
    }
    void OnDisabled() override {
        if (_layoutBinder) _layoutBinder->SetHolder(nullptr);
        _layoutBinder = nullptr;
    }
    int _group = 0;
    Weak<MoveLayoutBinder> _layoutBinder;
};

// ---- Slanted ----

// Slants its node by the given angles, in degrees. It wraps the node in three others, whose rotation and
// scaling add up to the slant.
class Skewer final : public Component {
public:
    Property<float> skewX{this, 0}, skewY{this, 0};

    static void Describe(PartFields& f) {
        f.Field("_skewX", &Skewer::skewX);
        f.Field("_skewY", &Skewer::skewY);
    }
    void OnPropertyChanged(const void* property) override {
        Component::OnPropertyChanged(property);
        UpdateSkewTransforms();
    }

private:
    void OnStarted() override {
        int siblingIndex = node->SiblingIndex();
        Node* outer = node->Parent();
        for (int number : {3, 2, 1}) {
            auto& wrapper = Node::New(
                Concat(node->name, " (Skew Transform ", number, ")"), outer, node->Rect() != nullptr);
            if (number == 3) wrapper.SetSiblingIndex(siblingIndex);
            // The new node covers the same area as its parent, so the anchors inside keep their meaning.
            if (wrapper.Rect()) wrapper.Rect()->FillParent();
            if (wrapper.Rect() && outer && outer->Rect()) wrapper.Rect()->pivot = *outer->Rect()->pivot;
            outer = &wrapper;
            _wrappers[size_t(number) - 1] = outer;
        }
        node->SetParent(outer, false);
        UpdateSkewTransforms();
    }
    void OnLateTick() override {
        if (Place()->position != _lastPosition) UpdateSkewTransforms();
    }
    void UpdateSkewTransforms() {
        auto& [inner, middle, outer] = _wrappers;
        if (!inner || node->Parent() != inner.Get()) return;
        _lastPosition = Place()->position;
        const float angle = (90 - skewX - skewY) / 2;
        const float radians = angle / 360 * FullTurn;
        const float scale = std::cos(radians) * std::numbers::sqrt2_v<float>;
        inner->Place().position = -_lastPosition;
        middle->Place().rotation = Vec3(0, 0, -45);
        middle->Place().scale = Vec3(scale, scale, 1);
        outer->Place().position = _lastPosition;
        outer->Place().rotation = Vec3(0, 0, angle + skewY);
        outer->Place().scale = Vec3(1, std::tan(radians), 1);
    }
    std::array<Weak<Node>, 3> _wrappers;  // the added nodes, from the inner to the outer one
    Vec3 _lastPosition;
};

// ---- Moving with a scroll view ----

// Moves its node with the content of a scroll view, slower or faster, as _parallaxAmount says.
class RectTransformMatchPosition : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, RectTransformMatchPosition, _scrollRect, _horizontal, _parallaxAmount);
    }

protected:
    virtual void OnDeltaIncreased(Vec3 delta) { (void)delta; }
    static void MoveBy(Transform& place, Vec3 movement) {
        place.SetWorldPosition(place.WorldPosition() + movement);
    }

private:
    void OnCreated() override {
        if (!_scrollRect) _scrollRect = node->GetInParents<ScrollRect>();
        if (!_scrollRect || !_scrollRect->content) {
            enabled = false;
            return;
        }
        _lastContentPosition = _scrollRect->content->WorldPosition();
        Place()->SetWorldPosition(_lastContentPosition);
    }
    void OnLateTick() override {
        if (!_scrollRect || !_scrollRect->content) return;
        const Vec3 contentPosition = _scrollRect->content->WorldPosition();
        Vec3 movement = contentPosition - _lastContentPosition;
        _lastContentPosition = contentPosition;
        if (_horizontal) {
            movement.y = 0;
        } else {
            movement.x = 0;
        }
        if (movement == Vec3()) return;
        MoveBy(*Place(), movement * _parallaxAmount);
        OnDeltaIncreased(movement);
    }
    Weak<ScrollRect> _scrollRect;  // if the file names none, the nearest above this node
    bool _horizontal = false;  // follow the horizontal movement only; otherwise the vertical one
    float _parallaxAmount = 1;
    Vec3 _lastContentPosition;
};

struct ParallaxItem {
    Weak<RectTransform> Item;
    float ParallaxAmount = 1;
    static void Describe(PartFields& f) { PART_FIELDS(f, ParallaxItem, Item, ParallaxAmount); }
};

// Moves other nodes, too, each by its own amount.
class ParallaxManager final : public RectTransformMatchPosition {
public:
    static void Describe(PartFields& f) {
        RectTransformMatchPosition::Describe(f);
        PART_FIELDS(f, ParallaxManager, _parallaxItems);
    }

private:
    void OnDeltaIncreased(Vec3 delta) override {
        for (auto& [item, amount] : _parallaxItems) {
            if (item) MoveBy(*item, delta * amount);
        }
    }
    std::vector<ParallaxItem> _parallaxItems;
};

}

void RegisterPlacements() {
    REGISTER_PARTS(CircularLayout, MoveLayoutBinder, MoveLayoutHolderBinder, Skewer,
        RectTransformMatchPosition, ParallaxManager);
}

}

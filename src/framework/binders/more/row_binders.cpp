// Binders that set a node's place among its siblings, or offer where the node is: in a list, in a scroll view
// or on the screen.
#include "engine/animator.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/asset_config.h"
#include "framework/binders/binder_tables.h"
#include "framework/binders/register.h"
#include "framework/binders/snapping_scrollers.h"
#include "framework/mvvm/geometry.h"
#include "framework/shell/api/display_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

namespace {

// ---- Among siblings ----

class TransformSiblingOrderBinder final : public StateBinderBase {
public:
    enum class SortOrder : int32_t { First = 0, Last = 1, Custom = 2 };
    static void Describe(PartFields& f);

private:
    void OnStart() override {
        _customPositionObserver.Bind<int>([this](int) { SetCustomSibling(); });
    }
    void OnBind(bool) override {}
    void OnEnabled() override {
        if (_setOnEnable) SetSibling();
    }
    void SetSibling() { Start(OrderInNextFrame()); }
    Routine OrderInNextFrame() {
        // By then, the siblings that are added in this frame exist.
        co_await NextFrame();
        if (_sortOrder == SortOrder::Custom) {
            SetCustomSibling();
        } else {
            node->SetSiblingIndex(_sortOrder == SortOrder::First ? 0 : std::numeric_limits<int>::max());
        }
    }
    void SetCustomSibling() {
        const int position =
            _customPositionUseNumber ? _customPositionNumber : _customPositionObserver.GetValue<int>();
        node->SetSiblingIndex(std::max(position, 0));
    }
    bool _setOnEnable = false;
    SortOrder _sortOrder = SortOrder::First;
    bool _customPositionUseNumber = false;
    int _customPositionNumber = 0;
    ObserverOf<int> _customPositionObserver;
};
ENUM_NAMES(TransformSiblingOrderBinder::SortOrder, First, Last, Custom)
void TransformSiblingOrderBinder::Describe(PartFields& f) {
    StateBinderBase::Describe(f);
    PART_FIELDS(f, TransformSiblingOrderBinder, _setOnEnable, _sortOrder, _customPositionUseNumber,
        _customPositionNumber, _customPositionObserver);
    f.Method("SetSibling", &TransformSiblingOrderBinder::SetSibling);
}

// Offers a row's index among the active rows, for striped lists. It is −1 while the row is inactive.
class RowInfoVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _index, _isEvenRow); }
    void OnLateTick() override {
        int index = 0;
        auto* parent = node->Parent();
        for (size_t i = 0; parent && &parent->Child(i) != node; ++i) {
            index += parent->Child(i).ActiveInHierarchy() && parent->Child(i).Get<RowInfoVM>();
        }
        SetIndex(index);
    }
    void OnDisabled() override { SetIndex(-1); }
    void SetIndex(int index) {
        _index.Set(index);
        _isEvenRow.Set(index % 2 == 0);
    }
    Observable<int> _index;
    Observable<bool> _isEvenRow;
};

// ---- In a scroll view or on the screen ----

enum class ViewStates : int32_t { NotVisible = 0, FirstTimeVisible = 1, Visible = 2 };
ENUM_NAMES(ViewStates, NotVisible, FirstTimeVisible, Visible)

// Offers whether its node is in the visible part of a scroll view. To become visible, the node must reach
// farther into the view than it needs to stay visible. Otherwise the state would flicker at the edge.
class VisibleStateBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, VisibleStateBinder, _viewportSpaceOffset); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _state, _hasBeenVisible); }
    void OnLateTick() override {
        auto* scroll = node->GetInParents<ScrollRect>();
        if (!scroll) return;
        const auto view = ToWorldRect(scroll->View());
        const auto inner = ToWorldRect(scroll->View(), _viewportSpaceOffset);
        const auto own = ToWorldRect(*Rect());
        if (_state != ViewStates::NotVisible) {
            if (own.y > view.Max().y || own.Max().y < view.y) _state.Set(ViewStates::NotVisible);
        } else if (own.Overlaps(inner)) {
            _state.Set(_hasBeenVisible ? ViewStates::Visible : ViewStates::FirstTimeVisible);
            _hasBeenVisible.Set(true);
        }
    }
    Observable<ViewStates> _state;
    Observable<bool> _hasBeenVisible;
    Vec2 _viewportSpaceOffset{0, -50};  // added to the size of the view that a hidden node must reach
};

// Offers whether its node's position is on the screen, or at most _extraWidth and _extraHeight outside.
class VisibleObjectNotifierVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, VisibleObjectNotifierVM, _disableAfterVisibleOnce, _extraWidth, _extraHeight);
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _isInView); }
    void OnTick() override {
        Service<IDisplayService> display;
        Vec3 position = Place()->WorldPosition();
        bool inView = std::abs(position.x) < display->Width() / 2 + _extraWidth &&
            std::abs(position.y) < display->Height() / 2 + _extraHeight;
        if (inView == _isInView) return;
        _isInView.Set(inView);
        if (inView && _disableAfterVisibleOnce) enabled = false;
    }
    bool _disableAfterVisibleOnce = false;
    float _extraWidth = 0, _extraHeight = 0;
    Observable<bool> _isInView;
};

// ---- Others ----

// Sets its node's height according to the width, so that the node keeps an aspect ratio.
class AspectRatioFitterBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AspectRatioFitterBinder, _dataSource); }

private:
    void OnCreated() override {
        _dataSource.Bind<float>([this](float ratio) { FitHeight(ratio); });
        _dataSource.Bind<int>([this](int ratio) { FitHeight(float(ratio)); });
    }
    void OnRectChanged() override { FitHeight(_ratio); }
    void FitHeight(float ratio) {
        _ratio = ratio;
        float height = ratio > 0 ? Rect()->Size().x / ratio : 0;
        if (height > 0 && std::abs(height - Rect()->Size().y) > 0.01f) {
            Rect()->SetSizeKeepingAnchors(1, height);
        }
    }
    ObserverOf<float, int> _dataSource;
    float _ratio = 0;  // the width divided by the height
};

// Offers the asset that the screen file names, so that other binders can follow it.
class AssetConfigSource final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AssetConfigSource, _assetConfig); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _asset); }
    void OnCreated() override { _asset.Set(Make<AssetConfig>(_assetConfig)); }
    AssetConfig _assetConfig;
    Observable<Ref<AssetConfig>> _asset;
};

class AnimatorKeepStateOnDisable final : public WithTarget<Component, Animator> {
public:
    static void Describe(PartFields& f) { f.Field("_animator", &AnimatorKeepStateOnDisable::_target); }

private:
    void OnStarted() override {
        if (!_target) _target = node->GetFirstInChildren<Animator>(true);
        if (_target) _target->keepState = true;
    }
};

// A scroll view that always comes to rest at one of the content's children. A fast swipe leads to the next
// child, even if it was short.
class ScrollRectSimpleSnap final : public ScrollRect {
public:
    static void Describe(PartFields& f) {
        ScrollRect::Describe(f);
        PART_FIELDS(f, ScrollRectSimpleSnap, _currentIndex, _escapeVelocity, _snapEquation,
            _animationTimeBinder, _animationTime, _onCompleteSnap);
    }
    void OnBeginDrag(PointerEvent& event) override {
        ScrollRect::OnBeginDrag(event);
        ContentTweener().StopTween(false);
    }
    void OnEndDrag(PointerEvent& event) override {
        ScrollRect::OnEndDrag(event);
        Vec2 swipeVelocity = velocity;
        Stop();
        float speed = 0;
        if (std::abs(swipeVelocity.x) > _escapeVelocity) {
            speed = swipeVelocity.x;
        } else if (std::abs(swipeVelocity.y) > _escapeVelocity) {
            speed = swipeVelocity.y;
        }
        const int neighbour = _targetIndex + (speed > 0 ? -1 : 1);
        const int target = speed == 0 ? GetClosestIndex() : neighbour;
        GoToIndex(std::clamp(target, 0, std::max(int(content->node.ChildCount()) - 1, 0)));
    }

private:
    void OnStarted() override {
        _currentIndex.Bind<int>([this](int index) { GoToIndex(index); });
    }
    Tweener& ContentTweener() { return content->node.GetOrAdd<Tweener>(); }
    Vec2 ContentPositionFor(int index) const {
        return -content->node.Child(size_t(index)).Place().position->Flat();
    }
    void GoToIndex(int index) {
        if (!content || index < 0 || index >= int(content->node.ChildCount())) return;
        _targetIndex = index;
        const float seconds = _animationTimeBinder.GetValueOr(_animationTime);
        Vec2 position = ContentPositionFor(index);
        if (seconds < 0.01f) {
            content->anchoredPosition = position;
            return _onCompleteSnap.InvokeAction();
        }
        ContentTweener()
            .SetEquation(_snapEquation)
            .Tween(seconds)
            .MoveAnchoredX(position.x)
            .MoveAnchoredY(position.y)
            .SetCompleteDelegate({this, &ScrollRectSimpleSnap::OnSnapComplete});
    }
    void OnSnapComplete() { _onCompleteSnap.InvokeAction(); }
    int GetClosestIndex() const {
        int closest = 0;
        for (int i = 1; i < int(content->node.ChildCount()); ++i) {
            if ((ContentPositionFor(i) - *content->anchoredPosition).Length() <
                (ContentPositionFor(closest) - *content->anchoredPosition).Length()) {
                closest = i;
            }
        }
        return closest;
    }
    ObserverOf<int> _currentIndex;
    float _escapeVelocity = 1000;  // units a second; only faster swipes lead to the next child
    EquationEnum _snapEquation = EquationEnum::CubicEaseOut;
    ObserverOf<float> _animationTimeBinder;  // if set, used instead of _animationTime
    float _animationTime = 0.3f;  // seconds
    ActionObserver _onCompleteSnap;
    int _targetIndex = 0;  // the child at which the view rests, or to which it moves
};

}

void RegisterRowBinders() {
    REGISTER_PARTS(TransformSiblingOrderBinder, RowInfoVM, VisibleStateBinder, VisibleObjectNotifierVM,
        AspectRatioFitterBinder, AssetConfigSource, AnimatorKeepStateOnDisable, ScrollRectSimpleSnap);
}

}

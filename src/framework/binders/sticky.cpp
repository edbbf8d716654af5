// A footer in a scroll view stays in sight, at the edge beyond which its place lies. What is seen is a node of its own, which moves
// from its place in the list to the view's edge and back.
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/binders/register.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

namespace {

class StickyFooter final : public Component {
public:
    enum class StickyState : int32_t { DEFAULT = 0, STUCK_TOP = 1, STUCK_BOTTOM = 2 };

    static void Describe(PartFields& f) {
        PART_FIELDS(f, StickyFooter, _isSticky, _enabled, _content, _pixelFix, _stuckMargin);
    }

private:
    void OnCreated() override {
        _enabled.Bind<bool>([this](bool enable) { enabled = enable; });
    }
    void OnDisabled() override { Apply(StickyState::DEFAULT); }

    void OnLateTick() override {
        auto* scroll = node->GetInParents<ScrollRect>();
        if (!scroll || !_content) return;
        _view = &scroll->View();
        auto place = Rect()->WorldRect(), view = _view->WorldRect();
        Apply(place.Max().y > view.Max().y ? StickyState::STUCK_TOP
                : place.y < view.y         ? StickyState::STUCK_BOTTOM
                                           : StickyState::DEFAULT);
    }
    void Apply(StickyState state) {
        if (std::exchange(_state, state) == state || !_content) return;
        bool stuck = state != StickyState::DEFAULT, top = state == StickyState::STUCK_TOP;
        _isSticky.Set(stuck);
        auto& content = *_content;
        float edge = !stuck ? 0.5f : float(top), height = content.Size().y;
        content.node.SetParent(stuck ? &_view->node : node, false);
        content.pivot = Vec2{0.5f, edge};
        content.SetEdges({0, edge}, {1, edge}, {}, {0, height});
        if (!stuck) {
            content.anchoredPosition = Vec2();
            return;
        }
        content.sizeDelta = Vec2{-2.f * float(_stuckMargin), height};
        content.anchoredPosition = Vec2{0, float(top ? _pixelFix : -_pixelFix)};
    }

    ObserverOf<bool> _isSticky;
    ObserverOf<bool> _enabled;
    Weak<RectTransform> _content;
    int _pixelFix = 1;  // so far beyond the edge
    int _stuckMargin = 0;  // on both sides
    Weak<RectTransform> _view;
    StickyState _state = StickyState::DEFAULT;
};

}

void RegisterSticky() {
    REGISTER_PARTS(StickyFooter);
}

}

// Keeps the footer of a scroll view in sight. While the footer's place in the list is outside the view, it
// sticks to the nearer edge of the view. What the player sees is a node of its own, _content, which moves
// between the list and the edge.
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
    void OnDisabled() override { SetState(StickyState::DEFAULT); }

    void OnLateTick() override {
        auto* scroll = node->GetInParents<ScrollRect>();
        if (!scroll || !_content) return;
        _viewport = &scroll->View();
        auto place = Rect()->WorldRect();
        auto view = _viewport->WorldRect();
        auto state = StickyState::DEFAULT;
        if (place.Max().y > view.Max().y) {
            state = StickyState::STUCK_TOP;
        } else if (place.y < view.y) {
            state = StickyState::STUCK_BOTTOM;
        }
        SetState(state);
    }
    void SetState(StickyState state) {
        const auto oldState = std::exchange(_state, state);
        if (oldState == state || !_content) return;
        bool isStuck = state != StickyState::DEFAULT;
        bool isAtTop = state == StickyState::STUCK_TOP;
        _isSticky.Set(isStuck);
        auto& content = *_content;
        float edge = !isStuck ? 0.5f : float(isAtTop);
        float height = content.Size().y;
        content.node.SetParent(isStuck ? &_viewport->node : node, false);
        content.pivot = Vec2{0.5f, edge};
        content.SetEdges({0, edge}, {1, edge}, {}, {0, height});
        if (!isStuck) {
            content.anchoredPosition = Vec2();
            return;
        }
        content.sizeDelta = Vec2{-2.f * float(_stuckMargin), height};
        content.anchoredPosition = Vec2{0, float(isAtTop ? _pixelFix : -_pixelFix)};
    }

    ObserverOf<bool> _isSticky;
    ObserverOf<bool> _enabled;
    Weak<RectTransform> _content;
    int _pixelFix = 1;  // how far the footer reaches beyond the edge
    int _stuckMargin = 0;  // on the left and the right, while it sticks to an edge
    Weak<RectTransform> _viewport;
    StickyState _state = StickyState::DEFAULT;
};

}

void RegisterSticky() {
    REGISTER_PARTS(StickyFooter);
}

}

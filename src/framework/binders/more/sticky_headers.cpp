// Headers that stay visible in a scroll view. A header that has left the view at the top is shown at the
// upper edge until the next header pushes it out. Only the header's content moves there and back: the header
// itself keeps its place in the list.
#include "engine/parts.h"
#include "engine/scroll_rect.h"
#include "framework/binders/register.h"
#include "framework/mvvm/geometry.h"
#include "framework/mvvm/observer.h"

namespace Harbix {

namespace {

class StickyHeader;

class StickyHeaderManager final : public Component {
public:
    static void Describe(PartFields&) {}
    void Add(StickyHeader& header) { _headers.push_back(&header); }
    void Remove(StickyHeader& header) { std::erase(_headers, &header); }

private:
    void OnLateTick() override;
    std::vector<Weak<StickyHeader>> _headers;
};

class StickyHeader final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, StickyHeader, _headerContent); }

    // The upper edge of the header's place in the list, in world coordinates.
    float TopEdge() const { return Rect()->WorldRect().Max().y; }
    float Height() const { return _headerContent ? _headerContent->Size().y : 0; }

    // Shows the content at the upper edge of the viewport, or `raised` units higher when the next header
    // pushes it out.
    void Stick(RectTransform& viewport, float raised) {
        if (!_headerContent) return;
        if (!std::exchange(_isStuck, true)) {
            _headerContent->node.SetParent(&viewport.node);
            Anchor(*_headerContent, XAnchorArgs::NA, YAnchorArgs::TOP);
            PivotY(*_headerContent, YPivotArgs::TOP);
            _onStick.Raise();
        }
        SetAxis(_headerContent->anchoredPosition, &Vec2::y, raised);
    }
    void UnStick() {
        if (!std::exchange(_isStuck, false)) return;
        if (!_headerContent) return;
        _headerContent->node.SetParent(node, false);
        _headerContent->anchoredPosition = Vec2();
        _onRelease.Raise();
    }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _onStick, _onRelease); }
    void OnEnabled() override {
        _manager = node->GetInParents<StickyHeaderManager>();
        if (_manager) _manager->Add(*this);
    }
    void OnDisabled() override {
        UnStick();
        if (_manager) _manager->Remove(*this);
    }
    Weak<RectTransform> _headerContent;
    Weak<StickyHeaderManager> _manager;
    ObservableEvent _onStick, _onRelease;
    bool _isStuck = false;
};

void StickyHeaderManager::OnLateTick() {
    auto* scroll = node->GetInParents<ScrollRect>();
    if (!scroll) return;
    float top = scroll->View().WorldRect().Max().y;
    StickyHeader* above = nullptr;  // the lowest header above the edge of the view
    StickyHeader* next = nullptr;   // the highest header below that edge
    auto distance = [top](const StickyHeader& header) { return std::abs(header.TopEdge() - top); };
    for (auto& header : _headers) {
        if (!header) continue;
        auto& nearest = header->TopEdge() > top ? above : next;
        if (!nearest || distance(*header) < distance(*nearest)) nearest = header.Get();
    }
    for (auto& header : std::vector(_headers)) {
        if (header && header != above) header->UnStick();
    }
    if (!above) return;
    auto& view = scroll->View();
    const float raised = next ? std::max(next->TopEdge() - (top - above->Height()), 0.f) : 0;
    above->Stick(view, raised);
}

}

void RegisterStickyHeaders() {
    REGISTER_PARTS(StickyHeader, StickyHeaderManager);
}

}

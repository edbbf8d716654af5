// Headers in a scroll view that stay in sight: the last one above the view lies at its top, until the next pushes it out. What is
// seen is a node of its own, which moves from its place in the list to the view's edge and back.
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

    float Top() const { return Rect()->WorldRect().Max().y; }  // of its place
    float Height() const { return _headerContent ? _headerContent->Size().y : 0; }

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
        if (!std::exchange(_isStuck, false) || !_headerContent) return;
        _headerContent->node.SetParent(node, false);
        _headerContent->anchoredPosition = Vec2();
        _onRelease.Raise();
    }

private:
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _onStick, _onRelease); }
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
    StickyHeader* above = nullptr;  // the last that has left
    StickyHeader* next = nullptr;  // the first that has not
    for (auto& header : _headers) {
        if (!header) continue;
        auto& nearest = header->Top() > top ? above : next;
        bool nearer = !nearest ||
            (header->Top() > top ? header->Top() < nearest->Top() : header->Top() > nearest->Top());
        if (nearer) nearest = header.Get();
    }
    for (auto& header : std::vector(_headers)) {
        if (header && header != above) header->UnStick();
    }
    if (above) above->Stick(scroll->View(), next ? std::max(next->Top() - (top - above->Height()), 0.f) : 0);
}

}

void RegisterStickyHeaders() {
    REGISTER_PARTS(StickyHeader, StickyHeaderManager);
}

}

#include "framework/mvvm/viewport_manager.h"

#include "framework/mvvm/geometry.h"

namespace Harbix {

void ViewportManager::Remove(RectTransform& child) {
    for (auto& held : _children) {
        if (held.rect == &child) held.rect = nullptr;
    }
}

void ViewportManager::Update() {
    if (!_viewport) return;
    const bool isFirstUpdate = !std::exchange(_wasUpdated, true);
    if (isFirstUpdate) return;
    Rect enlargedViewport = ToWorldRect(*_viewport, _extraSpace);
    Rect viewport = ToWorldRect(*_viewport);
    // The callbacks may add and remove children.
    for (size_t i = 0, count = _children.size(); i < count; ++i) UpdateChild(i, enlargedViewport, viewport);
    std::erase_if(_children, [](auto& child) { return !child.rect; });
}

void ViewportManager::UpdateChild(size_t index, const Rect& enlargedViewport, const Rect& viewport) {
    auto* rect = _children[index].rect.Get();
    if (!rect) return;
    Rect place = ToWorldRect(*rect);
    bool isVisible = place.Overlaps(enlargedViewport);
    bool isShown = place.Overlaps(viewport);
    bool wasVisible = std::exchange(_children[index].visible, isVisible);
    bool wasShown = std::exchange(_children[index].shown, isShown);
    if (_onShown && isShown && !wasShown) _onShown(*rect);
    const bool wasRemoved = _children[index].rect != rect;  // by _onShown
    if (wasRemoved || isVisible == wasVisible) return;
    if (auto& call = isVisible ? _onEnter : _onExit) call(*rect);
}

}

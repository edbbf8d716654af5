/*
 * Compares the children's world rectangles with the viewport once per update, and calls back for
 * those whose state has changed since the last one.
 */
#include "framework/mvvm/viewport_manager.h"

#include "framework/mvvm/geometry.h"

namespace Harbix {

void ViewportManager::Remove(RectTransform& child) {
    // Long lists are cleared from their end. So the search begins there, and no gaps remain there.
    auto held =
        std::find_if(_children.rbegin(), _children.rend(), [&](auto& held) { return held.rect == &child; });
    if (held != _children.rend()) held->rect = nullptr;
    while (!_children.empty() && !_children.back().rect) _children.pop_back();
}

void ViewportManager::Update() {
    if (!_viewport) return;
    const bool isFirstUpdate = !std::exchange(_wasUpdated, true);
    if (isFirstUpdate) return;
    Rect enlargedViewport = ToWorldRect(*_viewport, _extraSpace);
    Rect viewport = ToWorldRect(*_viewport);
    // The callbacks may add and remove children.
    for (size_t i = 0, count = _children.size(); i < std::min(count, _children.size()); ++i) {
        UpdateChild(i, enlargedViewport, viewport);
    }
    // Entries are erased only after the loop, so that indexes stay valid during the callbacks.
    // Children whose nodes were destroyed go here, too.
    std::erase_if(_children, [](auto& child) { return !child.rect; });
}

void ViewportManager::UpdateChild(size_t index, const Rect& enlargedViewport, const Rect& viewport) {
    auto* rect = _children[index].rect.Get();
    if (!rect) return;
    Rect place = ToWorldRect(*rect);
    bool isVisible = place.Overlaps(enlargedViewport);
    bool isShown = place.Overlaps(viewport);
    // Both states are stored before any callback runs, because a callback may add children and so
    // move the entries in memory.
    bool wasVisible = std::exchange(_children[index].visible, isVisible);
    bool wasShown = std::exchange(_children[index].shown, isShown);
    if (_onShown && isShown && !wasShown) _onShown(*rect);
    const bool wasRemoved = index >= _children.size() || _children[index].rect != rect;  // by _onShown
    if (wasRemoved || isVisible == wasVisible) return;
    // _onEnter and _onExit may be empty. A child that is already gone or unchanged doesn't get
    // this far.
    if (auto& call = isVisible ? _onEnter : _onExit) call(*rect);
}

}

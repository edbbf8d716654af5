// Tells a scrolling list which of its children enter and leave the viewport.
#pragma once
#include "base/function.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ViewportManager {
public:
    using Callback = Function<void(RectTransform&)>;

    // onEnter and onExit refer to the viewport enlarged by extraSpace.
    // onShown is called when a child reaches the viewport itself.
    ViewportManager(RectTransform* viewport, Callback onEnter, Callback onExit, Callback onShown = nullptr,
        Vec2 extraSpace = {})
        : _viewport(viewport),
          _onEnter(std::move(onEnter)),
          _onExit(std::move(onExit)),
          _onShown(std::move(onShown)),
          _extraSpace(extraSpace) {}

    void Add(RectTransform& child) { _children.push_back({&child}); }
    void Remove(RectTransform& child);  // doesn't call any of the callbacks
    // Call this once a frame. The first call does nothing,
    // because the children haven't been laid out yet.
    void Update();

private:
    struct Child {
        Weak<RectTransform> rect;
        bool visible = false;  // in the enlarged viewport
        bool shown = false;    // in the viewport itself
    };
    void UpdateChild(size_t index, const Rect& enlargedViewport, const Rect& viewport);

    Weak<RectTransform> _viewport;
    Callback _onEnter, _onExit, _onShown;
    Vec2 _extraSpace;
    bool _wasUpdated = false;
    std::vector<Child> _children;  // those removed from the middle have no rect until the end of an update
};

}

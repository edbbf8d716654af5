// Tells a list that scrolls which of its children come into view and leave it.
#pragma once
#include "base/function.h"
#include "engine/node.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ViewportManager {
public:
    using Callback = Function<void(RectTransform&)>;

    // A child enters the viewport enlarged by the extra space; onShown hears when it reaches the viewport itself.
    ViewportManager(RectTransform* viewport, Callback onEnter, Callback onExit, Callback onShown = nullptr,
        Vec2 extraSpace = {})
        : _viewport(viewport),
          _onEnter(std::move(onEnter)),
          _onExit(std::move(onExit)),
          _onShown(std::move(onShown)),
          _extraSpace(extraSpace) {}

    void Add(RectTransform& child) { _children.push_back({&child}); }
    void Remove(RectTransform& child);  // nobody is told
    // once a frame; the first one tells nothing, since nothing has its place yet
    void Update();

private:
    struct Child {
        Weak<RectTransform> rect;
        bool visible = false;
        bool shown = false;
    };
    void Look(size_t index, const Rect& visible, const Rect& shown);

    Weak<RectTransform> _viewport;
    Callback _onEnter, _onExit, _onShown;
    Vec2 _extraSpace;
    bool _isStart = false;
    std::vector<Child> _children;  // removed ones are empty until the end of an update
};

}

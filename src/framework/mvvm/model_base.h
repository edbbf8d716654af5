// A model that reports its changes, so that the view models that show it are updated.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ModelBase : public Object {
public:
    Connection OnChange(Function<void()> handler) { return _onChange.Connect(std::move(handler)); }
    void RaiseChange() const { _onChange.Raise(); }
    virtual void Dispose() { _onChange.Clear(); }  // removes all listeners

private:
    Signal<> _onChange;
};

}

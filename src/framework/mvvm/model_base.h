// A model that tells when it has changed; the view models that show it then refresh.
#pragma once
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class ModelBase : public Object {
public:
    Connection OnChange(Function<void()> handler) { return _onChange.Connect(std::move(handler)); }
    void RaiseChange() const { _onChange.Raise(); }
    virtual void Dispose() { _onChange.Clear(); }  // nobody follows it any more

private:
    Signal<> _onChange;
};

}

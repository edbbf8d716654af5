// What models and the controllers beside them derive from.
#pragma once
#include "framework/mvvm/listeners.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

// A model that tells when it has changed; the view models that show it then refresh.
class ModelBase : public Object {
public:
    Connection OnChange(Function<void()> handler) { return _onChange.Add(std::move(handler)); }
    void RaiseChange() const { _onChange.Raise(); }
    virtual void Dispose() { _onChange.Clear(); }  // nobody follows it any more

private:
    Listeners<> _onChange;
};

// Acts on a model for the views that show it.
class IController : public Object, public std::enable_shared_from_this<IController> {};

}

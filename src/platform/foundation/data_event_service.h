// The bus for data events, which tell analytics and statistics what has happened. Unlike a domain event, a
// data event also reaches the listeners for its base classes.
#pragma once
#include "base/object.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

class IDataEventService {
public:
    virtual ~IDataEventService() = default;

    template <class T>
    Connection Subscribe(Function<void(const T&)> handler) {
        return Add([handler = std::move(handler)](const Object& event) {
            if (auto* typedEvent = dynamic_cast<const T*>(&event)) handler(*typedEvent);
        });
    }

    // Calls the listeners before it returns, in the order in which they have subscribed. If a listener
    // throws, the exception reaches the caller, and the remaining listeners aren't called.
    virtual void Publish(const Object& event) = 0;

protected:
    virtual Connection Add(Function<void(const Object&)> handler) = 0;
};

class DataEventService final : public IDataEventService {
public:
    void Publish(const Object& event) override { _listeners.Raise(event); }

protected:
    Connection Add(Function<void(const Object&)> handler) override {
        return _listeners.Connect(std::move(handler));
    }

private:
    Signal<const Object&> _listeners;
};

}

// The bus of data events: what happened, for those who count, measure and report it. Unlike the domain events' bus it goes
// by what the event is: a listener of a base class hears all that derive from it.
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
            if (auto* wanted = dynamic_cast<const T*>(&event)) handler(*wanted);
        });
    }

    // Calls the listeners at once, in the order in which they came. The error of one reaches the publisher.
    virtual void Publish(const Object& event) = 0;

protected:
    virtual Connection Add(Function<void(const Object&)> handler) = 0;
};

class DataEventService final : public IDataEventService {
public:
    void Publish(const Object& event) override { _published.Raise(event); }

protected:
    Connection Add(Function<void(const Object&)> handler) override {
        return _published.Connect(std::move(handler));
    }

private:
    Signal<const Object&> _published;
};

}

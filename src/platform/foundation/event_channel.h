// The handlers of one event type, without that type.
#pragma once
#include "base/signal.h"

namespace Kindrel {
using namespace Base;

class EventChannel {
public:
    using Handler = Function<void(const void* event)>;

    template <class T>
    static EventChannel& Of() {
        // never destroyed: the last to go may still raise
        static EventChannel& channel = *new EventChannel(typeid(T));
        return channel;
    }

    void Raise(const void* event);  // a handler that fails is reported, and the others still run

    Connection Add(Handler handler) { return _handlers.Add(std::move(handler)); }
    // after all that only listen
    Connection AddLast(Handler handler) { return _handlers.Add(std::move(handler), -1); }
    // For an object, which falls silent when its life is over.
    void Add(const void* owner, const Watcher& life, Handler handler) {
        _handlers.Add(std::move(handler), owner, life);
    }
    void Remove(const void* owner) { _handlers.Remove(owner); }  // the first of its entries

    static void ClearAll();

private:
    friend std::map<std::string, int> CountDomainEventHandlers();
    explicit EventChannel(const std::type_info& type);

    const std::type_info& _type;
    Listeners _handlers;
};

}

// The handlers of one type of domain event. It isn't a template: events are passed as void pointers, and
// DomainEvents adds the types.
#pragma once
#include "base/signal.h"

namespace Kindrel {
using namespace Base;

class EventChannel {
public:
    using Handler = Function<void(const void* event)>;

    template <class T>
    static EventChannel& Of() {
        // Never destroyed, because events are raised until the very end of the program.
        static EventChannel& channel = *new EventChannel(typeid(T));
        return channel;
    }

    // If a handler throws, the exception is reported, and the others still run.
    void Raise(const void* event);

    Connection Add(Handler handler) { return _handlers.Add(std::move(handler)); }
    // The handler is called after all those that were added by Add.
    Connection AddLast(Handler handler) { return _handlers.Add(std::move(handler), /*priority=*/-1); }
    // Adds a handler of an object. It isn't called any more when `life`, that of the object, has ended.
    void Add(const void* owner, const Watcher& life, Handler handler) {
        _handlers.Add(std::move(handler), owner, life);
    }
    void Remove(const void* owner) { _handlers.Remove(owner); }  // removes the object's first handler

    static void ClearAll();

private:
    friend std::map<std::string, int> CountDomainEventHandlers();
    explicit EventChannel(const std::type_info& type);

    const std::type_info& _type;
    Listeners _handlers;
};

}

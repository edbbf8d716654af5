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
        static EventChannel& channel = *new EventChannel(typeid(T));  // never destroyed: the last to go may still raise
        return channel;
    }

    void Raise(const void* event);

    Connection Add(Handler handler);
    // For an object, which falls silent when its life is over.
    void Add(const void* owner, std::weak_ptr<const void> life, Handler handler);
    void Remove(const void* owner);  // the first of its entries

    static void ClearAll();

private:
    struct Slot;
    using Slots = std::vector<std::shared_ptr<Slot>>;

    explicit EventChannel(const std::type_info& type);
    Slots& Changing();  // a raise may be walking the old list

    const std::type_info& _type;
    std::shared_ptr<Slots> _slots = std::make_shared<Slots>();
};

}

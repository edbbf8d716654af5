// A base for the client's own events. It adds a static Raise, which takes the event's fields as arguments:
//
//   struct MenuLanguageChangedEvent : SingletonEvent<MenuLanguageChangedEvent> {
//       bool IsFirstTime = false;
//   };
//   MenuLanguageChangedEvent::Raise(true);
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/domain_events.h"

namespace Harbix {

template <class T>
struct SingletonEvent {
    template <class... Fields>
    static void Raise(Fields&&... fields) {
        DomainEvents::Raise(T{{}, std::forward<Fields>(fields)...});
    }
};

}

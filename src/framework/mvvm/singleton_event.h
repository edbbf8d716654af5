// Events of the client that are raised by their name, with their fields as arguments:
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

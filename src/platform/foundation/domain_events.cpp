#include "platform/foundation/domain_events.h"

namespace Kindrel {

void DomainEvents::Register(IDomainEventHandler<>* handler, const EventChannel* onlyChannel) {
    for (auto& handled : handler->_handledEvents) {
        if (onlyChannel && handled.channel != onlyChannel) continue;
        handled.channel->Add(
            handler, handler->_life, [handled](const void* event) { handled.handle(handled.self, event); });
    }
}

void DomainEvents::Unregister(IDomainEventHandler<>* handler, const EventChannel* onlyChannel) {
    for (auto& handled : handler->_handledEvents) {
        if (!onlyChannel || handled.channel == onlyChannel) handled.channel->Remove(handler);
    }
}

void DomainEvents::ShutDown() {
    EventChannel::ClearAll();
}

}

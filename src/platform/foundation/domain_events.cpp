#include "platform/foundation/domain_events.h"

namespace Kindrel {

void DomainEvents::Register(IDomainEventHandler<>* handler, const EventChannel* only) {
    for (auto& handled : handler->_handled) {
        if (only && handled.channel != only) continue;
        handled.channel->Add(
            handler, handler->_life, [handled](const void* event) { handled.handle(handled.self, event); });
    }
}

void DomainEvents::Unregister(IDomainEventHandler<>* handler, const EventChannel* only) {
    for (auto& handled : handler->_handled) {
        if (!only || handled.channel == only) handled.channel->Remove(handler);
    }
}

void DomainEvents::ShutDown() {
    EventChannel::ClearAll();
}

}

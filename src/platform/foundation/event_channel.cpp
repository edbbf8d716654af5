#include "platform/foundation/event_channel.h"

#include "base/text.h"
#include "platform/foundation/event_census.h"

namespace Kindrel {

namespace {
std::vector<EventChannel*>& Channels() {
    static auto& channels = *new std::vector<EventChannel*>;
    return channels;
}
}

EventChannel::EventChannel(const std::type_info& type) : _type(type) { Channels().push_back(this); }

std::map<std::string, int> CountDomainEventHandlers() {
    std::map<std::string, int> counts;
    for (auto* channel : Channels()) {
        if (auto count = channel->_handlers.Count()) counts[TypeName(channel->_type)] += int(count);
    }
    return counts;
}

void EventChannel::Raise(const void* event) {
    for (Listeners::Pass pass(_handlers); auto* handler = pass.Next();) {
        try {
            Handler::RunAny(*handler, event);
        } catch (...) {
            MainThread::Report(Concat("Error handler Handle ", TypeName(_type)));
        }
    }
}

void EventChannel::ClearAll() {
    for (auto* channel : Channels()) channel->_handlers.Clear();
}

}

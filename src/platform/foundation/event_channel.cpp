#include "platform/foundation/event_channel.h"

#include "base/text.h"
#include "platform/foundation/event_census.h"
#include "platform/foundation/event_hooks.h"

namespace Kindrel {

namespace {
std::vector<EventChannel*>& Channels() {
    static auto& channels = *new std::vector<EventChannel*>;
    return channels;
}

struct Hooks {
    EventHooks::Observer onRaise, onHandle;
    std::map<const EventChannel*, Function<bool(const void*)>> firstEventFilters;  // from InterceptFirstEvent
};
std::unique_ptr<Hooks> hooks;  // nearly always null, because only tools install hooks
Hooks& GetOrMakeHooks() {
    if (!hooks) hooks = std::make_unique<Hooks>();
    return *hooks;
}
}

void EventHooks::Observe(Observer onRaise, Observer onHandle) {
    GetOrMakeHooks().onRaise = std::move(onRaise);
    hooks->onHandle = std::move(onHandle);
}
void EventHooks::InterceptFirstEvent(const EventChannel& channel, Function<bool(const void*)> mayPass) {
    GetOrMakeHooks().firstEventFilters.insert_or_assign(&channel, std::move(mayPass));
}

EventChannel::EventChannel(const std::type_info& type) : _type(type) {
    Channels().push_back(this);
}

std::map<std::string, int> CountDomainEventHandlers() {
    std::map<std::string, int> counts;
    for (auto* channel : Channels()) {
        if (auto count = channel->_handlers.Count()) counts[TypeName(channel->_type)] += int(count);
    }
    return counts;
}

void EventChannel::Raise(const void* event) {
    if (hooks) {
        auto firstEventFilter = hooks->firstEventFilters.extract(this);
        if (firstEventFilter && !firstEventFilter.mapped()(event)) return;
        try {
            if (hooks && hooks->onRaise) hooks->onRaise(_type, event);
        } catch (...) {
            MainThread::Report("Error OnRaise");
        }
    }
    for (Listeners::Pass pass(_handlers); auto* handler = pass.Next();) {
        try {
            if (hooks && hooks->onHandle) hooks->onHandle(_type, event);
        } catch (...) {
            MainThread::Report("Error EventObserver OnHandle");
        }
        try {
            Handler::RunAny(*handler, event);
        } catch (...) {
            MainThread::Report(Concat("Error handler Handle ", TypeName(_type)));
        }
    }
}

void EventChannel::ClearAll() {
    hooks.reset();
    for (auto* channel : Channels()) channel->_handlers.Clear();
}

}

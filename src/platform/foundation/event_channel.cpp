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
    std::map<const EventChannel*, Function<bool(const void*)>> first;  // from InterceptFirstEvent
};
std::unique_ptr<Hooks> hooks;  // nearly always null, because only tools install hooks
Hooks& MakeHooks() {
    if (!hooks) hooks = std::make_unique<Hooks>();
    return *hooks;
}
}

void EventHooks::Observe(Observer onRaise, Observer onHandle) {
    MakeHooks().onRaise = std::move(onRaise);
    hooks->onHandle = std::move(onHandle);
}
void EventHooks::HoldFirst(const EventChannel& channel, Function<bool(const void*)> ask) {
    MakeHooks().first.insert_or_assign(&channel, std::move(ask));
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
        auto first = hooks->first.extract(this);
        if (first && !first.mapped()(event)) return;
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

#include "platform/foundation/event_channel.h"

#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/event_census.h"

namespace Kindrel {

struct EventChannel::Slot final : Connection::Link {
    EventChannel& channel;
    Handler handler;
    const void* owner;
    std::weak_ptr<const void> life;

    Slot(EventChannel& channel, Handler handler, const void* owner, std::weak_ptr<const void> life)
        : channel(channel), handler(std::move(handler)), owner(owner), life(std::move(life)) {}
    bool Gone() const { return silent || (owner && life.expired()); }
    void End() override {
        std::erase_if(channel.Changing(), [this](auto& slot) { return slot.get() == this; });
    }
};

namespace {
struct Known {
    EventChannel* channel;
    const std::type_info* type;
    int (*countHandlers)(const EventChannel&);
};
std::vector<Known>& Channels() {
    static auto& channels = *new std::vector<Known>;
    return channels;
}
}

EventChannel::EventChannel(const std::type_info& type) : _type(type) {
    Channels().push_back({this, &type, [](const EventChannel& self) {
        return int(std::ranges::count_if(*self._slots, [](auto& slot) { return !slot->Gone(); }));
    }});
}

std::map<std::string, int> CountDomainEventHandlers() {
    std::map<std::string, int> counts;
    for (auto& known : Channels()) {
        if (int count = known.countHandlers(*known.channel)) counts[TypeName(*known.type)] += count;
    }
    return counts;
}

void EventChannel::Raise(const void* event) {
    bool gone = false;
    auto snapshot = _slots;
    for (auto& slot : *snapshot) {
        if (slot->Gone()) {
            gone = true;
            continue;
        }
        try {
            slot->handler.Run(event);
        } catch (...) {
            MainThread::Report(Concat("Error handler Handle ", TypeName(_type)));
        }
    }
    if (gone) std::erase_if(Changing(), [](auto& slot) { return slot->Gone(); });
}

Connection EventChannel::Add(Handler handler) {
    auto slot = std::make_shared<Slot>(*this, std::move(handler), nullptr, std::weak_ptr<const void>());
    Changing().push_back(slot);
    return Connection(slot);
}

void EventChannel::Add(const void* owner, std::weak_ptr<const void> life, Handler handler) {
    Changing().push_back(std::make_shared<Slot>(*this, std::move(handler), owner, std::move(life)));
}

void EventChannel::Remove(const void* owner) {
    auto& slots = Changing();
    auto found = std::ranges::find(slots, owner, &Slot::owner);
    if (found != slots.end()) slots.erase(found);
}

void EventChannel::ClearAll() {
    for (auto& known : Channels()) known.channel->_slots = std::make_shared<Slots>();
}

EventChannel::Slots& EventChannel::Changing() {
    if (_slots.use_count() > 1) _slots = std::make_shared<Slots>(*_slots);
    return *_slots;
}

}

/*
 * Keeps listeners in a list sorted by priority, which may change while a raise goes through it. A
 * Pass holds on to the list it began with, and ListToChange makes a copy when the list is shared
 * in this way. Both lists refer to the same Listener objects, so isSilent or the loss of the owner
 * also takes effect in a Pass that has begun, while removal from the list alone doesn't.
 */
#include "base/signal.h"

namespace Base {

// ---- Connections ----

Connection::Connection(Function<void()> end) {
    struct Custom final : Link {
        Function<void()> end;
        void End() override {
            // Emptied before the call, so that a second End, even one from within `f`, does
            // nothing.
            if (auto f = std::exchange(end, nullptr)) f();
        }
    };
    auto link = Make<Custom>();
    link->end = std::move(end);
    _link = std::move(link);
}

void Connection::Disconnect() {
    // Callers have checked that there is a link. Clearing the member first makes a nested call
    // harmless, and the local reference keeps the link alive until End returns.
    auto link = std::exchange(_link, nullptr);
    link->isSilent = true;
    link->End();
}

Connections& Connections::operator+=(Connection connection) {
    _connections.push_back(std::move(connection));
    return *this;
}

// ---- Listeners ----

struct Listeners::SharedList {
    using List = std::vector<Ref<Listener>>;
    Ref<List> list = Make<List>();

    // Returns the list, to change it. If a Pass is still using it, the Pass keeps the old list and this is a
    // copy.
    List& ListToChange() {
        if (!list.Held().IsOnlyOne()) list = Make<List>(*list);
        return *list;
    }
};

struct Listeners::Listener final : Connection::Link {
    AnyFunction call;
    int priority = 0;
    const void* owner = nullptr;
    Watcher life;  // of the owner
    Weak<SharedList> sharedList;

    bool IsGone() const { return isSilent || (owner && life.Gone()); }
    // The caller must hold a reference to this listener, because the list gives up its own here.
    void End() override {
        if (sharedList) {
            auto list = std::exchange(sharedList, nullptr);
            std::erase_if(list->ListToChange(), [this](auto& one) { return one.Get() == this; });
        }
    }
};

Ref<Listeners::Listener> Listeners::Insert(AnyFunction call, int priority) {
    if (!_sharedList) _sharedList = Make<SharedList>();
    auto listener = Make<Listener>();
    listener->call = std::move(call);
    listener->priority = priority;
    listener->sharedList = _sharedList;
    auto& list = _sharedList->ListToChange();
    // The order is from high to low, and equal priorities keep their order of arrival: among 5, 0,
    // 0 a new 3 goes second and a new 0 last.
    list.insert(
        std::ranges::upper_bound(list, priority, std::greater(), [](auto& one) { return one->priority; }),
        listener);
    return listener;
}

Connection Listeners::Add(AnyFunction call, int priority) {
    return Connection(Insert(std::move(call), priority));
}
Connection Listeners::AddFirst(AnyFunction call) {
    return Add(std::move(call), Empty() ? 0 : _sharedList->list->front()->priority + 1);
}
Connection Listeners::AddLast(AnyFunction call) {
    return Add(std::move(call), Empty() ? 0 : _sharedList->list->back()->priority - 1);
}

void Listeners::Add(AnyFunction call, const void* owner, const Watcher& life) {
    auto listener = Insert(std::move(call), 0);
    listener->owner = owner;
    listener->life = life;
}

void Listeners::Remove(const void* owner) {
    if (!_sharedList) return;
    auto& list = _sharedList->ListToChange();
    // A listener that is IsGone() may belong to an earlier owner with the same address.
    auto found = std::ranges::find_if(list, [&](auto& one) { return one->owner == owner && !one->IsGone(); });
    if (found != list.end()) list.erase(found);
}

void Listeners::Clear() {
    _sharedList = nullptr;
}

size_t Listeners::Count() const {
    return _sharedList
        ? size_t(std::ranges::count_if(*_sharedList->list, [](auto& one) { return !one->IsGone(); }))
        : 0;
}

// Unlike Count, this includes listeners that are gone but not yet removed, so Count can be 0 while
// this is false.
bool Listeners::Empty() const {
    return !_sharedList || _sharedList->list->empty();
}

Listeners::Pass::Pass(const Listeners& listeners) {
    if (listeners._sharedList) _list = listeners._sharedList->list;
}

const AnyFunction* Listeners::Pass::Next() {
    while (_list && _next < _list->size()) {
        Listener& listener = *(*_list)[_next];
        ++_next;
        if (!listener.IsGone()) return &listener.call;
        listener.End();
    }
    return nullptr;
}

}

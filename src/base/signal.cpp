#include "base/signal.h"

namespace Base {

// ---- Connections ----

Connection::Connection(Function<void()> end) {
    struct Custom final : Link {
        Function<void()> end;
        void End() override {
            if (auto f = std::exchange(end, nullptr)) f();
        }
    };
    auto link = Make<Custom>();
    link->end = std::move(end);
    _link = std::move(link);
}

void Connection::Drop() {
    auto link = std::exchange(_link, nullptr);
    link->silent = true;
    link->End();
}

Connections& Connections::operator+=(Connection connection) {
    _all.push_back(std::move(connection));
    return *this;
}

// ---- Listeners ----

struct Listeners::All {
    using List = std::vector<Ref<Listener>>;
    Ref<List> list = Make<List>();

    // Returns the list, to change it. If a Pass is still using it, the Pass keeps the old list and this is a
    // copy.
    List& Changing() {
        if (!list.Held().IsOnlyOne()) list = Make<List>(*list);
        return *list;
    }
};

struct Listeners::Listener final : Connection::Link {
    AnyFunction call;
    int priority = 0;
    const void* owner = nullptr;
    Watcher life;  // of the owner
    Weak<All> all;

    bool Gone() const { return silent || (owner && life.Gone()); }
    void End() override {
        if (all) {
            auto from = std::exchange(all, nullptr);
            std::erase_if(from->Changing(), [this](auto& one) { return one.Get() == this; });
        }
    }
};

Ref<Listeners::Listener> Listeners::Put(AnyFunction call, int priority) {
    if (!_all) _all = Make<All>();
    auto listener = Make<Listener>();
    listener->call = std::move(call);
    listener->priority = priority;
    listener->all = _all;
    auto& list = _all->Changing();
    list.insert(
        std::ranges::upper_bound(list, priority, std::greater(), [](auto& one) { return one->priority; }),
        listener);
    return listener;
}

Connection Listeners::Add(AnyFunction call, int priority) {
    return Connection(Put(std::move(call), priority));
}
Connection Listeners::AddFirst(AnyFunction call) {
    return Add(std::move(call), Empty() ? 0 : _all->list->front()->priority + 1);
}
Connection Listeners::AddLast(AnyFunction call) {
    return Add(std::move(call), Empty() ? 0 : _all->list->back()->priority - 1);
}

void Listeners::Add(AnyFunction call, const void* owner, const Watcher& life) {
    auto listener = Put(std::move(call), 0);
    listener->owner = owner;
    listener->life = life;
}

void Listeners::Remove(const void* owner) {
    if (!_all) return;
    auto& list = _all->Changing();
    // A listener that is Gone() may belong to an earlier owner with the same address.
    auto found = std::ranges::find_if(list, [&](auto& one) { return one->owner == owner && !one->Gone(); });
    if (found != list.end()) list.erase(found);
}

void Listeners::Clear() {
    _all = nullptr;
}

size_t Listeners::Count() const {
    return _all ? size_t(std::ranges::count_if(*_all->list, [](auto& one) { return !one->Gone(); })) : 0;
}

bool Listeners::Empty() const {
    return !_all || _all->list->empty();
}

Listeners::Pass::Pass(const Listeners& listeners) {
    if (listeners._all) _list = listeners._all->list;
}

const AnyFunction* Listeners::Pass::Next() {
    while (_list && _next < _list->size()) {
        Listener& listener = *(*_list)[_next];
        ++_next;
        if (!listener.Gone()) return &listener.call;
        listener.End();
    }
    return nullptr;
}

}

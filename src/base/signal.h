// Telling others. Whoever listens holds a Connection; when it goes, the listening ends.
//
//   Signal<int> OnScore;                                              // a member of who tells
//   OnScore.Raise(7);
//
//   _score = board.OnScore.Connect([this](int score) { … });          // a Connection: it ends with the object that has it
//   _connections += board.OnGameOver.Connect([this] { … });           // Connections, for several
#pragma once
#include "base/main_thread.h"
#include "base/object.h"

namespace Base {

// A lifetime of one subscription.
//   End(): from the next raise on, it is no longer called.
//   Destroyed: it falls silent at once, also within a raise under way.
class [[nodiscard]] Connection {
public:
    struct Link {
        virtual ~Link() = default;
        virtual void End() = 0;
        bool silent = false;
    };

    Connection() = default;
    explicit Connection(Ref<Link> link) : _link(std::move(link)) {}
    explicit Connection(Function<void()> end);  // for registries of another kind: end runs once
    Connection(Connection&&) noexcept = default;
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            if (_link) Drop();
            _link = std::move(other._link);
        }
        return *this;
    }
    ~Connection() {
        if (_link) Drop();
    }

    void End() {
        if (_link) _link->End();
    }
    explicit operator bool() const { return _link != nullptr; }

private:
    void Drop();
    Ref<Link> _link;
};

// The connections of one object, in one member.
class Connections {
public:
    Connections& operator+=(Connection connection);
    void Clear() { std::vector<Connection>().swap(_all); }
    bool Empty() const { return _all.empty(); }

private:
    std::vector<Connection> _all;
};

// Who listens to one thing, without what they are told. No more than a pointer until somebody does: most are never heard.
class Listeners {
public:
    struct Listener;

    Listeners() = default;
    Listeners(const Listeners&) = delete;

    // A higher priority hears first; among equals, who came first.
    Connection Add(AnyFunction call, int priority = 0);
    Connection AddFirst(AnyFunction call);  // with a priority above all others
    Connection AddLast(AnyFunction call);
    // For an object, which falls silent when its life is over.
    void Add(AnyFunction call, const void* owner, const Watcher& life);
    void Remove(const void* owner);  // the first of its entries
    void Clear();  // a pass under way goes on
    size_t Count() const;
    bool Empty() const;

    // One telling. It walks a snapshot: listeners may come and go meanwhile, and so may the list.
    class Pass {
    public:
        explicit Pass(const Listeners& listeners);
        const AnyFunction* Next();  // null at the end

    private:
        Ref<std::vector<Ref<Listener>>> _list;
        size_t _next = 0;
    };

private:
    struct All;
    Ref<Listener> Put(AnyFunction call, int priority);
    Ref<All> _all;
};

// A listener's exception reaches the raiser and stops the pass; boundaries that must go on guard each listener themselves.
template <class... Args>
class Signal {
public:
    Connection Connect(Function<void(Args...)> function) { return _listeners.Add(std::move(function)); }

    void Raise(const std::type_identity_t<Args>&... args) const {
        for (Listeners::Pass pass(_listeners); auto* function = pass.Next();) {
            Function<void(Args...)>::RunAny(*function, args...);
        }
    }

    // For boundaries that must go on: a listener's exception is reported, and the next one runs.
    void RaiseGuarded(std::string_view where, const std::type_identity_t<Args>&... args) const {
        for (Listeners::Pass pass(_listeners); auto* function = pass.Next();) {
            try {
                Function<void(Args...)>::RunAny(*function, args...);
            } catch (...) {
                MainThread::Report(where);
            }
        }
    }

    void Clear() { _listeners.Clear(); }  // a raise under way goes on
    size_t Count() const { return _listeners.Count(); }
    bool Empty() const { return _listeners.Empty(); }

private:
    Listeners _listeners;
};

}

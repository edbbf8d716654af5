// Signals tell other objects that something has happened. Each listener holds a Connection; its subscription
// ends when the Connection is destroyed.
//
//   Signal<int> OnScore;                                              // a member of the class that raises it
//   OnScore.Raise(7);
//
//   _score = board.OnScore.Connect([this](int score) { … });          // _score is a Connection
//   _connections += board.OnGameOver.Connect([this] { … });           // _connections holds several
#pragma once
#include "base/main_thread.h"
#include "base/object.h"

namespace Base {

// One subscription.
//   End(): the next raise doesn't call the listener any more.
//   Destroying it: the listener isn't called any more, not even by a raise that has already begun.
class [[nodiscard]] Connection {
public:
    struct Link {
        virtual ~Link() = default;
        virtual void End() = 0;
        bool isSilent = false;
    };

    Connection() = default;
    explicit Connection(Ref<Link> link) : _link(std::move(link)) {}
    // For subscriptions to something other than a Signal. `end` is called once, to unsubscribe.
    explicit Connection(Function<void()> end);
    Connection(Connection&&) noexcept = default;
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            if (_link) Disconnect();
            _link = std::move(other._link);
        }
        return *this;
    }
    ~Connection() {
        if (_link) Disconnect();
    }

    void End() {
        if (_link) _link->End();
    }
    explicit operator bool() const { return _link != nullptr; }

private:
    void Disconnect();  // ends the subscription, also for a raise that has already begun
    Ref<Link> _link;
};

// All connections of one object, in a single member.
class Connections {
public:
    Connections& operator+=(Connection connection);
    void Clear() { std::vector<Connection>().swap(_connections); }
    bool Empty() const { return _connections.empty(); }

private:
    std::vector<Connection> _connections;
};

// The listeners of a Signal, without the types of its arguments. Most signals never have a listener, so this
// is only a null pointer until the first one comes.
class Listeners {
public:
    struct Listener;

    Listeners() = default;
    Listeners(const Listeners&) = delete;

    // Listeners with a higher priority are called first, and earlier ones before later ones of the same
    // priority.
    Connection Add(AnyFunction call, int priority = 0);
    Connection AddFirst(AnyFunction call);  // with a priority above all others
    Connection AddLast(AnyFunction call);
    // The listener is called only while its owner exists. `life` must be that of the owner.
    void Add(AnyFunction call, const void* owner, const Watcher& life);
    void Remove(const void* owner);  // removes the owner's first listener
    void Clear();  // doesn't affect a Pass that has begun
    size_t Count() const;
    bool Empty() const;

    // Goes through the listeners once. It uses a snapshot of the list, so that listeners may come and go
    // meanwhile, and the Listeners object may be destroyed.
    class Pass {
    public:
        explicit Pass(const Listeners& listeners);
        const AnyFunction* Next();  // null at the end

    private:
        Ref<std::vector<Ref<Listener>>> _list;
        size_t _next = 0;
    };

private:
    struct SharedList;
    Ref<Listener> Insert(AnyFunction call, int priority);
    Ref<SharedList> _sharedList;
};

// An event that other objects can listen to. If a listener throws, Raise passes the exception on, and the
// remaining listeners aren't called.
template <class... Args>
class Signal {
public:
    Connection Connect(Function<void(Args...)> function) { return _listeners.Add(std::move(function)); }

    void Raise(const std::type_identity_t<Args>&... args) const {
        for (Listeners::Pass pass(_listeners); auto* function = pass.Next();) {
            Function<void(Args...)>::RunAny(*function, args...);
        }
    }

    // Reports a listener's exception, with `where` as its place, and goes on with the next listener.
    void RaiseGuarded(std::string_view where, const std::type_identity_t<Args>&... args) const {
        for (Listeners::Pass pass(_listeners); auto* function = pass.Next();) {
            try {
                Function<void(Args...)>::RunAny(*function, args...);
            } catch (...) {
                MainThread::Report(where);
            }
        }
    }

    void Clear() { _listeners.Clear(); }  // doesn't affect a raise that has begun
    size_t Count() const { return _listeners.Count(); }
    bool Empty() const { return _listeners.Empty(); }

private:
    Listeners _listeners;
};

}

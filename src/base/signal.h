// Telling others. Whoever listens holds a Connection; when it goes, the listening ends.
#pragma once
#include "base/main_thread.h"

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
    explicit Connection(std::shared_ptr<Link> link) : _link(std::move(link)) {}
    explicit Connection(Function<void()> end);  // for registries of another kind: end runs once
    Connection(Connection&&) noexcept = default;
    Connection& operator=(Connection&& other) noexcept {
        if (this != &other) {
            Drop();
            _link = std::move(other._link);
        }
        return *this;
    }
    ~Connection() { Drop(); }

    void End() {
        if (_link) _link->End();
    }
    explicit operator bool() const { return _link != nullptr; }

private:
    void Drop() {
        if (auto link = std::exchange(_link, nullptr)) {
            link->silent = true;
            link->End();
        }
    }
    std::shared_ptr<Link> _link;
};

// The connections of one object, in one member.
class Connections {
public:
    Connections& operator+=(Connection connection) {
        _all.push_back(std::move(connection));
        return *this;
    }
    void Clear() { std::vector<Connection>().swap(_all); }
    bool Empty() const { return _all.empty(); }

private:
    std::vector<Connection> _all;
};

// Raising walks a snapshot: listeners may come and go meanwhile. A listener's exception reaches the raiser and stops
// the pass; boundaries that must go on guard each listener themselves.
template <class... Args>
class Signal {
    struct Slot;
    using Slots = std::vector<std::shared_ptr<Slot>>;

    struct Slot final : Connection::Link {
        Function<void(Args...)> function;
        std::weak_ptr<std::shared_ptr<Slots>> list;
        void End() override {
            auto held = list.lock();
            if (!held) return;
            list.reset();
            auto isThis = [this](auto& slot) { return slot.get() == this; };
            if (held->use_count() == 1) {
                std::erase_if(**held, isThis);
                return;
            }
            auto rest = std::make_shared<Slots>(**held);  // a raise is walking the old ones
            std::erase_if(*rest, isThis);
            *held = std::move(rest);
        }
    };

    std::shared_ptr<std::shared_ptr<Slots>> _slots = std::make_shared<std::shared_ptr<Slots>>(std::make_shared<Slots>());

public:
    Signal() = default;
    Signal(Signal&&) = delete;

    Connection Connect(Function<void(Args...)> function) {
        auto slot = std::make_shared<Slot>();
        slot->function = std::move(function);
        slot->list = _slots;
        if (_slots->use_count() > 1) *_slots = std::make_shared<Slots>(**_slots);  // a raise is walking it
        (*_slots)->push_back(slot);
        return Connection(std::move(slot));
    }

    void Raise(const std::type_identity_t<Args>&... args) const {
        auto snapshot = *_slots;
        for (auto& slot : *snapshot) {
            if (!slot->silent) slot->function.Run(args...);
        }
    }

    // For boundaries that must go on: a listener's exception is reported, and the next one runs.
    void RaiseGuarded(std::string_view where, const std::type_identity_t<Args>&... args) const {
        auto snapshot = *_slots;
        for (auto& slot : *snapshot) {
            if (slot->silent) continue;
            try {
                slot->function.Run(args...);
            } catch (...) {
                MainThread::Report(where);
            }
        }
    }

    size_t Count() const { return (*_slots)->size(); }
    bool Empty() const { return (*_slots)->empty(); }
};

}

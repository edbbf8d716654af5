// References: Ref owns together with others, Weak watches.
//
//   auto lamp = Make<Lamp>(60);              // a Ref<Lamp>: it lives as long as somebody holds one
//   lamp->SwitchOn();                        // throws when the Ref is empty
//   if (auto led = lamp.As<LedLamp>()) …     // empty for a lamp of another kind
//
//   _timer.OnEnd([self = Weak(this)] {       // a call that may come after the end of who asked for it
//       if (self) self->_lamp->SwitchOff();
//   });
//
// What Weak(this) watches is Tracked. What hands out RefTo(this) is Referable.
#pragma once
#include "base/holder.h"

namespace Base {

// "Lexaro::GameModule": for logs and messages.
std::string TypeName(const std::type_info& type);

[[noreturn]] void ThrowNull(const char* what, const std::type_info& type);

// The root of what is handled without its type being known: models, events, components.
class Object {
public:
    virtual ~Object() = default;
};
inline std::string TypeName(const Object& object) {
    return TypeName(typeid(object));
}

template <class T>
class Ref;
template <class T, class... Args>
Ref<T> Make(Args&&... args);  // the object and its counts in one piece of memory
template <class T>
Ref<T> RefTo(T* object);

namespace Detail {
template <class U, class T>
concept PointsTo = __is_convertible(U*, T*);  // as std::convertible_to, which takes the compiler longer
}

// What can hand out a Ref to itself, RefTo(this), once Make has made it.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}  // a copy is another object
    Referable& operator=(const Referable&) { return *this; }

protected:
    ~Referable() = default;

private:
    template <class T, class... Args>
    friend Ref<T> Make(Args&&... args);
    template <class T>
    friend Ref<T> RefTo(T* object);
    Holder HoldThis(const std::type_info& type) const;
    Watcher _self;
};

// A shared pointer whose -> and * throw when it is empty: a missing object ends one handler, never the process.
// == is identity; Equal(a, b) compares values.
template <class T>
class Ref {
public:
    using Type = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(Holder holder) : _holder(std::move(holder)) {}  // of a T
    Ref(Holder owner, T* part) : _holder(std::move(owner), part) {}  // as long as it is held, another is
    template <class U>
        requires Detail::PointsTo<U, T>
    Ref(const Ref<U>& other) : _holder(other.Held(), static_cast<T*>(other.Get())) {}
    template <class U>
        requires Detail::PointsTo<U, T>
    Ref(Ref<U>&& other) {
        T* object = other.Get();
        _holder = Holder(std::move(other).Held(), object);
    }

    T* operator->() const {
        if (!_holder.Object()) ThrowNull("Object reference not set: ", typeid(T));
        return Get();
    }
    T& operator*() const { return *operator->(); }
    T* Get() const { return static_cast<T*>(_holder.Object()); }
    explicit operator bool() const { return _holder.Object(); }

    const Holder& Held() const& { return _holder; }
    Holder&& Held() && { return std::move(_holder); }

    // The same object as one of a type derived from (or beside) T, or null.
    template <class U>
    Ref<U> As() const {
        auto* object = dynamic_cast<U*>(Get());
        return object ? Ref<U>(_holder, object) : Ref<U>();
    }
    template <class U>
    bool Is() const {
        return dynamic_cast<const U*>(Get()) != nullptr;
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a._holder.Object() == b._holder.Object(); }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a._holder.Object(); }
    friend std::strong_ordering operator<=>(const Ref& a, const Ref& b) {
        return a._holder.Object() <=> b._holder.Object();
    }

private:
    Holder _holder;  // its address is that of the T
};

template <class T, class... Args>
Ref<T> Make(Args&&... args) {
    T* object = ::new (Detail::Counted{Detail::Destroyer<T>()}) T(std::forward<Args>(args)...);
    Holder holder(object, object);
    if constexpr (std::is_base_of_v<Referable, T>) object->Referable::_self = holder;
    return Ref<T>(std::move(holder));
}

template <class T>
Ref<T> RefTo(T* object) {
    return Ref<T>(object->Referable::HoldThis(typeid(T)), object);
}

// What Weak can watch although nobody holds it by Ref: nodes, components, services, view models. Main thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // a copy is another object
    Tracked& operator=(const Tracked&) { return *this; }

    // Ends every Weak to this object now, before it goes: for what counts as destroyed while its memory still stands.
    void Lose();
    Watcher Life() const;

protected:
    ~Tracked() = default;

private:
    mutable Holder _life;
    bool _lost = false;
};

// Reads as null once the object is destroyed. Does not keep it alive.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) {
        if (object) _watcher = Watcher(object->Life(), object);
    }
    template <class U>
        requires Detail::PointsTo<U, T>
    Weak(const Ref<U>& object) {
        if (T* seen = object.Get()) _watcher = Watcher(LifeOf(object), seen);
    }
    template <class U>
        requires Detail::PointsTo<U, T>
    Weak(const Weak<U>& other) {
        if (T* seen = other.Get()) _watcher = Watcher(other.Life(), seen);
    }
    Weak(T* object, const Watcher& life) : _watcher(life, object) {}  // as long as another lives

    T* Get() const { return static_cast<T*>(_watcher.Object()); }
    explicit operator bool() const { return _watcher.Object(); }
    T* operator->() const {
        if (T* object = Get()) return object;
        ThrowNull("Object is gone: ", typeid(T));
    }
    T& operator*() const { return *operator->(); }

    const Watcher& Life() const { return _watcher; }

    friend bool operator==(const Weak& a, const Weak& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Weak& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Weak& a, std::nullptr_t) { return !a.Get(); }

private:
    template <class U>
    static Watcher LifeOf(const Ref<U>& object) {
        if constexpr (std::is_base_of_v<Tracked, U>) {
            return object->Life();  // may be lost before it goes
        } else {
            return object.Held();
        }
    }
    Watcher _watcher;  // its address is that of the T
};

template <class T>
Weak(T*) -> Weak<T>;

}

template <class T>
struct std::hash<Base::Ref<T>> {
    size_t operator()(const Base::Ref<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};

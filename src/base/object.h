// Smart pointers. A Ref shares the ownership of an object; a Weak points to an object without keeping it
// alive.
//
//   auto lamp = Make<Lamp>(60);              // a Ref<Lamp>: the lamp lives as long as there is a Ref to it
//   lamp->SwitchOn();                        // throws if the Ref is empty
//   if (auto led = lamp.As<LedLamp>()) …     // empty if the lamp isn't a LedLamp
//
//   _timer.OnEnd([self = Weak(this)] {       // `this` may be destroyed before the timer ends
//       if (self) self->_lamp->SwitchOff();
//   });
//
// A class must derive from Tracked to use Weak(this), and from Referable to use RefTo(this).
#pragma once
#include "base/holder.h"

namespace Base {

// The type's name for logs and messages, such as "Lexaro::GameModule".
std::string TypeName(const std::type_info& type);

[[noreturn]] void ThrowNull(const char* what, const std::type_info& type);

// The base class of everything that is passed on without its exact type: models, events, components.
class Object {
public:
    virtual ~Object() = default;
};
inline std::string TypeName(const Object& object) {
    return TypeName(typeid(object));
}

template <class T>
class Ref;
// Makes an object. It shares one piece of memory with its reference counts.
template <class T, class... Args>
Ref<T> Make(Args&&... args);
// Returns another Ref to an object that Make has made. T must derive from Referable.
template <class T>
Ref<T> RefTo(T* object);

namespace Detail {
template <class U, class T>
concept PointsTo = __is_convertible(U*, T*);  // like std::convertible_to, but faster to compile
}

// The base class of objects that hand out Refs to themselves, with RefTo(this). They must be made by Make.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}  // _self isn't copied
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

// A shared pointer. If it is empty, -> and * throw, so that a missing object ends one handler, never the
// process. == compares addresses; Equal(a, b) in record.h compares values.
template <class T>
class Ref {
public:
    using Type = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    explicit Ref(Holder holder) : _holder(std::move(holder)) {}  // `holder` must hold a T
    // Points to `part` and keeps the object of `owner` alive.
    Ref(Holder owner, T* part) : _holder(std::move(owner), part) {}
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

    // What the Ref holds, without its type. A Ref of another type can share it.
    const Holder& Held() const& { return _holder; }
    Holder&& Held() && { return std::move(_holder); }

    // Casts to U, which needn't derive from T. Returns an empty Ref if the object isn't a U.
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
    Holder _holder;  // its Object() is a T*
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

// The base class of objects that Weak can point to although no Ref holds them: nodes, components, services,
// view models. To be used on the main thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // _life isn't copied
    Tracked& operator=(const Tracked&) { return *this; }

    // Makes every Weak to this object null. For objects that count as destroyed before their destructor runs.
    void MarkAsDestroyed();
    Watcher Life() const;  // knows whether this object still exists

protected:
    ~Tracked() = default;

private:
    mutable Holder _life;
    bool _isMarkedAsDestroyed = false;
};

// A pointer that becomes null when the object is destroyed. It doesn't keep the object alive.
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
        if (T* target = object.Get()) _watcher = Watcher(LifeOf(object), target);
    }
    template <class U>
        requires Detail::PointsTo<U, T>
    Weak(const Weak<U>& other) {
        if (T* target = other.Get()) _watcher = Watcher(other.Life(), target);
    }
    // Points to `object` until the object of `life` is destroyed.
    Weak(T* object, const Watcher& life) : _watcher(life, object) {}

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
            return object->Life();  // MarkAsDestroyed() may end it early
        } else {
            return object.Held();
        }
    }
    Watcher _watcher;  // its Object() is a T*
};

template <class T>
Weak(T*) -> Weak<T>;

}

template <class T>
struct std::hash<Base::Ref<T>> {
    size_t operator()(const Base::Ref<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};

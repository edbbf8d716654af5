// References: Ref owns together with others, Weak watches.
#pragma once
#include "base/exception.h"

namespace Base {

// "Lexaro::GameModule": for logs and messages.
std::string TypeName(const std::type_info& type);

[[noreturn]] void ThrowNull(const char* what, const std::type_info& type);

// The root of what is handled without its type being known: models, events, components.
class Object {
public:
    virtual ~Object() = default;
};
inline std::string TypeName(const Object& object) { return TypeName(typeid(object)); }

// A shared pointer whose -> and * throw when it is empty: a missing object ends one handler, never the process.
// == is identity; Equal(a, b) compares values.
template <class T>
class Ref {
public:
    using Type = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(std::shared_ptr<T> pointer) : _pointer(std::move(pointer)) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) : _pointer(other.Shared()) {}
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(Ref<U>&& other) : _pointer(std::move(other).Shared()) {}

    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!_pointer) ThrowNull("Object reference not set: ", typeid(T));
        return *_pointer;
    }
    T* Get() const { return _pointer.get(); }
    explicit operator bool() const { return _pointer != nullptr; }

    const std::shared_ptr<T>& Shared() const& { return _pointer; }
    std::shared_ptr<T>&& Shared() && { return std::move(_pointer); }

    // The same object as one of a type derived from (or beside) T, or null.
    template <class U>
    Ref<U> As() const { return Ref<U>(std::dynamic_pointer_cast<U>(_pointer)); }
    template <class U>
    bool Is() const { return dynamic_cast<const U*>(_pointer.get()) != nullptr; }

    friend bool operator==(const Ref& a, const Ref& b) { return a._pointer == b._pointer; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a._pointer; }
    friend auto operator<=>(const Ref& a, const Ref& b) { return a._pointer <=> b._pointer; }

private:
    std::shared_ptr<T> _pointer;
};

template <class T, class... Args>
Ref<T> Make(Args&&... args) {
    return Ref<T>(std::make_shared<T>(std::forward<Args>(args)...));
}

// What Weak can watch although nobody holds it by Ref: nodes, components, services, view models. Main thread only.
class Tracked {
public:
    Tracked() = default;
    Tracked(const Tracked&) {}  // a copy is another object
    Tracked& operator=(const Tracked&) { return *this; }

    // Ends every Weak to this object now, before it goes: for what counts as destroyed while its memory still stands.
    void Lose() {
        _lost = true;
        _life.reset();
    }

    std::weak_ptr<const void> Life() const {
        if (!_life && !_lost) _life = std::make_shared<char>();
        return _life;
    }

protected:
    ~Tracked() = default;

private:
    mutable std::shared_ptr<const void> _life;
    bool _lost = false;
};

// Reads as null once the object is destroyed. Does not keep it alive.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(std::nullptr_t) {}
    Weak(T* object) : _object(object) {
        if (object) _life = object->Life();
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Weak(const Ref<U>& object) : _object(object.Get()), _life(object.Shared()) {
        if constexpr (std::derived_from<U, Tracked>) {
            if (object) _life = object->Life();  // may be lost before it goes
        }
    }
    template <class U>
        requires std::convertible_to<U*, T*>
    Weak(const Weak<U>& other) : _object(other.Get()), _life(other.Life()) {}
    Weak(T* object, std::weak_ptr<const void> life) : _object(object), _life(std::move(life)) {}  // as long as another lives

    T* Get() const { return _life.expired() ? nullptr : _object; }
    explicit operator bool() const { return Get() != nullptr; }
    T& operator*() const {
        if (T* object = Get()) return *object;
        ThrowNull("Object is gone: ", typeid(T));
    }
    T* operator->() const { return &**this; }

    const std::weak_ptr<const void>& Life() const { return _life; }

    friend bool operator==(const Weak& a, const Weak& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Weak& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Weak& a, std::nullptr_t) { return !a.Get(); }

private:
    T* _object = nullptr;
    std::weak_ptr<const void> _life;
};

template <class T>
Weak(T*) -> Weak<T>;

}

template <class T>
struct std::hash<Base::Ref<T>> {
    size_t operator()(const Base::Ref<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};

// Reference counts without types. Ref, Weak and Function are thin typed wrappers around Holder and Watcher.
// The program has thousands of types, and this keeps each of them cheap to compile.
#pragma once
#include "base/exception.h"

namespace Base {

namespace Detail {

// The reference counts of an object. They stand directly before it, in the same allocation.
struct alignas(16) Counts {
    std::atomic<int> holders = 1;  // at 0 the object is destroyed
    // All holders together count as one watcher. At 0 the memory is freed.
    std::atomic<int> watchers = 1;
    void (*destroy)(void* object);  // null if the object needs no destructor
};

// `new (Counted{Destroyer<T>()}) T(…)` makes an object with its counts. One Holder must then take it over.
struct Counted {
    void (*destroy)(void* object);
};

template <class T>
void Destroy(void* object) {
    static_cast<T*>(object)->~T();
}
template <class T>
consteval auto Destroyer() -> void (*)(void*) {
    static_assert(alignof(T) <= alignof(Counts), "the counts before it would move it out of line");
    // The compiler's own trait: the one of the standard library would instantiate twenty types for each T.
    if constexpr (__is_trivially_destructible(T)) {
        return nullptr;
    } else {
        return &Destroy<T>;
    }
}

}

}

void* operator new(size_t size, Base::Detail::Counted how);
void operator delete(void* object, Base::Detail::Counted);  // called when the constructor throws

namespace Base {

// Keeps an object alive. Several threads may have Holders of the same object.
class Holder {
public:
    constexpr Holder() = default;
    // Takes over an object that was made with its counts, at the address `made`. `as` is the address that
    // Object() returns, which may be that of a base class.
    Holder(void* made, void* as) : _object(as), _counts(static_cast<Detail::Counts*>(made) - 1) {}
    // Keeps the object of `holder` alive, but Object() returns `as`, which may be a part of that object.
    Holder(Holder holder, const void* as) : Holder(std::move(holder)) { _object = const_cast<void*>(as); }
    // Holds no real object. Watchers of this Holder know when it is gone.
    static Holder OfNothing();

    Holder(const Holder& other) : _object(other._object), _counts(other._counts) {
        if (_counts) _counts->holders.fetch_add(1, std::memory_order_relaxed);
    }
    Holder(Holder&& other) noexcept : _object(other._object), _counts(other._counts) {
        other._object = nullptr;
        other._counts = nullptr;
    }
    // The old object is released last, because its destructor may look at this Holder.
    Holder& operator=(Holder other) noexcept {
        std::swap(_object, other._object);
        std::swap(_counts, other._counts);
        return *this;
    }
    ~Holder() {
        if (_counts) Release();
    }

    void* Object() const { return _object; }
    explicit operator bool() const { return _object; }
    bool IsOnlyOne() const { return _counts && _counts->holders == 1; }

private:
    friend class Watcher;
    void Release();

    void* _object = nullptr;
    Detail::Counts* _counts = nullptr;
};

// Knows whether an object is still alive, without keeping it alive.
class Watcher {
public:
    constexpr Watcher() = default;
    Watcher(const Holder& holder) : Watcher(holder._object, holder._counts) {}
    Watcher(const Watcher& life, const void* as) : Watcher(const_cast<void*>(as), life._counts) {}
    Watcher(const Watcher& other) : Watcher(other._object, other._counts) {}
    Watcher(Watcher&& other) noexcept : _object(other._object), _counts(other._counts) {
        other._counts = nullptr;
    }
    Watcher& operator=(Watcher other) noexcept {
        std::swap(_object, other._object);
        std::swap(_counts, other._counts);
        return *this;
    }
    ~Watcher() {
        if (_counts) Release(_counts);
    }

    bool Gone() const { return !_counts || _counts->holders == 0; }
    void* Object() const { return Gone() ? nullptr : _object; }
    Holder Hold() const;  // empty if the object is gone

private:
    friend Holder;
    Watcher(void* object, Detail::Counts* counts) : _object(object), _counts(counts) {
        if (_counts) _counts->watchers.fetch_add(1, std::memory_order_relaxed);
    }
    static void Release(Detail::Counts* counts);

    void* _object = nullptr;
    Detail::Counts* _counts = nullptr;
};

// A Holder that several threads may read and replace.
class SharedHolder {
public:
    Holder Get() const;
    Holder Exchange(Holder by);

private:
    mutable std::mutex _lock;
    Holder _holder;
};

}

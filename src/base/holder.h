// Who holds an object and who watches it, without its type: Ref, Weak and Function are typed shells around this, so that
// each of the program's thousands of types costs the compiler next to nothing.
#pragma once
#include "base/exception.h"

namespace Base {

namespace Detail {

// Stands before the object, in the same piece of memory.
struct alignas(16) Counts {
    std::atomic<int> holders = 1;  // without any, the object is destroyed
    std::atomic<int> watchers = 1;  // all holders together are one of them; without any, the memory goes
    void (*destroy)(void* object);  // null: there is nothing to do
};

// `new (Counted{Destroyer<T>()}) T(…)` makes an object with its counts, for one Holder.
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
    // the compiler's own: std's takes it twenty types
    if constexpr (__is_trivially_destructible(T)) {
        return nullptr;
    } else {
        return &Destroy<T>;
    }
}

}

}

void* operator new(size_t size, Base::Detail::Counted how);
void operator delete(void* object, Base::Detail::Counted);  // when its constructor throws

namespace Base {

// Keeps an object alive. Holders of one object may be on several threads.
class Holder {
public:
    constexpr Holder() = default;
    // The first one of an object that was made with its counts; `as` is its address as whoever uses it wants it.
    Holder(void* made, void* as) : _object(as), _counts(static_cast<Detail::Counts*>(made) - 1) {}
    // Reads as another object, a part of the first for instance, and keeps the first.
    Holder(Holder holder, const void* as) : Holder(std::move(holder)) { _object = const_cast<void*>(as); }
    static Holder OfNothing();  // a life to watch

    Holder(const Holder& other) : _object(other._object), _counts(other._counts) {
        if (_counts) _counts->holders.fetch_add(1, std::memory_order_relaxed);
    }
    Holder(Holder&& other) noexcept : _object(other._object), _counts(other._counts) {
        other._object = nullptr;
        other._counts = nullptr;
    }
    Holder& operator=(Holder other) noexcept {  // what it held goes last: that may look at this one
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

// Knows whether an object is still held.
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
    Holder Hold() const;  // holds nothing when it is gone

private:
    friend Holder;
    Watcher(void* object, Detail::Counts* counts) : _object(object), _counts(counts) {
        if (_counts) _counts->watchers.fetch_add(1, std::memory_order_relaxed);
    }
    static void Release(Detail::Counts* counts);

    void* _object = nullptr;
    Detail::Counts* _counts = nullptr;
};

// A Holder that several threads read and replace.
class SharedHolder {
public:
    Holder Get() const;
    Holder Exchange(Holder by);

private:
    mutable std::mutex _lock;
    Holder _holder;
};

}

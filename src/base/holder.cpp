/*
 * Makes, shares and frees objects whose counts stand before them in one allocation. The last
 * Holder destroys the object, the last Watcher frees the memory.
 */
#include "base/holder.h"

void* operator new(size_t size, Base::Detail::Counted how) {
    using Base::Detail::Counts;
    void* memory = ::operator new(sizeof(Counts) + size);
    auto* counts = new (memory) Counts{.destroy = how.destroy};
    return counts + 1;
}
void operator delete(void* object, Base::Detail::Counted) {
    ::operator delete(static_cast<Base::Detail::Counts*>(object) - 1);
}

namespace Base {

Holder Holder::OfNothing() {
    void* nothing = ::operator new(0, Detail::Counted{nullptr});
    return Holder(nothing, nothing);
}

void Holder::Release() {
    if (_counts->holders.fetch_sub(1, std::memory_order_acq_rel) > 1) return;
    if (_counts->destroy) _counts->destroy(_counts + 1);
    // Gives back the one watch that all holders share. This comes after destroy, so the memory
    // lasts through the destructor even if that drops the last Watcher.
    Watcher::Release(_counts);
}

void Watcher::Release(Detail::Counts* counts) {
    if (counts->watchers.fetch_sub(1, std::memory_order_acq_rel) == 1) ::operator delete(counts);
}

Holder Watcher::Hold() const {
    Holder holder;
    if (!_counts) return holder;
    // Other threads may change the count meanwhile. Once it is 0, the object can't be held again.
    for (int holders = _counts->holders; holders > 0;) {
        // On failure `holders` receives the current count, and the loop tests it again.
        if (!_counts->holders.compare_exchange_weak(holders, holders + 1)) continue;
        holder._object = _object;
        holder._counts = _counts;
        break;
    }
    return holder;
}

Holder SharedHolder::Get() const {
    std::lock_guard hold(_lock);
    return _holder;
}

Holder SharedHolder::Exchange(Holder by) {
    std::lock_guard hold(_lock);
    // The old Holder leaves with the result, so its object isn't destroyed under the lock.
    return std::exchange(_holder, std::move(by));
}

}

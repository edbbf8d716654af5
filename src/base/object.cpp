/*
 * Supplies the type names in error messages and the links through which objects hand out pointers
 * to themselves: RefTo goes through HoldThis, Weak through Life.
 */
#include "base/object.h"

#include <cxxabi.h>

namespace Base {

void ThrowNull(const char* what, const std::type_info& type) {
    throw NullReference(what + TypeName(type));
}

std::string TypeName(const std::type_info& type) {
    int status = 0;
    // __cxa_demangle allocates the name with malloc, hence std::free.
    std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return name ? name.get() : type.name();
}

Holder Referable::HoldThis(const std::type_info& type) const {
    Holder self = _self.Hold();
    if (!self.Object()) throw InvalidOperation("There is no Ref to this object: " + TypeName(type));
    return self;
}

void Tracked::MarkAsDestroyed() {
    _isMarkedAsDestroyed = true;
    _life = {};
}

Watcher Tracked::Life() const {
    // Created on first use. After MarkAsDestroyed it stays empty, so that a later Weak is null
    // too.
    if (!_life.Object() && !_isMarkedAsDestroyed) _life = Holder::OfNothing();
    return _life;
}

}

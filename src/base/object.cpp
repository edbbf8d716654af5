#include "base/object.h"

#include <cxxabi.h>

namespace Base {

void ThrowNull(const char* what, const std::type_info& type) { throw NullReference(what + TypeName(type)); }

std::string TypeName(const std::type_info& type) {
    int status = 0;
    std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return name ? name.get() : type.name();
}

}

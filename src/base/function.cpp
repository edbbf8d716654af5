/*
 * Keeps the throw for calls of empty functions outside the templates.
 */
#include "base/function.h"

namespace Base {

void AnyFunction::ThrowEmpty() {
    throw NullReference("An empty function was called");
}

}

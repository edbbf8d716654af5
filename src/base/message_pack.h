// MessagePack: values as compact bytes. Whole numbers take the smallest form that holds them; floats keep their width.
#pragma once
#include "base/value.h"

namespace Base {

// Throws NotSupported for what has no form of its own: dates, spans, enumerations, objects and the like.
Bytes ToMessagePack(const Value& value);

// Whole numbers come back in the narrowest type that holds them, so that writing them again gives the same bytes. Throws
// FormatError for bytes that are no single value.
Value FromMessagePack(ByteView bytes);

}

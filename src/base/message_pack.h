// Converts Values to MessagePack, a compact binary format, and back. Whole numbers take the smallest form
// that holds them; floats keep their width.
#pragma once
#include "base/value.h"

namespace Base {

// Throws NotSupported for types that MessagePack lacks, such as dates, time spans, enumerations and objects.
Bytes ToMessagePack(const Value& value);

// Whole numbers come back in the type in which they were stored, such as uint16_t. Throws FormatError unless
// `bytes` hold exactly one value.
Value FromMessagePack(ByteView bytes);

}

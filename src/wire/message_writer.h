// Writes protocol buffers from their last byte to their first: the length of what stands inside a message is known when
// its header is written, so everything is walked once.
#pragma once
#include "wire/wire_format.h"

namespace Kindrel {
using namespace Base;

class MessageWriter {
public:
    MessageWriter();
    ~MessageWriter();
    MessageWriter(const MessageWriter&) = delete;

    void Write(const Record& record);
    // nothing when absent
    void Write(int number, const ValueType& type, const void* value) {
        _at = Write(_at, number, type, value);
    }

    Bytes Written() const { return Bytes(_at, _end); }

private:
    // Each of these writes before `at` and returns where that begins. The place is handed about rather than kept in `_at`:
    // after each byte stored, the compiler would have to read a member anew.
    using At = uint8_t*;
    struct Kinds;
    At Write(At at, int number, const ValueType& type, const void* value, uint8_t flags = Plain);
    At WriteLevel(
        At at, const Record& record, const RecordType& level, const RecordType* parent, size_t inherited);
    At WriteSubtype(At at, const Record& record, const RecordType& level, size_t inherited);
    At WriteComputed(At at, const Record& record, const Field& field);
    At WriteRecord(At at, int number, const RecordType& root, const Record& record);
    At WriteSpan(At at, int number, int64_t ticks, int64_t least, int64_t greatest);
    At WriteGuid(At at, int number, const Guid& guid);
    At WriteDecimal(At at, int number, const Decimal& decimal);

    // and the number or length behind it
    At Header(At at, int number, Wire::Type type, std::optional<uint64_t> value = {});
    At NotZero(At at, int number, uint64_t value) {
        return value ? Header(at, number, Wire::Varint, value) : at;
    }
    template <class T>
    At Fixed(At at, int number, T value);
    At Delimited(At at, int number, const void* bytes, size_t size);
    At Close(At at, int number, size_t behind);  // the message written since there were `behind` bytes

    size_t Size(At at) const { return _end - at; }
    At Reserve(At at, size_t size) { return size_t(at - _start) < size ? Grow(at, size) : at; }
    [[gnu::cold]] At Grow(At at, size_t size);

    std::vector<uint8_t> _memory;
    At _start, _at, _end;  // written is what stands from _at on
    const Wire::Place* _place = nullptr;
};

}

// Writes protocol buffers backwards, from the last byte to the first. So the length of an inner message is
// known when its header is written, and each value is visited only once.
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
    // Writes a value as the field with this number, or nothing if the value is absent. Each call puts its
    // field before the ones that are already written.
    void Write(int number, const ValueType& type, const void* value) {
        _at = Write(_at, number, type, value);
    }

    Bytes Written() const { return Bytes(_at, _end); }

private:
    // These functions write in front of `at` and return where the written bytes begin. They pass this
    // position on instead of using `_at`, because the compiler would have to reload a member after each byte.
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

    // Writes the tag of a field and, after it, `value`: the field's integer, or the length of its bytes.
    At Header(At at, int number, Wire::Type type, std::optional<uint64_t> value = {});
    // Writes an integer unless it is 0.
    At NotZero(At at, int number, uint64_t value) {
        return value ? Header(at, number, Wire::Varint, value) : at;
    }
    template <class T>
    At Fixed(At at, int number, T value);
    At Delimited(At at, int number, const void* bytes, size_t size);
    // Writes the header of an inner message whose content has just been written. `sizeBefore` is the size of
    // everything that was written before the content.
    At Close(At at, int number, size_t behind);

    size_t Size(At at) const { return _end - at; }  // of everything written so far
    // Makes room in front of `at`. The memory may move, so the new position is returned.
    At Reserve(At at, size_t size) { return size_t(at - _start) < size ? Grow(at, size) : at; }
    [[gnu::cold]] At Grow(At at, size_t size);

    std::vector<uint8_t> _memory;
    At _start, _at, _end;  // the memory; the message lies between _at and _end
    const Wire::Place* _place = nullptr;
};

}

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

    Bytes WrittenBytes() const { return Bytes(_at, _end); }

private:
    // These functions write in front of `at` and return where the written bytes begin. They pass this
    // position on instead of using `_at`, because the compiler would have to reload a member after each byte.
    using Position = uint8_t*;
    struct ValueWriters;
    Position Write(Position at, int number, const ValueType& type, const void* value, uint8_t flags = Plain);
    Position WriteLevel(Position at, const Record& record, const RecordType& level, const RecordType* parent,
        size_t inheritedSize);
    Position WriteSubtype(Position at, const Record& record, const RecordType& level, size_t inheritedSize);
    Position WriteComputed(Position at, const Record& record, const Field& field);
    Position WriteRecord(Position at, int number, const RecordType& root, const Record& record);
    Position WriteTicks(Position at, int number, int64_t ticks, int64_t min, int64_t max);
    Position WriteGuid(Position at, int number, const Guid& guid);
    Position WriteDecimal(Position at, int number, const Decimal& decimal);

    // Writes the tag of a field and, after it, `value`: the field's integer, or the length of its bytes.
    Position WriteHeader(Position at, int number, Wire::Type type, std::optional<uint64_t> value = {});
    // Writes an integer unless it is 0.
    Position WriteUnlessZero(Position at, int number, uint64_t value) {
        return value ? WriteHeader(at, number, Wire::Varint, value) : at;
    }
    template <class T>
    Position WriteFixed(Position at, int number, T value);
    Position WriteDelimited(Position at, int number, const void* bytes, size_t size);
    // Writes the header of an inner message whose content has just been written. `sizeBefore` is the size of
    // everything that was written before the content.
    Position CloseInner(Position at, int number, size_t sizeBefore);

    size_t WrittenSize(Position at) const { return _end - at; }  // of everything written so far
    // Makes room in front of `at`. The memory may move, so the new position is returned.
    Position Reserve(Position at, size_t size) { return size_t(at - _start) < size ? Grow(at, size) : at; }
    [[gnu::cold]] Position Grow(Position at, size_t size);

    std::vector<uint8_t> _memory;
    Position _start, _at, _end;  // the memory; the message lies between _at and _end
    const Wire::Place* _place = nullptr;
};

}

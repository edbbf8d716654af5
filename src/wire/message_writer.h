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

    void Write(const Record& record) { WriteLevel(record, record.recordType().Root(), nullptr, 0); }
    void Write(int number, const ValueType& type, const void* value, uint8_t flags = Plain);  // a field: nothing when absent

    Bytes Written() const { return Bytes(_at, _end); }

private:
    struct Kinds;
    void WriteLevel(const Record& record, const RecordType& level, const RecordType* parent, size_t inherited);
    void WriteRecord(int number, const RecordType& root, const Record& record);
    void WriteSpan(int number, int64_t ticks, int64_t least, int64_t greatest);
    void WriteGuid(int number, const Guid& guid);
    void WriteDecimal(int number, const Decimal& decimal);

    // Each of these stands before what was written until then.
    void Header(int number, Wire::Type type, std::optional<uint64_t> value = {});  // and the number or length behind it
    void NotZero(int number, uint64_t value) {
        if (value) Header(number, Wire::Varint, value);
    }
    template <class T>
    void Fixed(int number, T value);
    void Delimited(int number, const void* bytes, size_t size);
    void Close(int number, size_t behind);  // the message written since there were `behind` bytes

    size_t Size() const { return _end - _at; }
    void Reserve(size_t size) {
        if (size_t(_at - _start) < size) [[unlikely]] Grow(size);
    }
    void Grow(size_t size);

    std::vector<uint8_t> _memory;
    uint8_t *_start, *_at, *_end;  // written is what stands from _at on
    const Wire::Place* _place = nullptr;
};

}

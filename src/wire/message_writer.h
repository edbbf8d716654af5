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

    void Write(const Record& record) { WriteLevel(record, record.recordType().Root()); }
    void Write(int number, const ValueType& type, const void* value, uint8_t flags = Plain);  // a field: nothing when absent

    Bytes Written() const { return Bytes(_at, _end); }

private:
    void WriteLevel(const Record& record, const RecordType& level);
    void WritePresent(int number, const ValueType& type, const void* value, uint8_t flags);
    void WriteMessage(int number, Callee<void()> inside);
    void WriteSpan(int number, int64_t ticks, int64_t least, int64_t greatest);

    size_t Size() const { return _end - _at; }
    uint8_t* Take(size_t size);  // room before what is there
    void Varint(uint64_t value);
    void Header(int number, Wire::Type type) { Varint(uint64_t(number) << 3 | type); }
    void NotZero(int number, uint64_t value);
    template <class T>
    void Fixed(int number, T value);
    void Delimited(int number, const void* bytes, size_t size);

    std::vector<uint8_t> _memory;
    uint8_t *_at, *_end;  // what is written
    const Wire::Place* _place = nullptr;
    int _depth = 0;
};

}

// Reads protocol buffers, damaged and hostile ones, too: what does not fit throws FormatError, which names record and
// field but none of the content. Unknown fields are skipped.
#pragma once
#include "wire/wire_format.h"

namespace Kindrel {
using namespace Base;

class MessageReader {
public:
    explicit MessageReader(ByteView data) : _at(data.data()), _end(data.data() + data.size()) {}

    // Reads to the end, into the record given. Returns another to take its place when there was none or when a subtype of
    // it turned up, else null.
    Ref<Record> Read(Record* record, const RecordType& type);

    // Reads to the end; fields of this number go into the value, a container gets them added.
    void Read(int number, const ValueType& type, void* value);

private:
    struct Tag {
        int number;  // 0 at the end
        int type;
    };
    struct Kinds;
    Tag Next();
    void Skip(Tag tag);

    Ref<Record> New(const RecordType& type) const;
    Ref<Record> ReadPlain(Record* record, Wire::Place& place);
    Ref<Record> ReadFamily(Record* record, Wire::Place& place);
    Ref<Record> ReadSubtype(Record* record, const RecordType& level, const RecordType& type);
    void Read(Tag tag, const ValueType& type, void* value);
    void ReadRecord(const ValueType& type, void* ref);
    int64_t ReadSpan(int wireType, int64_t least, int64_t greatest, uint64_t& dateKind);
    Guid ReadGuid();
    Decimal ReadDecimal();

    [[gnu::always_inline]] uint64_t Varint() { return _at != _end && *_at < 0x80 ? *_at++ : LongVarint(); }
    uint64_t LongVarint();
    [[gnu::always_inline]] uint64_t Whole(int wireType) {
        return wireType == Wire::Varint ? Varint() : FixedWhole(wireType);
    }
    [[gnu::cold]] uint64_t FixedWhole(int wireType);
    template <class T>
    T Fixed();
    std::string_view Delimited(int wireType);
    void Within(int wireType, auto&& read);  // goes on after what comes next, a message or packed numbers
    [[noreturn, gnu::cold]] void Fail(std::string_view what) const;

    const uint8_t *_at, *_end;
    const Wire::Place* _place = nullptr;
    int _messages = 0;  // met so far
    bool _inner = false;
};

}

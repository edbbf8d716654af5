// Reads protocol buffers. The data may be damaged or malicious. If it is malformed, FormatError is thrown,
// which names the record and the field but nothing of their content. Unknown fields are skipped.
#pragma once
#include "wire/wire_format.h"

namespace Kindrel {
using namespace Base;

class MessageReader {
public:
    explicit MessageReader(ByteView data);

    // Reads to the end of the data, into `record` if it isn't null. Returns a new record if `record` is null
    // or if the data belongs to a subtype of it; the new record then takes its place. Otherwise returns null.
    Ref<Record> Read(Record* record, const RecordType& type);

    // Reads to the end of the data. Fields with this number are stored in `value`, or added to it if it is a
    // container. Other fields are skipped.
    void Read(int number, const ValueType& type, void* value);

private:
    // The start of each field.
    struct Tag {
        int number;  // of the field; 0 at the end of the message
        int type;  // a Wire::Type
        explicit operator bool() const { return number != 0; }
    };
    struct ValueReaders;
    Tag NextTag();
    void SkipField(Tag tag);

    Ref<Record> CreateRecord(const RecordType& type) const;
    Ref<Record> ReadPlain(Record* record, Wire::Place& place);
    Ref<Record> ReadFamily(Record* record, Wire::Place& place);
    Ref<Record> ReadSubtype(Record* record, const RecordType& level, const RecordType& type);
    void ReadValue(Tag tag, const ValueType& type, void* value);
    void ReadRecord(const ValueType& type, void* ref);
    int64_t ReadTicks(int wireType, int64_t min, int64_t max, uint64_t& dateKind);
    Guid ReadGuid();
    Decimal ReadDecimal();

    [[gnu::always_inline]] uint64_t ReadVarint() {
        const bool hasOneByte = _at != _end && *_at < 0x80;
        return hasOneByte ? *_at++ : ReadLongVarint();
    }
    uint64_t ReadLongVarint();
    [[gnu::always_inline]] uint64_t ReadInteger(int wireType) {
        return wireType == Wire::Varint ? ReadVarint() : ReadFixedInteger(wireType);
    }
    [[gnu::cold]] uint64_t ReadFixedInteger(int wireType);
    template <class T>
    T ReadFixed();
    std::string_view ReadDelimited(int wireType);
    // Calls `read` while the data consists only of the message, or the packed numbers, that come next.
    void ReadInner(int wireType, auto&& read);
    [[noreturn, gnu::cold]] void Fail(std::string_view what) const;

    const uint8_t *_at, *_end;  // the data that hasn't been read yet
    const Wire::Place* _place = nullptr;
    const size_t _maxInnerMessages;
    size_t _innerMessageCount = 0;  // how many inner messages have begun so far
    bool _isInner = false;  // whether an inner message is being read
};

}

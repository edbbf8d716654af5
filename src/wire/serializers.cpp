/*
 * Turns records and other values into bytes and back, with a new MessageWriter or MessageReader
 * for each call.
 */
#include "wire/serializers.h"

#include "wire/message_reader.h"
#include "wire/message_writer.h"

namespace Kindrel {

Bytes Serializers::Serialize(const Record& record) {
    MessageWriter writer;
    writer.Write(record);
    return writer.WrittenBytes();
}

Ref<Record> Serializers::Deserialize(ByteView data, const RecordType& type) {
    // Messages start at the root type and name their subtypes inside, so whether the record fits
    // `type` is known only after reading.
    auto record = MessageReader(data).Read(nullptr, type.Root());
    if (!record->recordType().DerivesFrom(type)) {
        throw InvalidCast(Concat(record->recordType().Name(), " is no ", type.Name()));
    }
    return record;
}

Bytes Serializers::SerializeValue(const void* value, const ValueType& type) {
    if (type.kind == Kind::Record) {
        auto* record = type.peek(value);
        // A null record has no bytes of its own: an empty message would read back as a record.
        if (!record) throw InvalidArgument("No record to serialize");
        return Serialize(*record);
    }
    MessageWriter writer;
    writer.Write(1, type, value);
    return writer.WrittenBytes();
}

void Serializers::DeserializeValue(ByteView data, void* value, const ValueType& type) {
    if (type.kind == Kind::Record) {
        type.Set(value, Deserialize(data, *type.record));
    } else {
        MessageReader(data).Read(1, type, value);
    }
}

}

// The serializer of the client and the server. It writes records as protocol buffers.
#pragma once
#include "platform/foundation/api/serializer.h"

namespace Kindrel {

class Serializers final : public ISerializer {
public:
    using ISerializer::Deserialize;
    using ISerializer::Serialize;
    Text MimeType() const override { return "application/x-protobuf"; }
    Bytes Serialize(const Record& record) override;
    Ref<Record> Deserialize(ByteView data, const RecordType& type) override;

protected:
    // A record becomes a message. Any other value, such as a list, becomes field 1 of a message.
    Bytes SerializeValue(const void* value, const ValueType& type) override;
    void DeserializeValue(ByteView data, void* value, const ValueType& type) override;
};

}

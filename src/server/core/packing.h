// Records as they are sent and stored.
#pragma once
#include "platform/foundation/api/layers.h"
#include "wire/serializers.h"

namespace Lexaro::Server {

inline ISerializer& Serializer() {
    static Serializers serializer;
    return serializer;
}

inline Bytes Pack(const Record& record) { return Serializer().Serialize(record); }

template <class R>
Ref<R> Unpack(ByteView bytes) { return Serializer().Deserialize<R>(bytes); }

}

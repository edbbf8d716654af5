// Values to bytes and back: bodies of requests and answers, server events, records kept on the device.
#pragma once
#include "base/record.h"

namespace Kindrel {
using namespace Base;

// The registered one writes protocol buffers. Any thread may use it. Malformed bytes throw; an empty message is a new
// record with every member at its default.
//
//   Bytes body = serializer->Serialize(*request);
//   auto game = serializer->Deserialize<GameDetailDto>(answer);                          // Ref<GameDetailDto>
//   auto headers = serializer->Deserialize<std::vector<Ref<TournamentHeader>>>(answer);  // whatever a field can hold
class ISerializer {
public:
    virtual ~ISerializer() = default;
    virtual Text MimeType() const = 0;

    virtual Bytes Serialize(const Record& record) = 0;
    virtual Ref<Record> Deserialize(ByteView data, const RecordType& type) = 0;

    template <class T>
        requires(!std::derived_from<T, Record>)
    Bytes Serialize(const T& value) {
        return SerializeValue(&value, valueType<T>);
    }

    template <class T>
    auto Deserialize(ByteView data) {
        if constexpr (std::derived_from<T, Record>) {
            Ref<T> value;
            DeserializeValue(data, &value, valueType<Ref<T>>);
            return value;
        } else {
            T value{};
            DeserializeValue(data, &value, valueType<T>);
            return value;
        }
    }

protected:
    virtual Bytes SerializeValue(const void* value, const ValueType& type) = 0;
    virtual void DeserializeValue(ByteView data, void* value, const ValueType& type) = 0;
};

}

// Converts values to bytes and back, for requests and answers, server events and files.
#pragma once
#include "base/record.h"

namespace Kindrel {
using namespace Base;

// The registered serializer writes protocol buffers. Any thread may use it. It throws if the bytes that it
// reads are malformed. No bytes at all are a record whose members have their default values.
//
//   Bytes body = serializer->Serialize(*request);
//   auto game = serializer->Deserialize<GameDetailDto>(answer);  // a Ref<GameDetailDto>
//   // All types are possible that the field of a record can have:
//   auto headers = serializer->Deserialize<std::vector<Ref<TournamentHeader>>>(answer);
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

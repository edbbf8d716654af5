// Converts records to the bytes that are sent and stored, and back.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/log.h"
#include "platform/foundation/sqlite_file.h"
#include "wire/serializers.h"

namespace Lexaro::Server {

inline ISerializer& Serializer() {
    static Serializers serializer;
    return serializer;
}

inline Bytes Pack(const Record& record) {
    return Serializer().Serialize(record);
}

template <class R>
Ref<R> Unpack(ByteView bytes) {
    return Serializer().Deserialize<R>(bytes);
}

// Reads a stored record. If the disk has damaged it, this logs the error and returns null.
template <class R>
Ref<R> UnpackStored(const Value& stored) {
    try {
        return Unpack<R>(stored.As<Bytes>());
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"kept", R::record.Name()}});
        return nullptr;
    }
}

// Reads a player's record from the first column of the first row. Returns a new record if there is none, or
// if the disk has damaged it.
template <class R>
Ref<R> UnpackStoredOrNew(const std::vector<SqliteFile::Row>& rows) {
    const auto record = rows.empty() || rows[0][0].None() ? nullptr : UnpackStored<R>(rows[0][0]);
    return record ? record : Make<R>();
}

}

// Records as they are sent and stored.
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

// What has been kept; null, and a line in the log, where the disk has damaged it.
template <class R>
Ref<R> UnpackKept(const Value& kept) {
    try {
        return Unpack<R>(kept.As<Bytes>());
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"kept", R::record.Name()}});
        return nullptr;
    }
}

// What a row keeps for one player. Where there is none, or the disk has damaged it, he begins anew.
template <class R>
Ref<R> KeptOrNew(const std::vector<SqliteFile::Row>& rows) {
    const auto kept = rows.empty() || rows[0][0].None() ? nullptr : UnpackKept<R>(rows[0][0]);
    return kept ? kept : Make<R>();
}

}

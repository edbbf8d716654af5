// Identifies a guest who began to play without a connection, until the server has created the account.
#pragma once
#include "base/guid.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Kindrel::GuestIdentity {

inline Text GetOrCreateId() {
    static constexpr const char* IdKey = "Kindrel.ClientId";
    Text id = Harbix::PlayerPrefsProxy::GetString(IdKey);
    if (id.Empty()) {
        id = Guid::New().Digits();
        Harbix::PlayerPrefsProxy::PutString(IdKey, id);
    }
    return id;
}

static constexpr const char* TemporaryKey = "Kindrel.IsTempUser";
// Whether the player is such a guest.
inline bool IsTemporary() {
    return Harbix::PlayerPrefsProxy::GetInt(TemporaryKey) == 1;
}
inline void SetTemporary(bool value) {
    if (value != IsTemporary()) Harbix::PlayerPrefsProxy::PutInt(TemporaryKey, value);
}

}

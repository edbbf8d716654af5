// How the server tells this installation from others while its player is a guest of whom it has never heard.
#pragma once
#include "base/guid.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Kindrel::GuestIdentity {

inline Text Id() {
    static constexpr const char* Key = "Kindrel.ClientId";
    Text id = Harbix::PlayerPrefsProxy::GetString(Key);
    if (id.Empty()) Harbix::PlayerPrefsProxy::PutString(Key, id = Guid::New().Digits());
    return id;
}

static constexpr const char* TemporaryKey = "Kindrel.IsTempUser";
inline bool IsTemporary() {
    return Harbix::PlayerPrefsProxy::GetInt(TemporaryKey) == 1;
}
inline void SetTemporary(bool value) {
    if (value != IsTemporary()) Harbix::PlayerPrefsProxy::PutInt(TemporaryKey, value);
}

}

#include "framework/mvvm/player_prefs_proxy.h"

#include "engine/preferences.h"
#include "platform/foundation/clock.h"

namespace Harbix {

namespace {

std::string KeyOf(const Text& key) {
    return Concat(PlayerPrefsProxy::seed, key);
}

// If a save is already due, later changes don't postpone it.
void SaveSoon() {
    static auto& due = *new TickerTimeout;
    if (!due) due = TickerTimeout(10, [] { Preferences::SaveShared(); });
}

template <class V>
void Put(const Text& key, V value) {
    Preferences::Shared().Set(KeyOf(key), value);
    SaveSoon();
}

}

void PlayerPrefsProxy::PutInt(const Text& key, int value) {
    Put(key, value);
}
void PlayerPrefsProxy::PutFloat(const Text& key, float value) {
    Put(key, value);
}
void PlayerPrefsProxy::PutString(const Text& key, const Text& value) {
    Put(key, value.View());
}

int PlayerPrefsProxy::GetInt(const Text& key, int otherwise) {
    return Preferences::Shared().GetInt(KeyOf(key), otherwise);
}
float PlayerPrefsProxy::GetFloat(const Text& key, float otherwise) {
    return Preferences::Shared().GetFloat(KeyOf(key), otherwise);
}
Text PlayerPrefsProxy::GetString(const Text& key, const Text& otherwise) {
    return Preferences::Shared().GetText(KeyOf(key), otherwise);
}
DateTime PlayerPrefsProxy::GetDateTime(const Text& key, DateTime otherwise) {
    return DateTime::Parse(GetString(key)).value_or(otherwise);
}

bool PlayerPrefsProxy::HasKey(const Text& key) {
    return Preferences::Shared().Has(KeyOf(key));
}

void PlayerPrefsProxy::Rename(const Text& key, const Text& name) {
    Preferences::Shared().Rename(KeyOf(key), KeyOf(name));
    SaveSoon();
}

void PlayerPrefsProxy::DeleteKey(const Text& key) {
    Preferences::Shared().Delete(KeyOf(key));
    SaveSoon();
}

void PlayerPrefsProxy::DeleteAll() {
    Preferences::Shared().DeleteAll();
    Save();
}

void PlayerPrefsProxy::Save() {
    Preferences::SaveShared();
}

}

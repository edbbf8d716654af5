/*
 * Keeps settings in the shared preferences, under keys that all get the same prefix. Writing,
 * renaming or deleting a key changes the preferences first and then requests a delayed save, which
 * several changes can share. Reading asks the same preferences, and Save and DeleteAll save
 * without the delay.
 */
#include "framework/mvvm/player_prefs_proxy.h"

#include "engine/preferences.h"
#include "platform/foundation/clock.h"

namespace Harbix {

namespace {

std::string PrefixedKey(const Text& key) {
    return Concat(PlayerPrefsProxy::keyPrefix, key);
}

// If a save is already due, later changes don't postpone it.
void SaveSoon() {
    // The timeout is created on the heap and never deleted, so it isn't destroyed among the other
    // static objects when the program ends.
    static auto& pendingSave = *new TickerTimeout;
    if (!pendingSave) pendingSave = TickerTimeout(10, [] { Preferences::SaveShared(); });
}

template <class V>
void StoreValue(const Text& key, V value) {
    Preferences::Shared().Set(PrefixedKey(key), value);
    SaveSoon();
}

}

void PlayerPrefsProxy::PutInt(const Text& key, int value) {
    StoreValue(key, value);
}
void PlayerPrefsProxy::PutFloat(const Text& key, float value) {
    StoreValue(key, value);
}
void PlayerPrefsProxy::PutString(const Text& key, const Text& value) {
    StoreValue(key, value.View());
}

int PlayerPrefsProxy::GetInt(const Text& key, int otherwise) {
    return Preferences::Shared().GetInt(PrefixedKey(key), otherwise);
}
float PlayerPrefsProxy::GetFloat(const Text& key, float otherwise) {
    return Preferences::Shared().GetFloat(PrefixedKey(key), otherwise);
}
Text PlayerPrefsProxy::GetString(const Text& key, const Text& otherwise) {
    return Preferences::Shared().GetText(PrefixedKey(key), otherwise);
}
DateTime PlayerPrefsProxy::GetDateTime(const Text& key, DateTime otherwise) {
    // A stored text that can't be read as a date counts as missing and gives `otherwise`.
    return DateTime::Parse(GetString(key)).value_or(otherwise);
}

bool PlayerPrefsProxy::HasKey(const Text& key) {
    return Preferences::Shared().Has(PrefixedKey(key));
}

void PlayerPrefsProxy::Rename(const Text& key, const Text& name) {
    Preferences::Shared().Rename(PrefixedKey(key), PrefixedKey(name));
    SaveSoon();
}

void PlayerPrefsProxy::DeleteKey(const Text& key) {
    Preferences::Shared().Delete(PrefixedKey(key));
    SaveSoon();
}

void PlayerPrefsProxy::DeleteAll() {
    // No prefix is involved here, so this clears all of the shared preferences and not just the
    // keys written by this class.
    Preferences::Shared().DeleteAll();
    Save();
}

void PlayerPrefsProxy::Save() {
    Preferences::SaveShared();
}

}

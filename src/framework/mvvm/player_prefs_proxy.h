// Small values that the client keeps on this device. They are saved ten seconds after the first change, and
// when the game's window loses the focus.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class PlayerPrefsProxy {
public:
    // A prefix of every key, so that each server environment has its own values. It is empty in
    // production. Must be set before the first use.
    static inline Text keyPrefix = "";

    static void PutInt(const Text& key, int value);
    static void PutBool(const Text& key, bool value) { PutInt(key, value); }
    static void PutFloat(const Text& key, float value);
    static void PutString(const Text& key, const Text& value);
    static void PutDateTime(const Text& key, DateTime value) { PutString(key, value.ToString()); }

    static int GetInt(const Text& key, int otherwise = 0);
    static bool GetBool(const Text& key, bool otherwise = false) { return GetInt(key, otherwise) > 0; }
    static float GetFloat(const Text& key, float otherwise = 0);
    static Text GetString(const Text& key, const Text& otherwise = "");
    static DateTime GetDateTime(const Text& key, DateTime otherwise);

    static bool HasKey(const Text& key);
    static void Rename(const Text& key, const Text& name);
    static void DeleteKey(const Text& key);
    static void DeleteAll();  // of all environments, and the SDK's values, too
    static void Save();       // at once
};

}

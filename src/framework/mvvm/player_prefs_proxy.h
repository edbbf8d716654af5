// Small things that the client remembers on this device. They are written ten seconds after the first change, and when
// the player turns away.
#pragma once
#include "base/date_time.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

class PlayerPrefsProxy {
public:
    // Stands before every key, so that each environment has its own; empty in production. Set before the first use.
    static inline Text seed = "";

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
    static void DeleteAll();  // of every environment, and the SDK's too
    static void Save();  // now
};

}

// A text of the player's language, named by its key.
#pragma once
#include "base/function.h"
#include "base/text.h"
#include "framework/mvvm/singleton_event.h"

namespace Engine {
class PartFields;
}

namespace Harbix {

struct LocalizableString {
    Text Key;
    Text DefaultValue;  // in English: while the language has none

    bool Empty() const { return Key.Empty() && DefaultValue.Empty(); }
    Text Localize() const;
    friend bool operator==(const LocalizableString&, const LocalizableString&) = default;
    static void Describe(PartFields& f);

private:
    void CheckKey() const;
};

// Whether a key has a text; set by what tries the screen files. A key without one is a fault of the file then.
inline Function<bool(const Text& key)> isTextKey;
void CheckTextKey(const Text& key);

// "45%", as the player's language writes it.
Text FormatPercentage(int number);

struct LocalizationsUpdatedEvent : SingletonEvent<LocalizationsUpdatedEvent> {};  // all texts are to be asked for anew

}

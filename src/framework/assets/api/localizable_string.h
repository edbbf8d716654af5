// A text of the player's language, named by its key:
//
//   toast->Message = "ROOMS_NO_MAIL"_text;
//   label->text = Format("CARD_TIME_AGO"_text.Localize(), time);
//
// English stands in content/texts/en_us alone. The build makes the program's own texts from it, which hold until a table is
// loaded, and finds keys without one.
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
    Text DefaultValue = {};  // in place of a key that has no text: what a server or a player has written

    bool Empty() const { return Key.Empty() && DefaultValue.Empty(); }
    Text Localize() const;
    friend bool operator==(const LocalizableString&, const LocalizableString&) = default;
    static void Describe(PartFields& f);

private:
    void CheckKey() const;
};

inline LocalizableString operator""_text(const char* key, size_t length) {
    return {std::string_view(key, length)};
}

Text EnglishText(const Text& key);  // the program's own; absent for a key without one

// Whether a key has a text; set by what tries the screen files. A key without one is a fault of the file then.
inline Function<bool(const Text& key)> isTextKey;
void CheckTextKey(const Text& key);

// "45%", as the player's language writes it.
Text FormatPercentage(int number);

// all texts are to be asked for anew
struct LocalizationsUpdatedEvent : SingletonEvent<LocalizationsUpdatedEvent> {};

}

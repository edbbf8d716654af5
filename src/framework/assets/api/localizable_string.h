// A text in the player's language, given by its key:
//
//   toast->Message = "ROOMS_NO_MAIL"_text;
//   label->text = Format("CARD_TIME_AGO"_text.Localize(), time);
//
// English texts are written only in content/texts/en_us. The build compiles them into the program, which
// uses them until the player's language is loaded, and for keys that this language lacks. The build also
// reports keys that have no English text.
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
    // Shown if the key is empty or has no text. Texts written by the server or by players come in here.
    Text DefaultValue = {};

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

Text EnglishText(const Text& key);  // as compiled into the program; absent if the key has no text

// Tells whether a key has a text. Only the build's check of the screen files sets this function. Then
// CheckTextKey throws a FormatError for a key without a text; in the game it does nothing.
inline Function<bool(const Text& key)> isTextKey;
void CheckTextKey(const Text& key);

// For example "45%", written as usual in the player's language.
Text FormatPercentage(int number);

// Raised when texts have been loaded. Every text on the screen must then be localized again.
struct LocalizationsUpdatedEvent : SingletonEvent<LocalizationsUpdatedEvent> {};

}

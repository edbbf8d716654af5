// Checks the names and e-mail addresses that players enter.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

// The strict check, which requests to sign in apply to themselves. It refuses many real addresses.
bool IsValidEmailAddress(std::string_view address);
// The check for addresses that players type: it only wants an @ and a dot at reasonable places.
bool LooksLikeEmailAddress(std::string_view address);

constexpr int DisplayNameMinLength = 4, DisplayNameMaxLength = 20;  // in UTF-16 units

// A name may have Latin letters without accents, Greek and Cyrillic letters, digits, commas, full stops and
// spaces. It may not contain a bad word, not even with other characters between its letters.
bool IsValidDisplayName(std::string_view name, bool (*isBadWord)(std::string_view word));

// Replaces the characters that a name may not have, or leaves them out: "Jürgen" becomes "Jurgen", or
// "Juergen" if `isGerman`.
std::string PlainName(std::string_view name, bool isGerman = false);

// Whether a name has only Greek and Cyrillic letters, punctuation and the characters of ASCII.
bool IsValidCharSet(std::string_view name);

}

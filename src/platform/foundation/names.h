// Which names and addresses a player may enter.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

// The first is what requests check by themselves. It refuses many real addresses, so what people type is asked the second.
bool IsValidEmailAddress(std::string_view address);
bool LooksLikeEmailAddress(std::string_view address);  // something, an @, and something with a dot within

constexpr int DisplayNameMinLength = 4, DisplayNameMaxLength = 20;

// Latin without accents, Greek or Cyrillic letters, digits, commas, full stops and blanks; no bad word, spaced out or not.
bool IsValidDisplayName(std::string_view name, bool (*isBadWord)(std::string_view word));

// What comes nearest to a name in the characters that names may have: "Jurgen" for "Jürgen", and "Juergen" for Germans.
std::string PlainName(std::string_view name, bool isGerman = false);

// Letters as above, signs of ASCII and punctuation.
bool IsValidCharSet(std::string_view name);

}

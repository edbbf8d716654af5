// The country codes with which phone numbers begin.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct CountryCode {
    std::string_view IsoCode, Name;
    std::string_view PhoneCode;  // without "+"; several codes are separated by commas
};
std::span<const CountryCode> CountryCodes();  // sorted by name

// For example "44" for "en_GB". Returns "" if the locale has no country, or an unknown one.
Text GuessPhoneCode(const Text& locale);

}

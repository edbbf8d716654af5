// Which digits a phone number begins with, by country.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct CountryCode {
    std::string_view IsoCode, Name;
    std::string_view PhoneCode;  // without "+"; several are parted by commas
};
std::span<const CountryCode> CountryCodes();  // by name

Text GuessPhoneCode(const Text& locale);  // "44" for "en_GB"; "" for one without a country that is known

}

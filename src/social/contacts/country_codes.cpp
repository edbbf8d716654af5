/*
 * Holds a fixed table of countries and derives a phone prefix from a locale name. CountryCodes
 * hands out the table itself, while GuessPhoneCode takes the region from the locale, looks it up
 * in the same table by its two-letter code and returns the first phone code of the entry it finds.
 * Both only read constant data, so they can be called in any order. A locale that can't be
 * resolved gives an empty text and no error, so callers have to be ready for that.
 */
#include "social/contacts/country_codes.h"

#include "base/strings.h"

namespace Lexaro {

// New entries belong where their Name sorts, not their IsoCode, since callers of CountryCodes get
// the entries in exactly this order: Switzerland (CH) stands between Sweden (SE) and Syria (SY).
// IsoCode has to be in capitals and unique, as the search compares it exactly and stops at the
// first match. PhoneCode isn't unique: Canada and the United States both have "1", so a phone code
// alone doesn't identify a country.
static constexpr CountryCode countries[] = {
    {"AF", "Afghanistan", "93"}, {"AL", "Albania", "355"}, {"DZ", "Algeria", "213"}, {"AS", "American Samoa", "1-684"}, {"AD", "Andorra", "376"},
    {"AO", "Angola", "244"}, {"AI", "Anguilla", "1-264"}, {"AQ", "Antarctica", "672"}, {"AG", "Antigua and Barbuda", "1-268"},
    {"AR", "Argentina", "54"}, {"AM", "Armenia", "374"}, {"AW", "Aruba", "297"}, {"AU", "Australia", "61"}, {"AT", "Austria", "43"},
    {"AZ", "Azerbaijan", "994"}, {"BS", "Bahamas", "1-242"}, {"BH", "Bahrain", "973"}, {"BD", "Bangladesh", "880"}, {"BB", "Barbados", "1-246"},
    {"BY", "Belarus", "375"}, {"BE", "Belgium", "32"}, {"BZ", "Belize", "501"}, {"BJ", "Benin", "229"}, {"BM", "Bermuda", "1-441"},
    {"BT", "Bhutan", "975"}, {"BO", "Bolivia", "591"}, {"BA", "Bosnia and Herzegovina", "387"}, {"BW", "Botswana", "267"}, {"BR", "Brazil", "55"},
    {"IO", "British Indian Ocean Territory", "246"}, {"VG", "British Virgin Islands", "1-284"}, {"BN", "Brunei", "673"}, {"BG", "Bulgaria", "359"},
    {"BF", "Burkina Faso", "226"}, {"BI", "Burundi", "257"}, {"KH", "Cambodia", "855"}, {"CM", "Cameroon", "237"}, {"CA", "Canada", "1"},
    {"CV", "Cape Verde", "238"}, {"KY", "Cayman Islands", "1-345"}, {"CF", "Central African Republic", "236"}, {"TD", "Chad", "235"},
    {"CL", "Chile", "56"}, {"CN", "China", "86"}, {"CX", "Christmas Island", "61"}, {"CC", "Cocos Islands", "61"}, {"CO", "Colombia", "57"},
    {"KM", "Comoros", "269"}, {"CK", "Cook Islands", "682"}, {"CR", "Costa Rica", "506"}, {"HR", "Croatia", "385"}, {"CU", "Cuba", "53"},
    {"CW", "Curacao", "599"}, {"CY", "Cyprus", "357"}, {"CZ", "Czech Republic", "420"}, {"CD", "Democratic Republic of the Congo", "243"},
    {"DK", "Denmark", "45"}, {"DJ", "Djibouti", "253"}, {"DM", "Dominica", "1-767"}, {"DO", "Dominican Republic", "1-809, 1-829, 1-849"},
    {"TL", "East Timor", "670"}, {"EC", "Ecuador", "593"}, {"EG", "Egypt", "20"}, {"SV", "El Salvador", "503"}, {"GQ", "Equatorial Guinea", "240"},
    {"ER", "Eritrea", "291"}, {"EE", "Estonia", "372"}, {"ET", "Ethiopia", "251"}, {"FK", "Falkland Islands", "500"},
    {"FO", "Faroe Islands", "298"}, {"FJ", "Fiji", "679"}, {"FI", "Finland", "358"}, {"FR", "France", "33"}, {"PF", "French Polynesia", "689"},
    {"GA", "Gabon", "241"}, {"GM", "Gambia", "220"}, {"GE", "Georgia", "995"}, {"DE", "Germany", "49"}, {"GH", "Ghana", "233"},
    {"GI", "Gibraltar", "350"}, {"GR", "Greece", "30"}, {"GL", "Greenland", "299"}, {"GD", "Grenada", "1-473"}, {"GU", "Guam", "1-671"},
    {"GT", "Guatemala", "502"}, {"GG", "Guernsey", "44-1481"}, {"GN", "Guinea", "224"}, {"GW", "Guinea-Bissau", "245"}, {"GY", "Guyana", "592"},
    {"HT", "Haiti", "509"}, {"HN", "Honduras", "504"}, {"HK", "Hong Kong", "852"}, {"HU", "Hungary", "36"}, {"IS", "Iceland", "354"},
    {"IN", "India", "91"}, {"ID", "Indonesia", "62"}, {"IR", "Iran", "98"}, {"IQ", "Iraq", "964"}, {"IE", "Ireland", "353"},
    {"IM", "Isle of Man", "44-1624"}, {"IL", "Israel", "972"}, {"IT", "Italy", "39"}, {"CI", "Ivory Coast", "225"}, {"JM", "Jamaica", "1-876"},
    {"JP", "Japan", "81"}, {"JE", "Jersey", "44-1534"}, {"JO", "Jordan", "962"}, {"KZ", "Kazakhstan", "7"}, {"KE", "Kenya", "254"},
    {"KI", "Kiribati", "686"}, {"XK", "Kosovo", "383"}, {"KW", "Kuwait", "965"}, {"KG", "Kyrgyzstan", "996"}, {"LA", "Laos", "856"},
    {"LV", "Latvia", "371"}, {"LB", "Lebanon", "961"}, {"LS", "Lesotho", "266"}, {"LR", "Liberia", "231"}, {"LY", "Libya", "218"},
    {"LI", "Liechtenstein", "423"}, {"LT", "Lithuania", "370"}, {"LU", "Luxembourg", "352"}, {"MO", "Macau", "853"}, {"MK", "Macedonia", "389"},
    {"MG", "Madagascar", "261"}, {"MW", "Malawi", "265"}, {"MY", "Malaysia", "60"}, {"MV", "Maldives", "960"}, {"ML", "Mali", "223"},
    {"MT", "Malta", "356"}, {"MH", "Marshall Islands", "692"}, {"MR", "Mauritania", "222"}, {"MU", "Mauritius", "230"}, {"YT", "Mayotte", "262"},
    {"MX", "Mexico", "52"}, {"FM", "Micronesia", "691"}, {"MD", "Moldova", "373"}, {"MC", "Monaco", "377"}, {"MN", "Mongolia", "976"},
    {"ME", "Montenegro", "382"}, {"MS", "Montserrat", "1-664"}, {"MA", "Morocco", "212"}, {"MZ", "Mozambique", "258"}, {"MM", "Myanmar", "95"},
    {"NA", "Namibia", "264"}, {"NR", "Nauru", "674"}, {"NP", "Nepal", "977"}, {"NL", "Netherlands", "31"}, {"AN", "Netherlands Antilles", "599"},
    {"NC", "New Caledonia", "687"}, {"NZ", "New Zealand", "64"}, {"NI", "Nicaragua", "505"}, {"NE", "Niger", "227"}, {"NG", "Nigeria", "234"},
    {"NU", "Niue", "683"}, {"KP", "North Korea", "850"}, {"MP", "Northern Mariana Islands", "1-670"}, {"NO", "Norway", "47"},
    {"OM", "Oman", "968"}, {"PK", "Pakistan", "92"}, {"PW", "Palau", "680"}, {"PS", "Palestine", "970"}, {"PA", "Panama", "507"},
    {"PG", "Papua New Guinea", "675"}, {"PY", "Paraguay", "595"}, {"PE", "Peru", "51"}, {"PH", "Philippines", "63"}, {"PN", "Pitcairn", "64"},
    {"PL", "Poland", "48"}, {"PT", "Portugal", "351"}, {"PR", "Puerto Rico", "1-787, 1-939"}, {"QA", "Qatar", "974"},
    {"CG", "Republic of the Congo", "242"}, {"RE", "Reunion", "262"}, {"RO", "Romania", "40"}, {"RU", "Russia", "7"}, {"RW", "Rwanda", "250"},
    {"BL", "Saint Barthelemy", "590"}, {"SH", "Saint Helena", "290"}, {"KN", "Saint Kitts and Nevis", "1-869"}, {"LC", "Saint Lucia", "1-758"},
    {"MF", "Saint Martin", "590"}, {"PM", "Saint Pierre and Miquelon", "508"}, {"VC", "Saint Vincent and the Grenadines", "1-784"},
    {"WS", "Samoa", "685"}, {"SM", "San Marino", "378"}, {"ST", "Sao Tome and Principe", "239"}, {"SA", "Saudi Arabia", "966"},
    {"SN", "Senegal", "221"}, {"RS", "Serbia", "381"}, {"SC", "Seychelles", "248"}, {"SL", "Sierra Leone", "232"}, {"SG", "Singapore", "65"},
    {"SX", "Sint Maarten", "1-721"}, {"SK", "Slovakia", "421"}, {"SI", "Slovenia", "386"}, {"SB", "Solomon Islands", "677"},
    {"SO", "Somalia", "252"}, {"ZA", "South Africa", "27"}, {"KR", "South Korea", "82"}, {"SS", "South Sudan", "211"}, {"ES", "Spain", "34"},
    {"LK", "Sri Lanka", "94"}, {"SD", "Sudan", "249"}, {"SR", "Suriname", "597"}, {"SJ", "Svalbard and Jan Mayen", "47"},
    {"SZ", "Swaziland", "268"}, {"SE", "Sweden", "46"}, {"CH", "Switzerland", "41"}, {"SY", "Syria", "963"}, {"TW", "Taiwan", "886"},
    {"TJ", "Tajikistan", "992"}, {"TZ", "Tanzania", "255"}, {"TH", "Thailand", "66"}, {"TG", "Togo", "228"}, {"TK", "Tokelau", "690"},
    {"TO", "Tonga", "676"}, {"TT", "Trinidad and Tobago", "1-868"}, {"TN", "Tunisia", "216"}, {"TR", "Turkey", "90"},
    {"TM", "Turkmenistan", "993"}, {"TC", "Turks and Caicos Islands", "1 -649"}, {"TV", "Tuvalu", "688"}, {"VI", "U.S. Virgin Islands", "1-340"},
    {"UG", "Uganda", "256"}, {"UA", "Ukraine", "380"}, {"AE", "United Arab Emirates", "971"}, {"GB", "United Kingdom", "44"},
    {"US", "United States", "1"}, {"UY", "Uruguay", "598"}, {"UZ", "Uzbekistan", "998"}, {"VU", "Vanuatu", "678"}, {"VA", "Vatican", "379"},
    {"VE", "Venezuela", "58"}, {"VN", "Vietnam", "84"}, {"WF", "Wallis and Futuna", "681"}, {"EH", "Western Sahara", "212"},
    {"YE", "Yemen", "967"}, {"ZM", "Zambia", "260"}, {"ZW", "Zimbabwe", "263"},
};

// The span refers to the static table and copies nothing. It stays valid for the whole run of the
// program, and so do the string views in its entries, which point to string literals.
std::span<const CountryCode> CountryCodes() { return countries; }

// The result keeps the hyphen of the table: "en_JM" gives "1-876". Code that needs digits only has
// to strip it.
Text GuessPhoneCode(const Text& locale) {
    // Only the underscore separates language and region here. "en-GB" therefore stays in one piece
    // and ends with an empty result, just as a bare "en" does.
    const auto parts = Split(locale.View(), "_");
    // Exactly two parts are required: "zh_Hans_CN" has three, so its region stays empty although
    // it names a country. Cutting to two characters drops a suffix, so "de_AT.UTF-8" gives "AT".
    // The region is only a view, so parts has to live until the search is done.
    const auto region = parts.size() == 2 ? parts[1].View().substr(0, 2) : std::string_view();
    // The comparison is case-sensitive, so "en_gb" finds nothing. An empty region needs no check
    // of its own, since no entry has an empty IsoCode.
    const auto country = std::ranges::find(countries, region, &CountryCode::IsoCode);
    // The end has to be ruled out before country is read, as it points past the table. Where
    // several codes are listed, the text before the first comma wins: "es_DO" finds "1-809, 1-829,
    // 1-849" and gives "1-809". Without a comma, find returns npos and substr takes the whole
    // code, such as "34" for "es_ES".
    return country == std::end(countries) ? Text("") : Text(country->PhoneCode.substr(0, country->PhoneCode.find(',')));
}

}

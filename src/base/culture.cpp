/*
 * Turns numbers, dates, money and letters into text by the rules in a table of cultures, and
 * builds keys for sorting. Culture::Of picks a row by name, SetCurrent publishes a pointer to one,
 * and the formatting methods read the fields of their own object. Numbers and money share one
 * path: Digits holds a value as decimal text, MultiplyByHundred and Round change that text, and
 * ToText and the patterns add separators and signs. Format walks a text with placeholders and
 * hands dates to FormatDate and numbers to FormatNumber. Unknown format letters and malformed
 * placeholders end in a FormatError.
 */
#include "base/culture.h"

#include "base/unicode.h"

namespace Base {

// ---- The cultures ----

namespace {

// Keeps the groups of a number, or a number and its sign, on one line. It takes two bytes in
// UTF-8, so code that inserts or skips a separator has to work with strings and their sizes, not
// with single characters.
constexpr std::string_view NoBreakSpace = "\u00A0";

// The columns are the name; the separators of groups and decimals; the patterns for percentages, money, short
// and long dates, short and long times; the names of months and days; the letters; and dottedI.
const Culture InvariantCulture{
    "", ",", ".", "#%", "¤#", "MM/dd/yyyy", "dddd, dd MMMM yyyy", "HH:mm", "HH:mm:ss", englishDateNames, U""};

// The order matters: Of returns the first row whose language fits, and falls back to row 0, so
// en-US has to stay first. Names need the form "xx-YY", since Of compares 5 or 2 characters. Where
// the date names end in an extra text, such as "1er", it replaces the day 1 in dates: "1er févr.
// 2024".
const Culture Cultures[] = {
    {"en-US", ",", ".", "#%", "¤#", "M/d/yyyy", "dddd, MMMM d, yyyy", "h:mm tt", "h:mm:ss tt",
        englishDateNames, U""},
    {"en-GB", ",", ".", "#%", "¤#", "dd/MM/yyyy", "dd MMMM yyyy", "HH:mm", "HH:mm:ss", englishDateNames, U""},
    {"es-ES", ".", ",", "#\u00A0%", "#\u00A0¤", "dd/MM/yyyy", "dddd, d 'de' MMMM 'de' yyyy", "H:mm",
        "H:mm:ss",
        {{"enero", "febrero", "marzo", "abril", "mayo", "junio", "julio", "agosto", "septiembre", "octubre",
             "noviembre", "diciembre"},
            {"ene", "feb", "mar", "abr", "may", "jun", "jul", "ago", "sept", "oct", "nov", "dic"},
            {"domingo", "lunes", "martes", "miércoles", "jueves", "viernes", "sábado"},
            {"dom", "lun", "mar", "mié", "jue", "vie", "sáb"}},
        U"nñ"},
    {"pt-BR", ".", ",", "#%", "¤\u00A0#", "dd/MM/yyyy", "dddd, d 'de' MMMM 'de' yyyy", "HH:mm", "HH:mm:ss",
        {{"janeiro", "fevereiro", "março", "abril", "maio", "junho", "julho", "agosto", "setembro", "outubro",
             "novembro", "dezembro"},
            {"jan", "fev", "mar", "abr", "mai", "jun", "jul", "ago", "set", "out", "nov", "dez"},
            {"domingo", "segunda-feira", "terça-feira", "quarta-feira", "quinta-feira", "sexta-feira",
                "sábado"},
            {"dom", "seg", "ter", "qua", "qui", "sex", "sáb"}, "1º"},
        U""},
    {"it-IT", ".", ",", "#%", "#\u00A0¤", "dd/MM/yyyy", "dddd d MMMM yyyy", "HH:mm", "HH:mm:ss",
        {{"gennaio", "febbraio", "marzo", "aprile", "maggio", "giugno", "luglio", "agosto", "settembre",
             "ottobre", "novembre", "dicembre"},
            {"gen", "feb", "mar", "apr", "mag", "giu", "lug", "ago", "set", "ott", "nov", "dic"},
            {"domenica", "lunedì", "martedì", "mercoledì", "giovedì", "venerdì", "sabato"},
            {"dom", "lun", "mar", "mer", "gio", "ven", "sab"}},
        U""},
    {"de-DE", ".", ",", "#\u00A0%", "#\u00A0¤", "dd.MM.yyyy", "dddd, d. MMMM yyyy", "HH:mm", "HH:mm:ss",
        {{"Januar", "Februar", "März", "April", "Mai", "Juni", "Juli", "August", "September", "Oktober",
             "November", "Dezember"},
            {"Jan", "Feb", "Mär", "Apr", "Mai", "Jun", "Jul", "Aug", "Sep", "Okt", "Nov", "Dez"},
            {"Sonntag", "Montag", "Dienstag", "Mittwoch", "Donnerstag", "Freitag", "Samstag"},
            {"So", "Mo", "Di", "Mi", "Do", "Fr", "Sa"}},
        U""},
    {"tr-TR", ".", ",", "%#", "¤#", "d.MM.yyyy", "d MMMM yyyy dddd", "HH:mm", "HH:mm:ss",
        {{"Ocak", "Şubat", "Mart", "Nisan", "Mayıs", "Haziran", "Temmuz", "Ağustos", "Eylül", "Ekim", "Kasım",
             "Aralık"},
            {"Oca", "Şub", "Mar", "Nis", "May", "Haz", "Tem", "Ağu", "Eyl", "Eki", "Kas", "Ara"},
            {"Pazar", "Pazartesi", "Salı", "Çarşamba", "Perşembe", "Cuma", "Cumartesi"},
            {"Paz", "Pzt", "Sal", "Çar", "Per", "Cum", "Cmt"}},
        U"cç gğ hı oö sş uü", true},
    {"fr-FR", NoBreakSpace, ",", "#\u00A0%", "#\u00A0¤", "dd/MM/yyyy", "dddd d MMMM yyyy", "HH:mm",
        "HH:mm:ss",
        {{"janvier", "février", "mars", "avril", "mai", "juin", "juillet", "août", "septembre", "octobre",
             "novembre", "décembre"},
            {"janv.", "févr.", "mars", "avr.", "mai", "juin", "juil.", "août", "sept.", "oct.", "nov.",
                "déc."},
            {"dimanche", "lundi", "mardi", "mercredi", "jeudi", "vendredi", "samedi"},
            {"dim.", "lun.", "mar.", "mer.", "jeu.", "ven.", "sam."}, "1er"},
        U""},
    {"nl-NL", ".", ",", "#%", "¤\u00A0#", "dd-MM-yyyy", "dddd d MMMM yyyy", "HH:mm", "HH:mm:ss",
        {{"januari", "februari", "maart", "april", "mei", "juni", "juli", "augustus", "september", "oktober",
             "november", "december"},
            {"jan", "feb", "mrt", "apr", "mei", "jun", "jul", "aug", "sep", "okt", "nov", "dec"},
            {"zondag", "maandag", "dinsdag", "woensdag", "donderdag", "vrijdag", "zaterdag"},
            {"zo", "ma", "di", "wo", "do", "vr", "za"}},
        U""},
    {"sv-SE", NoBreakSpace, ",", "#\u00A0%", "#\u00A0¤", "yyyy-MM-dd", "'den' d MMMM yyyy", "HH:mm",
        "HH:mm:ss",
        {{"januari", "februari", "mars", "april", "maj", "juni", "juli", "augusti", "september", "oktober",
             "november", "december"},
            {"jan", "feb", "mars", "apr", "maj", "juni", "juli", "aug", "sep", "okt", "nov", "dec"},
            {"söndag", "måndag", "tisdag", "onsdag", "torsdag", "fredag", "lördag"},
            {"sön", "mån", "tis", "ons", "tors", "fre", "lör"}},
        U"zåäö"},
};

// Holds a pointer, not a copy. Being atomic, it can be switched while other threads read it; a
// caller that already has a reference from Current goes on with the earlier culture.
std::atomic<const Culture*> currentCulture = &InvariantCulture;

}

const Culture& Culture::Current() {
    return *currentCulture;
}
// Stores the address of the argument, so the culture must outlive its time as the current one. The
// rows that Of and Invariant return are static and fulfil this; a local or temporary Culture would
// not.
void Culture::SetCurrent(const Culture& culture) {
    currentCulture = &culture;
}
const Culture& Culture::Invariant() {
    return InvariantCulture;
}

// "en_gb" finds en-GB in the first pass. "en-AU" fits no row there, and the second pass compares
// "en" alone and returns en-US. Characters after the fifth are ignored, and a name shorter than
// two characters, even the empty one, ends at the fallback, not at the invariant culture.
const Culture& Culture::Of(std::string_view name) {
    // Compares language and country first, then the language alone.
    for (size_t length : {size_t(5), size_t(2)}) {
        for (auto& culture : Cultures) {
            // Ignores case, and accepts "_" for "-".
            auto same = [](char a, char b) {
                // Setting bit 32 turns an ASCII capital into its small letter. The first character
                // comes from the table and the second from the caller, so "_" is accepted in the
                // caller's name only.
                return a == b || (a | 32) == (b | 32) || (a == '-' && b == '_');
            };
            // The size is checked first so that a short name such as "pt" skips the pass for five
            // characters and isn't compared with a cut-off row.
            if (name.size() >= length &&
                std::ranges::equal(culture.name.substr(0, length), name.substr(0, length), same)) {
                return culture;
            }
        }
    }
    return Cultures[0];
}

// ---- Numbers ----

namespace {

// The decimal digits of a number, without its sign.
struct Digits {
    // The sign is kept apart from the digits so that callers can write it before a prefix or a
    // sign of currency, as in "-$1,234.50".
    bool negative = false;
    std::string whole, fraction;

    // Needs a finite number, because "nan" or "inf" would be taken for digits; FormatNumber
    // returns early for those. "-1234.5" becomes negative, "1234" and "5". Without a point, the
    // position is clamped to the size of the text and the fraction stays empty.
    explicit Digits(const Value& number) {
        std::string text;
        if (auto* real = std::get_if<double>(&number.AsVariant())) {
            text = ToPlainText(*real);
        } else if (auto* single = std::get_if<float>(&number.AsVariant())) {
            // A float is written with its own precision. Widened to double first, 0.1f would give
            // 0.10000000149011612 in place of 0.1.
            text = ToPlainText(*single);
        } else if (number.Is<Decimal>() || number.Is<uint64_t>()) {
            // An int64_t can't hold the upper half of the range of uint64_t, and a Decimal may
            // have a fraction, so neither can take the integer path below.
            text = number.ToText().Str();
        } else {
            text = Concat(number.To<int64_t>());
        }
        negative = text.starts_with('-');
        size_t point = std::min(text.find('.'), text.size());
        whole = text.substr(negative, point - negative);
        fraction = text.substr(std::min(point + 1, text.size()));
    }

    // Without a precision, to_chars writes the shortest digits that read back as the same value.
    // Rounding therefore sees 2.675 and gives 2.68, although the binary value lies slightly below
    // 2.675. The fixed notation avoids exponents, which Digits can't split. The longest doubles
    // need 309 digits before the point or about 325 after it, so the buffer is large enough.
    template <class F>
    static std::string ToPlainText(F value) {
        char buffer[400];
        return std::string(
            buffer, std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed).ptr);
    }

    // Moves the point two places in the text, which avoids the errors of a binary multiplication.
    // For 0.456 the fraction grows to "45600", the whole part becomes "045" and then "45", and
    // "600" is left.
    void MultiplyByHundred() {
        fraction.append(2, '0');
        whole += fraction.substr(0, 2);
        fraction.erase(0, 2);
        // Leading zeros would be counted as digits when grouping and padding. At least one digit
        // stays, so 0 remains "0"; FormatByPattern compares with exactly that text.
        whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size() - 1));
    }

    // Rounds the fraction to at most `maxDigits` digits, halves away from zero. Zeros at its end are only
    // kept, or added, up to `minDigits` digits. If all digits are 0, the number isn't negative any more.
    void Round(size_t maxDigits, size_t minDigits) {
        // Has to look at the first dropped digit before the resize below removes it. That digit
        // alone decides, as halves go up.
        bool up = fraction.size() > maxDigits && fraction[maxDigits] >= '5';
        fraction.resize(std::min(maxDigits, fraction.size()));
        // Carries from the last kept digit to the left, across the point, until a digit other than
        // 9 takes the one. For 999.5 without decimals, "999" turns into "000" with the carry still
        // open.
        for (size_t i = whole.size() + fraction.size(); up && i-- > 0;) {
            char& digit = i < whole.size() ? whole[i] : fraction[i - whole.size()];
            up = digit == '9';
            digit = up ? '0' : char(digit + 1);
        }
        // The carry went past the first digit, so the number gets one digit longer: "000" becomes
        // "1000".
        if (up) whole.insert(0, "1");
        while (fraction.size() > minDigits && fraction.back() == '0') fraction.pop_back();
        if (fraction.size() < minDigits) fraction.append(minDigits - fraction.size(), '0');
        if (whole.find_first_not_of('0') == whole.npos && fraction.find_first_not_of('0') == fraction.npos) {
            negative = false;
        }
    }

    std::string ToText(const Culture& culture, bool isGrouped) const {
        std::string text = whole;
        if (isGrouped) {
            // Goes from right to left, so an inserted separator doesn't shift the positions still
            // to come: 1234567 becomes "1234,567", then "1,234,567". The index is signed because
            // the whole part may have fewer than three digits, or none after FormatByPattern has
            // cleared it.
            for (int i = int(whole.size()) - 3; i > 0; i -= 3) text.insert(i, culture.groupSeparator);
        }
        if (!fraction.empty()) text += std::string(culture.decimalSeparator) + fraction;
        return text;
    }
};

// Puts a number and the sign of a currency into a pattern such as "# ¤".
std::string FillPattern(std::string_view pattern, std::string_view sign, std::string_view number) {
    std::string text;
    for (std::string_view rest = pattern; !rest.empty();) {
        char32_t c = TakeCodePoint(rest);
        if (c == '#') {
            text += number;
        } else if (c == U'¤') {
            text += sign;
        } else {
            AppendCodePoint(text, c);
        }
    }
    return text;
}

// Formats by a pattern such as "#,##0.00 GB". Digits for 0 are always written, those for # may be missing.
std::string FormatByPattern(const Culture& culture, Digits digits, std::string_view pattern) {
    // Cuts the pattern into prefix, places and suffix. "0.00 GB" has the places "0.00" and the
    // suffix " GB". The fraction keeps its point, which does no harm because only "#" and "0" are
    // counted.
    size_t start = std::min(pattern.find_first_of("#0"), pattern.size());
    size_t end = std::min(pattern.find_first_not_of("#0,.", start), pattern.size());
    auto places = pattern.substr(start, end - start);
    auto whole = places.substr(0, places.find('.'));
    auto fraction = places.substr(whole.size());
    // Has to come before the rounding, which would otherwise drop digits that the percentage
    // shows. The sign itself stays in the prefix or suffix: 0.5 with "0.0%" gives "50.0%".
    if (pattern.find('%') != pattern.npos) digits.MultiplyByHundred();
    digits.Round(std::ranges::count(fraction, '#') + std::ranges::count(fraction, '0'),
        std::ranges::count(fraction, '0'));
    size_t minWholeDigits = std::ranges::count(whole, '0');
    // A whole part of 0 is written only if the pattern asks for it with a "0": "#,#.##" turns 0
    // into an empty text, while "0.00" turns 0.5 into "0.50".
    if (digits.whole == "0") digits.whole.clear();
    if (digits.whole.size() < minWholeDigits) {
        digits.whole.insert(0, minWholeDigits - digits.whole.size(), '0');
    }
    return Concat(digits.negative ? "-" : "", pattern.substr(0, start),
        digits.ToText(culture, whole.find(',') != whole.npos), pattern.substr(end));
}

}

std::string Culture::FormatNumber(const Value& number, std::string_view format) const {
    bool isReal = number.Is<double>() || number.Is<float>();
    // Without a format, the value's own text is kept with its digits, and just the point is
    // exchanged. Infinity and NaN leave here too, whatever the format, since they have no digits
    // to round.
    if (format.empty() || (isReal && !std::isfinite(number.To<double>()))) {
        auto text = number.ToText().Str();
        if (size_t point = text.find('.'); (isReal || number.Is<Decimal>()) && point != text.npos) {
            text.replace(point, 1, decimalSeparator);
        }
        return text;
    }
    char kind = char(format[0] & ~32);  // in upper case
    auto precision = Base::ParseNumber<uint8_t>(format.substr(1));
    // A letter alone or followed by a number up to 255 is a standard format, so "Q2" reaches the
    // switch and throws. Anything else, such as "#,#.##", is a pattern.
    bool isStandardFormat = kind >= 'A' && kind <= 'Z' && (precision || format.size() == 1);
    const size_t places = precision.value_or(2);  // after the decimal point
    Digits digits(number);
    if (!isStandardFormat) return FormatByPattern(*this, std::move(digits), format);

    std::string text;
    switch (kind) {
        case 'N':
        case 'F':
            digits.Round(places, places);
            text = digits.ToText(*this, kind == 'N');
            break;
        case 'P':
            digits.MultiplyByHundred();
            digits.Round(places, places);
            text = FillPattern(percentPattern, "", digits.ToText(*this, true));
            break;
        case 'D':
            digits.Round(/*maxDigits=*/0, /*minDigits=*/0);
            // The subtraction is done in int, as it is negative when the number has more digits
            // than asked for. The sign isn't counted: -7 with "D3" gives "-007".
            text = std::string(std::max<int>(0, precision.value_or(0) - int(digits.whole.size())), '0') +
                digits.whole;
            break;
        case 'X': {
            char hex[280];  // a precision is at most 255
            // An int keeps its 32 bits, so -1 gives "FFFFFFFF"; widened to 64 bits it would give
            // sixteen digits. The sign is part of these bits, which is why this case returns
            // without the minus added at the end.
            unsigned long long bits =
                number.Is<int>() ? uint32_t(number.As<int>()) : uint64_t(number.To<int64_t>());
            snprintf(hex, sizeof hex, format[0] == 'x' ? "%0*llx" : "%0*llX", precision.value_or(1), bits);
            return hex;
        }
        default: throw FormatError(Concat("\"", format, "\" is no format of a number"));
    }
    return digits.negative ? "-" + text : text;
}

// Rewrites the text with "." as the decimal separator and without groups, then parses that: in
// German, "-1.234,5" becomes "-1234.5". Both separators must not be empty, or the loop would never
// advance.
std::optional<double> Culture::ParseNumber(std::string_view text) const {
    std::string plain;
    while (!text.empty()) {
        if (text.starts_with(decimalSeparator)) {
            plain += '.';
            text.remove_prefix(decimalSeparator.size());
        } else if (text.starts_with(groupSeparator)) {
            // A point in the rewritten text can only stem from the decimal separator, so this
            // rejects groups in the fraction, such as "1.5,0" in English.
            if (plain.find('.') != plain.npos) return std::nullopt;
            text.remove_prefix(groupSeparator.size());
        } else if (text[0] == '.') {
            // A point that is neither separator of this culture is refused. Copied over, it would
            // pass for a decimal point, and French would read "1.5" as a number.
            return std::nullopt;
        } else {
            plain += text[0];
            text.remove_prefix(1);
        }
    }
    return Base::ParseNumber<double>(plain);
}

std::string Culture::FormatMoney(const Decimal& amount, std::string_view currency) const {
    static constexpr std::pair<std::string_view, std::string_view> signs[] = {
        {"USD", "$"},
        {"EUR", "€"},
        {"GBP", "£"},
        {"BRL", "R$"},
        {"TRY", "₺"},
        {"SEK", "kr"},
        {"JPY", "¥"},
    };
    auto found = std::ranges::find(signs, currency, &std::pair<std::string_view, std::string_view>::first);
    std::string sign(found == std::end(signs) ? currency : found->second);
    // A currency without an entry is shown by its code. Patterns other than "¤#" already have a
    // space between sign and number, so a second one isn't added there.
    if (found == std::end(signs) && moneyPattern.starts_with("¤#")) {
        sign += NoBreakSpace;  // "CHF 5", but "$5"
    }
    Digits digits(amount);
    const size_t places = currency == "JPY" ? 0 : 2;
    digits.Round(places, places);
    return (digits.negative ? "-" : "") + FillPattern(moneyPattern, sign, digits.ToText(*this, true));
}

// ---- Dates ----

std::string Culture::FormatDate(DateTime date, std::string_view format) const {
    auto withTime = [&](std::string_view time) {
        return date.Format(shortDate, dateNames) + " " + date.Format(time, dateNames);
    };
    // One character is a named format, and an unknown one throws; longer formats, and an empty
    // one, go to DateTime::Format as patterns.
    if (format.size() != 1) return date.Format(format, dateNames);
    switch (format[0]) {
        case 'd': return date.Format(shortDate, dateNames);
        case 'D': return date.Format(longDate, dateNames);
        case 't': return date.Format(shortTime, dateNames);
        case 'T': return date.Format(longTime, dateNames);
        case 'g': return withTime(shortTime);
        case 'G': return withTime(longTime);
        // Uses neither the patterns nor the names of this culture, so the text is the same in all
        // of them.
        case 'u': return date.Format("yyyy-MM-dd HH:mm:ss") + "Z";
        default: throw FormatError(Concat("\"", format, "\" is no format of a date"));
    }
}

// ---- Letters ----

std::string Culture::ToUpper(std::string_view text) const {
    std::string upper;
    while (!text.empty()) {
        char32_t c = TakeCodePoint(text);
        // The Turkish pair has to be tested before the general mapping, which would turn "i" into
        // "I". The result may be longer in bytes than the input, as "İ" takes two.
        AppendCodePoint(upper, dottedI && c == 'i' ? U'İ' : Base::ToUpper(c));
    }
    return upper;
}
std::string Culture::ToLower(std::string_view text) const {
    std::string lower;
    while (!text.empty()) {
        char32_t c = TakeCodePoint(text);
        AppendCodePoint(lower, dottedI && c == 'I' ? U'ı' : Base::ToLower(c));
    }
    return lower;
}

// Texts are sorted by classes of characters: spaces come first, letters last.
static int SortingRank(CharClass kind) {
    switch (kind) {
        case CharClass::Space: return 1;
        case CharClass::Punctuation: return 2;
        case CharClass::Symbol: return 3;
        case CharClass::Digit:
        case CharClass::Number: return 4;
        default: return 5;
    }
}

// The key has three parts: the letters without accents, four bytes each; the text in lower case; and the
// text itself. A later part only counts if the earlier ones are equal.
std::string Culture::SortKey(std::string_view text) const {
    std::string key;
    std::string lower = ToLower(text);
    auto addLetter = [&](char32_t letter, int place = 0) {
        const int rank = SortingRank(ClassOf(letter));
        // The rank fills the top bits, the letter the 21 bits from bit 3, and the place the lowest
        // three, so a group can hold at most eight letters. "a" (0x61) gives 5 << 25 | 0x308, or
        // 0x0A000308.
        uint32_t weight = uint32_t(rank) << 25 | uint32_t(letter) << 3 | uint32_t(place);
        // Writes the highest byte first, so that comparing the keys byte by byte compares the
        // weights as numbers.
        for (int shift : {24, 16, 8, 0}) key += char(weight >> shift);
    };
    for (std::string_view rest = lower; !rest.empty();) {
        char32_t letter = TakeCodePoint(rest);
        // Combining accents get no weight and thus don't affect the first part of the key. They
        // still count in the later parts.
        if (ClassOf(letter) == CharClass::Mark || ClassOf(letter) == CharClass::Other) continue;
        // A letter with its own place is sorted right after the first letter of its group.
        size_t ownPlace = letter < 0x80 ? letterGroups.npos : letterGroups.find(letter);
        if (ownPlace != letterGroups.npos) {
            // Groups are divided by spaces, so the group starts after the last space before the
            // letter. In "cç gğ hı", the ı is at 7 and its group at 6: it gets the weight of "h"
            // with place 1, between h and i. ASCII letters aren't looked up and get place 0 below.
            size_t first = letterGroups.substr(0, ownPlace).rfind(U' ') + 1;  // npos + 1 is 0
            addLetter(letterGroups[first], int(ownPlace - first));
            continue;
        }
        // Ligatures and ß count as two letters, so "Straße" and "Strasse" tie in the first part. A
        // letter that the culture's groups contain, such as the Turkish ı, has been handled above.
        switch (letter) {
            case U'æ':
                addLetter('a');
                addLetter('e');
                break;
            case U'œ':
                addLetter('o');
                addLetter('e');
                break;
            case U'ß':
                addLetter('s');
                addLetter('s');
                break;
            case U'ø': addLetter('o'); break;
            case U'ł': addLetter('l'); break;
            case U'đ': addLetter('d'); break;
            case U'ı': addLetter('i'); break;
            default: addLetter(WithoutAccent(letter));
        }
    }
    // The first byte of a weight is at least 2, so the zero byte after the letters sorts a text
    // before its own continuations: "Emile" comes after "emil".
    return key + '\0' + lower + '\0' + std::string(text);
}

// ---- Texts with placeholders ----

std::string Culture::Format(std::string_view pattern, std::span<const Value> arguments) const {
    auto fail = [&](std::string_view why) { throw FormatError(Concat("\"", pattern, "\": ", why)); };
    std::string text;
    for (size_t at = 0; at < pattern.size(); ++at) {
        char c = pattern[at];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        // Doubled braces are handled before placeholders. In "{{{0:N0}}}" the first two give "{",
        // the third opens the placeholder, and after its end the last two give "}".
        if (at + 1 < pattern.size() && pattern[at + 1] == c) {
            text += c;
            ++at;
            continue;
        }
        size_t end = pattern.find('}', at);
        if (c == '}' || end == pattern.npos) fail("a brace without its other half");
        auto place = pattern.substr(at + 1, end - at - 1);
        auto number = place.substr(0, place.find(':'));
        // Everything after the first colon is the format, so "{0:HH:mm}" keeps "HH:mm". The
        // position is clamped because a place without a colon has no character to skip.
        auto format = place.substr(std::min(number.size() + 1, place.size()));
        auto index = Base::ParseNumber<uint8_t>(number);
        if (!index) fail("a place without a number");
        if (*index >= arguments.size()) fail(Concat("there are only ", arguments.size(), " arguments"));
        auto& argument = arguments[*index];
        // bool and char16_t are arithmetic types in C++, but are written as text here, like any
        // other argument that is neither a number nor a date. A format given for those is ignored.
        bool isNumber = std::visit(
            []<class T>(const T&) {
                return (std::is_arithmetic_v<T> && !std::same_as<T, bool> && !std::same_as<T, char16_t>) ||
                    std::same_as<T, Decimal>;
            },
            argument.AsVariant());
        if (argument.Is<DateTime>()) {
            text += FormatDate(argument.As<DateTime>(), format.empty() ? "G" : format);
        } else if (isNumber) {
            text += FormatNumber(argument, format);
        } else {
            text += argument.ToText();
        }
        at = end;
    }
    return text;
}

}

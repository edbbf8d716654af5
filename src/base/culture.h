// Formats numbers, dates and money, and sorts texts, as people of a language and country expect it. Texts
// that programs read are written with the invariant culture.
#pragma once
#include "base/value.h"

namespace Base {

struct Culture {
    std::string_view name;            // "pt-BR"; "" for the invariant culture
    std::string_view groupSeparator, decimalSeparator;  // the separators in "1.234,5"
    std::string_view percentPattern,
        moneyPattern;  // "# %", "# ¤": # is the number, ¤ the sign of the currency
    std::string_view shortDate, longDate, shortTime, longTime;
    DateNames dateNames;
    // Letters that have their own place in the alphabet. In each group, they follow the first letter:
    // "nñ" puts the ñ between n and o.
    std::u32string_view letterGroups;
    bool dottedI = false;  // the upper case of "i" is "İ", and the lower case of "I" is "ı"

    // The culture of everything that the player reads. Invariant until a language has been chosen.
    static const Culture& Current();
    static void SetCurrent(const Culture& culture);
    static const Culture& Invariant();
    // Finds a culture by a name such as "pt-BR", "pt_br" or "pt". Returns en-US for unknown languages.
    static const Culture& Of(std::string_view name);

    // Formats are "N2" (1,234.50), "F1" (1234.5), "D3" (007), "X2" (0F), "P0" (50%), or a pattern such
    // as "#,#.##" or "0.0 GB". Without a format, all digits are written, without groups. Halves are
    // rounded away from zero.
    std::string FormatNumber(const Value& number, std::string_view format = "") const;
    std::optional<double> ParseNumber(std::string_view text) const;  // accepts group separators

    // `currency` is the code of three letters. Returns "1,99 €", for example.
    std::string FormatMoney(const Decimal& amount, std::string_view currency) const;

    // Formats are d and D (short and long date), t and T (short and long time), g and G (the short date
    // with one of the times), u ("2024-01-31 23:59:59Z"), or a pattern for DateTime::Format.
    std::string FormatDate(DateTime date, std::string_view format = "G") const;

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;

    // Sorting by these keys gives the order that people expect. Accents and case only count if the texts
    // are the same without them.
    std::string SortKey(std::string_view text) const;
    std::strong_ordering Compare(std::string_view a, std::string_view b) const {
        return SortKey(a) <=> SortKey(b);
    }

    // Replaces {0}, {1:N0} and so on by the arguments. "{{" stands for a brace. Throws FormatError if
    // the pattern is malformed or an argument is missing.
    std::string Format(std::string_view pattern, std::span<const Value> arguments) const;
};

// Formats a text for people, in the current culture: Format("{0:N0} points", score).
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return Culture::Current().Format(pattern, std::array<Value, sizeof...(Args)>{Value(arguments)...});
}
// Formats a text for programs: routes, keys, names of files.
template <class... Args>
std::string FormatInvariant(std::string_view pattern, const Args&... arguments) {
    return Culture::Invariant().Format(pattern, std::array<Value, sizeof...(Args)>{Value(arguments)...});
}

}

// How people of one language read numbers, dates, money and sorted lists. What machines read is written invariantly.
#pragma once
#include "base/value.h"

namespace Base {

struct Culture {
    std::string_view name;  // "pt-BR"; "" for the invariant one
    std::string_view group, decimal;  // "1.234,5"
    std::string_view percent, money;  // "# %", "# ¤": where number and sign stand
    std::string_view shortDate, longDate, shortTime, longTime;
    DateNames names;
    std::u32string_view letters;  // those with a place of their own: "nñ", after the n
    bool dottedI = false;  // upper-case i is İ, and lower-case I is ı

    // The language of everything that a person reads: set when it is chosen. Invariant until then.
    static const Culture& Current();
    static void SetCurrent(const Culture& culture);
    static const Culture& Invariant();
    static const Culture& Of(
        std::string_view name);  // "pt-BR", "pt_br", "pt"; English for a language we do not speak

    // "N2" 1,234.50 · "F1" 1234.5 · "D3" 007 · "X2" 0F · "P0" 50% · or a pattern of # 0 , . and text: "#,#.##", "0.0 GB".
    // Without a format: all digits, no groups. Halves are rounded up, as people do.
    std::string Number(const Value& number, std::string_view format = "") const;
    std::optional<double> ParseNumber(std::string_view text) const;  // groups may stand in it

    // by its three-letter code: "1,99 €"
    std::string Money(const Decimal& amount, std::string_view currency) const;

    // d D (short and long date), t T (short and long time), g G (short date with either), u, or a pattern (DateTime::Format).
    std::string Date(DateTime date, std::string_view format = "G") const;

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;

    // Sorted by these, names stand as people expect: accents and case count only between names that are the same without.
    std::string SortKey(std::string_view text) const;
    std::strong_ordering Compare(std::string_view a, std::string_view b) const {
        return SortKey(a) <=> SortKey(b);
    }

    // Fills in {0}, {1:N0}…; "{{" is a brace. Throws FormatError for a pattern that asks for what is not there.
    std::string Format(std::string_view pattern, std::span<const Value> arguments) const;
};

// For people, in the current culture: Format("{0:N0} points", score).
template <class... Args>
std::string Format(std::string_view pattern, const Args&... arguments) {
    return Culture::Current().Format(pattern, std::array<Value, sizeof...(Args)>{Value(arguments)...});
}
// For machines: routes, keys, names of files.
template <class... Args>
std::string FormatInvariant(std::string_view pattern, const Args&... arguments) {
    return Culture::Invariant().Format(pattern, std::array<Value, sizeof...(Args)>{Value(arguments)...});
}

}

// A UTF-8 text that may be absent. An absent text isn't the same as an empty one.
//
//   Text name;                          // absent: name == nullptr, and name != ""
//   if (name.Empty()) …                 // true for "" as well
//   name.Or("Somebody")                 // "Somebody" if the name is absent; OrIfEmpty replaces "", too
//   Concat(name, " has ", 3, " tiles")
#pragma once
#include "base/exception.h"

namespace Base {

class Text {
public:
    Text() = default;
    Text(std::nullptr_t) {}
    Text(const char* value) : _isPresent(value != nullptr), _value(value ? value : "") {}
    Text(std::string value) : _isPresent(true), _value(std::move(value)) {}
    Text(std::string_view value) : _isPresent(true), _value(value) {}

    bool Null() const { return !_isPresent; }
    bool Empty() const { return _value.empty(); }
    size_t Size() const { return _value.size(); }

    const std::string& Str() const { return _value; }  // "" when absent
    std::string_view View() const { return _value; }
    operator std::string_view() const { return _value; }
    const char* CStr() const { return _value.c_str(); }

    // Return this text, or `other` if this one is absent (Or) or has no characters (OrIfEmpty).
    Text Or(Text other) const { return _isPresent ? *this : other; }
    Text OrIfEmpty(Text other) const { return Empty() ? other : *this; }

    Text& operator+=(std::string_view more) {
        _isPresent = true;
        _value += more;
        return *this;
    }

    // Texts are compared byte by byte. An absent text comes before all others.
    friend bool operator==(const Text&, const Text&) = default;
    friend std::strong_ordering operator<=>(const Text& a, const Text& b) {
        if (auto order = a._isPresent <=> b._isPresent; order != 0) return order;
        return a._value <=> b._value;
    }
    friend bool operator==(const Text& a, std::nullptr_t) { return a.Null(); }
    template <class S>
        requires(std::convertible_to<const S&, std::string_view> && !std::same_as<S, Text> &&
            !std::same_as<S, std::nullptr_t>)
    friend bool operator==(const Text& a, const S& b) {
        return a._isPresent && a._value == std::string_view(b);
    }

    friend std::ostream& operator<<(std::ostream& out, const Text& t) {
        return t._isPresent ? out << t._value : out << "(none)";
    }

private:
    bool _isPresent = false;
    std::string _value;
};

inline Text operator+(const Text& a, std::string_view b) {
    return Text(a.Str() + std::string(b));
}
inline Text operator+(std::string_view a, const Text& b) {
    return Text(std::string(a) + b.Str());
}
inline Text operator+(const Text& a, const Text& b) {
    return Text(a.Str() + b.Str());
}
inline Text operator+(const Text& a, const char* b) {
    return Text(a.Str() + b);
}
inline Text operator+(const char* a, const Text& b) {
    return Text(a + b.Str());
}
inline Text operator+(const Text& a, const std::string& b) {
    return Text(a.Str() + b);
}
inline Text operator+(const std::string& a, const Text& b) {
    return Text(a + b.Str());
}

namespace Detail {
inline void Append(std::string& out, std::string_view s) {
    out += s;
}
inline void Append(std::string& out, char c) {
    out += c;
}
inline void Append(std::string& out, std::same_as<bool> auto b) {
    out += b ? "True" : "False";
}
void Append(std::string& out, double d);  // as NumberText writes it
void Append(std::string& out, float f);
template <std::integral N>
    requires(!std::same_as<N, bool> && !std::same_as<N, char>)
void Append(std::string& out, N n) {
    char digits[24];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, n).ptr);
}
}
// Joins texts, numbers, booleans ("True") and characters, for messages and keys. The result is the same in
// every language.
template <class... Parts>
std::string Concat(const Parts&... parts) {
    std::string out;
    (Detail::Append(out, parts), ...);
    return out;
}

// Raw bytes. In a record they are one value, while a std::vector<uint8_t> is a list of numbers.
class Bytes : public std::vector<uint8_t> {
public:
    using vector::vector;
    Bytes(std::vector<uint8_t> bytes) : vector(std::move(bytes)) {}
};

// A read-only view of the bytes of a text or a container, for parameters.
class ByteView : public std::span<const uint8_t> {
public:
    using span::span;
    template <class S>
        requires std::convertible_to<const S&, std::string_view>
    ByteView(const S& text) : ByteView(std::string_view(text)) {}
    ByteView(std::string_view text) : span(reinterpret_cast<const uint8_t*>(text.data()), text.size()) {}
};

inline std::string_view AsChars(std::span<const uint8_t> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}
inline Bytes AsBytes(std::string_view text) {
    return Bytes(text.begin(), text.end());
}

}

template <>
struct std::hash<Base::Text> {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

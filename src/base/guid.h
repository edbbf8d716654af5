// A 128-bit identifier (GUID). Its bytes are in the order in which they are written as text.
#pragma once
#include "base/text.h"

namespace Base {

class Guid {
public:
    constexpr Guid() = default;  // all zero
    constexpr explicit Guid(const std::array<uint8_t, 16>& bytes) : _bytes(bytes) {}
    static Guid New();
    static std::optional<Guid> Parse(std::string_view text);  // with or without hyphens and braces

    std::string ToString() const;  // 00112233-4455-6677-8899-aabbccddeeff
    std::string Digits() const;    // the 32 digits alone
    const std::array<uint8_t, 16>& Data() const { return _bytes; }
    // The form in which a Guid is stored and sent: the first three groups are little-endian.
    std::array<uint8_t, 16> ToMixedEndian() const;
    static Guid FromMixedEndian(const std::array<uint8_t, 16>& bytes);

    friend constexpr auto operator<=>(const Guid&, const Guid&) = default;

private:
    std::array<uint8_t, 16> _bytes{};
};

inline size_t HashOf(const Guid& g) {
    return std::hash<std::string_view>()({reinterpret_cast<const char*>(g.Data().data()), 16});
}

}

#include "platform/foundation/request_signing.h"

#include "base/encoding.h"
#include "base/hash.h"
#include "base/unicode.h"

// The build may define these two. Each has 40 characters, and is the same for client and server.
#ifndef SIGNING_SECRET
#define SIGNING_SECRET "development-only-shared-signing-secret-1"
#endif
#ifndef DEFAULT_SESSION_TOKEN
#define DEFAULT_SESSION_TOKEN "development-only-default-session-token-1"
#endif

namespace Kindrel {

namespace {

// The secret and the token are masked, so that nobody can find them by looking through the program's file.
constexpr uint8_t Mask = 0x5C;

template <size_t N>
consteval std::array<uint8_t, N - 1> ScrambleText(const char (&text)[N]) {
    static_assert(N == 41);
    std::array<uint8_t, N - 1> bytes;
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = uint8_t(text[i]) ^ Mask;
    return bytes;
}

constexpr auto ScrambledSecret = ScrambleText(SIGNING_SECRET);
constexpr auto ScrambledToken = ScrambleText(DEFAULT_SESSION_TOKEN);

std::string Unscramble(std::span<const uint8_t> scrambled) {
    // It is volatile, because the compiler would put the clear text into the program otherwise.
    volatile uint8_t mask = Mask;
    std::string text;
    for (uint8_t byte : scrambled) text += char(byte ^ mask);
    return text;
}

void AppendHyphenated(std::string& text, ByteView bytes) {
    static constexpr char digits[] = "0123456789ABCDEF";
    text.reserve(text.size() + bytes.size() * 3);
    for (size_t i = 0; i < bytes.size(); ++i) {
        if (i > 0) text += '-';
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
}

}

std::string RequestSigningUtility::BuildMessageString(
    std::string_view method, std::string_view uri, std::string_view query, bool obfuscated, ByteView body) {
    query.remove_prefix(std::min(query.find_first_not_of('?'), query.size()));
    std::string message =
        Concat(ToUpper(method), "\n", uri.starts_with('/') ? "" : "/", uri, "\n", query, "\n");
    if (obfuscated) message += "obfuscated";
    AppendHyphenated(message, body);
    return message;
}

std::string RequestSigningUtility::ComputeSignature(std::string_view signingKey, std::string_view message) {
    return Base64(HmacSha256(ToUpper(signingKey), message));
}

std::string RequestSigningUtility::DeriveSigningKey(
    std::string_view sessionToken, std::string_view sharedSecret) {
    return (sharedSecret.empty() ? Unscramble(ScrambledSecret) : std::string(sharedSecret))
        .append(sessionToken);
}

std::string RequestSigningUtility::GetDefaultSessionToken() {
    return Unscramble(ScrambledToken);
}

}

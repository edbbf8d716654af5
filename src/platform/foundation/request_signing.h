// The signature that every request to the game server carries: the server sees that it came from the client, unaltered.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class RequestSigningUtility {
public:
    // What is signed: method, route, query, whether the body is obfuscated, and the body in hexadecimal.
    static std::string BuildMessageString(std::string_view method, std::string_view uri,
        std::string_view query, bool obfuscated, ByteView body);
    // HMAC-SHA256 in Base64. Upper and lower case of the key are the same.
    static std::string ComputeSignature(std::string_view signingKey, std::string_view message);

    // The built-in secret takes the place of an empty one.
    static std::string DeriveSigningKey(std::string_view sessionToken, std::string_view sharedSecret = {});
    static std::string GetDefaultSessionToken();  // before the player has a session
};

}

// Signs the requests to the game server. The signature proves that the sender knows the token of the session,
// and that the request wasn't changed on its way.
#pragma once
#include "base/text.h"

namespace Kindrel {
using namespace Base;

class RequestSigningUtility {
public:
    // Returns what is signed: method, route, query, whether the body is obfuscated, and the body in hex.
    static std::string BuildMessageString(std::string_view method, std::string_view uri,
        std::string_view query, bool obfuscated, ByteView body);
    // Returns an HMAC-SHA256 in Base64. The case of the key's letters doesn't matter.
    static std::string ComputeSignature(std::string_view signingKey, std::string_view message);

    // If `sharedSecret` is empty, the built-in secret is used.
    static std::string DeriveSigningKey(std::string_view sessionToken, std::string_view sharedSecret = {});
    static std::string GetDefaultSessionToken();  // used until the player has a session
};

}

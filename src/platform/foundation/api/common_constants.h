// Names that client and server agree on: headers, query keys, content types.
#pragma once

namespace Kindrel::CommonConstants {

namespace Api {
constexpr const char* SignatureHeaderKey = "X-Kindrel-Signature";
constexpr const char* SessionTokenHeaderKey = "X-Kindrel-SessionToken";
constexpr const char* SessionTokenUserIdKey = "sessionTokenUserId";
constexpr const char* EncryptedHeaderKey = "X-Kindrel-Encrypted";  // "true": the body is obfuscated
constexpr const char* GuestIdHeaderKey = "X-Kindrel-GuestId";
constexpr const char* GuestUserIdHeaderKey = "X-Kindrel-GuestUserId";
// of an answer: the state of the player's purse, a number
constexpr const char* PurseHeaderKey = "X-Kindrel-Purse";
}

}

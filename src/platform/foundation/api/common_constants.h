// Names of headers and parameters that client and server share.
#pragma once

namespace Kindrel::CommonConstants {

namespace Api {
constexpr const char* SignatureHeaderKey = "X-Kindrel-Signature";
constexpr const char* SessionTokenHeaderKey = "X-Kindrel-SessionToken";
constexpr const char* SessionTokenUserIdKey = "sessionTokenUserId";
constexpr const char* EncryptedHeaderKey = "X-Kindrel-Encrypted";  // "true" if the body is obfuscated
constexpr const char* GuestIdHeaderKey = "X-Kindrel-GuestId";
constexpr const char* GuestUserIdHeaderKey = "X-Kindrel-GuestUserId";
// In answers: a number that stays the same as long as the player's possessions do.
constexpr const char* PurseHeaderKey = "X-Kindrel-Purse";
}

}

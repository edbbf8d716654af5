// Digests of bytes. HexLower and Base64 (encoding.h) turn them into text.
#pragma once
#include "base/text.h"

namespace Base {

Bytes Md5(ByteView data);     // 16 bytes; for file names and checksums, never for secrets
Bytes Sha1(ByteView data);    // 20 bytes; never for secrets, either
Bytes Sha256(ByteView data);  // 32 bytes
Bytes HmacSha256(ByteView key, ByteView data);
// PBKDF2 with HMAC-SHA256, for passwords. 32 bytes; the time grows with the number of rounds.
Bytes SlowDigest(ByteView password, ByteView salt, int rounds);

// Compares secrets in a time that doesn't depend on where they differ.
bool SameSecret(ByteView a, ByteView b);

}

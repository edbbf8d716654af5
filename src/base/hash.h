// Digests. HexLower and Base64 (encoding.h) write them out.
#pragma once
#include "base/text.h"

namespace Base {

Bytes Md5(ByteView data);     // 16 bytes; names and checks of files, never for secrets
Bytes Sha1(ByteView data);    // 20 bytes; likewise
Bytes Sha256(ByteView data);  // 32 bytes
Bytes HmacSha256(ByteView key, ByteView data);

// Compares secrets in a time that does not tell where they differ.
bool SameSecret(ByteView a, ByteView b);

}

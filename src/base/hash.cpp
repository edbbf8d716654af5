/*
 * Computes digests with OpenSSL and returns them as new Bytes. The plain ones share Digest(), and
 * a call that OpenSSL refuses ends in an InvalidOperation instead of a result.
 */
#include "base/hash.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

namespace Base {

static Bytes Digest(const EVP_MD* kind, ByteView data) {
    // The buffer must fit the algorithm, since EVP_Digest isn't told its length: 16 bytes for MD5,
    // 32 for SHA-256.
    Bytes digest(EVP_MD_get_size(kind));
    if (!EVP_Digest(data.data(), data.size(), digest.data(), nullptr, kind, nullptr)) {
        throw InvalidOperation("The digest is not available");
    }
    return digest;
}

Bytes Md5(ByteView data) {
    return Digest(EVP_md5(), data);
}
Bytes Sha1(ByteView data) {
    return Digest(EVP_sha1(), data);
}
Bytes Sha256(ByteView data) {
    return Digest(EVP_sha256(), data);
}

Bytes HmacSha256(ByteView key, ByteView data) {
    Bytes digest(32);
    // HMAC takes the length of the key as an int, so a longer key can't be passed on.
    if (key.size() > size_t(std::numeric_limits<int>::max())) throw InvalidArgument("The key is too long");
    // OpenSSL takes a null key for "the same key as before", so an empty key needs an address, too.
    const void* start = key.empty() ? "" : static_cast<const void*>(key.data());
    if (!HMAC(EVP_sha256(), start, int(key.size()), data.data(), data.size(), digest.data(), nullptr)) {
        throw InvalidOperation("The digest is not available");
    }
    return digest;
}

Bytes SlowDigest(ByteView password, ByteView salt, int rounds) {
    Bytes digest(32);
    if (!PKCS5_PBKDF2_HMAC(AsChars(password).data(), int(password.size()), salt.data(), int(salt.size()),
            rounds, EVP_sha256(), int(digest.size()), digest.data())) {
        throw InvalidOperation("The digest is not available");
    }
    return digest;
}

bool SameSecret(ByteView a, ByteView b) {
    // CRYPTO_memcmp reads a.size() bytes of both, so the sizes must be equal first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}

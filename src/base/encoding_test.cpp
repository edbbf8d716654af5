/*
 * Checks the hash functions against fixed digests, written out with HexLower, and the encodings in
 * both directions, with malformed texts that must be refused.
 */
#include "base/encoding.h"

#include <gtest/gtest.h>

#include "base/hash.h"

using namespace Base;

TEST(Hash, ProducesKnownDigests) {
    EXPECT_EQ(HexLower(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(HexLower(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(HexLower(Sha256("")), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    EXPECT_EQ(HexLower(HmacSha256("Jefe", "what do ya want for nothing?")),
        "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(HexLower(HmacSha256("", Bytes())),
        "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
}

TEST(Encoding, Base64CanBeWrittenAndRead) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", ""},
        {"f", "Zg=="},
        {"fo", "Zm8="},
        {"foo", "Zm9v"},
        {"foobar", "Zm9vYmFy"},
        {"\xFF\xFE\xFD", "//79"},
    };
    for (auto [plain, text] : cases) {
        EXPECT_EQ(Base64(plain), text);
        EXPECT_EQ(FromBase64(text), AsBytes(plain)) << text;
        // Without its padding the text must read the same. If there is no "=", find returns npos
        // and substr gives the whole text.
        EXPECT_EQ(FromBase64(text.substr(0, text.find('='))), AsBytes(plain)) << text;
    }
    EXPECT_EQ(FromBase64("Zm9v\r\n YmFy"), AsBytes("foobar"));
    // "Zh" fails because h stands for 33, whose lowest four bits aren't all 0 and belong to no
    // byte. "Zm-_" uses characters outside the standard alphabet.
    for (auto wrong : {"Z", "Zg=", "Zg===", "Zh", "Zm9v=", "=", "Zg==Zg==", "Zm9v*", "Zm-_"}) {
        EXPECT_EQ(FromBase64(wrong), std::nullopt) << wrong;
    }
}

TEST(Encoding, HexAndUrlsCanBeWrittenAndRead) {
    EXPECT_EQ(HexUpper("\x0A\xFF"), "0AFF");
    EXPECT_EQ(FromHex("0aFf"), AsBytes("\x0A\xFF"));
    for (auto wrong : {"0", "0g", " 0"}) EXPECT_EQ(FromHex(wrong), std::nullopt) << wrong;

    EXPECT_EQ(UrlEscape("a b+ñ/~"), "a%20b%2B%C3%B1%2F~");
    EXPECT_EQ(UrlUnescape("a%20b%2b%C3%B1%2F~"), "a b+ñ/~");
    EXPECT_EQ(UrlUnescape("1+1%", true), "1 1%");
    // Neither "%4%" nor "%zz" is an escape, so just the last one is decoded.
    EXPECT_EQ(UrlUnescape("%4%zz%41"), "%4%zzA");
}

#include "platform/foundation/request_signing.h"

#include <gtest/gtest.h>

using namespace Kindrel;
using Signing = RequestSigningUtility;

TEST(RequestSigning, SignsTheCanonicalText) {
    Bytes body{0x0A, 0xFF};
    auto message = Signing::BuildMessageString("Post", "a/b", "??x=1", /*obfuscated=*/false, body);
    EXPECT_EQ(message, "POST\n/a/b\nx=1\n0A-FF");
    EXPECT_EQ(Signing::BuildMessageString("Get", "/a", "", /*obfuscated=*/true, body),
        "GET\n/a\n\nobfuscated0A-FF");
    EXPECT_EQ(Signing::BuildMessageString("Get", "/a", "?", /*obfuscated=*/false, {}), "GET\n/a\n\n");

    EXPECT_EQ(Signing::ComputeSignature(Signing::DeriveSigningKey("token", "secret"), message),
        "jyow1KhV21CQrCXymi9ZtnINJbtcfuKD28wR5rimfqs=");
}

TEST(RequestSigning, UsesTheBuiltInSecretByDefault) {
    EXPECT_EQ(Signing::GetDefaultSessionToken().size(), 40u);
    EXPECT_EQ(Signing::DeriveSigningKey("token").size(), 45u);
    EXPECT_TRUE(Signing::DeriveSigningKey("token").ends_with("token"));
}

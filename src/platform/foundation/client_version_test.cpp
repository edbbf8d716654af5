/*
 * Checks how versions are read and ordered, and the properties of some named reference types. Each
 * text in the table goes through both TryCreate and the constructor, which must agree.
 */
#include <gtest/gtest.h>

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"

using namespace Kindrel;

TEST(ClientVersion, ReadsUpToThreeNumbers) {
    // A null version marks a text that must be refused, such as one with an empty piece or a
    // number too large for an int.
    struct {
        const char* text;
        const char* version;
    } cases[] = {
        {"5", "5.0.0"},
        {"5.2", "5.2.0"},
        {"5.2.7.9", "5.2.7"},
        {"1..2", nullptr},
        {"1.x", nullptr},
        {"1.99999999999", nullptr},
    };
    for (auto& [text, version] : cases) {
        auto read = ClientVersion::TryCreate(text);
        ASSERT_EQ(bool(read), version != nullptr) << text;
        if (read) {
            EXPECT_EQ(read->ToString(), version);
            EXPECT_EQ(ClientVersion(text), *read);
        } else {
            // The braces matter: as a statement, ClientVersion(text) would declare a variable.
            EXPECT_THROW(ClientVersion{std::string_view(text)}, FormatError);
        }
    }
    // TryCreate refuses an empty text, but the constructor takes it as the default version.
    EXPECT_FALSE(ClientVersion::TryCreate(""));
    EXPECT_EQ(ClientVersion(""), ClientVersion());
    EXPECT_GT(ClientVersion(1, 10), ClientVersion(1, 9, 9));
}

TEST(ReferenceType, NamedValuesHaveTheirProperties) {
    EXPECT_EQ(ReferenceType::TournamentSeason->LegacyValue, 20);
    EXPECT_EQ(ReferenceType::RewardedVideoPlacement->LegacyValue, std::nullopt);
    EXPECT_EQ(ReferenceType::SitAndGo->QuellonReferenceType, "fast_play");
    EXPECT_EQ(ReferenceType::Unknown->InternalValue, "Unknown");
    EXPECT_EQ(ReferenceType::Unknown->QuellonReferenceType, nullptr);
}

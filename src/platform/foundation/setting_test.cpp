#include <gtest/gtest.h>

#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/testing.h"

using namespace Kindrel;

static const Setting<int> number{"number", 7};
static const Setting<int64_t> large{"large"};
static const Setting<bool> isOn{"on"};
static const Setting<float> seconds{"seconds", 0.5f};
static const Setting<Text> name{"name", "nobody"};
static const Setting<std::vector<int>> list{"list", [] { return std::vector{1}; }};
static const Setting<ClientVersion> version{"{}-version", [] { return ClientVersion(1, 40); }};

TEST(Settings, AreReadAsTheirDeclaredTypes) {
    EXPECT_EQ(number(), 7);  // the default, because there are no settings yet
    const auto given = Testing::GiveSettings({{"number", "12"}, {"large", "9007199254740993"}, {"on", "true"},
        {"seconds", "2"}, {"name", "true"}, {"list", "[2, 3]"}, {"chat-version", " '1.80.0' "}});

    EXPECT_EQ(number(), 12);
    EXPECT_EQ(large(), 9007199254740993);
    EXPECT_TRUE(isOn());
    EXPECT_EQ(seconds(), 2);
    EXPECT_EQ(name(), "true");
    EXPECT_EQ(list(), (std::vector{2, 3}));
    EXPECT_EQ(version("chat"), ClientVersion(1, 80));
    EXPECT_EQ(version("rooms"), ClientVersion(1, 40));
    EXPECT_EQ(version.Or(ClientVersion(2, 0), "rooms"), ClientVersion(2, 0));

    given->values = {{"name", ""}};
    EXPECT_EQ(name(), "nobody");
    EXPECT_EQ(list(), std::vector{1});
}

TEST(Settings, UnreadableValuesAreLoggedAndReplacedByDefaults) {
    Testing::GiveSettings({{"number", "12.5"}, {"on", "yes"}, {"list", "{"}, {"chat-version", "new"}});
    const Testing::HeardLog log;
    EXPECT_EQ(number(), 7);
    EXPECT_FALSE(isOn());
    EXPECT_EQ(list(), std::vector{1});
    EXPECT_EQ(version("chat"), ClientVersion(1, 40));
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 4);
}

TEST(Settings, TheBuildFindsMisspeltMembersThatTheGameIgnores) {
    static const Setting<Ref<Error>> failure{"failure"};
    const auto given = Testing::GiveSettings({{"failure", R"({"StatusCode": 404, "Mesage": "gone"})"}});

    EXPECT_EQ(failure()->StatusCode, 404);
    EXPECT_THROW(failure.CheckText(failure.FindText()), FormatError);
}

TEST(Settings, ASettingWithAPlaceholderCoversItsKeys) {
    EXPECT_TRUE(version.Covers("chat-version"));
    EXPECT_TRUE(number.Covers("number"));

    EXPECT_FALSE(version.Covers("-version"));
    EXPECT_FALSE(version.Covers("chat-versions"));
    EXPECT_FALSE(number.Covers("numbers"));

    static const Setting<int> delay{"delay-{bots|humans}-v2"};
    EXPECT_TRUE(delay.Covers("delay-humans-v2"));
    EXPECT_FALSE(delay.Covers("delay-human-v2"));
}

/*
 * Plays the game's part by keeping each token callback and answering later, so that the order of
 * logins and tokens can be tested. Also checks the page data, addresses and language codes.
 */
#include "spare/outside_help_desk.h"

#include <gtest/gtest.h>

using namespace Corvane;

TEST(OutsideHelpDesk, SignsInWithTheLatestToken) {
    std::string calls;
    auto signIn = [&](auto& player) {
        calls += Concat("in: ", player.Id, ' ', player.Name, ' ', player.Token, '\n');
    };
    HelpSignIn desk(/*needsToken=*/true, signIn, [&] { calls += "out\n"; });
    desk.Login("p1");
    EXPECT_FALSE(desk.SignedIn());

    // The player has been waiting for a token, so the desk asks for one at once.
    std::vector<std::function<void(const Text&)>> tokenRequests;
    desk.SetTokenSource([&](auto&, auto done) { tokenRequests.push_back(done); });
    desk.Login("p2");
    // Request 0 was made for p1, whom p2 has replaced, so its token signs nobody in.
    tokenRequests.at(0)("old");
    EXPECT_EQ(calls, "");
    EXPECT_THROW(tokenRequests.at(1)(""), InvalidArgument);
    desk.Logout();
    // Neither the empty token nor Logout ended the waiting login, so the same callback still
    // works.
    tokenRequests.at(1)("t");
    EXPECT_EQ(calls, "in: p2  t\n");
    // The new name means signing out and asking for a third token, while the ID p2 is kept.
    desk.AddUserInfo("Ann", "");
    tokenRequests.at(2)("u");
    EXPECT_EQ(calls, "in: p2  t\nout\nin: p2 Ann u\n");
}

TEST(OutsideHelpDesk, GetsOnlyTheTagsAndFieldsThatAreSet) {
    HelpPageData data;
    EXPECT_TRUE(data.ToConfig().Empty());
    data.Tags.Add("vip");
    data.Fields.Set("level", {"number", "12"});
    const Value config = data.ToConfig();
    EXPECT_EQ(config,
        Value(Value::Map{{"cifs", Value::Map{{"level", Value::Map{{"type", "number"}, {"value", "12"}}}}},
            {"tags", Value::List{"vip"}}}));
    EXPECT_EQ(HelpAddress("https://desk", "de", "words", "faq/17"), "https://desk/hc/de/words/faq/17");
    EXPECT_TRUE(HelpSpeaks("iw"));
    EXPECT_FALSE(HelpSpeaks("he"));
}

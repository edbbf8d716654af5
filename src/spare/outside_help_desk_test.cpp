#include "spare/outside_help_desk.h"

using namespace Corvane;

TEST(OutsideHelpDesk, SignsInWithTheLatestToken) {
    std::string heard;
    auto signIn = [&](auto& player) { heard += Concat("+", player.Id, player.Name, player.Token, " "); };
    HelpSignIn desk(/*needsToken=*/true, signIn, [&] { heard += "- "; });
    desk.Login("p1");
    EXPECT_FALSE(desk.SignedIn());

    // The player has been waiting for a token, so the desk asks for one at once.
    std::vector<std::function<void(const Text&)>> asked;
    desk.SetTokenSource([&](auto&, auto done) { asked.push_back(done); });
    desk.Login("p2");
    asked.at(0)("old");
    EXPECT_EQ(heard, "");
    EXPECT_THROW(asked.at(1)(""), InvalidArgument);
    desk.Logout();
    asked.at(1)("t");
    EXPECT_EQ(heard, "+p2t ");
    desk.AddUserInfo("Ann", "");
    asked.at(2)("u");
    EXPECT_EQ(heard, "+p2t - +p2Annu ");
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

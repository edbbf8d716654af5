/*
 * Checks the mapping of game filters without a running game, and the headings and the portrait
 * strip inside one. The views are read through an Observer by the names of their fields.
 */
#include "spare/player_list_parts.h"

#include <gtest/gtest.h>

#include "app/startup/testing.h"
#include "framework/mvvm/observer.h"

using namespace Lexaro;

TEST(PlayerListParts, EachGameFilterMapsToItsModeTypeAndStyle) {
    using Games = GameModeDropdownOptionProperties;
    EXPECT_FALSE(Games(Games::Option::ALL).Mode);
    EXPECT_EQ(Games(Games::Option::CLASSIC).Style, GameStyle::NON_TOURNAMENT_STYLE);
    const Games rush(Games::Option::RUSH);
    EXPECT_EQ(rush.Mode, Lexaro::GameMode::SIT_N_GO);
    EXPECT_EQ(rush.Type, GameType::LEXARO);
    // RUSH sets no style, so the default remains.
    EXPECT_EQ(rush.Style, GameStyle::ALL);
}

struct PlayerListHeadings : testing::Test, RunningGame {};

TEST_F(PlayerListHeadings, StandAboveTheirPlayersAndShowTheFriendReward) {
    Start();
    auto rows = HeadingsOfFavorites("Gems", 50);
    rows.push_back(Make<SocialPlayerModel>(Make<LexaroPlayerModel>(7, "Ann")));
    std::ranges::sort(rows, [](auto& one, auto& other) { return one->CompareTo(*other) < 0; });
    ASSERT_EQ(rows[1]->Template, SocialPlayerModel::Templates::FRIEND);

    auto& heading = AwaitNode("Lobby").Add<SocialPlayerHeaderVM>();
    // After sorting, the player stands at 1 and the heading with the reward at 2.
    heading.Bind(rows[2]);
    EXPECT_EQ(Observer(&heading, "_rewardString").GetValue<Text>(), "50 Gems");
}

struct StripOfFaces : testing::Test, RunningGame {};

TEST_F(StripOfFaces, ShowsANewPlayerEveryFewSeconds) {
    REGISTER_PARTS(GuillotineVM);
    UseNarrowWindow();  // a wide one has room for all players
    Start();
    auto& strip = AwaitNode("Lobby").Add<GuillotineVM>();
    Observer players(&strip, "_players");
    int arrivals = 0;
    players.BindList([&](const ObservableListArgs<>& change) {
        // Each change also removes a portrait, so just the insertions are counted.
        if (change.action == ObservableActionType::INSERT) ++arrivals;
    });
    WaitUntil([&] { return Observer(&strip, "_playersAny").GetValue<bool>(); });
    // The first fill is set aside, so that `arrivals` then counts replacements alone.
    const int firstPlayers = std::exchange(arrivals, 0);
    EXPECT_GT(firstPlayers, 0);
    Wait(5);
    // At one change every 2 seconds, 5 seconds bring changes at about 2 and 4.
    EXPECT_EQ(arrivals, 2);
}

/*
 * Runs one sequence from before Enable to Disable. The callbacks append to `calls`, so one
 * comparison shows which commands ran and how their words were converted.
 */
#include "framework/mvvm/game_console.h"

#include <gtest/gtest.h>

using namespace Harbix;

TEST(GameConsole, ParsesCommandsWithTypedArguments) {
    // Without a console the connection is empty, and Enable doesn't make up for it: "early" still
    // fails below.
    EXPECT_FALSE(GameConsole::AddCallback("early", [] {}, ""));
    GameConsole::Enable();
    std::vector<std::string> calls;
    auto give = GameConsole::AddCallback(
        "Give-Coins", [&](int coins, bool quietly, Text to) { calls.push_back(Concat(coins, quietly, to)); },
        "");
    auto say = GameConsole::AddCallback(
        "say", [&](GameConsole::Words words) { calls.push_back(words.back().Str()); }, "",
        GameConsole::CaseSensitive::YES);
    auto me = GameConsole::AddOverride("me", [] { return Text("7"); }, "");

    EXPECT_TRUE(GameConsole::Parse("  give-COINS 5  TRUE me"));
    EXPECT_TRUE(GameConsole::Parse("say Hello World"));
    for (const char* wrong :
        {"give-coins 5", "give-coins five true me", "give-coins 5 maybe me", "early", ""}) {
        EXPECT_FALSE(GameConsole::Parse(wrong)) << wrong;
    }
    EXPECT_EQ(calls, (std::vector<std::string>{"5True7", "World"}));

    // A failed command is kept in the history too, but the empty line after it is not.
    EXPECT_EQ(GameConsole::GetPreviousCommand(), "early");

    // Dropping the connection removes the command.
    give = {};
    EXPECT_FALSE(GameConsole::Parse("give-coins 5 true me"));
    GameConsole::Disable();
}

/*
 * Plays a match until the player levels up, then checks that the level can be collected in the
 * lobby and that client and server agree on the totals. Both tests share EarnLevel and differ in
 * when the stars are paid, and so in whether the match has to be given up first.
 */
#include <gtest/gtest.h>

#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/game_lists.h"

using namespace Lexaro;

// Plays words until the player reaches level 2. The server counts their points as stars at the end of the
// match, or after each word.
static void EarnLevel(bool atTheEnd) {
    RunningMatch match;
    match.settings["match-prizes-at-its-end"] = atTheEnd ? "true" : "false";
    match.StartMatch();
    auto self = Service<ILexaroProfileService>()->Self();
    auto score = [&] { return match.Board().Rules().Game->Player(self->UserId)->Score; };
    // Eight turns, 0 to 7, have to be enough for level 2, or the test fails instead of playing on.
    for (int turn = 0; score() < Service<ILevelUpService>()->GetMinMaxXP(2).Min; ++turn) {
        ASSERT_LT(turn, 8);
        match.AwaitTurn();
        ASSERT_TRUE(match.LayWord());
        match.Tap("Play");
        match.AwaitState(BoardManagerStates::TILES_ANIMATE);
    }

    match.AwaitTurn();
    // If the stars are paid at the end, Xp is still 0 here, although the score is already high
    // enough.
    EXPECT_EQ(self->Xp, atTheEnd ? 0 : score());
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    if (atTheEnd) match.GiveUp();

    match.WaitUntil([&] { return self->Level == 2; });
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    match.Tap("Collect");
    match.Wait(0.6);

    // The server has counted the same.
    const auto counted = std::tuple(self->Xp, self->Coins, self->Gems);
    // The refresh replaces the client's own count, so a difference would show up below.
    Service<ILexaroProfileService>()->RefreshInventory();
    match.Wait(0.3);
    EXPECT_EQ(std::tuple(self->Xp, self->Coins, self->Gems), counted);
    EXPECT_EQ(self->Coins, 1100);
    match.AwaitPopup("unlockedadventures");
}

TEST(LevelUp, IsEarnedAtAMatchsEndAndShownInTheLobby) {
    EarnLevel(/*atTheEnd=*/true);
}

TEST(LevelUp, IsEarnedDuringAMatchIfEachWordPaysAtOnce) {
    EarnLevel(/*atTheEnd=*/false);
}

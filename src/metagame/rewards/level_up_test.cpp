#include <gtest/gtest.h>

#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/profile_service.h"

using namespace Lexaro;

TEST(LevelUp, IsEarnedByPlayingAndToldInTheLobby) {
    RunningMatch match;
    match.Open();
    auto self = Service<ILexaroProfileService>()->Self();
    for (int turn = 0; self->Level < 2; ++turn) {
        ASSERT_LT(turn, 8);
        match.AwaitTurn();
        ASSERT_TRUE(match.LayWord());
        match.Tap("Play");
        match.AwaitState(BoardManagerStates::TILES_ANIMATE);
    }
    match.AwaitTurn();
    EXPECT_FALSE(Service<IPopupsService>()->IsPopupOpen());
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    match.Await("Collect");
    match.Wait(0.8);
    match.Shot("level-up");
    match.Tap("Collect");
    match.Wait(0.6);
    match.Shot("level-up-flying");

    // The server has counted the same.
    const auto counted = std::tuple(self->Xp, self->Coins, self->Gems);
    Service<ILexaroProfileService>()->RefreshInventory();
    match.Wait(0.3);
    EXPECT_EQ(std::tuple(self->Xp, self->Coins, self->Gems), counted);
    EXPECT_EQ(self->Coins, 1100);
}

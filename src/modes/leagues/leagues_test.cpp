/*
 * Checks the weekly league in two ways. One test builds a league model by hand and compares the
 * rows it yields with short strings; the others run the client through a shared fixture that
 * unlocks leagues and then drives it with console commands, taps and jumps in time. A week is
 * ended by leaving the home page, skipping days and opening a page again, which lets the rollover
 * run. Answers arrive later than the taps that cause them, so steps wait for a model value or a
 * node before the next one.
 */
#include <gmock/gmock.h>

#include "engine/hand.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "match/board/testing.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/api/records/progression.h"
#include "metagame/api/records/vanity.h"
#include "metagame/collections/requests.h"
#include "modes/api/records/leagues.h"
#include "modes/leagues/leagues_service.h"
#include "platform/foundation/api/records/inventory.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

struct Leagues : testing::Test, RunningMatch {
    Service<IPopupsService> popups;
    Service<LeaguesService> leagues;
    Service<ILexaroProfileService> profile;
    Service<INavigationService> navigation;

    // Undoes Join in reverse order: the console is enabled before the client starts and disabled
    // only after it has quit, so its state does not leak into the next test.
    ~Leagues() override {
        Quit();
        GameConsole::Disable();
    }

    // Starts the client, and brings the player to the level that unlocks leagues.
    void Join() {
        settings["developer-commands-enabled"] = "true";
        GameConsole::Enable();
        Start();
        // Seeing LOCKED first proves that the player starts below the required level, so the later
        // ONGOING is the effect of the level-up.
        WaitUntil([&] { return leagues->State() == LeagueState::LOCKED; });
        EarnStarsFor(FeatureLocks::LEAGUES);
        Service<ILevelUpService>()->ShowLevelup(nullptr);
        WaitUntil([&] { return leagues->State() == LeagueState::ONGOING; });
        Tap("Collect");  // the new level
        Tap("Card/Close");  // what it has unlocked
    }
    // Waits until the number of popups has dropped, so that two calls in a row close two popups
    // instead of pressing Back twice on the same one.
    void CloseTopPopup() {
        const int before = popups->PopupCount();
        Hand::Press(Key::Back);
        WaitUntil([&] { return popups->PopupCount() < before; });
    }
    // Collects what is shown until this node can be seen.
    void CollectRewardsUntil(std::string_view node) {
        // The taps are part of the polled condition, so the number and order of the reward pages
        // need not be known.
        WaitUntil([&] {
            for (const char* button : {"Collect", "Skip", "Done"}) TryTap(button);
            return IsShown(node);
        });
    }
    // Asks the service anew on each call, so a polled condition follows the current league even
    // when another model takes its place.
    const LeagueModel& League() { return *leagues->CurrentLeague(); }
    // The player is promoted to the second tier. A developer hides the popup about it.
    void WinSilently() {
        // The command is a switch: sent here it hides the outcome, and the same command at the end
        // restores it. An odd number of calls would leave later rollovers silent.
        GameConsole::Parse("leagues-force-silent-rollover");
        GameConsole::Parse("leagues-debug-grant 500");
        // Equality holds only if the week began with no trophies, which is a precondition of this
        // helper.
        WaitUntil([&] { return League().Status.Trophies() == 500; });
        Tap("ArenasTab");
        // Seven days pass one weekly end, whatever the day on which the test starts.
        Skip(TimeSpan::FromDays(7));
        Tap("HomeTab");
        // Tier ids count from 0, so 1 is the second tier. The player must therefore be in the
        // lowest tier when the helper is called.
        WaitUntil([&] { return League().Tier->TierId == 1; });
        GameConsole::Parse("leagues-force-silent-rollover");  // from now on, the end is shown again
    }
};

}

// Each row of the table is written as a character: p, s or d for the zone of a player (promotion, safety or
// demotion), and # for a mark between two zones. A capital letter is the row of the player.
TEST(LeagueTable, ShowsAtLeastHalfTheSeatsAndAlwaysThePlayer) {
    auto self = Make<LexaroPlayerModel>(1, "Me");
    // In the second case only one of 8 seats is ranked, so 4 rows are shown and the demotion zone
    // is left out. In the third the player has no rank and is added after a mark, as D. In the
    // last no seat is safe, so the two marks stand side by side.
    for (auto [seats, promotions, demotions, rankedCount, ownRank, expected] : {
             std::tuple{8, 2, 2, 8, 3, "pp#Ssss#dd"},
             {8, 2, 2, 1, 1, "Pp#ss"},
             {8, 2, 2, 2, 0, "pp#ss#D"},
             {13, 0, 0, 0, 0, "ssssssS"},
             {4, 2, 2, 4, 4, "pp##dD"},
         }) {
        auto rules = Make<LexaroLeagueTierDto>();
        rules->TotalPlayers = seats;
        rules->Promotions = promotions;
        rules->Demotions = demotions;
        LeagueModel league;
        league.Tier = Make<LeaguesTierModel>(/*tierId=*/1, /*isTopTier=*/false, rules, LeagueTierTheme());
        league.Status.Dto = Make<LeagueProgressionDto>();
        // An own rank of 0 stands for a player without trophies, who is then missing from the
        // ranked players too.
        league.Status.Dto->Points = ownRank ? 5 : 0;
        for (int rank = 1; rank <= rankedCount; ++rank) {
            // Players are added in rank order with equal scores, so only their position decides
            // the zone. The others get ids from 101 up, which never collide with the player's id
            // 1.
            league.Players.push_back({rank == ownRank ? self : Make<LexaroPlayerModel>(100 + rank, ""), 5});
        }
        std::string table;
        for (auto& row : league.Rows(self)) {
            // The row type picks the string and the zone picks the letter, so the order of both
            // enums matters. Type 1 with zone 1 gives S, the player's own row in safety; type 0
            // gives # whatever the zone.
            table += std::array{"####", "PSDT", "psdt"}[size_t(row->Type)][size_t(row->Zone)];
        }
        EXPECT_EQ(table, expected);
    }
}

TEST_F(Leagues, TheLeagueShowsTheRankAndExplainsItsBonus) {
    Join();
    GameConsole::Parse("leagues-debug-grant 12");
    WaitUntil([&] { return League().Status.Trophies() == 12; });
    const int rank = League().Status.LeaderboardPosition().value();
    Tap("ArenasTab");
    leagues->OpenLeague();
    EXPECT_THAT(TextOf(AwaitNode("Rows/You").name.View()), HasSubstr(Concat(rank, " | ")));
    Wait(0.6);  // the picture ignores earlier taps
    Tap("You/Seat/Avatar/Touch");
    AwaitPopup("ScorePopupContent");
    CloseTopPopup();
    Tap("Tiers");

    // With the keyboard, Enter opens the explanation of the bonus, and closes it again.
    WaitUntil([] {
        // Tab is pressed on each poll until the focus reaches the bonus, so the test does not
        // depend on how many controls come before it.
        Hand::Press(Key::Tab);
        return IsShown("Bonus/TabFrame");
    });
    for (bool isExplained : {true, false}) {
        Hand::Press(Key::Enter);
        // A fixed wait, because the second round expects the bubble to be gone, and a check made
        // at once could still see it closing.
        Wait(0.5);
        EXPECT_EQ(IsShown("TooltipHeaderText/Bubble/Body"), isExplained);
    }
    CloseTopPopup();
    CloseTopPopup();
}

TEST_F(Leagues, WinnersArePromotedAndGetTheirPrizes) {
    Join();
    GameConsole::Parse("leagues-debug-grant 12");
    WaitUntil([&] { return League().Status.Trophies() == 12; });
    const int bestScore = League().Players.at(0).Score;
    Skip(TimeSpan::FromDays(3));
    // The opponents win trophies meanwhile, and the league's card knows it.
    Tap("ArenasTab");
    WaitUntil([&] { return League().Players.at(0).Score > bestScore; });
    GameConsole::Parse("leagues-debug-grant 500");
    WaitUntil([&] { return League().Status.LeaderboardPosition() == 1; });
    // With 512 trophies the player now holds index 0, so index 1 is the best opponent, who must
    // have gained since the first reading.
    EXPECT_GT(League().Players.at(1).Score, bestScore);

    const int gems = profile->GetInventory("Gems");
    Tap("ArenasTab");
    // Together with the three days skipped above this makes five, which is enough to end the week
    // here.
    Skip(TimeSpan::FromDays(2));
    Tap("HomeTab");
    AwaitNode("EndLeague/Table");
    Tap("EndLeague/Continue");
    AwaitNode("Prize/Bonus");
    EXPECT_EQ(TextOf("Prize/Bonus"), "incl. +5% from your league")
        << "The bonus is that of the league to which the player is promoted";
    CollectRewardsUntil("EndLeague/Summary");
    EXPECT_THAT(TextOf("EndLeague/Summary"), HasSubstr("Promoted"));
    Tap("EndLeague/Continue");
    // The new week becomes current only after the outcome has been closed, so the checks below
    // must wait for the popup to go and the trophies to be reset.
    WaitUntil([&] { return !IsShown("EndLeague") && profile->GetInventory("LexaroTrophies") == 0; });

    EXPECT_EQ(leagues->State(), LeagueState::ONGOING);
    EXPECT_EQ(League().Tier->TierId, 1);
    // The tier is kept both in the league and in the player's profile, and a promotion has to
    // reach both.
    EXPECT_EQ(profile->Self()->LeagueTierId, 1);
    EXPECT_GT(profile->GetInventory("Gems"), gems);
    EXPECT_EQ(profile->GetInventory("AvatarFrame.Leagues"), 1);
    EXPECT_FALSE(Service<IRewardService>()->RewardHeaderModel()->IsEnabled)
        << "The home page has its own counters, so the header must be hidden";
    Tap("ArenasTab");
    // IsShown comes first so that the text is read only once the node exists.
    WaitUntil([] { return IsShown("Standing") && TextOf("Standing") == "Without trophies you go down"; });
    leagues->OpenLeague();
    AwaitText("Perks/Bonus", "+5%");
}

TEST_F(Leagues, TheSecondTierAddsPrizesToChestsAndMatches) {
    Join();
    WinSilently();
    Give("PrizeBox.Wood", 1);
    // The reward has to name a concrete box, so its id is fetched from the server after the box
    // has been given.
    const auto chests = SendRequest(Api::ListPrizeBoxes());
    WaitUntil([&] { return chests.Ready(); });
    Service<IPrizeBoxService>()->Show("Test",
        HarbixRewardModel::Parse("PrizeBox.Wood", 1, {chests.Result()->Data->PrizeBoxes.at(0)->Id}), nullptr);
    WaitUntil([] { return IsShown("Prize/LeagueCard"); });
    CollectPrizes();

    popups->DestroyAllPopups();
    navigation->Navigate(NavigationViews::POPUP_PROFILE);
    AwaitNode("Figures/Figure");
    EXPECT_THAT(TextOf("Scroll"), HasSubstr("Highest league · "));

    popups->DestroyAllPopups();
    ControlServer("seed=7");
    EnterGame(CreateGame()->GameId);
    AwaitTurn();
    PlayAWord();
    GiveUp();
    WaitUntil([&] { return profile->GetInventory("Bonuses.League.Stars") > 0; });
    const int bonus = profile->GetInventory("Bonuses.League.Stars");
    profile->RefreshInventory();
    // A fixed wait, because the expected value is already there before the refresh: polling for
    // equality would succeed at once and prove nothing.
    Wait(1);
    EXPECT_EQ(profile->GetInventory("Bonuses.League.Stars"), bonus);  // paid by the server, too
}

TEST_F(Leagues, AbsentPlayersAreRelegated) {
    Join();
    WinSilently();
    Skip(TimeSpan::FromDays(21));
    navigation->Navigate(NavigationViews::LOBBY_EVENTS);
    // The summary appears without a tap on Continue, whereas the tests with trophies pass through
    // the table first.
    AwaitNode("EndLeague/Summary");
    EXPECT_EQ(League().Tier->TierId, 0);
    Tap("EndLeague/Continue");

    // The relegation above has put the player back into the lowest tier, as this helper requires.
    WinSilently();
    Skip(TimeSpan::FromDays(120));
    Tap("EventsTab");
    // The tier is awaited first, so the popup check runs after the rollover has been applied and
    // not before it.
    WaitUntil([&] { return League().Tier->TierId == 0; });
    EXPECT_FALSE(popups->IsPopupOpen())
        << "A player who comes back after months must not be greeted with a relegation";
}

TEST_F(Leagues, ACoinPrizeIsShownWithoutItsOwnPage) {
    Join();
    GameConsole::Parse("leagues-debug-fill-leaderboard 9 50 60");
    GameConsole::Parse("leagues-debug-grant 12");
    // Nine opponents ahead of 12 trophies leave the player in place 10, whose prize is the 100
    // coins checked at the end.
    WaitUntil([&] { return League().Status.LeaderboardPosition() == 10; });
    const int coins = profile->GetInventory("Coins");

    Tap("ArenasTab");
    Skip(TimeSpan::FromDays(7));
    Tap("HomeTab");
    AwaitNode("EndLeague/Table");
    Tap("EndLeague/Continue");
    // Nothing is collected between the table and the summary. A separate prize page would keep
    // this node from appearing.
    AwaitNode("EndLeague/Summary");
    Tap("EndLeague/Continue");
    AwaitNoPopup();
    EXPECT_EQ(profile->GetInventory("Coins"), coins + 100);
}

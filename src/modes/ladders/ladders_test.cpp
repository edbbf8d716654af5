// Plays duels and the gauntlet like a player: with the pointer, against a real game server.
#include <gtest/gtest.h>

#include "base/encoding.h"
#include "engine/hand.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/tree_climb.h"
#include "modes/ladders/duels/duels_reward_popup.h"
#include "modes/ladders/duels/duels_service.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "modes/ladders/gauntlet/gauntlet_service.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/board_state.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/words/bots/base_bot.h"
#include "rules/words/bots/bot_move_helper.h"
#include "sdk/ads/api/ads_service.h"
#include "server/core/packing.h"
#include "server/modes/ladders.h"

using namespace Lexaro;

namespace {

// Finds the word that scores least.
struct WorstBot : BaseBot {
    WorstBot() : BaseBot(Difficulty::MEDIUM) {}
    std::optional<Move> SelectWords(double, int) override {
        return std::ranges::min(Moves, {}, &Move::score);
    }
};

struct Ladders : testing::Test, RunningMatch {
    // New players can enter the ladders at once here. They own so little that the sums are simple.
    Ladders() { settings["level-locks-hold"] = "false"; }

    static int OwnedCount(const char* commodity) {
        return Service<ILexaroProfileService>()->GetInventory(commodity);
    }

    // Returns how many the player has, and checks that client and server have counted the same.
    int CheckCount(const char* commodity) {
        const int counted = OwnedCount(commodity);
        Service<ILexaroProfileService>()->RefreshInventory();
        Wait(0.3);
        EXPECT_EQ(OwnedCount(commodity), counted) << commodity;
        return OwnedCount(commodity);
    }
    void StartAt(NavigationViews view) {
        Start();
        WaitUntil([] { return !IsShown("Loading"); });
        Service<INavigationService>()->Navigate(view);
    }
    void AwaitBoard() {
        AwaitState(BoardManagerStates::READY_SELF_PLAYER);
        AwaitNoPopup();
        AwaitTurn();
    }
    void LayWorstWord() {
        auto& rules = Board().Rules();
        const auto locale = GameLocale::English_US;
        auto rack = BotMoveHelper::CreateRack(locale, rules.RackOf(OwnUserId()));
        WorstBot bot;
        bot.Initialize(rack, rules.Classic->BoardLayout, rules.Classic->BoardState);
        for (auto& tile : BotMoveHelper::ToTransferTiles(bot.Run(locale).tileSubmissions)) {
            LayTile(*Tile::GetLetterForFlag(locale, tile->Flags), *tile->BoardIndex,
                Tile::IsBlankTile(tile->Flags));
        }
    }
    void PlayWord(bool best = true) {
        Wait(0.6);
        if (best) {
            LayWord();
        } else {
            LayWorstWord();
        }
        Tap("Play");
        AwaitState(BoardManagerStates::TILES_ANIMATE);
        AwaitTurn();
    }
    // Waits until the button can be tapped. Until then, closes the popups with prizes and new levels.
    void ReachButton(std::string_view button, Where where = Where::current()) {
        auto canTap = [](std::string_view node) { return IsShown(node) && Hand::Obstacle(node).empty(); };
        WaitUntil(
            [&] {
                Wait(0.5);
                if (canTap(button)) return true;
                for (const char* other : {"Collect", "Skip", "Done", "Accept"}) {
                    if (TryTap(other)) break;
                }
                return false;
            },
            60, where);
    }
    void ReachAndTap(std::string_view button, Where where = Where::current()) {
        ReachButton(button, where);
        Tap(button, where);
    }

    static constexpr const char* DuelButton = "Entry/Free/Play";
    static constexpr const char* LevelButton = "New/Free/Play";

    // Enters a duel or a level with this button, and resigns.
    void EnterAndResign(std::string_view button, Where where = Where::current()) {
        ReachAndTap(button, where);
        AwaitBoard();
        ChooseInMenu({"Resign", "ConfirmResign"}, where);
    }
    // Lets the player end every wait with a video, however long it is. Counts from the next start on.
    void OfferVideos() {
        settings["ads-enabled"] = "true";
        settings["gauntlet-cooldown-ads-threshold"] = "100000";
        settings["duels-cooldown-ads-threshold"] = "100000";
    }
    // Taps the button that offers a video, and watches the video to its end.
    void WatchVideo(const char* button) {
        ReachButton(button);
        Tap(button);
        AwaitNode("CloseAdvert");
        Wait(16);
        Tap("CloseAdvert");
    }
    void WinDuel() {
        AwaitBoard();
        while (!Board().IsGameOver()) PlayWord();
        AwaitNode("DuelsMatchSummaryVM");
        Wait(1.6);
        ASSERT_EQ(TextOf("Headline"), "You won!");
    }
    void WinLevel() {
        AwaitBoard();
        while (!Board().IsGameOver()) PlayWord();
        AwaitPopup("GauntletMatchSummary");
    }
    // Loses a level, and pays gems to play the next one at once. The server holds its answer back until
    // "hold=off", and the player cancels the loading screen. Returns the player's gems before the payment.
    int PayForLevelWithoutAnswer() {
        StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
        EnterAndResign(LevelButton);
        ReachButton("PayGems");
        const int gems = CheckCount("Gems");
        ControlServer("hold=on");
        Tap("PayGems");
        Tap("CancelLoading");
        return gems;
    }
    // Replaces what the server knows about the player's way through the duels or the gauntlet.
    void SetClimb(const char* kind, const Text& treeId, const Server::ClimbState& state) {
        ServerDatabase().Run("REPLACE INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, ?, ?)",
            {OwnUserId(), treeId, Text(kind), Server::Pack(state)});
    }
};

}

TEST_F(Ladders, DuelsGiveRewardsAndALossMeansWaitingOrPaying) {
    settings["duel-module-config"] = R"({"TurnDuration": 30000, "TurnCount": 6})";
    StartAt(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachButton(DuelButton);
    Tap(DuelButton);
    AwaitBoard();
    WinDuel();

    // The Back key leads from the board back to the results, like the button there.
    Tap("ViewBoard");
    WaitUntilStill();
    EXPECT_FALSE(IsShown("Headline"));
    Hand::Press(Key::Back);
    AwaitNode("Headline");
    Tap("Continue");
    ReachButton(DuelButton);
    Wait(0.5);
    EXPECT_EQ(TheDuels()->Current()->Position, 1);
    EXPECT_TRUE(TheDuels()->Current()->HiddenTierRewards[0]->IsCollected());
    CheckCount("Coins");

    Tap(DuelButton);
    WinDuel();
    Tap("Continue");
    ReachButton(DuelButton);
    EXPECT_FALSE(TheDuels()->Current()->HasUnclaimedRewards());
    EXPECT_EQ(TextOf("Facts/Streak"), "Streak: 2");
    CheckCount("Coins");

    Tap(DuelButton);
    AwaitBoard();
    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitNode("DuelsMatchSummaryVM");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Headline"), "You gave up");
    Tap("Continue");
    ReachButton("PayGems");
    EXPECT_EQ(TheDuels()->Current()->Position, 2);

    const int gems = CheckCount("Gems");
    EXPECT_EQ(TextOf("PayGems/Price"), "3");
    ControlServer("setting=" + UrlEscape(R"(duel-module-config:{"TurnDuration": 4000})"));
    Tap("PayGems");
    AwaitBoard();
    EXPECT_EQ(CheckCount("Gems"), gems - 3);
    EXPECT_EQ(TextOf("Seats/Self/Purse"), Concat(gems - 3));

    // The player doesn't move. When all automatic passes are used up, the clock ends the duel.
    WaitUntil([] { return IsShown("DuelsMatchSummaryVM"); }, 90);
    WaitUntilStill();
    EXPECT_EQ(TextOf("Headline"), "Out of time");
}

TEST_F(Ladders, WinningTheLastDuelBringsTheTopPrize) {
    Start();
    WaitUntil([] { return !IsShown("Loading") && TheDuels()->Current(); });
    Server::ClimbState state;
    state.Position = TheDuels()->Current()->Goal;
    state.Acknowledged = state.Position - 1;  // the last win is still to be shown
    for (int step = 0; step < state.Position; ++step) state.Wins.Set(step, Make<TreeClimbMatch>());
    for (int step = 1; step < state.Position; ++step) state.Claimed.push_back(step);
    SetClimb("duels", TheDuels()->Current()->TreeId, state);
    TheDuels()->RefreshCurrentDuels();

    const int gems = CheckCount("Gems");

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
    WaitUntil(
        [&] {
            Wait(0.5);
            for (const char* button : {"Collect", "Skip", "Summary/Done"}) TryTap(button);
            return Service<IPopupsService>()->CurrentPopupName() == "DuelsWonPopupContent";
        },
        60);
    EXPECT_GT(CheckCount("Gems"), gems);

    // A charm would expire before the next ladder begins, so it can't be activated.
    Tap("Accept");
    AwaitNoPopup();
    Service<ICharmsService> charms;
    Give("Charm.UnlimitedDuels.30m");
    WaitUntil([&] { return charms->GetInactiveCharms().size() == 1; });
    charms->GetInactiveCharms()[0]->TryActivate();
    AwaitPopup("DuelsWonPopupContent");
}

TEST_F(Ladders, ALinkToALockedModeSaysWhichLevelOpensIt) {
    settings.erase("level-locks-hold");
    Start();
    WaitUntil([] { return !IsShown("Loading"); });
    for (auto [link, notice] :
        {std::pair{"DUELS_LOBBY", "LockedDuels"}, {"DUELS_EVENT_MATCH_START_POPUP", "LockedDuels"},
            {"POPUP/POPUP_LOBBY_GAUNTLET", "LockedGauntlet"}, {"ADVENTURES_LOBBY", "LockedAdventures"},
            {"SHOWDOWN_LOBBY", "LockedShowdown"}}) {
        Service<IDeepLinkService>()->GenerateDeepLink(link);
        AwaitPopup(notice);
        Tap("Accept");
        AwaitNoPopup();
    }
}

TEST_F(Ladders, LinksOpenEveryModeWhenLevelLocksAreOff) {
    Start();
    WaitUntil([] { return !IsShown("Loading"); });
    for (auto [link, page] :
        {std::pair{"DUELS_LOBBY", "Duels_MatchStart"}, {"POPUP/POPUP_LOBBY_GAUNTLET", "GauntletLobby"},
            {"ADVENTURES_LOBBY", "AdventuresLobby"}, {"SHOWDOWN_LOBBY", "Showdown_Lobby"}}) {
        Service<IDeepLinkService>()->GenerateDeepLink(link);
        AwaitPopup(page);
    }
}

TEST_F(Ladders, CancellingTheSearchForAnOpponentCostsNothing) {
    StartAt(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachAndTap(DuelButton);
    ASSERT_TRUE(IsShown("CancelSearch"));
    // CancelSearch is still moving in, and an opponent may be found before it can be tapped.
    Hand::Press(Key::Back);
    ReachButton(DuelButton);
    Wait(3);
    EXPECT_TRUE(Service<IGameDataService>()->GetGamesForGameMode(Lexaro::GameMode::DUEL, true).empty());
    TheDuels()->RefreshCurrentDuels();
    Wait(0.5);
    EXPECT_TRUE(TheDuels()->IsFree());
    Tap(DuelButton);
    AwaitBoard();
}

TEST_F(Ladders, InADuelAWordReturnsToTheRackIfTheServerFails) {
    allowsClientErrors = true;
    StartAt(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachAndTap(DuelButton);
    AwaitBoard();
    Wait(0.6);
    const auto rack = Rack();

    ControlServer(Concat("route=hxgame/", Board().GameId(), "&faults=500"));
    PlayWord();
    EXPECT_EQ(Rack(), rack);
    PlayWord();
    EXPECT_NE(Rack(), rack);
}

TEST_F(Ladders, ARefusedDuelShowsAnErrorAndCostsNothing) {
    StartAt(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachButton(DuelButton);

    ControlServer("route=hxgame&faults=403");
    Tap(DuelButton);
    AwaitPopup("ZizErrorPopupContent");
    EXPECT_NE(TextOf("Message").find("It has cost you nothing"), std::string::npos);

    Tap("Accept");
    ReachAndTap(DuelButton);
    AwaitBoard();
}

TEST_F(Ladders, AGauntletCanBeLostSavedWonAndResumed) {
    auto gauntlet = [] { return TheGauntlet()->CurrentGauntlet(); };
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton(LevelButton);
    Tap(LevelButton);
    AwaitBoard();
    PlayWord(/*best=*/false);  // so that the level is won only on its last board
    WinLevel();
    Tap("Accept");
    AwaitPopup("GauntletLobbyPopup");
    ReachButton(LevelButton);
    EXPECT_EQ(TextOf("Tray"), "At stake | 50");

    Tap("Tray");
    WaitUntil([] { return IsShown("OpenTray/Sheet"); });
    Tap("Tray");
    WaitUntil([] { return !IsShown("OpenTray/Sheet"); });

    // The player loses on all boards of the level, buys another board, and loses on that one, too.
    Tap(LevelButton);
    AwaitBoard();
    int gems = CheckCount("Gems");
    PlayWord(/*best=*/false);
    PlayWord(/*best=*/false);
    ReachButton("Extend");
    Tap("Extend");
    AwaitBoard();
    PlayWord(/*best=*/false);
    ReachButton("KeepProgress");
    Tap("KeepProgress");
    ReachButton(LevelButton);
    EXPECT_EQ(gauntlet()->Position, 2);
    EXPECT_EQ(CheckCount("Gems"), gems - 10 - 3);  // for the extra board, and for keeping the progress

    // The player loses again, and doesn't pay for keeping the progress.
    Tap(LevelButton);
    AwaitBoard();
    Hand::Press(Key::Back);
    AwaitPopup("GenericPromptPopupContent");
    EXPECT_EQ(TextOf("Card/container/Content/Message"), "It waits in the gauntlet until the trail ends.");
    Tap("Buttons/Button0");
    AwaitNoPopup();
    ChooseInMenu({"Resign"});
    AwaitNode("ConfirmResign");
    EXPECT_TRUE(TextOf("ResignQuestion/Card/Note").starts_with("You will lose this level, and perhaps"));
    Tap("ConfirmResign");
    ReachAndTap("LoseProgress");
    ReachButton("PayGems");
    EXPECT_EQ(gauntlet()->Position, 1);

    // When the waiting time is over, the player wins a whole stage and collects its rewards.
    Skip(TimeSpan::FromMinutes(16));
    for (int level = 1; level <= 3; ++level) {
        ReachAndTap(LevelButton);
        WinLevel();
    }
    ReachButton("CollectNow");
    gems = CheckCount("Gems");
    Tap("CollectNow");
    Wait(1);
    ReachButton(LevelButton);
    EXPECT_GE(CheckCount("Gems"), gems + 3);
    EXPECT_EQ(TheGauntlet()->NumberOfPendingRewards(), 0);

    // The player buys another board, leaves the game, and resumes the level on the same board.
    Tap(LevelButton);
    AwaitBoard();
    gems = CheckCount("Gems");
    Tap("Boost_SwapBoard");
    WaitUntil([&] { return OwnedCount("Gems") == gems - 5; });
    AwaitTurn();
    CheckCount("Gems");
    const auto rack = Rack();
    Quit();
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton("Resume");
    EXPECT_EQ(Hand::Obstacle("Level_4"), "") << "The map opens where the player stands";
    Tap("Resume");
    AwaitBoard();
    EXPECT_EQ(Rack(), rack);

    // The gauntlet ends during a level. The board still shows that level, but the next gauntlet begins at 1.
    const Text previousTreeId = gauntlet()->TreeId;
    Skip(TimeSpan::FromDays(4));
    WaitUntil([&] { return gauntlet()->TreeId != previousTreeId; });
    Service<ILexaroGameService>()->RefreshUI();
    EXPECT_EQ(TextOf("Mode"), "Level 4");
    ChooseInMenu({"Resign", "ConfirmResign"});
    AwaitPopup("GauntletMatchSummary");
    Tap("Accept");
    AwaitPopup("GauntletEventExpiredPopupContent");
    Tap("Accept");
    WaitUntil([&] { return gauntlet()->Position == 1; });

    // This time the gauntlet ends while the player looks at the map.
    ReachButton(LevelButton);
    Skip(TimeSpan::FromDays(4));
    AwaitPopup("GauntletEventExpiredPopupContent");
    Tap("Accept");
    AwaitNoPopup();
}

TEST_F(Ladders, LeavingTheOfferOfMoreBoardsLosesTheLevel) {
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachAndTap(LevelButton);
    AwaitBoard();
    PlayWord(/*best=*/false);
    PlayWord(/*best=*/false);
    ReachButton("Extend");

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE);
    WaitUntil([] { return !IsOnBoard(); });
    WaitUntil([] { return !TheGauntlet()->CurrentGauntlet()->IsFree(); });

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton("PayGems");
}

TEST_F(Ladders, PaidProgressIsKeptEvenIfTheAnswerIsLost) {
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachAndTap(LevelButton);
    WinLevel();
    EnterAndResign(LevelButton);
    ReachButton("KeepProgress");

    const int gems = CheckCount("Gems");
    ControlServer("route=gauntlet/&faults=garbage");
    Tap("KeepProgress");
    AwaitPopup("ZizErrorPopupContent");
    Tap("Accept");
    AwaitNoPopup();
    Wait(2);

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton(LevelButton);
    EXPECT_EQ(CheckCount("Gems"), gems - 3);
}

TEST_F(Ladders, ALevelRequestedTwiceIsPaidForOnce) {
    const int gems = PayForLevelWithoutAnswer();
    Tap("PayGems");
    ControlServer("hold=off");
    AwaitBoard();
    EXPECT_EQ(CheckCount("Gems"), gems - 2);
}

TEST_F(Ladders, ALevelsPriceIsDeductedAfterThePlayerHasLeft) {
    const int gems = PayForLevelWithoutAnswer();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    ControlServer("hold=off");
    WaitUntil([&] { return OwnedCount("Gems") == gems - 2; });
}

TEST_F(Ladders, PrizesAreShownOneByOne) {
    StartAt(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachButton(DuelButton);
    bool isOver = false;
    std::vector<Ref<HarbixRewardModel>> prizes{
        Make<HarbixRewardModel>("Coins", 25), Make<HarbixRewardModel>("Gems", 3)};
    Service<IPopupsService>()->OpenPopup(Make<DuelsRewardConfig>(std::move(prizes), [&] { isOver = true; }));

    for (const char* quantity : {"+25", "+3"}) {
        WaitUntil([&] { return IsShown("Prizes/Prize") && TextOf("Prizes/Prize") == quantity; });
        WaitUntilStill();
        EXPECT_FALSE(isOver);
        Tap("Accept");
    }
    WaitUntil([&] { return isOver; });
}

TEST_F(Ladders, ACharmRemovesTheWaitAndKeepsTheProgress) {
    settings["inventory-adjust-may-credit"] = "true";
    GameConsole::Enable();
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton(LevelButton);

    Tap("Info");
    Tap("Boosts");
    for (const char* notice : {"BoostInfo", "HowToPlay"}) {
        AwaitPopup(notice);
        WaitUntilStill();
        Hand::Press(Key::Back);
    }
    Service<IPopupsService>()->OpenPopup(GauntletNotice("GauntletEndTreeclimbPopup"));
    AwaitPopup("GauntletEndTreeclimbPopup");
    WaitUntilStill();
    EXPECT_EQ(TextOf("Message"), "Every level is behind you. A new trail opens when this one ends.");
    Tap("Accept");

    EnterAndResign(LevelButton);
    ReachButton("PayGems");
    ASSERT_TRUE(GameConsole::Parse("charms-active-get--t BF.Charms.UnlimitedGauntlet.2h 7200"));
    // With the charm, the player neither waits nor pays.
    ReachButton("Charm/Enter");
    Tap("Charm/Enter");
    WinLevel();
    ReachButton("Charm/Enter");
    const int gems = CheckCount("Gems");
    Tap("Charm/Enter");
    AwaitBoard();
    ChooseInMenu({"Resign"});
    AwaitNode("ConfirmResign");
    EXPECT_EQ(TextOf("ResignQuestion/Card/Note"), "You can try this level again at once, for free.");
    Tap("ConfirmResign");
    ReachButton("Charm/Enter");
    EXPECT_EQ(TheGauntlet()->CurrentGauntlet()->Position, 2);
    EXPECT_EQ(CheckCount("Gems"), gems);

    Service<IPopupsService>()->DestroyAllPopups();
    ASSERT_TRUE(GameConsole::Parse("charms-active-get--t BF.Charms.UnlimitedDuels.2h 7200"));
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachButton("Charm/Enter");
    Hand::Press(Key::Enter);
    AwaitBoard();
}

TEST_F(Ladders, APriceIsConfirmedIfTheFreeEntryWasUsedElsewhere) {
    settings["inventory-adjust-may-credit"] = "true";
    Start();
    Give("FreeEntry.GAUNTLET.LossAversionBypass");
    Server::ClimbState lost;
    lost.Position = 1;
    lost.PendingLoss = true;
    WaitUntil([] { return TheGauntlet()->CurrentGauntlet() != nullptr; });
    SetClimb("gauntlet", TheGauntlet()->CurrentGauntlet()->TreeId, lost);
    Quit();
    Skip(TimeSpan::FromMinutes(10));  // makes the cached gauntlet too old to be used

    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachButton("KeepProgress");

    // The free entry is used on another device, so the client has to ask again, with a price in gems.
    ServerDatabase().Run(
        "UPDATE possessions SET count = 0 WHERE key = 'FreeEntry.GAUNTLET.LossAversionBypass'");
    const int gems = OwnedCount("Gems");
    Tap("KeepProgress");
    Wait(2);
    ReachButton("KeepProgress");
    EXPECT_EQ(CheckCount("Gems"), gems);
    Tap("KeepProgress");
    ReachButton(LevelButton);
    EXPECT_LT(CheckCount("Gems"), gems);
}

TEST_F(Ladders, VideosKeepTheProgressAndEndTheWait) {
    OfferVideos();
    StartAt(NavigationViews::POPUP_LOBBY_GAUNTLET);
    ReachAndTap(LevelButton);
    WinLevel();
    ReachButton(LevelButton);
    const int gems = CheckCount("Gems");

    EnterAndResign(LevelButton);
    ReachButton("KeepProgress");
    // No video is available at first.
    Harbix::RewardedVideoLoadedAdEvent::Raise(false);
    Tap("KeepProgress");
    EXPECT_NE(TextOf("Bubble").find("There’s no video right now"), std::string::npos);
    Harbix::RewardedVideoLoadedAdEvent::Raise(true);
    WatchVideo("KeepProgress");
    ReachButton(LevelButton);
    EXPECT_EQ(TheGauntlet()->CurrentGauntlet()->Position, 2);

    EnterAndResign(LevelButton);
    ReachAndTap("LoseProgress");
    WatchVideo("WatchVideo");
    AwaitBoard();

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DUELS_MATCH_START);
    ReachAndTap(DuelButton);
    WaitUntil([] { return IsShown("Seats/Opponent"); });  // until then, the board shows the gauntlet
    AwaitBoard();
    ChooseInMenu({"Resign", "ConfirmResign"});
    ReachAndTap("Continue");
    WatchVideo("WatchVideo");
    AwaitBoard();
    EXPECT_EQ(CheckCount("Gems"), gems);
}

TEST_F(Ladders, AVideoEndsTheWaitEvenIfTheAnswerIsLost) {
    OfferVideos();
    Start();
    WaitUntil([] { return !IsShown("Loading"); });
    for (auto [view, play, onward, route] :
        {std::tuple{NavigationViews::POPUP_LOBBY_GAUNTLET, LevelButton, "Accept", "gauntlet/"},
            {NavigationViews::POPUP_DUELS_MATCH_START, DuelButton, "Continue", "treeclimbs/"}}) {
        SCOPED_TRACE(route);
        Service<INavigationService>()->Navigate(view);
        EnterAndResign(play);
        ReachAndTap(onward);
        ReachButton("WatchVideo");
        ControlServer(Concat("route=", route, "&faults=garbage"));
        WatchVideo("WatchVideo");
        ReachButton(play);
        Service<IPopupsService>()->DestroyAllPopups();
    }
}

// ---- Models ----

static Ref<TreeClimbFixedRewardDto> PrizeAt(int score, const char* commodity, bool claimed = false) {
    auto prize = Make<TreeClimbFixedRewardDto>();
    prize->Score = score;
    prize->Claimed = claimed;
    prize->Rewards.emplace_back(Make<LineItemAdjustmentDto>())->CommodityKey = commodity;
    return prize;
}

TEST_F(Ladders, DuelsFormGroupsAndGauntletLevelsFormStages) {
    Start();
    Testing::HeardLog log;  // gets the errors about invalid levels
    LexaroTreeClimbDto tree;
    tree.Goal = 5;
    tree.CurrentScore = 1;
    tree.WinningMatches.Set(0, Make<TreeClimbMatch>());
    tree.FixedRewards = {PrizeAt(1, "Coins"), PrizeAt(2, "PrizeBox.Wood"), PrizeAt(2, "PrizeBox.Gold")};
    const DuelsLeaderboardModel duels(tree);
    // Each row is written as its type, its number and how many wins away it is. The types are Play, Default,
    // Reward, History and Goal. Each group ends with its id.
    std::string rows;
    for (auto& group : duels.DuelsTierItems) {
        for (auto& row : group->TierItems) {
            const char type = "PDRHG"[int(row->Type)];
            rows += Concat(type, row->Number, '-', row->WinsAway, ' ');
        }
        rows += Concat("|", group->TierID, ' ');
    }
    EXPECT_EQ(rows, "H1-0 D2-0 R2-1 |3 D3-1 D4-2 D5-3 G5-4 |5 ");
    EXPECT_EQ(duels.HiddenTierRewards.size(), 1u);
    EXPECT_FALSE(duels.HasUnclaimedRewards());

    // Each character of `zones` is a level. S marks those that are safe zones.
    auto makeGauntlet = [](std::string_view zones, int won) {
        LexaroTreeClimbGauntletDto dto;
        dto.CurrentLevel = won;
        for (char zone : zones) {
            dto.LevelDefinitions.emplace_back(Make<GauntletLevelDefinition>())->IsSafeZone = zone == 'S';
            const bool isClaimed = dto.FixedRewards.empty() && won == 5;
            dto.FixedRewards.push_back(PrizeAt(int(dto.LevelDefinitions.size()), "Coins", isClaimed));
        }
        return GauntletModel(dto);
    };
    for (auto invalidZones : {"", "S", ".S."}) {
        EXPECT_TRUE(makeGauntlet(invalidZones, 0).Stages.empty()) << invalidZones;
    }
    for (auto [won, isSafe, atStake, banked] : {
             std::tuple{0, true, 0u, 0u},
             {2, false, 2u, 0u},
             {3, true, 0u, 3u},
             {4, false, 1u, 3u},
             {5, true, 0u, 4u},
         }) {
        const auto gauntlet = makeGauntlet("S..S.", won);
        EXPECT_EQ(gauntlet.IsCurrentLevelSafeZone(), isSafe) << won;
        EXPECT_EQ(gauntlet.GetCurrentStageUnclaimedRewards().size(), atStake) << won;
        EXPECT_EQ(gauntlet.GetPreviousStageUnclaimedRewards().size(), banked) << won;
    }
}

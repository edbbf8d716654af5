/*
 * Plays through the inbox on three levels: in the running client with its windows and server, in
 * the conversion of single JSON entries into items, and on the server alone through its requests.
 * The client tests share a fixture that reads the inbox service directly but can also tap buttons
 * as a player would. Many of them write entries straight into the server's database, so the client
 * lists these only after a refresh, a restart or some other trigger. Because answers, events and
 * windows arrive later, the tests wait for conditions, and register their handlers before the
 * action that sets them off.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "devtools/api/records/command_routes.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "match/board/testing.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/records/inbox_routes.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/challenges/quest_service.h"
#include "metagame/collections/requests.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "platform/network/api/pusher_service.h"
#include "platform/services/api/account_service.h"
#include "server/core/testing.h"
#include "server/social/inbox.h"
#include "social/api/records/invites.h"
#include "social/inbox/inbox_service.h"

using namespace Lexaro;

namespace {

using Titles = std::vector<Text>;

// Puts the entry into the player's inbox on the server.
void AddToInbox(Kindrel::SqliteFile database, int userId, const LexaroRewardInboxEntryModel& entry) {
    // The entry is stored as a packed copy, so its rewards and dates have to be complete before
    // this call. Nothing here tells the client about the new row; that is up to the caller.
    database.Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
        {userId, entry.RewardId, Server::Pack(entry)});
}

// Appends a line without looking for an earlier one with the same key, so two calls with "Coins"
// give two lines. Call it before AddToInbox, which packs the entry as it is at that moment.
void AddPrize(LexaroRewardInboxEntryModel& entry, const Text& commodityKey, int quantity) {
    auto& line = *entry.Rewards.emplace_back(Make<LineItemAdjustmentDto>());
    line.CommodityKey = commodityKey;
    line.Quantity = quantity;
}

struct Inbox : testing::Test, RunningMatch {
    Service<IInboxService> inbox;
    Service<IPopupsService> popups;

    // Asks the client's profile and not the server, so after a claim the count may change only
    // once the client has heard of it. Wait for the change if nothing else guarantees that.
    static int OwnedCount(const Text& key) { return Service<ILexaroProfileService>()->GetInventory(key); }
    // Closes the windows with prizes, one after the other, until `isDone` becomes true.
    void TapThroughPrizes(const bool& isDone) {
        // The condition does the work here: each round waits, taps whichever of the buttons exist,
        // and then looks at `isDone`. That is a reference, so pass a variable that a callback
        // sets; a temporary value would never change, and the wait couldn't succeed.
        WaitUntil([&] {
            Wait(0.5);
            for (const char* button : {"Collect", "Skip", "Done"}) TryTap(button);
            return isDone;
        });
    }
    // Collects one of the entries that the inbox shows.
    void CollectEntry(size_t index) {
        // The handler is registered before the tap, so that an early event isn't missed. The flag
        // is declared before the connection and therefore outlives it.
        bool isUpdated = false;
        auto connection =
            DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([&](auto&) { isUpdated = true; });
        // Gives the chosen entry a name of its own, by which the path in the next line can find it
        // among its siblings. The index follows the order on the screen.
        AwaitNode("Entries").Children()[index]->name = "EntryToCollect";
        Tap("EntryToCollect/Entry/Take");
        // The event also comes after a claim that failed, so returning from here doesn't mean
        // success. Callers have to check the titles and the coins themselves.
        TapThroughPrizes(isUpdated);
    }
    // Keeps the order of the inbox, so comparing the result with a list of titles checks the order
    // too.
    Titles TitlesInInbox() {
        Titles titles;
        for (auto& item : inbox->GetInbox()) titles.push_back(item->Message);
        return titles;
    }
    // An entry that the player can collect for a day.
    static LexaroRewardInboxEntryModel NewEntry(const Text& id, const Text& title, const char* type) {
        // The dates start from the server's time as the client knows it, because tests move the
        // server's clock. An entry created at noon on 1 January expires at noon on 2 January.
        auto entry = Server::InboxEntry(id, title, type);
        entry.Created = Clock::Instance()->ServerTime();
        entry.Expiration = entry.Created.AddDays(1);
        return entry;
    }
};

}

// Covers two things at once: a refused claim costs the player nothing and can be repeated, and the
// layer for rewards changes while the inbox is open and is restored afterwards.
TEST_F(Inbox, TheWelcomeGiftSurvivesAFailedClaim) {
    Start();
    AwaitNode("InboxButton/Pip");
    EXPECT_EQ(TextOf("InboxButton/Pip"), "1");
    WaitUntilStill();
    const int coins = OwnedCount("Coins");
    // Has to be read before the inbox opens, as the open inbox sets the layer to "Popups". The
    // last checks compare against this value.
    const Text layer = Service<IRewardService>()->GetSortingLayer();
    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    WaitUntilStill();

    // The claim fails.
    ControlServer("faults=400&route=inbox/claim");
    // One fault is listed, and it is used up by this claim: the second attempt below succeeds
    // without the fault being taken back.
    CollectEntry(0);
    EXPECT_EQ(TitlesInInbox(), Titles{"INBOX_WELCOME"});
    EXPECT_EQ(OwnedCount("Coins"), coins);

    // The player tries again.
    Testing::HeardLog log;
    // The log above starts after the failed claim, so whatever that one reported doesn't count in
    // the check for errors at the end.
    CollectEntry(0);
    AwaitNode("Content/Nothing");
    WaitUntilStill();
    EXPECT_EQ(OwnedCount("Coins"), coins + 200);
    EXPECT_EQ(Service<IRewardService>()->GetSortingLayer(), "Popups");  // the player sees the new coins
    Tap("PageHeader/Back");
    AwaitNoPopup();
    EXPECT_FALSE(IsShown("InboxButton/Pip"));
    EXPECT_EQ(Service<IRewardService>()->GetSortingLayer(), layer);
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

// The server carries out the claim, but the client can't read the answer. The 200 coins therefore
// can't come from the answer itself, and the client has to learn of them in another way.
TEST_F(Inbox, ClaimedCoinsAppearEvenIfTheAnswerIsLost) {
    Start();
    const int coins = OwnedCount("Coins");
    Tap("InboxButton");
    AwaitNode("Entries").Children()[0]->name = "First";

    ControlServer("faults=garbage&route=inbox/claim");
    Tap("First/Entry/Take");
    WaitUntil([&] { return OwnedCount("Coins") == coins + 200; });
    EXPECT_TRUE(popups->IsPopupOpen())
        << "An open popup keeps the client from refreshing the coins by itself";
}

// Messages out of sight only take up their place, without any contents.
TEST_F(Inbox, OnlyVisibleMessagesAreBuilt) {
    // Far more than the limit of 25 below, so a list that builds every message can't pass by
    // chance.
    static constexpr int MessageCount = 200;
    Start();
    const int userId = Service<IAccountService>()->UserId();
    const auto database = ServerDatabase();
    for (int i = 0; i < MessageCount; ++i) {
        auto message = NewEntry(Concat("friend-", i), "INBOX_NEW_FRIEND", "Message");
        message.ReferenceId = Concat(userId);
        AddToInbox(database, userId, message);
    }
    // The messages went into the database behind the client's back. A new session loads the inbox
    // with all 200 of them.
    Quit();
    Start();
    Tap("InboxButton");
    auto& messages = AwaitNode("Content/Messages");
    WaitUntilStill();
    // The indices of the messages that have contents.
    auto builtMessages = [&] {
        // Every message has a child here, even one out of sight, so the index of a child is the
        // index of its message. The indices are collected in rising order: front() is the topmost
        // built message and back() the lowest.
        std::vector<size_t> indices;
        for (size_t i = 0; i < MessageCount; ++i) {
            if (messages.Child(i).ChildCount() > 0) indices.push_back(i);
        }
        return indices;
    };
    EXPECT_LT(builtMessages().size(), 25u);
    EXPECT_EQ(builtMessages().front(), 0u);
    WaitUntilStill();
    // Goes on until the last message is built: with back() at 24, 25 < 200 asks for another drag,
    // and with back() at 199 the loop ends. The limit of 100 drags keeps a list that doesn't
    // scroll from holding up the test forever; the check of back() then fails.
    for (int drags = 0; drags < 100 && builtMessages().back() + 1 < MessageCount; ++drags) {
        Hand::Drag("Inbox", {0, 500});
        Wait(0.1);
    }
    EXPECT_LT(builtMessages().size(), 25u);
    EXPECT_EQ(builtMessages().back() + 1, size_t(MessageCount));
    WaitUntilStill();
}

// Two prizes take different ways into the inbox, a chest sent there by the client and a quest
// prize that the server adds later. The test follows them until they share one entry, and then
// claims it.
TEST_F(Inbox, UncollectedPrizesArriveWhenTheirTimeIsOver) {
    // The player lays ten words.
    StartMatch();
    // Fetched before the match and kept, since the wait below expects the progress in this same
    // object to reach 10.
    auto weekly = Service<IQuestService>()->GetQuest("300");
    for (int words = 0; words < 10; ++words) {
        // An assertion that ends the test, because with fewer than ten words the wait for a
        // progress of 10 could not succeed.
        ASSERT_FALSE(Board().IsGameOver());
        PlayAWord(0.9);
    }
    GiveUp();
    WaitUntil([&] { return weekly->ProgressModel->Progress == 10; });

    // The chest for the day's points is sent to the inbox at once.
    bool isSent = false;
    Service<ChallengesService>()->Dismiss(Service<IDailyPointChestService>()->CurrentChallenge()->Id(),
        ChallengesService::Dismissal::ToInbox, [&](HarbixResponse<> result) { isSent = result.IsSuccess(); });
    WaitUntil([&] { return isSent; });
    // Forces the refresh, so that a recent one can't take its place, and waits for the answer, so
    // that the checks after it see the new list.
    auto refreshInbox = [&] {
        bool isRefreshed = false;
        inbox->Refresh(true, [&](auto) { isRefreshed = true; });
        WaitUntil([&] { return isRefreshed; });
    };
    refreshInbox();
    EXPECT_EQ(TitlesInInbox(), (Titles{"INBOX_WELCOME", "DPC_TITLE"}));
    // A chest that waits in the inbox as a prize isn't in the player's inventory yet.
    EXPECT_EQ(OwnedCount("PrizeBox.Wood"), 0);

    // The prize for the weekly quest comes when the week is over.
    ControlServer("clock=" + DateTime::UtcNow().AddDays(7).ToString());
    refreshInbox();
    // There are still two titles, though a prize was added: the chest and the quest prize now
    // share "INBOX_PRIZES", which replaces "DPC_TITLE".
    const std::vector<Text> titles{"INBOX_WELCOME", "INBOX_PRIZES"};
    EXPECT_EQ(TitlesInInbox(), titles);
    // The chest, and the coins for ten words. The prizes for more words weren't earned.
    EXPECT_EQ(inbox->GetInbox()[1]->Rewards.size(), 2u);
    // Another day on, the shared entry must neither vanish nor appear twice.
    ControlServer("clock=" + DateTime::UtcNow().AddDays(8).ToString());
    refreshInbox();
    EXPECT_EQ(TitlesInInbox(), titles);

    // First, the game tells the player about a new level and what it unlocks.
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Tap("Collect");
    Tap("Accept");
    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    WaitUntilStill();
    // A brace in the visible text would be a placeholder that nobody has filled in.
    EXPECT_EQ(TextOf("Entries").find('{'), std::string::npos) << TextOf("Entries");

    // While one claim is running, another one ends at once, without any effect.
    Testing::HeardLog log;
    bool isDone = false, isRefused = false;
    int coins = OwnedCount("Coins");
    inbox->Claim(inbox->GetInbox()[1], [&] { isDone = true; });
    inbox->ClaimAll([&] { isRefused = true; });
    // Checked without any wait, since the refusal has to arrive within the call to ClaimAll.
    EXPECT_TRUE(isRefused);
    TapThroughPrizes(isDone);
    EXPECT_EQ(TitlesInInbox(), Titles{"INBOX_WELCOME"});
    // The quest gives exactly 100 coins, but the contents of a chest vary, so the sum only has a
    // lower bound of 180.
    EXPECT_GE(OwnedCount("Coins"), coins + 100 + 80);  // the chest has 80 coins or more

    coins = OwnedCount("Coins");
    // Still true from the first claim. Without the reset, TapThroughPrizes would return after one
    // round, before the second claim has ended.
    isDone = false;
    inbox->ClaimAll([&] { isDone = true; });
    TapThroughPrizes(isDone);
    AwaitNode("Content/Nothing");
    EXPECT_EQ(OwnedCount("Coins"), coins + 200);
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(Inbox, UnopenedChestsAreGroupedInEntries) {
    Start();
    Give("PrizeBox.Wood", 6);
    auto countChestEntries = [&] {
        return std::ranges::count_if(
            TitlesInInbox(), [](auto& title) { return title.View().starts_with("INBOX_CHEST"); });
    };
    inbox->Refresh(true);
    WaitUntil([&] { return countChestEntries() == 2; });  // one entry has five chests, the other has one
    // The badge counts entries and not chests: the welcome gift, the group of five and the single
    // chest make 3.
    WaitUntil([] { return TextOf("InboxButton/Pip") == "3"; });

    // The trophies for an arena count for the league in which its room was opened, in every time zone.
    const DateTime opened(2026, 12, 20, 12);
    // In this notation a minus sign means east of Greenwich, so local time is 13 hours ahead of
    // UTC. Noon on Sunday, 20 December becomes one o'clock on Monday, 21 December, which would be
    // outside the range if local time were compared with UTC. The change takes effect with tzset.
    setenv("TZ", "EAST-13", 1);
    tzset();
    // Has to be converted while the changed time zone is in force. The item is altered in the
    // client's own list, without the server.
    inbox->GetInbox()[0]->ArenaCreateDate = opened.ToLocalTime();
    inbox->GetInbox()[0]->ArenaTrophyQuantity = 7;
    int trophies = 0;
    // Start and end are the same moment, so the item counts only if both bounds are included. The
    // cached list has to be allowed, as the server knows nothing of the altered item, and the
    // answer has to come within the call, because nothing waits for it.
    inbox->GetArenaTrophies(true, opened, opened, [&](int won) { trophies = won; });
    // The environment belongs to the whole process, so the zone is set back for everything that
    // runs later.
    setenv("TZ", "UTC", 1);
    tzset();
    EXPECT_EQ(trophies, 7);

    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    WaitUntilStill();
    // The order matters: opening the group of five leaves one chest in one entry, and opening that
    // leaves none. This is why `left` can serve as the number of chests and also of entries.
    for (auto [title, left] : {std::pair("INBOX_CHESTS", 1), {"INBOX_CHEST", 0}}) {
        // GetInbox returns the list by value. It is kept in a variable because `item` is an
        // iterator into it.
        const auto items = inbox->GetInbox();
        const auto item = std::ranges::find(items, Text(title), [](auto& item) { return item->Message; });
        bool isDone = false;
        // Checks every update during the claim, not just the final state: with `left` at 1, the
        // group being opened must already be missing from the first update on.
        auto connection = DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([&](auto&) {
            EXPECT_LE(countChestEntries(), left) << "Chests that are being opened aren't listed";
        });
        inbox->Claim(*item, [&] { isDone = true; });
        TapThroughPrizes(isDone);
        EXPECT_EQ(OwnedCount("PrizeBox.Wood"), left);
        WaitUntil([&] { return countChestEntries() == left; });
    }
}

TEST_F(Inbox, TheBadgeCountsAChestWhenTheOpponentEndsAMatch) {
    StartMatch();
    // Noted while the board is open, because the command that ends the match needs the id after
    // the player has gone to the lobby.
    const Text id = Board().GameId();
    while (Board().Rules().Game->Player(Service<IAccountService>()->UserId())->Score < 50) {
        PlayAWord();
    }

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    // The badge has to settle at 1 first, so that the later change to 2 can be put down to the end
    // of the match.
    WaitUntil([] { return TextOf("InboxButton/Pip") == "1"; });
    Wait(1);

    // The opponent ends the match, and the player wins.
    ControlServer("setting=developer-commands-enabled:true");
    auto command = Make<CommandEvent>();
    command->Key = "multiplayer-end-game-win";
    command->Arguments = {id};
    const auto answer = SendRequest(Api::RunCommand(command));
    // The test never calls Refresh, so the client must find out about the chest by itself.
    WaitUntil([] { return TextOf("InboxButton/Pip") == "2"; });
}

TEST_F(Inbox, TheBadgeCountsANewLevelsChestAtOnce) {
    Start();
    AwaitNode("InboxButton/Pip");
    EXPECT_EQ(TextOf("InboxButton/Pip"), "1");
    Wait(1);

    Give("Stars", 600);
    // The level window is requested only once the client knows of the new level.
    WaitUntil([] { return Service<ILevelUpService>()->CheckLevelup(); });
    Service<ILevelUpService>()->ShowLevelup(nullptr);
    // No button is tapped after ShowLevelup, so the badge can't depend on the player closing the
    // window first.
    WaitUntil([] { return TextOf("InboxButton/Pip") == "2"; });
}

TEST_F(Inbox, TheBadgeCountsWhatCameWhileTheConnectionWasLost) {
    Start();
    AwaitNode("InboxButton/Pip");
    Wait(1);

    auto prize = NewEntry("league", "Gold", "LeagueReward");
    AddPrize(prize, "PrizeBox.Wood", 1);
    AddToInbox(ServerDatabase(), Service<IAccountService>()->UserId(), prize);
    // The connection isn't really cut. Writing to the database sends no news, which looks to the
    // client like news it has missed, and this event tells it so.
    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    WaitUntil([] { return TextOf("InboxButton/Pip") == "2"; });
}

TEST_F(Inbox, AnOpenedChestIsNotCountedInAnotherEntry) {
    Start();
    // One chest is the player's own, and another one is a prize from a league.
    Give("PrizeBox.Wood");
    auto leaguePrize = NewEntry("league", "Gold", "LeagueReward");
    AddPrize(leaguePrize, "PrizeBox.Wood", 1);
    AddToInbox(ServerDatabase(), Service<IAccountService>()->UserId(), leaguePrize);
    inbox->Refresh(true);
    WaitUntil([&] { return TitlesInInbox() == Titles{"INBOX_WELCOME", "Gold", "INBOX_CHEST"}; });

    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    CollectEntry(1);
    WaitUntil([&] { return TitlesInInbox() == Titles{"INBOX_WELCOME", "INBOX_CHEST"}; });
    // The titles are right already, but the text on the screen may follow later. The pause gives a
    // wrong count the time to show up.
    Wait(0.5);
    // One chest reads "A chest for you", and several read "Chests for you". The plural would mean
    // that the opened chest is still counted in the other entry.
    EXPECT_EQ(TextOf("Entries").find("Chests"), std::string::npos) << TextOf("Entries");
}

TEST_F(Inbox, AnEntryOnTheScreenUpdatesWhenANewDayBegins) {
    Start();
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    WaitUntil([&] { return TitlesInInbox().size() == 2; });
    Tap("InboxButton");
    WaitUntil([] { return Shows("Entries", "A chest for you"); });

    // No refresh follows this second chest, so the text can become plural only through what the
    // client does when the day changes.
    Give("PrizeBox.Wood");
    Skip(TimeSpan::FromDays(1));
    WaitUntil([] { return Shows("Entries", "Chests for you"); });
}

TEST_F(Inbox, CollectingEverythingTakesTwoClicks) {
    Start();
    Give("PrizeBox.Wood", 6);
    inbox->Refresh(true);
    WaitUntil([&] { return TitlesInInbox().size() == 3; });
    const int coins = OwnedCount("Coins");
    Tap("InboxButton");

    // The first click. The loading screen stays until the server has answered.
    {
        // Requests stay unanswered as long as this object exists, which makes the loading screen
        // certain to be seen. The end of the block lets them go on.
        const Connection hold = HoldRequests();
        Tap("CollectAll");
        AwaitNode("CancelLoading");
    }
    Tap("Summary/Done");
    AwaitNode("Content/Nothing");
    // The welcome gift has 200 coins and each of the six chests at least 80, so at least 680 are
    // added.
    EXPECT_GE(OwnedCount("Coins"), coins + 200 + 6 * 80);
    EXPECT_EQ(OwnedCount("PrizeBox.Wood"), 0);
}

TEST_F(Inbox, RewardsLeaveTheirOwnEntryWhileTheNextOneIsCollected) {
    Start();
    auto prize = NewEntry("league", "Gold", "LeagueReward");
    AddPrize(prize, "Coins", 120);
    AddToInbox(ServerDatabase(), Service<IAccountService>()->UserId(), prize);
    inbox->Refresh(true);
    WaitUntil([&] { return TitlesInInbox().size() == 2; });
    const int coins = OwnedCount("Coins");
    Tap("InboxButton");
    // Both entries are named before anything is collected, as the indices could shift once the
    // first entry leaves the list.
    AwaitNode("Entries").Children()[0]->name = "First";
    AwaitNode("Entries").Children()[1]->name = "Second";

    Tap("First/Entry/Take");
    WaitUntil([&] { return OwnedCount("Coins") == coins + 200; });
    // The coins have been counted, but the entry stays on the screen without its button until its
    // rewards have left it. The second entry is tapped in just this state, and its claim must not
    // be refused: 200 + 120 coins arrive in the end.
    EXPECT_TRUE(IsShown("First/Entry"));
    EXPECT_FALSE(IsShown("First/Entry/Take"));
    Tap("Second/Entry/Take");
    AwaitNode("Content/Nothing");
    EXPECT_EQ(OwnedCount("Coins"), coins + 320);
}

TEST_F(Inbox, AChestThatLoadsLateOpensAfterTheMatch) {
    Start();
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    WaitUntil([&] { return TitlesInInbox().size() == 2; });
    // The server's answer is late, and the player doesn't wait for it.
    const Connection hold = HoldRequests();
    const auto items = inbox->GetInbox();
    const auto chest =
        std::ranges::find(items, Text("INBOX_CHEST"), [](auto& item) { return item->Message; });
    // Claims without a callback, so nobody is told when the claim ends. Cancelling the loading
    // screen then means that the player no longer waits for the rewards.
    inbox->Claim(*chest, nullptr);
    Service<ILoadingScreenService>()->CancelLoading();
    // Giving up the wait doesn't give up the chest: its window still has to come, but must not
    // interrupt a match.
    AwaitPopupAfterMatch("PrizeBox_Popup");
}

TEST_F(Inbox, AChestThatFailsToOpenIsTriedOnceInThePlainGame) {
    Start();
    Give("PrizeBox.Wood");
    // Lists more faults than the one attempt that is expected, so that a repeated attempt would
    // fail too and be counted.
    ControlServer("route=prizebox/claim/v2&faults=400,400,400,400,400,400,400,400");
    Testing::HeardLog log;
    auto countFailures = [&] {
        // Counts by the exact text of the warning. If the client words it differently, the waits
        // below can't succeed.
        return std::ranges::count(log.Messages(LogLevel::Warn), "Prizebox Show Error");
    };
    // Taps the button of whatever window is in front.
    auto goOn = [&] {
        // Taps at most one button in a round, the first one found in this order, since a tap may
        // replace the window in front.
        Wait(0.5);
        for (const char* button : {"Collect", "Skip", "Done", "Button0", "Accept"}) {
            if (TryTap(button)) return;
        }
    };

    // In the plain game, chests open by themselves.
    Service<IStreamlineGameModeService>()->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    WaitUntil([&] {
        goOn();
        return countFailures() > 0;
    });
    // Twenty rounds of half a second or more give the client at least ten seconds to make the
    // mistake of trying again.
    for (int i = 0; i < 20; ++i) goOn();
    EXPECT_EQ(countFailures(), 1);
    // The welcome gift has been claimed automatically, while the chest that failed is still
    // listed.
    EXPECT_EQ(TitlesInInbox(), Titles{"INBOX_CHEST"});

    // Another chest comes to the same entry. The client tries that again, and opens both.
    ControlServer("route=prizebox/claim/v2&faults=");
    // The service remembers the listed prizes together with their number of rewards. The same
    // entry with one more chest therefore differs from what it remembers, and is claimed
    // automatically again.
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    WaitUntil([&] {
        goOn();
        return TitlesInInbox().empty();
    });

    // The player can also open a chest by hand that couldn't be opened before.
    ControlServer("route=prizebox/claim/v2&faults=400,400,400,400");
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    WaitUntil([&] {
        goOn();
        // The log has been running since the start of the test, so 2 means the earlier failure and
        // one new one. No popup may be left open, or the wait for the next one could find the
        // wrong window.
        return countFailures() == 2 && !popups->IsPopupOpen();
    });
    ControlServer("route=prizebox/claim/v2&faults=");
    inbox->Claim(inbox->GetInbox().at(0), nullptr);
    AwaitPopup("MessagePopupContent");
    // Leaves out the first letter, so that both "Coins" and "coins" match.
    EXPECT_NE(TextOf("Message").find("oins"), std::string::npos)
        << "The player is told what was in the chest";
}

TEST_F(Inbox, PrizesShareAnEntryWhileItsCardHasRoom) {
    Start();
    Give("PrizeBox.Wood");
    const std::pair<const char*, int> prizes[] = {
        {"PrizeBox.Wood", 1},
        {"Coins", 1350},
        {"PrizeBox.Silver", 1},
        {"Gems", 55},
        {"PrizeBox.Gold", 1},
    };
    for (auto& [commodityKey, quantity] : prizes) {
        auto entry = NewEntry(Concat("prize-", commodityKey), "DPC_TITLE", "DailyPointsChest");
        AddPrize(entry, commodityKey, quantity);
        AddToInbox(ServerDatabase(), Service<IAccountService>()->UserId(), entry);
    }
    inbox->Refresh(true);
    // There is no "INBOX_CHEST" in the list: the player's own chest has joined the shared entry.
    // One of the five prizes found no room there and keeps its original title.
    WaitUntil([&] { return TitlesInInbox() == Titles{"INBOX_WELCOME", "INBOX_PRIZES", "DPC_TITLE"}; });
    EXPECT_EQ(inbox->GetInbox()[1]->Rewards.size(), 4u);
    Tap("InboxButton");
    AwaitNode("Entry HOLDER/Entry");
    WaitUntilStill();

    // The player's own chest is opened together with those among the prizes, each of them once. This request
    // doesn't go through the client's inbox, so the client doesn't count the coins.
    allowsOtherBalance = true;
    // The id of one prize is enough to claim everything that shares its entry.
    const auto claimed = SendRequest(Api::ClaimInboxItem("prize-Coins"));
    WaitUntil([&] { return claimed.Ready(); });
    std::vector<Text> chestIds;
    for (auto& line : claimed.Result()->Data->RewardsReceived) {
        std::ranges::copy(line->CommodityInstanceIds, std::back_inserter(chestIds));
    }
    // The player's own chest and two of the three chests among the prizes; the third is in the
    // other entry.
    EXPECT_EQ(chestIds.size(), 3u);
    EXPECT_EQ(std::set(chestIds.begin(), chestIds.end()).size(), 3u);
}

TEST_F(Inbox, ATitleAndItsDetailArePunctuatedAsInThePlayersLanguage) {
    Start();
    auto entry = NewEntry("tile", "MASTERS_INBOX_TITLE", "UnclaimedLexaroMastersTiles");
    AddPrize(entry, "Tile.Masters.Gold", 1);
    AddToInbox(ServerDatabase(), Service<IAccountService>()->UserId(), entry);
    Service<ILocalizationService>()->ChangeLocale(GameLocale::French, nullptr);

    Tap("InboxButton");
    // French puts a no-break space before a colon. An ordinary space, or none as in English,
    // wouldn't match.
    WaitUntil([] { return Shows("Entries", "Un style que tu as gagné\u00A0: Or"); });
}

TEST_F(Inbox, CollectingEverythingIncludesTheDaysTicket) {
    Start();
    ReachLevel(8);
    WaitUntil([&] { return inbox->Tickets() == 1; });
    Tap("InboxButton");
    Tap("CollectAll");
    // The rewards come in two windows with the same button. The pause lets the first one close, so
    // that the second tap doesn't hit it again.
    for (int windows = 0; windows < 2; ++windows) {
        Tap("Summary/Done");
        Wait(1);
    }
    AwaitNode("Content/Nothing");
    EXPECT_EQ(OwnedCount("Tickets"), 1);
    EXPECT_FALSE(IsShown("RewardsTab/Pip"));

    Skip(TimeSpan::FromDays(1));
    // The ticket is offered anew on the next day, without a refresh by the test.
    WaitUntil([&] { return inbox->Tickets() == 1; });
}

TEST_F(Inbox, PlayersWithAccessToArenasGetADailyTicket) {
    Start();
    EXPECT_EQ(inbox->Tickets(), 0);
    ReachLevel(8);
    WaitUntil([&] { return inbox->Tickets() == 1; });
    EnterGame(CreateGame()->GameId);

    // A notification can open the inbox during a match.
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
    Tap("Tickets/Take");
    Tap("Summary/Done");
    Wait(2);
    EXPECT_EQ(OwnedCount("Tickets"), 1);

    CollectEntry(0);
    EXPECT_EQ(TitlesInInbox(), Titles{"INBOX_CHESTS"});
    bool isAnswered = false;
    // Asks the server again on the same day, after the ticket was taken. The answer must not bring
    // a second one.
    inbox->GetTickets([&](auto) { isAnswered = true; });
    WaitUntil([&] { return isAnswered; });
    EXPECT_EQ(inbox->Tickets(), 0);

    // Only the server's clock moves on here. Going back to the lobby has to make the client ask
    // for the new day's ticket.
    ControlServer("clock=" + DateTime::UtcNow().AddDays(1).ToString());
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([&] { return inbox->Tickets() == 1; });
}

// CreateItem is static and works on a parsed entry alone, so neither a client nor a server has to
// run.
TEST(InboxEntries, TakeTheirContentsFromTypeAndMetadata) {
    auto read = [](std::string_view json) {
        return InboxDataModule::CreateItem(*FromJson<LexaroRewardInboxEntryModel>(json));
    };
    // The metadata is a string that holds JSON of its own, hence the escaped quotes: it is parsed
    // in a second step, after the entry.
    auto arena = read(
        R"({"ItemType": {"InternalValue": "SitAndGo"}, "Metadata": "{\"TierName\": \"Gold\", \"TrophyQuantity\": 7, \"Rank\": 2}"})");
    EXPECT_EQ(arena->TemplateType, InboxTemplateType::ARENA);
    // The entry has no title, so the message comes from the name of the tier in the metadata.
    EXPECT_EQ(arena->Message, "Gold");
    EXPECT_EQ(arena->ArenaTrophyQuantity, 7);
    const auto referral = read(
        R"({"ItemType": {"InternalValue": "ReferralIncentive"}, "ReferenceId": "x", "Metadata": "{\"AvatarId\": 5}"})");
    EXPECT_EQ(referral->AvatarId, 0);
    EXPECT_TRUE(read(R"({"ItemType": {"InternalValue": "GameRoomInvite"}})")->IsInvite);
    // Unreadable metadata must not spoil the entry: the item is still created and falls back to
    // the title. The type is missing here as well.
    EXPECT_EQ(read(R"({"Metadata": "{broken", "Title": "Gift"})")->Message, "Gift");
}

static std::vector<Ref<LexaroRewardInboxEntryModel>> EntriesOf(const Server::Testing::Client& client) {
    return client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->UnclaimedRewards;
}

TEST(InboxServer, AFriendsGiftComesOnceADayAndNotToTheSender) {
    const Server::Testing::TestServer server;
    server.Set("clock=2024-01-01T12:00:00Z");
    const Server::Testing::Player anna(server);
    const Server::Testing::Player ben(server);
    const Server::Testing::Player stranger(server);
    // Makes Ben a favorite of Anna, which sets him apart from the stranger, who gets nothing.
    anna.Send(HttpMethod::Post, Concat("me/favorites/", ben.userId));
    SendGiftsRequest gifts;
    gifts.RecipientIds = {ben.userId, anna.userId, stranger.userId, 5};
    auto countGifts = [](const Server::Testing::Client& client) {
        return std::ranges::count(
            EntriesOf(client), Text("INBOX_INVITATION"), [](auto& entry) { return entry->Title; });
    };

    // The second request on the same day succeeds as well, but adds no gift: Ben still has one.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(anna.Failure(HttpMethod::Post, "gift/send", Server::Pack(gifts)));
    }
    EXPECT_EQ(countGifts(ben), 1);
    EXPECT_EQ(countGifts(anna), 0);
    EXPECT_EQ(countGifts(stranger), 0);
    EXPECT_EQ(ben.Get<GiftingStatusResponse>("gifting/status")->ReceivedGiftsCount, 1u);

    server.Set("clock=2024-01-02T12:00:00Z");
    // The status counts the gifts of the current day and starts again at 0, while yesterday's gift
    // stays in the inbox. With today's, Ben then has two entries.
    EXPECT_EQ(ben.Get<GiftingStatusResponse>("gifting/status")->ReceivedGiftsCount, 0u);
    EXPECT_FALSE(anna.Failure(HttpMethod::Post, "gift/send", Server::Pack(gifts)));
    EXPECT_EQ(countGifts(ben), 2);
}

TEST(InboxServer, AnEntryHoldsOnlyWhatItsCardCanShow) {
    // What counts is the number of lines and of chests, not the amounts. Five wooden chests fit,
    // but 3 + 3 = 6 chests don't, though they take up just two lines. Five separate lines are too
    // many.
    const std::pair<OrderedMap<Text, int>, bool> cases[] = {
        {{{"Coins", 900}, {"Gems", 9}, {"PrizeBox.Wood", 5}}, true},
        {{{"Coins", 1}, {"Gems", 1}, {"PrizeBox.Wood", 1}, {"PrizeBox.Silver", 1}, {"PrizeBox.Gold", 1}},
            false},
        {{{"PrizeBox.Wood", 3}, {"PrizeBox.Gold", 3}}, false},
        // All card packs are shown in one line.
        {{{"Coins", 1}, {"Gems", 1}, {"CardPack.Bronze", 1}, {"CardPack.Silver", 1}, {"CardPack.Gold", 1}},
            true},
    };
    for (auto& [prizes, fits] : cases) {
        EXPECT_EQ(Server::FitInOneEntry(prizes), fits) << prizes.Keys().back().Str();
    }
}

TEST(InboxServer, PlayersWithoutAlbumsStillSeeOtherPrizes) {
    const Server::Testing::TestServer server;
    const Server::Testing::Player anna(server);
    auto prizes = Server::InboxEntry("prizes", "ADVENTURES_INBOX_TITLE", "Adventure");
    for (auto* key : {"Coins", "CardPack.Bronze"}) AddPrize(prizes, key, 1);
    // Never expires, so the entry can't drop out of the list for a reason that has nothing to do
    // with albums.
    prizes.Expiration = DateTime::Max();
    AddToInbox(Kindrel::SqliteFile(server.Folder() / "server.db"), anna.userId, prizes);
    auto countShownPrizes = [&](auto& inbox) {
        const auto entry = std::ranges::find(
            inbox->UnclaimedRewards, prizes.RewardId, [](auto& entry) { return entry->RewardId; });
        // Expects the entry to be listed in both cases. What changes is the number of its rewards:
        // the coins alone at first, and the card pack too from level 3.
        return (*entry)->Rewards.size();
    };
    const auto before = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    EXPECT_EQ(countShownPrizes(before), 1u);

    anna.ReachLevel(3);
    const auto after = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    EXPECT_EQ(countShownPrizes(after), 2u);
    EXPECT_NE(after->Version, before->Version) << "With the same version, clients would keep the old list";
}

TEST(InboxServer, GroupedMatchPrizesExpireSeparately) {
    const Server::Testing::TestServer server;
    server.Set("clock=2024-01-05T12:00:00Z");
    const Server::Testing::Player anna(server);
    const std::pair<const char*, const char*> entriesByDay[] = {
        {"GameRoomMatchOfTheDay", "ROOMS_MATCH_OF_THE_DAY"},
        {"MatchOfTheDayIncentive", "INBOX_MATCH_OF_THE_DAY"},
        {"Ladder", "DUELS_INBOX_TITLE"},
        {"SitAndGo", "Gold"},
    };
    // Day 1 gives 100 coins and expires at noon on 31 January, day 2 gives 200 and expires on 1
    // February, and so on up to 400 coins. On 5 January, the server's date, all four can be
    // claimed.
    for (int day = 1; auto& [type, title] : entriesByDay) {
        auto entry = Server::InboxEntry(Concat("prize-", day), title, type);
        AddPrize(entry, "Coins", 100 * day);
        entry.Created = DateTime(2024, 1, day, 12);
        entry.Expiration = entry.Created.AddDays(30);
        AddToInbox(Kindrel::SqliteFile(server.Folder() / "server.db"), anna.userId, entry);
        ++day;
    }
    using TitlesAndCoins = std::vector<std::pair<Text, int>>;
    auto listPrizes = [&] {
        TitlesAndCoins prizes;
        for (auto& entry : EntriesOf(anna)) {
            if (entry->RewardId != "welcome") {
                // Looks at the first reward alone, so a group passes only if its coins are added
                // up in one line.
                prizes.emplace_back(entry->Title, entry->Rewards.at(0)->Quantity);
            }
        }
        return prizes;
    };
    // The first three types share an entry with 100 + 200 + 300 coins. The arena prize stays by
    // itself.
    EXPECT_EQ(listPrizes(), (TitlesAndCoins{{"INBOX_MATCHES", 600}, {"Gold", 400}}));
    // The prize of the first day expires.
    server.Set("clock=2024-01-31T13:00:00Z");
    // An hour after the first prize has expired, the group has shrunk to 200 + 300 coins but keeps
    // its title.
    EXPECT_EQ(listPrizes(), (TitlesAndCoins{{"INBOX_MATCHES", 500}, {"Gold", 400}}));

    // The player gets both remaining prizes at once.
    const int coins = anna.OwnedCount("Coins");
    EXPECT_FALSE(anna.Failure(HttpMethod::Post, "inbox/claim/prize-2"));
    // Claiming "prize-2" has already paid out "prize-3", so this must fail and not pay the 300
    // coins again.
    EXPECT_TRUE(anna.Failure(HttpMethod::Post, "inbox/claim/prize-3"))
        << "Another device may still show this prize";
    EXPECT_EQ(anna.OwnedCount("Coins"), coins + 500);
    EXPECT_EQ(listPrizes(), (TitlesAndCoins{{"Gold", 400}}));
}

TEST(InboxServer, AnEntryIsClaimedOnceByItsOwnerAndInTime) {
    Server::Testing::TestServer server;
    server.Set("clock=2024-01-01T12:00:00Z");
    const Server::Testing::Player anna(server);
    const Server::Testing::Player ben(server);
    auto versionOf = [](const Server::Testing::Client& client) {
        return client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed")->Version;
    };
    const int gems = anna.OwnedCount("Gems");
    const Text version = versionOf(anna);
    // Ben can't claim Anna's message.
    EXPECT_TRUE(Errors::Inbox::InboxMessageNotFound.Is(ben.Failure(HttpMethod::Post, "inbox/claim/welcome")));

    ClaimMultipleRewardsRequest claim;
    // One valid id given twice and one that doesn't exist. The request as a whole succeeds, names
    // the valid id once and pays once.
    claim.InboxIds = {"welcome", "other", "welcome"};
    EXPECT_EQ(anna.Post<ClaimMultipleRewardsResponse>("inbox/claim-multiple", claim)->RewardIds,
        std::vector<Text>{"welcome"});
    // After a crash, the server still knows that the message was claimed.
    server.Restart();
    // Set again after the restart, so that the list can't be empty merely because the message has
    // expired.
    server.Set("clock=2024-01-01T12:00:00Z");
    EXPECT_TRUE(EntriesOf(anna).empty());
    // A changed version tells clients that the list they hold is out of date.
    EXPECT_NE(versionOf(anna), version);
    EXPECT_TRUE(Errors::Inbox::InboxMessageRewardsAlreadyClaimed.Is(
        anna.Failure(HttpMethod::Post, "inbox/claim/welcome")));
    EXPECT_EQ(anna.OwnedCount("Gems"), gems + 10);

    // Ben's message expires.
    EXPECT_EQ(EntriesOf(ben).size(), 1u);
    server.Set("clock=2024-01-31T12:00:00Z");
    EXPECT_TRUE(EntriesOf(ben).empty());
    EXPECT_TRUE(ben.Failure(HttpMethod::Post, "inbox/claim/welcome"));
    // `gems` was read from Anna before her claim. It serves for Ben too, as new players start with
    // the same amount.
    EXPECT_EQ(ben.OwnedCount("Gems"), gems);
}

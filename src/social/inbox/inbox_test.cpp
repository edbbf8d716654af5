#include <gtest/gtest.h>

#include "base/json.h"
#include "devtools/api/records/command_routes.h"
#include "engine/hand.h"
#include "engine/node.h"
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
#include "platform/services/api/account_service.h"
#include "server/core/testing.h"
#include "server/social/inbox.h"
#include "social/api/records/invites.h"
#include "social/inbox/inbox_service.h"

using namespace Lexaro;

namespace {

struct Inbox : testing::Test, RunningMatch {
    Service<IInboxService> inbox;
    Service<IPopupsService> popups;

    static int Owns(const Text& key) { return Service<ILexaroProfileService>()->GetInventory(key); }
    // Closes the windows with prizes, one after the other, until `done` becomes true.
    void TapThroughPrizes(const bool& done) {
        Until([&] {
            Wait(0.5);
            for (const char* button : {"Collect", "Skip", "Done"}) {
                if (Sees(button) && Hand::Obstacle(button).empty()) Hand::Tap(button);
            }
            return done;
        });
    }
    // Claims the first entry in the inbox.
    void TakeFirst() {
        bool done = false;
        auto hearing =
            DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([&](auto&) { done = true; });
        Await("Entries").Children()[0]->name = "First";
        Tap("First/Entry/Take");
        TapThroughPrizes(done);
    }
    std::vector<Text> Titles() {
        std::vector<Text> titles;
        for (auto& item : inbox->GetInbox()) titles.push_back(item->Message);
        return titles;
    }
};

}

TEST_F(Inbox, TheWelcomeGiftSurvivesAFailedClaim) {
    Start();
    Await("InboxButton/Pip");
    EXPECT_EQ(Reads("InboxButton/Pip"), "1");
    Look("inbox-1-lobby");
    const int coins = Owns("Coins");
    const Text layer = Service<IRewardService>()->GetSortingLayer();
    Tap("InboxButton");
    Await("Entry HOLDER/Entry");
    Look("inbox-2-gift");

    // The claim fails.
    TellServer("faults=400&route=inbox/claim");
    TakeFirst();
    EXPECT_EQ(Titles(), std::vector<Text>{"INBOX_WELCOME"});
    EXPECT_EQ(Owns("Coins"), coins);

    // The player tries again.
    Testing::HeardLog log;
    TakeFirst();
    Await("Content/Nothing");
    Look("inbox-3-empty");
    EXPECT_EQ(Owns("Coins"), coins + 200);
    EXPECT_EQ(Service<IRewardService>()->GetSortingLayer(), "Popups");  // the player sees the new coins
    Tap("PageHeader/Back");
    Until([&] { return !popups->IsPopupOpen(); });
    EXPECT_FALSE(Sees("InboxButton/Pip"));
    EXPECT_EQ(Service<IRewardService>()->GetSortingLayer(), layer);
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(Inbox, ClaimedCoinsAppearEvenIfTheAnswerIsLost) {
    Start();
    const int coins = Owns("Coins");
    Tap("InboxButton");
    Await("Entries").Children()[0]->name = "First";

    TellServer("faults=garbage&route=inbox/claim");
    Tap("First/Entry/Take");
    Until([&] { return Owns("Coins") == coins + 200; });
    EXPECT_TRUE(popups->IsPopupOpen())
        << "An open popup keeps the client from refreshing the coins by itself";
}

// Messages out of sight only take up their place, without any contents.
TEST_F(Inbox, OnlyVisibleMessagesAreBuilt) {
    static constexpr int Many = 200;
    Start();
    const int self = Service<IAccountService>()->UserId();
    Kindrel::SqliteFile database(_serverData / "0" / "server.db");
    for (int i = 0; i < Many; ++i) {
        LexaroRewardInboxEntryModel entry;
        entry.RewardId = Concat("friend-", i);
        entry.Title = "INBOX_NEW_FRIEND";
        entry.ItemType = Make<RewardInboxItemTypeV2>();
        entry.ItemType->InternalValue = "Message";
        entry.ReferenceId = Concat(self);
        entry.Created = Clock::Instance()->ServerTime();
        entry.Expiration = entry.Created.AddDays(1);
        database.Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {self, entry.RewardId, Server::Pack(entry)});
    }
    Quit();
    Start();
    Tap("InboxButton");
    auto& messages = Await("Content/Messages");
    Settle();
    // The messages that have contents.
    auto rows = [&] {
        std::vector<size_t> seen;
        for (size_t i = 0; i < Many; ++i) {
            if (messages.Child(i).ChildCount() > 0) seen.push_back(i);
        }
        return seen;
    };
    EXPECT_LT(rows().size(), 25u);
    EXPECT_EQ(rows().front(), 0u);
    Look("inbox-6-many");
    for (int drags = 0; drags < 100 && rows().back() + 1 < Many; ++drags) {
        Hand::Drag("Inbox", {0, 500});
        Wait(0.1);
    }
    EXPECT_LT(rows().size(), 25u);
    EXPECT_EQ(rows().back() + 1, size_t(Many));
    Look("inbox-7-last");
}

TEST_F(Inbox, UncollectedPrizesArriveWhenTheirTimeIsOver) {
    // The player lays ten words.
    Open();
    auto weekly = Service<IQuestService>()->GetQuest("300");
    for (int words = 0; words < 10; ++words) {
        ASSERT_FALSE(Board().IsGameOver());
        ASSERT_TRUE(LayWord(0.9));
        Tap("Play");
        Until([&] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }
    GiveUp();
    Until([&] { return weekly->ProgressModel->Progress == 10; });

    // The chest for the day's points is sent to the inbox at once.
    bool sent = false;
    Service<ChallengesService>()->Dismiss(Service<IDailyPointChestService>()->CurrentChallenge()->Id(),
        ChallengesService::Dismissal::ToInbox, [&](HarbixResponse<> result) { sent = result.IsSuccess(); });
    Until([&] { return sent; });
    auto refresh = [&] {
        bool refreshed = false;
        inbox->Refresh(true, [&](auto) { refreshed = true; });
        Until([&] { return refreshed; });
    };
    refresh();
    EXPECT_EQ(Titles(), (std::vector<Text>{"INBOX_WELCOME", "DPC_TITLE"}));
    EXPECT_EQ(Owns("PrizeBox.Wood"), 0);

    // The prize for the weekly quest comes when the week is over.
    TellServer("clock=" + DateTime::UtcNow().AddDays(7).ToString());
    refresh();
    const std::vector<Text> titles{"INBOX_WELCOME", "INBOX_PRIZES"};
    EXPECT_EQ(Titles(), titles);
    // The chest, and the coins for ten words. The prizes for more words weren't earned.
    EXPECT_EQ(inbox->GetInbox()[1]->Rewards.size(), 2u);
    TellServer("clock=" + DateTime::UtcNow().AddDays(8).ToString());
    refresh();
    EXPECT_EQ(Titles(), titles);

    // First, the game tells the player about a new level and what it unlocks.
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Tap("Collect");
    Tap("Accept");
    Tap("InboxButton");
    Await("Entry HOLDER/Entry");
    Look("inbox-4-prizes");
    EXPECT_EQ(Reads("Entries").find('{'), std::string::npos) << Reads("Entries");

    // While one claim is running, another one ends at once, without any effect.
    Testing::HeardLog log;
    bool done = false, refused = false;
    int coins = Owns("Coins");
    inbox->Claim(inbox->GetInbox()[1], [&] { done = true; });
    inbox->ClaimAll([&] { refused = true; });
    EXPECT_TRUE(refused);
    TapThroughPrizes(done);
    EXPECT_EQ(Titles(), std::vector<Text>{"INBOX_WELCOME"});
    EXPECT_GE(Owns("Coins"), coins + 100 + 80);  // the chest has 80 coins or more

    coins = Owns("Coins");
    done = false;
    inbox->ClaimAll([&] { done = true; });
    TapThroughPrizes(done);
    Await("Content/Nothing");
    EXPECT_EQ(Owns("Coins"), coins + 200);
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});
}

TEST_F(Inbox, UnopenedChestsAreGroupedInEntries) {
    Start();
    Give("PrizeBox.Wood", 6);
    auto chests = [&] {
        return std::ranges::count_if(
            Titles(), [](auto& title) { return title.View().starts_with("INBOX_CHEST"); });
    };
    inbox->Refresh(true);
    Until([&] { return chests() == 2; });  // one entry has five chests, the other has one
    Until([] { return Reads("InboxButton/Pip") == "3"; });

    // The trophies for an arena count for the league in which its room was opened, in every time zone.
    const DateTime opened(2026, 12, 20, 12);
    setenv("TZ", "EAST-13", 1);
    tzset();
    inbox->GetInbox()[0]->ArenaCreateDate = opened.ToLocalTime();
    inbox->GetInbox()[0]->ArenaTrophyQuantity = 7;
    int trophies = 0;
    inbox->GetArenaTrophies(true, opened, opened, [&](int won) { trophies = won; });
    setenv("TZ", "UTC", 1);
    tzset();
    EXPECT_EQ(trophies, 7);

    Tap("InboxButton");
    Await("Entry HOLDER/Entry");
    Look("inbox-5-chests");
    for (auto [title, left] : {std::pair("INBOX_CHESTS", 1), {"INBOX_CHEST", 0}}) {
        const auto items = inbox->GetInbox();
        const auto item = std::ranges::find(items, Text(title), [](auto& item) { return item->Message; });
        bool done = false;
        auto heard = DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>(
            [&](auto&) { EXPECT_LE(chests(), left) << "Chests that are being opened aren't listed"; });
        inbox->Claim(*item, [&] { done = true; });
        TapThroughPrizes(done);
        EXPECT_EQ(Owns("PrizeBox.Wood"), left);
        Until([&] { return chests() == left; });
    }
}

TEST_F(Inbox, TheBadgeCountsAChestWhenTheOpponentEndsAMatch) {
    Open();
    const Text id = Board().GameId();
    while (Board().Rules().Game->Player(Service<IAccountService>()->UserId())->Score < 50) {
        ASSERT_TRUE(LayWord());
        Tap("Play");
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Until([] { return Reads("InboxButton/Pip") == "1"; });
    Wait(1);

    // The opponent ends the match, and the player wins.
    TellServer("setting=developer-commands-enabled:true");
    auto command = Make<CommandEvent>();
    command->Key = "multiplayer-end-game-win";
    command->Arguments = {id};
    const auto answer = Ask(Api::RunCommand(command));
    Until([] { return Reads("InboxButton/Pip") == "2"; });
}

TEST_F(Inbox, TheBadgeCountsANewLevelsChestAtOnce) {
    Start();
    Await("InboxButton/Pip");
    EXPECT_EQ(Reads("InboxButton/Pip"), "1");
    Wait(1);

    Give("Stars", 600);
    Until([] { return Service<ILevelUpService>()->CheckLevelup(); });
    Service<ILevelUpService>()->ShowLevelup(nullptr);
    Until([] { return Reads("InboxButton/Pip") == "2"; });
}

TEST_F(Inbox, AnOpenedChestIsNotCountedInAnotherEntry) {
    Start();
    // One chest is the player's own, and another one is a prize from a league.
    Give("PrizeBox.Wood");
    auto entry = Server::InboxEntry("league", "Gold", "LeagueReward");
    auto& chest = *entry.Rewards.emplace_back(Make<LineItemAdjustmentDto>());
    chest.CommodityKey = "PrizeBox.Wood";
    chest.Quantity = 1;
    entry.Created = Clock::Instance()->ServerTime();
    entry.Expiration = entry.Created.AddDays(1);
    Kindrel::SqliteFile(_serverData / "0" / "server.db")
        .Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {Service<IAccountService>()->UserId(), entry.RewardId, Server::Pack(entry)});
    inbox->Refresh(true);
    const std::vector<Text> others{"INBOX_WELCOME", "INBOX_CHEST"};
    Until([&] { return Titles() == std::vector<Text>{"INBOX_WELCOME", "Gold", "INBOX_CHEST"}; });

    Tap("InboxButton");
    Await("Entry HOLDER/Entry");
    Await("Entries").Children()[1]->name = "League";
    bool done = false;
    auto hearing = DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([&](auto&) { done = true; });
    Tap("League/Entry/Take");
    TapThroughPrizes(done);
    Until([&] { return Titles() == others; });
    Wait(0.5);
    EXPECT_EQ(Reads("Entries").find("Chests"), std::string::npos) << Reads("Entries");
}

TEST_F(Inbox, AnEntryOnTheScreenUpdatesWhenANewDayBegins) {
    Start();
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    Until([&] { return Titles().size() == 2; });
    Tap("InboxButton");
    Until([] { return Reads("Entries").find("A chest for you") != std::string::npos; });

    Give("PrizeBox.Wood");
    Skip(TimeSpan::FromDays(1));
    Until([] { return Reads("Entries").find("Chests for you") != std::string::npos; });
}

TEST_F(Inbox, CollectingEverythingTakesTwoClicks) {
    Start();
    Give("PrizeBox.Wood", 6);
    inbox->Refresh(true);
    Until([&] { return Titles().size() == 3; });
    const int coins = Owns("Coins");
    Tap("InboxButton");

    // The first click. The loading screen stays until the server has answered.
    {
        const Connection end([] { TellServer("hold=off"); });
        TellServer("hold=on");
        Tap("CollectAll");
        Await("CancelLoading");
    }
    Tap("Summary/Done");
    Await("Content/Nothing");
    EXPECT_GE(Owns("Coins"), coins + 200 + 6 * 80);
    EXPECT_EQ(Owns("PrizeBox.Wood"), 0);
}

TEST_F(Inbox, AChestThatLoadsLateOpensAfterTheMatch) {
    Start();
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    Until([&] { return Titles().size() == 2; });
    // The server's answer is late, and the player doesn't wait for it.
    const Connection end([] { TellServer("hold=off"); });
    TellServer("hold=on");
    const auto items = inbox->GetInbox();
    const auto chest =
        std::ranges::find(items, Text("INBOX_CHEST"), [](auto& item) { return item->Message; });
    inbox->Claim(*chest, nullptr);
    Service<ILoadingScreenService>()->CancelLoading();
    AwaitPopupAfterMatch("PrizeBox_Popup");
}

TEST_F(Inbox, AChestThatFailsToOpenIsTriedOnceInThePlainGame) {
    Start();
    Give("PrizeBox.Wood");
    TellServer("route=prizebox/claim/v2&faults=400,400,400,400,400,400,400,400");
    Testing::HeardLog log;
    auto refusals = [&] { return std::ranges::count(log.Messages(LogLevel::Warn), "Prizebox Show Error"); };
    auto goOn = [&] {
        Wait(0.5);
        for (const char* button : {"Collect", "Skip", "Done", "Button0", "Accept"}) {
            if (Sees(button) && Hand::Obstacle(button).empty()) return Hand::Tap(button);
        }
    };

    // In the plain game, chests open by themselves.
    Service<IStreamlineGameModeService>()->SetUserGameMode(StreamlineGameMode::Streamline, /*isSwap=*/true);
    Until([&] {
        goOn();
        return refusals() > 0;
    });
    for (int i = 0; i < 20; ++i) goOn();
    EXPECT_EQ(refusals(), 1);
    EXPECT_EQ(Titles(), std::vector<Text>{"INBOX_CHEST"});

    // Another chest comes to the same entry. The client tries that again, and opens both.
    TellServer("route=prizebox/claim/v2&faults=");
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    Until([&] {
        goOn();
        return Titles().empty();
    });

    // The player can also open a chest by hand that couldn't be opened before.
    TellServer("route=prizebox/claim/v2&faults=400,400,400,400");
    Give("PrizeBox.Wood");
    inbox->Refresh(true);
    Until([&] {
        goOn();
        return refusals() == 2 && !popups->IsPopupOpen();
    });
    TellServer("route=prizebox/claim/v2&faults=");
    inbox->Claim(inbox->GetInbox().at(0), nullptr);
    AwaitPopup("MessagePopupContent");
    EXPECT_NE(Reads("Message").find("oins"), std::string::npos) << "The player is told what was in the chest";
}

TEST_F(Inbox, PrizesShareAnEntryWhileItsCardHasRoom) {
    Start();
    Give("PrizeBox.Wood");
    Kindrel::SqliteFile database(_serverData / "0" / "server.db");
    const std::pair<const char*, int> prizes[] = {
        {"PrizeBox.Wood", 1},
        {"Coins", 1350},
        {"PrizeBox.Silver", 1},
        {"Gems", 55},
        {"PrizeBox.Gold", 1},
    };
    for (auto& [prize, quantity] : prizes) {
        LexaroRewardInboxEntryModel entry;
        entry.RewardId = Concat("prize-", prize);
        entry.Title = "DPC_TITLE";
        entry.ItemType = Make<RewardInboxItemTypeV2>();
        entry.ItemType->InternalValue = "DailyPointsChest";
        entry.Created = Clock::Instance()->ServerTime();
        entry.Expiration = entry.Created.AddDays(1);
        auto& line = *entry.Rewards.emplace_back(Make<LineItemAdjustmentDto>());
        line.CommodityKey = prize;
        line.Quantity = quantity;
        database.Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {Service<IAccountService>()->UserId(), entry.RewardId, Server::Pack(entry)});
    }
    inbox->Refresh(true);
    Until([&] { return Titles() == std::vector<Text>{"INBOX_WELCOME", "INBOX_PRIZES", "DPC_TITLE"}; });
    EXPECT_EQ(inbox->GetInbox()[1]->Rewards.size(), 4u);
    Tap("InboxButton");
    Await("Entry HOLDER/Entry");
    Look("inbox-8-together");

    // The player's own chest is opened together with those among the prizes, each of them once. This request
    // doesn't go through the client's inbox, so the client doesn't count the coins.
    purseDiffers = true;
    const auto claimed = Ask(Api::ClaimInboxItem("prize-Coins"));
    Until([&] { return claimed.Ready(); });
    std::vector<Text> chests;
    for (auto& line : claimed.Result()->Data->RewardsReceived) {
        std::ranges::copy(line->CommodityInstanceIds, std::back_inserter(chests));
    }
    std::ranges::sort(chests);
    EXPECT_EQ(chests.size(), 3u);
    EXPECT_TRUE(std::ranges::adjacent_find(chests) == chests.end());
}

TEST_F(Inbox, CollectingEverythingIncludesTheDaysTicket) {
    Start();
    ReachLevel(8);
    Until([&] { return inbox->Tickets() == 1; });
    Tap("InboxButton");
    Tap("CollectAll");
    for (int windows = 0; windows < 2; ++windows) {
        Tap("Summary/Done");
        Wait(1);
    }
    Await("Content/Nothing");
    EXPECT_EQ(Owns("Tickets"), 1);
    EXPECT_FALSE(Sees("RewardsTab/Pip"));

    Skip(TimeSpan::FromDays(1));
    Until([&] { return inbox->Tickets() == 1; });
}

TEST_F(Inbox, PlayersWithAccessToArenasGetADailyTicket) {
    Start();
    EXPECT_EQ(inbox->Tickets(), 0);
    ReachLevel(8);
    Until([&] { return inbox->Tickets() == 1; });
    Enter(Create()->GameId);

    // A notification can open the inbox during a match.
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
    Tap("Tickets/Take");
    Tap("Summary/Done");
    Wait(2);
    EXPECT_EQ(Owns("Tickets"), 1);

    TakeFirst();
    EXPECT_EQ(Titles(), std::vector<Text>{"INBOX_CHESTS"});
    bool asked = false;
    inbox->GetTickets([&](auto) { asked = true; });
    Until([&] { return asked; });
    EXPECT_EQ(inbox->Tickets(), 0);

    TellServer("clock=" + DateTime::UtcNow().AddDays(1).ToString());
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Until([&] { return inbox->Tickets() == 1; });
}

TEST(InboxEntries, TakeTheirContentsFromTypeAndMetadata) {
    auto read = [](std::string_view json) {
        return InboxDataModule::Hydrate(*FromJson<LexaroRewardInboxEntryModel>(json));
    };
    auto arena = read(
        R"({"ItemType": {"InternalValue": "SitAndGo"}, "Metadata": "{\"TierName\": \"Gold\", \"TrophyQuantity\": 7, \"Rank\": 2}"})");
    EXPECT_EQ(arena->TemplateType, InboxTemplateType::ARENA);
    EXPECT_EQ(arena->Message, "Gold");
    EXPECT_EQ(arena->ArenaTrophyQuantity, 7);
    const auto referral = read(
        R"({"ItemType": {"InternalValue": "ReferralIncentive"}, "ReferenceId": "x", "Metadata": "{\"AvatarId\": 5}"})");
    EXPECT_EQ(referral->AvatarId, 0);
    EXPECT_TRUE(read(R"({"ItemType": {"InternalValue": "GameRoomInvite"}})")->IsInvite);
    EXPECT_EQ(read(R"({"Metadata": "{broken", "Title": "Gift"})")->Message, "Gift");
}

TEST(InboxServer, AFriendsGiftComesOnceADayAndNotToTheSender) {
    Server::Testing::TestServer server;
    Server::Testing::Client anna(server);
    Server::Testing::Client ben(server);
    server.Set("clock=2024-01-01T12:00:00Z");
    const int annaId = anna.Register()->Id;
    const int benId = ben.Register()->Id;
    SendGiftsRequest gifts;
    gifts.RecipientIds = {benId, annaId, 5};
    auto gift = [&](auto& client) {
        const auto entries =
            client.template Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed/")->UnclaimedRewards;
        return std::ranges::count(
            entries, Text("INBOX_INVITATION"), [](auto& entry) { return entry->Title; });
    };

    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(anna.Failure(HttpMethod::Post, "gift/send", Server::Pack(gifts)));
    }
    EXPECT_EQ(gift(ben), 1);
    EXPECT_EQ(gift(anna), 0);
    EXPECT_EQ(ben.Get<GiftingStatusResponse>("gifting/status")->ReceivedGiftsCount, 1u);

    server.Set("clock=2024-01-02T12:00:00Z");
    EXPECT_EQ(ben.Get<GiftingStatusResponse>("gifting/status")->ReceivedGiftsCount, 0u);
    EXPECT_FALSE(anna.Failure(HttpMethod::Post, "gift/send", Server::Pack(gifts)));
    EXPECT_EQ(gift(ben), 2);
}

TEST(InboxServer, AnEntryHoldsOnlyWhatItsCardCanShow) {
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
        EXPECT_EQ(Server::FitsAnEntry(prizes), fits) << prizes.Keys().back().Str();
    }
}

TEST(InboxServer, PlayersWithoutAlbumsStillSeeOtherPrizes) {
    Server::Testing::TestServer server;
    Server::Testing::Client anna(server);
    const int annaId = anna.Register()->Id;
    auto prizes = Server::InboxEntry("prizes", "ADVENTURES_INBOX_TITLE", "Adventure");
    for (auto* key : {"Coins", "CardPack.Bronze"}) {
        prizes.Rewards.emplace_back(Make<LineItemAdjustmentDto>())->CommodityKey = key;
    }
    prizes.Expiration = DateTime::Max();
    Kindrel::SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
            {annaId, prizes.RewardId, Server::Pack(prizes)});
    auto shown = [&](auto& inbox) {
        const auto entry = std::ranges::find(
            inbox->UnclaimedRewards, prizes.RewardId, [](auto& entry) { return entry->RewardId; });
        return (*entry)->Rewards.size();
    };
    const auto before = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    EXPECT_EQ(shown(before), 1u);

    anna.ReachLevel(3);
    const auto after = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    EXPECT_EQ(shown(after), 2u);
    EXPECT_NE(after->Version, before->Version) << "With the same version, clients would keep the old list";
}

TEST(InboxServer, GroupedMatchPrizesExpireSeparately) {
    Server::Testing::TestServer server;
    Server::Testing::Client anna(server);
    server.Set("clock=2024-01-05T12:00:00Z");
    const int annaId = anna.Register()->Id;
    const std::pair<const char*, const char*> kinds[] = {
        {"GameRoomMatchOfTheDay", "ROOMS_MATCH_OF_THE_DAY"},
        {"MatchOfTheDayIncentive", "INBOX_MATCH_OF_THE_DAY"},
        {"Ladder", "DUELS_INBOX_TITLE"},
        {"SitAndGo", "Gold"},
    };
    for (int day = 1; auto& [kind, title] : kinds) {
        auto entry = Server::InboxEntry(Concat("prize-", day), title, kind);
        auto& line = *entry.Rewards.emplace_back(Make<LineItemAdjustmentDto>());
        line.CommodityKey = "Coins";
        line.Quantity = 100 * day;
        entry.Created = DateTime(2024, 1, day, 12);
        entry.Expiration = entry.Created.AddDays(30);
        Kindrel::SqliteFile(server.Folder() / "server.db")
            .Run("INSERT INTO inbox (user, id, entry) VALUES (?, ?, ?)",
                {annaId, entry.RewardId, Server::Pack(entry)});
        ++day;
    }
    auto coins = [&] {
        return anna.Get<InventoryResponse>("inventory/me/inventory")->OwnedItems.Get("Coins")->Count;
    };
    auto list = [&] {
        std::vector<std::pair<Text, int>> entries;
        const auto answer = anna.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed/");
        for (auto& entry : answer->UnclaimedRewards) {
            if (entry->RewardId != "welcome") {
                entries.emplace_back(entry->Title, entry->Rewards.at(0)->Quantity);
            }
        }
        return entries;
    };
    using Entries = std::vector<std::pair<Text, int>>;
    EXPECT_EQ(list(), (Entries{{"INBOX_MATCHES", 600}, {"Gold", 400}}));
    // The prize of the first day expires.
    server.Set("clock=2024-01-31T13:00:00Z");
    EXPECT_EQ(list(), (Entries{{"INBOX_MATCHES", 500}, {"Gold", 400}}));

    // The player gets both remaining prizes at once.
    const int before = coins();
    EXPECT_FALSE(anna.Failure(HttpMethod::Post, "inbox/claim/prize-2"));
    EXPECT_TRUE(anna.Failure(HttpMethod::Post, "inbox/claim/prize-3"))
        << "Another device may still show this prize";
    EXPECT_EQ(coins(), before + 500);
    EXPECT_EQ(list(), (Entries{{"Gold", 400}}));
}

TEST(InboxServer, AnEntryIsClaimedOnceByItsOwnerAndInTime) {
    Server::Testing::TestServer server;
    Server::Testing::Client anna(server);
    Server::Testing::Client ben(server);
    server.Set("clock=2024-01-01T12:00:00Z");
    anna.Register();
    ben.Register();
    auto list = [](auto& client) {
        return client.template Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed/");
    };
    auto gems = [](auto& client) {
        return client.template Get<InventoryResponse>("inventory/me/inventory")
            ->OwnedItems.Get("Gems")
            ->Count;
    };
    const int before = gems(anna);
    const Text version = list(anna)->Version;
    // Ben can't claim Anna's message.
    EXPECT_TRUE(Errors::Inbox::InboxMessageNotFound.Is(ben.Failure(HttpMethod::Post, "inbox/claim/welcome")));

    ClaimMultipleRewardsRequest twice;
    twice.InboxIds = {"welcome", "other", "welcome"};
    EXPECT_EQ(anna.Post<ClaimMultipleRewardsResponse>("inbox/claim-multiple", twice)->RewardIds,
        std::vector<Text>{"welcome"});
    // After a crash, the server still knows that the message was claimed.
    server.Restart();
    server.Set("clock=2024-01-01T12:00:00Z");
    EXPECT_TRUE(list(anna)->UnclaimedRewards.empty());
    EXPECT_NE(list(anna)->Version, version);
    EXPECT_TRUE(Errors::Inbox::InboxMessageRewardsAlreadyClaimed.Is(
        anna.Failure(HttpMethod::Post, "inbox/claim/welcome")));
    EXPECT_EQ(gems(anna), before + 10);

    // Ben's message expires.
    EXPECT_EQ(list(ben)->UnclaimedRewards.size(), 1);
    server.Set("clock=2024-01-31T12:00:00Z");
    EXPECT_TRUE(list(ben)->UnclaimedRewards.empty());
    EXPECT_TRUE(ben.Failure(HttpMethod::Post, "inbox/claim/welcome"));
    EXPECT_EQ(gems(ben), before);
}

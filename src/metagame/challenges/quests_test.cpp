/*
 * Plays the life of quests and daily chests from the first word to the collected prize, at three
 * depths. The `Quests` tests operate the client's interface and services against a server, the
 * `QuestsServer` tests send requests without any interface, and the `Challenges` tests check
 * single records in memory. Progress usually starts in the server's table `tallies`, reaches the
 * client with a refresh, and then shows in models, cards, toasts and popups. Answers arrive later
 * than the calls that cause them, so the tests wait for a state before they read it. Settings and
 * clocks must be in place before the step that depends on them.
 */
#include <gtest/gtest.h>

#include "base/json.h"
#include "education/api/ftue_service.h"
#include "engine/hand.h"
#include "engine/http.h"
#include "engine/image.h"
#include "engine/node.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/board/testing.h"
#include "metagame/api/daily_point_chest_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/records/reward_inbox.h"
#include "metagame/challenges/quest_service.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/foundation/testing.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/word_dictionary_factory.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"
#include "server/core/testing.h"

using namespace Lexaro;

namespace {

// Ids in content/server/quests.json.
constexpr int WoodenChest = 1, SilverChest = 2;  // of the day
// These numbers name a kind of quest, not one player's copy of it. The copy has an `Id` of its
// own, which the server's routes expect.
constexpr int FirstQuest = 100, DailyQuest = 200, WeeklyQuest = 300;

// The service handles are made with the fixture, before a test calls `Start()` or `StartMatch()`.
// The helpers below use them only after that call.
struct Quests : testing::Test, RunningMatch {
    Service<IQuestService> quests;
    Service<IDailyPointChestService> chests;
    Service<IPopupsService> popups;

    Ref<QuestModel> Quest(int id) { return quests->GetQuest(Concat(id)); }
    bool HasQuest(int id) { return quests->HasQuest(Concat(id)); }
    // Quests come with an answer of the server, so a test that needs one right after `Start()`
    // waits here. The place of the call is passed on, so that `WaitUntil` gets the test's place
    // instead of this helper's.
    void AwaitQuest(int id, Where where = Where::current()) {
        WaitUntil([&] { return HasQuest(id); }, DefaultLimit, where);
    }
    // Gives a quest's card on the page a name of its own, because all have the same. Returns the name.
    Text NameCard(size_t index) {
        // Index 2 gives "QuestCard2". Naming the same card again changes nothing, so the tests can
        // call this anew before each lookup, even if the page has made new cards since. The card
        // must already exist.
        const Text name = Concat("QuestCard", index);
        AwaitNode("QuestCards").Children()[index]->name = name;
        return name;
    }
    void TapCard(size_t index) { Tap(NameCard(index)); }
    void Close() {
        // Waits for the popup to go, so that the next tap of the test can't land on it.
        Tap("Card/Close");
        AwaitNoPopup();
    }
    // Taps whatever collects, skips or closes prizes, until no popup is open.
    void TapThroughPrizes() {
        // Without this first wait, the loop below could find no popup yet, and return before the
        // prize has appeared.
        WaitUntil([&] { return popups->IsPopupOpen(); });
        WaitUntil([&] {
            // The condition acts as well as checks: each round waits half a second, tries all
            // three buttons, because the test doesn't know which step of the prize is showing, and
            // then looks whether a popup is left.
            Wait(0.5);
            for (const char* button : {"Collect", "Skip", "Done"}) TryTap(button);
            return !popups->IsPopupOpen();
        });
    }
    // Changes what the player has done today, in the server's table `tallies`. Then the client requests the
    // quests that follow from it.
    void SetTallies(std::initializer_list<const char*> statistics, int count) {
        // The division drops the time of day, so the whole day shares one number. It uses the
        // server's time, because the server looks up the row by its own day.
        const int64_t day = Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay;
        for (auto* statistic : statistics) {
            // The count is the day's new total, not an addition: 150 and later 500 for the same
            // statistic leave 500.
            ServerDatabase().Run("INSERT OR REPLACE INTO tallies VALUES (?, ?, ?, ?)",
                {Service<ILexaroProfileService>()->Self()->UserId, statistic, day, count});
        }
        // The row was written behind the client's back, so the client has to ask. This only sends
        // the request; callers wait for the effect that they need.
        Service<ChallengesService>()->RefreshAllChallengesFromServer();
    }
    // Enters a match. Meanwhile, the player's first quest is finished.
    void FinishFirstQuestInAMatch() {
        // The match is entered before the tallies change, so that the quest finishes while the
        // board is on the screen. The callers then check when and where its popup opens. The last
        // line waits until the client, too, knows of the reward.
        Start();
        EnterGame(CreateGame()->GameId);
        SetTallies({"Words.ScoreBuckets.Thirty", "Wins", "GamesCompleted"}, 3);
        WaitUntil([&] { return Quest(FirstQuest)->RewardState(); });
    }
};

// The player's challenge with this id, or null.
Ref<ChallengeDto> FindChallenge(Server::Testing::Client& client, int challengeId) {
    // Each call fetches the list anew, so a result is a snapshot: it doesn't follow later changes
    // on the server, and a test has to call again after it moves the clock.
    const auto challenges = client.Get<ChallengesGetResponse>("challenges")->Challenges;
    const auto found = std::ranges::find(challenges, challengeId, [](auto& dto) { return dto->ChallengeId; });
    return found == challenges.end() ? nullptr : *found;
}

}

// A running match doesn't report its words to the quest by itself, but opening the quest's popup
// brings the count up to date. The same model object is watched throughout, so the popup's request
// must update it in place.
TEST_F(Quests, ThePopupShowsTheProgressInARunningMatch) {
    StartMatch();
    PlayAWord(0.9);
    const auto weekly = Quest(WeeklyQuest);
    // Gives a wrong early update the time to arrive. Without the wait, the check for 0 could pass
    // too soon.
    Wait(2);
    EXPECT_EQ(weekly->ProgressModel->Progress, 0);

    quests->Navigate(weekly);
    WaitUntil([&] { return weekly->ProgressModel->Progress == 1; });
}

// One long journey: ten words, the end of the match, the news at home, the first milestone, two
// chests, and the way from a quest back into a match. Each part relies on the state that the one
// before has left, so the order of the steps matters.
TEST_F(Quests, WordsFillTheDailyChestAndReachMilestones) {
    StartMatch();
    Testing::HeardLog log;
    auto weekly = Quest(WeeklyQuest);
    for (int words = 0; words < 10; ++words) {
        // Ten words must fit into one match. If it ended sooner, the quest would already be
        // updated, and the check for 0 below would mean nothing.
        ASSERT_FALSE(Board().IsGameOver());
        PlayAWord(0.9);
    }

    EXPECT_EQ(weekly->ProgressModel->Progress, 0)
        << "The words count for the quest only when the match is over";
    GiveUp();
    WaitUntil([&] { return weekly->ProgressModel->Progress == 10; });
    ASSERT_TRUE(chests->IsReadyToCollect());

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    AwaitPopup("LevelUp");  // comes before the news of the quest
    CollectPrizes();
    WaitUntil([&] {
        // `IsShown` comes first, so that the text is read only when the toast is there.
        return IsShown("ToastCard/Words/Meter/Count") && TextOf("ToastCard/Words/Meter/Count") == "10/10";
    });
    Tap("QuestsTab");
    // One for the weekly quest's milestone and one for the full chest. The alert is gone further
    // down, when both have been collected.
    EXPECT_EQ(TextOf("QuestsTab/Alert"), "2");

    // Noted before the claim, because only the difference shows that the coins have arrived.
    const int coins = Service<ILexaroProfileService>()->GetInventory("Coins");
    Wait(0.5);
    EXPECT_TRUE(IsShown(Concat(NameCard(2), "/Collect")));
    EXPECT_EQ(TextOf(Concat(NameCard(2), "/Title")), "Wordsmith: 10 words");
    EXPECT_EQ(TextOf(Concat(NameCard(2), "/Prize/Tag/Amount")), "100");

    // The player collects the first milestone's coins.
    TapCard(2);
    Tap("Claim");
    // The button turns from Claim to Go when nothing is left to collect, so its appearance tells
    // that the claim is done.
    AwaitNode("Buttons/Go");
    EXPECT_EQ(popups->PopupCount(), 1) << "The coins fly from the button, without another popup";
    EXPECT_GT(Service<ILexaroProfileService>()->GetInventory("Coins"), coins);
    Close();
    // The card has moved on to the next milestone, from 10 words to 40, although the quest is
    // still the same.
    EXPECT_EQ(TextOf(Concat(NameCard(2), "/Title")), "Wordsmith: 40 words");

    // Then the player opens the chest. The next one needs more points.
    const Text firstChest = chests->CurrentChallenge()->Id();
    Tap("ChestCard");
    TapThroughPrizes();
    // The popups can be gone before the service has the next chest. Its goal is read only when the
    // service is online and idle.
    WaitUntil([&] { return chests->IsOnline() && !chests->IsBusy(); });
    EXPECT_EQ(chests->CurrentChallenge()->ProgressGoal(), 500);
    EXPECT_FALSE(IsShown("QuestsTab/Alert"));

    // This chest isn't full, so a tap shows the row of chests instead of opening one. The check
    // marks the chest that was opened before.
    Tap("ChestCard");
    AwaitNode("Chests/Chest/Check");
    Close();

    // The home page shows the next chest, too.
    Tap("HomeTab");
    auto& spot = AwaitNode("RightSpot/Body/Chest");
    EXPECT_EQ(spot.Find("Icon")->Get<Image>()->sprite->Get()->archive, "prizebox/tier_2_default.ab");
    EXPECT_FLOAT_EQ(
        spot.Find("Filled")->Get<Image>()->fillAmount, chests->CurrentChallenge()->GetMeterPercent());
    // The comparison above would also hold if both sides were 0. This makes sure that the next
    // chest starts with some of the day's points.
    EXPECT_GT(spot.Find("Filled")->Get<Image>()->fillAmount, 0);
    // 500 is the goal that was checked above, so the chest is exactly full.
    SetTallies({"Words.TotalScore"}, 500);
    WaitUntil([&] { return chests->IsReadyToCollect(); });
    Tap("RightSpot/Body");  // opens the chest at once
    TapThroughPrizes();
    Tap("QuestsTab");

    // A quest leads to a match.
    TapCard(1);
    EXPECT_EQ(AwaitNode("Tasks").Children().size(), 3);
    Tap("Buttons/Go");
    Tap("Buttons/Play");  // begins a match, because none is waiting for the player's word
    WaitUntil([&] { return IsOnBoard(); });
    // The log has been listening since the match began, so an error in any step up to here fails
    // the test.
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{});

    // The server gives no prize twice.
    Service<ChallengesService> challenges;
    // Counts as a failure if a repeated claim announces a prize. The connection is kept in a
    // variable, so that it lasts through both requests.
    auto granting = challenges->OnClaiming.Connect([] { ADD_FAILURE(); });
    std::vector<bool> answers;
    // The callbacks write to `answers` later. Waiting after each request keeps the answers in
    // order, and keeps the vector alive until both have come.
    challenges->AcknowledgedProgress(
        weekly->Id, std::nullopt, [&](auto result) { answers.push_back(result.IsSuccess()); });
    WaitUntil([&] { return answers.size() == 1; });
    // The id was noted before the chest was opened, because `CurrentChallenge()` is the next chest
    // by now. Acknowledging the quest again succeeds without a prize, while dismissing the opened
    // chest again fails, hence true and then false.
    challenges->Dismiss(firstChest, ChallengesService::Dismissal::Plain,
        [&](auto result) { answers.push_back(result.IsSuccess()); });
    WaitUntil([&] { return answers.size() == 2; });
    EXPECT_EQ(answers, (std::vector{true, false}));
}

// Prizes whose answers arrive during a match must wait, without getting lost, until the player is
// home again.
TEST_F(Quests, PrizesClaimedAtHomeNeverOpenOverAMatch) {
    Start();
    const Text gameId = CreateGame()->GameId;
    SetTallies({"Words.TotalScore", "Words.PlayedCount"}, 150);
    WaitUntil([&] { return chests->IsReadyToCollect() && Quest(WeeklyQuest)->ProgressModel->IsComplete(); });
    Give("Stars", 100);

    // Both handlers add to the same number: the new level counts once, and the quest and the chest
    // once each. That makes the 3 at the end.
    int shownCount = 0;
    auto levelConnection =
        DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([&](auto&) { ++shownCount; });
    auto prizeConnection = Service<ChallengesService>()->OnClaiming.Connect([&] { ++shownCount; });

    // The player claims three prizes, and enters a match before the server answers.
    const Connection hold = HoldRequests();
    // The requests are held back from here on, so all three claims are still unanswered when the
    // match opens. They are let go only after `EnterGame`.
    Service<ILevelUpService>()->ShowLevelup(nullptr);
    quests->Claim(Quest(WeeklyQuest), nullptr);
    chests->Collect(nullptr);
    EnterGame(gameId);
    ControlServer("hold=off");
    while (!Http::IsIdle()) Frame(0);
    // All answers are in by now. The wait gives a prize the chance to open wrongly over the board.
    Wait(3);

    EXPECT_EQ(Hand::Obstacle("Menu"), "");
    EXPECT_EQ(shownCount, 0);
    EXPECT_FALSE(popups->IsPopupOpen());

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([&] { return shownCount == 3; });
    CollectPrizes();
}

TEST_F(Quests, OpeningAChestEndsTheChestTutorial) {
    // Has to happen before `Start()`, so that the client runs with the tutorials from the
    // beginning.
    settings.erase("tutorials-enabled");
    Start();
    SetTallies({"Words.TotalScore"}, 150);
    WaitUntil([&] { return chests->IsReadyToCollect(); });

    Service<IFtueService> tutorials;
    // If the tutorial weren't available here, the wait at the end would succeed without showing
    // anything.
    EXPECT_TRUE(tutorials->IsSequenceAvailable(FtueSequences::DAILY_CHEST));

    Service<INavigationService>()->Navigate(NavigationViews::POPUP_DAILY_CHEST);
    Tap("Card/Accept");
    TapThroughPrizes();
    WaitUntil([&] { return !tutorials->IsSequenceAvailable(FtueSequences::DAILY_CHEST); });
}

// The second `Start()` begins without the first client's memory, so the popup has to follow from
// what the server knows about the finished quest.
TEST_F(Quests, AQuestFinishedInAMatchOpensAtHomeAfterARestart) {
    FinishFirstQuestInAMatch();
    Quit();

    Start();
    AwaitPopup("Quest_Popup");
    Tap("Claim");
    Tap("Equip");
    AwaitNoPopup();
}

TEST_F(Quests, AFinishedQuestDoesNotOpenOverTheQuestsPage) {
    FinishFirstQuestInAMatch();
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_CHALLENGES);
    AwaitNode("Collect");
    // Gives the client a fresh occasion to open the popup, and the wait that follows gives it the
    // time. Still nothing may open, because the page already offers the reward.
    Service<ChallengesService>()->RefreshAllChallengesFromServer();
    Wait(3);
    EXPECT_FALSE(popups->IsPopupOpen());

    Tap("HomeTab");
    // Ten moves, half a second apart, keep the pointer busy for five seconds. The x changes from 0
    // to 9, so that each event is a real movement.
    for (int i = 0; i < 10; ++i) {
        Input::Post({Input::Event::Move, Input::Mouse, {float(i), 300}});
        Wait(0.5);
    }
    EXPECT_FALSE(popups->IsPopupOpen())
        << "Nothing opens while the player is moving the pointer, perhaps to click something";
    AwaitPopup("Quest_Popup");
}

TEST_F(Quests, ACollectedCardKeepsItsPlaceUntilThePageIsLeft) {
    FinishFirstQuestInAMatch();
    const auto openPage = [&] {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_CHALLENGES);
        AwaitNode("QuestCards");
        Wait(1);
    };
    // Looks the card up anew at each call instead of keeping the node. If the collected first card
    // vanished or moved to the end, the second one would be found elsewhere.
    const auto secondCard = [&] { return Hand::Middle(*AwaitNode("QuestCards").Children().at(1)); };

    openPage();
    const Vec2 place = secondCard();

    Tap("QuestCards/QuestCard/Collect");
    Tap("Equip");
    AwaitNoPopup();
    Wait(1);
    EXPECT_EQ(secondCard(), place);
    EXPECT_TRUE(IsShown("QuestCards/QuestCard/Check"));

    // Leaving the page and opening it again counts as a new visit. Only then may the page drop the
    // collected card.
    Tap("HomeTab");
    Wait(1);
    openPage();
    EXPECT_FALSE(IsShown("QuestCards/QuestCard/Check"));
}

TEST_F(Quests, CollectingAPrizeClosesItsToast) {
    Start();
    AwaitQuest(WeeklyQuest);
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_CHALLENGES);

    // Ten words reach the weekly quest's first milestone, so there is something to collect before
    // the quest is finished.
    SetTallies({"Words.PlayedCount"}, 10);
    WaitUntil([&] {
        return IsShown("ToastCard") && TextOf("ToastCard").find("A prize is waiting!") != std::string::npos;
    });
    EXPECT_TRUE(IsShown("ToastCard/Picture"));

    const auto cards = AwaitNode("QuestCards").Children();
    const auto card =
        std::ranges::find_if(cards, [](Node* card) { return IsShown(Concat(card->Path(), "/Collect")); });
    // Has to be an ASSERT: the next line dereferences the iterator, which must not be the end.
    ASSERT_NE(card, cards.end());

    Tap(Concat((*card)->Path(), "/Collect"));
    WaitUntil([] { return !Service<IToastService>()->ToastVisible(); });
}

// Checks how messages are merged while they wait: tasks are counted in one toast, and the toast of
// the whole quest replaces them.
TEST_F(Quests, CompletedTasksShareOneToast) {
    Start();
    AwaitQuest(DailyQuest);
    Service<IToastService> toasts;
    // While the toasts are paused, the messages stay in the queue, where `toastTitle` can look at
    // them.
    toasts->SetPaused(true);
    Service<ChallengesService> challenges;

    const auto daily = challenges->GetActiveById({Quest(DailyQuest)->Id}).at(0);
    // Fills the challenge in the client's memory only, and raises the event by hand. The server
    // isn't asked, so the test decides the order in which things are completed.
    auto complete = [](ChallengeModel& challenge) {
        challenge.Progress = challenge.ProgressGoal();
        DomainEvents::Raise(ChallengesUpdatedEvent{});
    };
    // The title of the message about a quest, or about "tasks". Null if there is none.
    auto toastTitle = [&](const Text& about) {
        auto toast = toasts->TryGetToast([&](auto& waiting) { return waiting.RefId == about; });
        return toast ? toast->Title.Localize() : Text();
    };

    const auto tasks = challenges->GetActiveById(daily->Dto->Subtasks);
    complete(*tasks.at(0));
    EXPECT_EQ(toastTitle("tasks"), "Task complete!");
    complete(*tasks.at(1));
    EXPECT_EQ(toastTitle("tasks"), "2 tasks complete!");

    toasts->SetPaused(false);
    WaitUntil([&] { return toasts->ToastVisible(); });
    toasts->SetPaused(true);  // the message disappears before the player can have read it
    WaitUntil([&] { return !toasts->ToastVisible(); });
    // The two tasks were shown too briefly, so this update has to bring their message back, still
    // with both tasks in it.
    DomainEvents::Raise(ChallengesUpdatedEvent{});
    EXPECT_EQ(toastTitle("tasks"), "2 tasks complete!");

    complete(*daily);
    EXPECT_EQ(toastTitle("tasks"), nullptr);
    EXPECT_EQ(toastTitle(daily->Id()), "Quest complete!");
}

TEST_F(Quests, AnExpiredFirstQuestIsExtendedWithANotice) {
    struct NextMonth : Clock {
        DateTime ServerTime() override { return DateTime::UtcNow().AddDays(30); }
    };
    Start();
    AwaitQuest(FirstQuest);
    // Keeps the old model, because the same lookup gives the new day's quest later. At the end the
    // old one must be disabled while `HasQuest` finds its successor.
    auto yesterdaysQuest = Quest(DailyQuest);

    // The quest runs out while the player is in the lobby.
    Wait(3);
    // Client and server must both be in the next month before the refresh. If only one of them
    // were moved, they would disagree about whether the quest has expired.
    CommonServiceFactory::Register<IClock, NextMonth>();
    ControlServer("clock=" + NextMonth().ServerTime().ToString());
    Service<ChallengesService>()->RefreshAssignedChallenges();

    WaitUntil([&] { return popups->CurrentPopupName() == "Quest_Extension_Popup"; });
    AwaitQuest(FirstQuest);
    EXPECT_TRUE(yesterdaysQuest->IsDisabled && HasQuest(DailyQuest));
    Tap("Card/Accept");
    AwaitNoPopup();
}

TEST_F(Quests, AReminderCountsOnlyIfThePlayerWasAway) {
    // The delay is 5 seconds, and the waits below are chosen around it: after 2 seconds the
    // reminder is still to come, and after 7 it is past.
    settings["ftue-quest-push-config"] =
        R"({"HoursExpirationWarning": 2, "AlmostDoneThreshold": 3, "SecondsAlmostDoneDelay": 5})";
    Start();
    AwaitQuest(FirstQuest);
    // Keeps the reminder from appearing on this desktop.
    Service<IPushNotificationService>()->SetPushEnabled(false);

    // The player goes to another program, or comes back.
    auto setInFront = [](bool now) {
        // Raises the platform's event directly, so the test needs no other window to take the
        // focus.
        Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Raise(now);
    };
    auto isPlanned = [] {
        return Service<ILocalNotificationService>()->IsPlanned("local_quest_notes:almost_done");
    };

    // The player comes back before the reminder is due.
    for (int glance = 0; glance < 2; ++glance) {
        // Two rounds show that coming back early cancels the reminder without using it up: it is
        // planned again the next time.
        setInFront(false);
        EXPECT_TRUE(isPlanned()) << glance;
        Wait(2);
        setInFront(true);
        EXPECT_FALSE(isPlanned()) << glance;
    }

    // The player stays away until the reminder has come.
    setInFront(false);
    EXPECT_TRUE(isPlanned());
    Wait(7);
    EXPECT_FALSE(isPlanned());
    setInFront(true);
    setInFront(false);
    EXPECT_FALSE(isPlanned()) << "The player is reminded only once";
}

// Follows one player over five weeks by moving the server's clock. The clock is set before the
// registration, so that the first quests are dated by it.
TEST(QuestsServer, PrizesMustBeEarnedAndDailyQuestsReset) {
    Server::Testing::TestServer server;
    Server::Testing::Client client(server);
    server.Set("clock=2024-01-31T12:00:00Z");
    client.Register();

    // The server's error if it refuses the request, or 0.
    auto refusal = [&](HttpMethod method, const Text& route) {
        auto error = client.Failure(method, Concat("challenges/", route));
        return error ? error->ErrorCode : 0;
    };

    using namespace LexaroErrors::Challenges;
    const auto daily = FindChallenge(client, DailyQuest);
    const auto weekly = FindChallenge(client, WeeklyQuest);
    const auto starter = FindChallenge(client, FirstQuest);
    EXPECT_FALSE(FindChallenge(client, SilverChest)) << "The player gets one chest at a time";
    // 31 January 2024 is a Wednesday, and 5 February the Monday after it: the weekly quest ends
    // with the calendar week, not seven days after it was given.
    EXPECT_EQ(weekly->Expiration, DateTime(2024, 2, 5));
    EXPECT_EQ(refusal(HttpMethod::Put, daily->Id), NotReadyForDismissal.ErrorCode);
    // The quest hasn't expired yet, so there is nothing to extend. The same request succeeds in
    // March, after the quest has run out.
    EXPECT_EQ(refusal(HttpMethod::Post, starter->Id + "/extend"), NoChallengeFound.ErrorCode);
    // Claiming 150 words without having played any isn't refused as a request, but the answer
    // contains no prize.
    const auto early = client.Post<ChallengeAcknowledgedResponse>(
        Concat("challenges/acknowledge/", weekly->Id, "/150"), MultiChallengeDismissRequest());
    EXPECT_TRUE(early->ChallengeInventoryAdjustments.empty());

    // Exactly midnight already belongs to the new day. The old daily quest can't be found by its
    // id any more, a new one is there, and the weekly quest keeps its id.
    server.Set("clock=2024-02-01T00:00:00Z");
    EXPECT_EQ(refusal(HttpMethod::Put, daily->Id), NoChallengeFound.ErrorCode);
    EXPECT_EQ(FindChallenge(client, DailyQuest)->Subtasks.size(), 3);
    EXPECT_EQ(FindChallenge(client, WeeklyQuest)->Id, weekly->Id);

    // The first quest has run out, and the player extends it for a week.
    server.Set("clock=2024-03-01T08:00:00Z");
    EXPECT_EQ(refusal(HttpMethod::Post, starter->Id + "/extend"), 0);
    // Extended at 8 o'clock on 1 March, the quest ends at the start of 8 March. The end is
    // exclusive: at that very moment, the quest is gone.
    EXPECT_EQ(FindChallenge(client, FirstQuest)->Expiration, DateTime(2024, 3, 8));
    server.Set("clock=2024-03-08T00:00:00Z");
    EXPECT_FALSE(FindChallenge(client, FirstQuest));
}

TEST(QuestsServer, ARunningMatchFillsEachDaysChest) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Server::Testing::TestServer server;
    Server::Testing::Client client(server);
    server.Set(
        "clock=2024-01-31T12:00:00Z&setting=match-prizes-at-its-end:true&setting=opponents-seconds-a-word:[0,0]");
    const int userId = client.Register("Alma")->Id;
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.GameMode = ::Lexaro::GameMode::MODERN;
    const std::string route = "hxgame/" + client.Post<GameDetailDto>("hxgame", request)->GameId.Str();

    auto findChest = [&] {
        auto all = client.Get<ChallengesGetResponse>("challenges")->Challenges;
        // Searches by type, because the chest's id changes from one to the next. The reference is
        // copied out before the list is destroyed. There must be a chest, since the result of the
        // search isn't checked.
        return *std::ranges::find(all, ChallengeType::POINTS_IN_PERIOD, [](auto& dto) { return dto->Type; });
    };
    // Plays words until the chest is full.
    auto fillChest = [&] {
        while (!findChest()->IsComplete()) {
            auto word = Make<PlayTilesAction>();
            word->UserId = userId;
            word->Id = Guid::New().ToString();
            // The opponent answers at once, so it is always the player's turn.
            word->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*client.Get<GameDetailDto>(route));
            ProcessEventsRequest turn;
            turn.Actions = {word};
            // The match has to go on over both days. An ASSERT in a lambda leaves only the lambda,
            // not the test.
            ASSERT_FALSE(client.Post<GameDetailDto>(route, turn)->IsGameOver());
        }
    };

    fillChest();
    EXPECT_FALSE(client.Failure(HttpMethod::Put, "challenges/" + findChest()->Id.Str()));

    // On the next day, the player fills the chest, but doesn't collect it.
    server.Set("clock=2024-02-01T23:00:00Z");
    fillChest();
    // Two hours later the day has changed, so the full chest that nobody collected must now be in
    // the inbox.
    server.Set("clock=2024-02-02T01:00:00Z");

    const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
    const auto countChests = [](auto& lines) {
        auto line =
            std::ranges::find(lines, Text("PrizeBox.Wood"), [](auto& line) { return line->CommodityKey; });
        return line == lines.end() ? 0 : (*line)->Quantity;
    };
    const auto entry = std::ranges::find_if(
        inbox->UnclaimedRewards, [&](auto& entry) { return countChests(entry->Rewards) > 0; });
    ASSERT_NE(entry, inbox->UnclaimedRewards.end());
    EXPECT_EQ(countChests((*entry)->Rewards), 2) << "The first day's chest hasn't been opened yet, either";

    ClaimMultipleRewardsRequest claim;
    claim.InboxIds = {(*entry)->RewardId};
    const auto claimed = client.Post<ClaimMultipleRewardsResponse>("inbox/claim-multiple", claim);
    std::vector<Text> ids;
    for (auto& line : claimed->RewardsReceived) {
        ids.insert(ids.end(), line->CommodityInstanceIds.begin(), line->CommodityInstanceIds.end());
    }
    EXPECT_EQ(ids.size(), 2u);
    // The set drops duplicates, so a size of 2 proves that the two ids differ.
    EXPECT_EQ(std::set(ids.begin(), ids.end()).size(), 2u) << "Each chest is given once";
}

TEST(QuestsServer, CorrectingTheClockKeepsTheDaysProgress) {
    Server::Testing::TestServer server;
    Server::Testing::Client client(server);
    server.Set("clock=2024-01-31T12:00:00Z");
    const int userId = client.Register()->Id;
    // The same calculation of the day as in `SetTallies`, so the row belongs to the day that the
    // server's clock shows.
    const int64_t day = DateTime(2024, 1, 31).Ticks() / TimeSpan::PerDay;
    SqliteFile(server.Folder() / "server.db")
        .Run("INSERT INTO tallies VALUES (?, 'Words.TotalScore', ?, 100)", {userId, day});

    auto points = [&] {
        const auto chest = FindChallenge(client, WoodenChest);
        // -1 tells a missing chest from one with 0 points.
        return chest ? int(chest->Progress) : -1;
    };
    auto chests = [&] {
        const auto inbox = client.Get<LexaroUnclaimedRewardsResponse>("inbox/unclaimed");
        // The 1 is the id of `WoodenChest`. The hyphen after it keeps ids such as 100 from
        // matching.
        return std::ranges::count_if(inbox->UnclaimedRewards,
            [](auto& entry) { return entry->RewardId.View().starts_with("challenge-1-"); });
    };
    EXPECT_EQ(points(), 100);

    // After a start without a network, the machine's clock is a day ahead, until the network corrects it.
    server.Set("told=no&date=2024-02-01T12:00:00Z");
    // The day ahead must not close the real one: no chest has been handed out, and the 100 points
    // are still there.
    EXPECT_EQ(chests(), 0);
    EXPECT_EQ(points(), 100);
    server.Set("told=yes&date=2024-01-31T13:00:00Z");
    EXPECT_EQ(points(), 100);

    SqliteFile(server.Folder() / "server.db")
        .Run("UPDATE tallies SET count = 200 WHERE key = 'Words.TotalScore'");
    // Now the clock is set for good, so the day really ends. The chest, filled by the 200 points,
    // goes to the inbox once.
    server.Set("clock=2024-02-01T12:00:00Z");
    EXPECT_EQ(chests(), 1) << "The chest that the player has filled since then is in the inbox";
}

// An event names a challenge, the points to add and the total expected afterwards. The wrong id is
// refused, and so is a total of 10, because 10.9 and 5 make 15 without the fraction. With 15 the
// event counts. A total of 0 is accepted without a comparison, so 25 more lead to 40 of 30.
TEST(Challenges, LocalPointsCountOnlyForTheExpectedTotal) {
    ChallengeModel quest(FromJson<ChallengeDto>("{'Id': 'a', 'Goal': 30, 'Progress': 10.9}"));
    EXPECT_FALSE(quest.ApplyLocalEvent({{}, "b", 5, 15}));
    EXPECT_FALSE(quest.ApplyLocalEvent({{}, "a", 5, 10}));
    EXPECT_TRUE(quest.ApplyLocalEvent({{}, "a", 5, 15}));
    EXPECT_TRUE(quest.ApplyLocalEvent({{}, "a", 25, 0}));
    EXPECT_TRUE(quest.IsComplete() && quest.UpdatedLocally);
    EXPECT_EQ(quest.GetMeterLabel(), "40/30") << "What is left over counts for the next chest";
}

// Within a tier, a complete challenge comes first, then one with an end ahead, then the others by
// their share of progress, 52 of 100 before 50 of 100. An expired one comes last in its tier, even
// if it is complete.
TEST(Challenges, RecordsAreSortedByTierAndThenByUrgency) {
    const char* inOrder[] = {"{'Tier': 'FTUE', 'Goal': 9}", "{'Tier': 'NOVICE', 'Goal': 1, 'Progress': 1}",
        "{'Tier': 'NOVICE', 'Goal': 9, 'Expiration': '2200-01-01'}",
        "{'Tier': 'NOVICE', 'Goal': 100, 'Progress': 52}", "{'Tier': 'NOVICE', 'Goal': 100, 'Progress': 50}",
        "{'Tier': 'NOVICE', 'Goal': 1, 'Progress': 1, 'Expiration': '2000-01-01'}", "{'Tier': 'MASTER'}"};
    for (auto& a : inOrder) {
        for (auto& b : inOrder) {
            // The addresses of two elements compare like their places in the array, so the place
            // gives the expected sign, and 0 for an element with itself. The loops need references
            // for this, because copies would have other addresses. Every pair is checked in both
            // directions.
            EXPECT_EQ(FromJson<ChallengeDto>(a)->CompareTo(*FromJson<ChallengeDto>(b)), Sign(&a <=> &b))
                << a << b;
        }
    }
}

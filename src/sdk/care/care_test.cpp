// Tests the help centre and notifications in the running game.
#include <gtest/gtest.h>

#include <csignal>

#include "app/games/api/game_card_service.h"
#include "base/files.h"
#include "engine/hand.h"
#include "engine/scroll_rect.h"
#include "framework/assets/api/localization_service.h"
#include "framework/assets/api/testing.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/clock.h"
#include "sdk/analytics/api/testing.h"
#include "sdk/care/help_desk.h"
#include "sdk/care/notifications.h"
#include "sdk/core/core_api.h"
#include "sdk/core/service_factory.h"

using namespace Lexaro;

namespace {

struct Care : testing::Test, RunningMatch {
    Service<IPopupsService> popups;
};

// A shell script takes the place of notify-send, which shows notifications on the desktop. The last two
// arguments are the title and the text.
struct Notifications : Care {
    // The process id keeps test runs that happen at the same time from replacing each other's
    // script.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / Concat("desktop", getpid());
    // Read when the fixture is constructed, before a test changes the variable, so that the
    // destructor can restore it.
    const std::string path = getenv("PATH");

    // The environment belongs to the whole process. Without this, later tests would still find the
    // script.
    ~Notifications() override { setenv("PATH", path.c_str(), 1); }
    void ReplaceNotifySend(std::string_view commands) {
        // Also removes what an earlier script has recorded, so Read() returns only the output of
        // the new one.
        std::filesystem::remove_all(folder);
        const auto script = folder / "notify-send";
        // The script first changes to its own folder, so the relative file names in `commands` end
        // up where Read() looks for them.
        ASSERT_TRUE(WriteFile(script, Concat("#!/bin/sh\ncd \"$(dirname \"$0\")\"\n", commands)));
        std::filesystem::permissions(script, std::filesystem::perms::owner_all);
        // The folder comes before the old PATH, so the script is found before a real notify-send.
        // The old PATH has to stay, because the script itself needs programs such as dirname and
        // sleep.
        setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    }
    // What the script has written to a file. Empty if the file doesn't exist.
    std::string Read(const char* file) {
        const auto bytes = ReadFile(folder / file);
        return bytes ? std::string(AsChars(*bytes)) : "";
    }
    // Raises the signal that a real change of focus would raise, so the tests need no window that
    // can actually lose it.
    static void SetInFront(bool isInFront) {
        Corvane::SdkService<Corvane::CoreApi>()->OnApplicationFocusChanged.Raise(isInFront);
    }

    // The script is another program and doesn't run in simulated time, hence the long limit.
    static constexpr double ScriptLimit = 3600;
};

}

TEST_F(Care, HelpHasArticlesAndAnswersQuestions) {
    Start();
    Service<INavigationService>()->Navigate(NavigationViews::HELP);
    AwaitPopup("HelpPopupContent");
    Tap("HelpRow/Article");
    AwaitPopup("HelpArticlePopupContent");
    Tap("Accept");
    AwaitPopup("HelpConversationPopupContent");

    Tap("Question");
    Hand::Type("I lost my computer. How do I get my account back?");
    Hand::Press(Key::Enter);
    auto desk = Service<ICustomerSupportApi>().Get().As<HelpDesk>();
    // The answer arrives some time after the question, so the test waits for the number of
    // messages. The answer is the last of the three.
    WaitUntil([&] { return desk->OpenConversation().size() == 3; });
    EXPECT_NE(desk->OpenConversation().back()->Words.View().find("recovery link"), std::string::npos);
    // An answer that arrives while the conversation is open doesn't count as unseen.
    EXPECT_EQ(desk->GetPendingNotificationsCount(), 0);
    // The positions below are meaningful only when the list has stopped moving.
    WaitUntilStill();
    const auto& list = *Hand::Find("Messages").Get<ScrollRect>();
    const RectTransform& answer = *list.content->node.Children().back()->Rect();
    EXPECT_NEAR(answer.WorldRect().Max().y, list.View().WorldRect().Max().y, 1)
        << "An answer that is higher than the list is shown from its beginning";

    Tap("HasHelped");
    // The verdict adds one message to the three, and the question about it must not be asked
    // again.
    WaitUntil([&] { return desk->OpenConversation().size() == 4; });
    EXPECT_FALSE(desk->AwaitsVerdict());
    WaitUntil([] { return !IsShown("HasHelped"); });
    Tap("Star4");
    WaitUntil([] { return !IsShown("Star4"); });

    desk->SendQuestion("How are points counted?");
    desk->SendQuestion("What are gems for?");  // before the first question is answered
    // Both questions get an answer of their own, though the second was sent early: 4 messages + 2
    // questions + 2 answers = 8.
    WaitUntil([&] { return desk->OpenConversation().size() == 8; });

    // While the help centre is closed, a badge on the settings button tells of the new answer.
    desk->SendQuestion("How are points counted?");
    // Closes the help centre right after the question, so that the answer arrives when nobody sees
    // the conversation.
    popups->DestroyAllPopups();
    WaitUntil([] { return IsShown("SettingsButton/Answers/Pip"); });

    // A question without any known word gets no article, rather than the least unsuitable one.
    EXPECT_EQ(HelpDesk::FindBestArticle("xyzzy"), nullptr);
    Service<ILocalizationService> language;
    // Each case has the language of the game, a question as a player may type it, with spelling
    // mistakes too, and the id of the expected article. Cases of one language stand together, so
    // the language changes only four times in the loop.
    const std::tuple<GameLocale, const char*, const char*> cases[] = {
        {GameLocale::English_US, "It doesn't start", "SLOW"},
        {GameLocale::English_US, "My word was refused", "INVALID_WORD"},
        {GameLocale::English_US, "I paid for gems and they never came", "6169"},
        {GameLocale::English_US, "How do I add my sister?", "OPPONENTS"},  // "add" isn't taken for "ad"
        {GameLocale::English_US, "No more ads", "ADVERTS"},
        {GameLocale::English_US, "forgot my pasword", "RECOVERY"},
        {GameLocale::English_US, "How do I play?", "FIRST_WORD"},
        {GameLocale::English_US, "My opponent has stopped playing", "TIME"},
        {GameLocale::English_US, "Please help me! I can't get into my account", "RECOVERY"},
        {GameLocale::English_US, "Help! My match has disappeared", "TIME"},
        {GameLocale::English_US, "Where is my prize?", "PRIZES"},
        {GameLocale::English_US, "My quest reward is missing", "PRIZES"},
        {GameLocale::Portuguese, "Meu adversário parou de jogar", "TIME"},
        {GameLocale::French, "C’est quoi, un bingo ?", "POINTS"},
        // This isn't a question about what coins are for.
        {GameLocale::French, "J’ai acheté des pièces et rien reçu", "6169"},
        {GameLocale::German, "Wo ändere ich die Sprahce?", "SETTINGS"},
        {GameLocale::German, "Das Spiel geht nicht", "SLOW"},
        {GameLocale::German, "Wörterbuch: was gilt?", "INVALID_WORD"},
        {GameLocale::German, "Meine Edelsteine sind weg", "6169"},
        {GameLocale::Turkish, "Hesabıma giremiyorum", "RECOVERY"},
    };
    for (auto& [locale, question, article] : cases) {
        if (language->Locale() != locale) language->ChangeLocale(locale, nullptr);
        // The change of language takes effect later. A search before that would still run in the
        // previous language.
        WaitUntil([&] { return language->Locale() == locale; });
        // Both functions return pointers, so this compares the identity of the articles, not their
        // texts.
        EXPECT_EQ(HelpDesk::FindBestArticle(question), HelpDesk::FindArticle(article)) << question;
    }
    language->ChangeLocale(GameLocale::English_US, nullptr);
    WaitUntil([&] { return language->Locale() == GameLocale::English_US; });

    for (auto* needed : {"3112", "6169"}) EXPECT_TRUE(HelpDesk::FindArticle(needed)) << needed;
    for (auto& section : HelpDesk::Sections()) {
        // The limit of 50 catches an article whose body is empty or hardly more than a title.
        for (auto& article : section.articles) EXPECT_GT(article.Body().Size(), 50u) << article.id;
    }
}

TEST_F(Care, AVisitToTheHelpCentreThatBeginsWithAnArticleIsReportedOnce) {
    // Collects the events in one string, in the order of their arrival, so that a single
    // comparison reveals repeated, absent and swapped events.
    struct Reports : QuietAnalytics {
        std::string events;
        void TrackCustomEvent(const Text&, const Value::Map& parameters, Corvane::EventPriority) override {
            for (auto* event : {"faq_opened", "faq_closed"}) {
                // The visit is recognised by the names of the parameters. The name of the event
                // itself is ignored.
                if (parameters.Contains(event)) events += Concat(event, ' ');
            }
        }
    };
    auto reports = Make<Reports>();
    Start();
    // Registered after Start(), so events from the start of the game aren't recorded here.
    CommonServiceFactory::Register<IAnalyticsEventApi>(reports);

    Service<INavigationService>()->OpenFaqArticle("3112");
    AwaitPopup("HelpArticlePopupContent");
    Tap("Accept");
    AwaitPopup("HelpConversationPopupContent");
    // A second "faq_opened" would be the mistake, and its absence can't be awaited. This gives it
    // time to appear.
    Wait(1);
    EXPECT_EQ(reports->events, "faq_opened ");

    popups->DestroyAllPopups();
    // There is no waiting here: closing the popups has to report the end of the visit immediately.
    EXPECT_EQ(reports->events, "faq_opened faq_closed ");
}

TEST(HelpDesk, FindsArticlesWhoseSearchWordsHaveCommasAndCapitals) {
    struct TranslatedTexts : PlainTexts {
        Text GetLocalizedValue(const Text& key, const Text& otherwise) const override {
            // The list has a capital letter and no space after its comma. "plaudern" begins with
            // "Plauder" only if case is ignored, and "schwatzen" begins with "schwatz" only if the
            // list is split at the comma. Other keys keep their plain texts.
            return key == "HELP_CHAT_WORDS" ? "Plauder,schwatz"
                                            : PlainTexts::GetLocalizedValue(key, otherwise);
        }
    };
    // This test has no running game, so it registers the one service whose texts it replaces.
    CommonServiceFactory::Register<ILocalizationService>(Make<TranslatedTexts>());

    for (auto* question : {"Wo kann ich plaudern?", "Ich will schwatzen"}) {
        EXPECT_EQ(HelpDesk::FindBestArticle(question), HelpDesk::FindArticle("CHAT")) << question;
    }
}

TEST_F(Care, ALobbyCardOffersToSwitchOnNotifications) {
    // Must be set before Start(), so that the lobby finds this configuration when the game starts.
    settings["home-lobby-active-games-cards-config"] =
        R"({"Sections": [{"HeaderText": "", "Cards": ["PUSH", "MATCHHISTORY"]}]})";
    Start();
    Service<IPushNotificationService> notifications;
    // The configuration names the card, but it is hidden as long as notifications are on.
    EXPECT_FALSE(IsShown("Cards/Push"));

    notifications->SetPushEnabled(false);
    // The test asks for new cards itself after switching notifications off. After the tap below,
    // the card has to vanish without such a call.
    Service<IGameCardService>()->Refresh();
    AwaitNode("Cards/Push");

    Tap("Cards/Push");
    WaitUntil([] { return !IsShown("Cards/Push"); });
    EXPECT_TRUE(notifications->IsPushEnabled());
}

TEST_F(Care, ANotificationContainsItsLinkAndOrigin) {
    // The link is stored under a key with a prefix, and the origin is compared with "HelpShift".
    // The payload of the server below has neither mark of a local or a help message.
    const MessagePayload own({{"APP_EXTRA:DeepLink", "HELP"}, {"origin", "HelpShift"}});
    EXPECT_TRUE(own.IsLocal);
    EXPECT_TRUE(own.IsHelpshift);
    EXPECT_EQ(own.DeepLink, "HELP");

    // MakeServerData() and the constructor must agree on the keys, so the test sends the link and
    // the content id through both.
    const MessagePayload servers(PushNotificationService::MakeServerData("GAME/7", "7"));
    EXPECT_FALSE(servers.IsLocal);
    EXPECT_FALSE(servers.IsHelpshift);
    EXPECT_EQ(servers.DeepLink, "GAME/7");
    EXPECT_EQ(servers.ContentId, "7");
}

// The script prints "default", the name of the action for a click, as if the player clicked on each
// notification at once.
TEST_F(Notifications, ClickingAReminderOpensItsLink) {
    // The loop moves the arguments along: for a, b, c it ends with title=b and last=c. The file
    // "title" is overwritten each time, while "shown" grows by a line. "default" is printed only
    // if the caller has asked for that action.
    ReplaceNotifySend(
        "for last; do title=$now now=$last; done\necho \"$title\" > title\necho \"$last\" >> shown\n"
        "case \"$*\" in *--action=default=*) echo default;; esac\n");
    Start();
    Service<ILexaroProfileService>()->SetDisplayName("Anna");
    Service<ILocalNotificationService> reminders;
    auto now = Clock::Instance()->ServerTime();
    reminders->Set("chest", now.AddHours(1), "Your chest is ready", "HELP");
    // Due at the same time as the chest, so if Clear() had no effect, its text would be in "shown"
    // too.
    reminders->Set("league", now.AddHours(1), "never shown", "");
    reminders->Clear("league");

    SetInFront(false);
    // One hour and five seconds, so the reminder is just due and not yet late.
    Skip(TimeSpan(1, 0, 5));
    // The popup can only come from the link "HELP", which the simulated click opens.
    WaitUntil([&] { return popups->CurrentPopupName() == "HelpPopupContent"; }, ScriptLimit);
    EXPECT_EQ(Read("shown"), "Your chest is ready\n");
    EXPECT_EQ(Read("title"), "Anna – Lexaro Live\n");

    // The same key is used again, now with the window in front when the reminder is due. It must
    // be dropped, not kept for later.
    reminders->Set("chest", Clock::Instance()->ServerTime().AddHours(1), "not while he plays", "");
    SetInFront(true);
    Skip(TimeSpan(1, 0, 5));
    Wait(3);
    EXPECT_EQ(Read("shown"), "Your chest is ready\n");

    SetInFront(false);
    reminders->Set("league", Clock::Instance()->ServerTime().AddHours(1), "no news after a long sleep", "");
    // The reminder is due after one hour, so it is 71 hours late when the clock moves on, which is
    // too late to show it.
    Skip(TimeSpan::FromDays(3));
    Wait(3);

    const DateTime start = Clock::Instance()->ServerTime().AddHours(1);
    // The event lasts from one to two hours from now. The jump of three hours passes its end by an
    // hour.
    reminders->Set("event", start, "no news of an event that is over", "", start.AddHours(1));
    Skip(TimeSpan(3, 0, 0));
    Wait(3);

    reminders->Set("puzzle", Clock::Instance()->ServerTime().AddHours(1), "A new puzzle", "");
    Skip(TimeSpan(1, 0, 5));
    Clock::Instance()->Sync();
    // The feature behind the reminder may notice the new day first, and clear it. But what is already due
    // still appears.
    reminders->Clear("puzzle");
    WaitUntil([&] { return Read("shown").find("A new puzzle") != std::string::npos; }, ScriptLimit);
    // Both reminders that came too late contain "no news", so one search covers them. The wait
    // above shows that the script was still working.
    EXPECT_EQ(Read("shown").find("no news"), std::string::npos);
}

// Like notify-send, the script runs as long as its notification is shown. `exec` lets the signal reach
// "sleep" itself: a shell would obey it only after "sleep".
TEST_F(Notifications, DisappearWhenThePlayerIsBackForASecond) {
    // `$$` is the process id, which `exec` leaves unchanged, so the recorded number is also that
    // of "sleep". "shown" is written before "processes", so whoever has seen the line in
    // "processes" can rely on the text.
    ReplaceNotifySend(
        "for last; do :; done\necho \"$last\" >> shown\necho $$ >> processes\nexec sleep 1000\n");
    Start();
    SetInFront(false);
    auto awaitNotification = [&](int count) {
        // Every start of the script adds one line, so the number of lines is the number of
        // notifications so far, including those that have disappeared.
        WaitUntil([&] { return std::ranges::count(Read("processes"), '\n') == count; }, ScriptLimit);
    };
    auto countRunning = [&] {
        std::istringstream processes(Read("processes"));
        // Signal 0 is not delivered: kill() only reports whether the process exists. One that has
        // ended still exists until its parent has waited for it.
        return std::ranges::count_if(
            std::views::istream<pid_t>(processes), [](pid_t process) { return kill(process, 0) == 0; });
    };

    CreateGame();
    awaitNotification(1);
    SetInFront(true);
    // Shorter than the second that the player has to be back, so the first notification must stay.
    Wait(0.5);
    SetInFront(false);
    CreateGame(Lexaro::GameMode::BLITZ);
    awaitNotification(2);
    // Proves that the short return removed nothing, and that a new notification doesn't replace
    // the one before.
    EXPECT_EQ(countRunning(), 2);
    const Text opponent = Service<ILexaroPlayerService>()->GetPlayer(11)->DisplayName();
    // The second text differs because the second game is played in BLITZ mode.
    EXPECT_EQ(Read("shown"),
        Concat(
            "It’s your turn! (", opponent, ")\nYour clock is ticking: it’s your turn! (", opponent, ")\n"));

    SetInFront(true);
    // Now the window stays in front, so both notifications have to end, including the one that
    // survived the short return.
    WaitUntil([&] { return countRunning() == 0; }, ScriptLimit);
}

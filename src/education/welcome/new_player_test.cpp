// Follows new players from the first window, through the match that teaches them the game, to the features
// that each level opens.
#include <gtest/gtest.h>

#include "engine/hand.h"
#include "engine/pointer.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/board/testing.h"
#include "match/core/api/game_service.h"
#include "match/core/game_boosts.h"
#include "metagame/api/dynamic_content_rule.h"
#include "metagame/api/dynamic_content_rule_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "modes/api/records/challenges.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/sqlite_file.h"
#include "platform/games/api/game_data_service.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/anagram_finder.h"

using namespace Lexaro;

namespace {

struct NewPlayer : testing::Test, RunningMatch {
    Service<IPopupsService> popups;
    Service<ILexaroProfileService> profile;
    Service<INavigationService> navigation;

    NewPlayer() { WalkTheRoad(); }
    void AwaitView(NavigationViews view) {
        Until([&] { return navigation->Current()->View == view && !navigation->IsBusy(); });
    }
    void AwaitLobby() {
        Until([&] { return navigation->CurrentScene() == NavigationRoute::LOBBY && !navigation->IsBusy(); });
    }
    // The player begins in the lobby, without a first match and without accepting the terms.
    void SkipWelcome() {
        settings["ftue-flow-config-abtest"] = "{}";
        settings["terms-of-service-feature-enabled"] = "false";
    }
    // Gives the player the stars that lead to this level.
    void EarnLevel(int level) {
        Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(level).Min - profile->GetInventory("Stars"));
    }
    // Only one popup may be open at a time. But the one for a new level stays open below the boxes and the
    // features that the level brings.
    void ExpectOnePopup(const PopupServiceChangedEvent& e) {
        const bool isCelebration = popups->PreviousPopupName() == "LevelUpPopupContent";
        EXPECT_TRUE(e.Popups.size() == 1 || isCelebration)
            << popups->CurrentPopupName() << " over " << popups->PreviousPopupName();
    }
    void AgreeAndBegin() {
        Begin();
        Await("NameField");
        Look("road-1-welcome");
        // The player first looks at the form for existing accounts.
        Tap("Known");
        AwaitPopup("EmailAccountPopupContent");
        Hand::Press(Key::Back);
        Await("NameField");
        Wait(1);

        Hand::Type("Wal");
        EventSystem::Select(nullptr);  // as after a click beside the field
        Hand::Type("ter");
        Hand::Press(Key::Enter);  // also accepts the terms

        Await("Controls/Footer");
        // The first match begins by itself, so there is nothing to press.
        EXPECT_FALSE(Sees("Footer/Buttons"));
        Await("ONBOARDING_play_button/Button");
        EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
    }
    // Leaves the home page and returns to it.
    void GoRound() {
        Tap("QuestsTab");
        AwaitView(NavigationViews::LOBBY_CHALLENGES);
        Tap("HomeTab");
        AwaitView(NavigationViews::LOBBY_HOME);
    }
    // Returns when the guide asks the player for the first word.
    void BeginHisFirstTurn() {
        AgreeAndBegin();
        Settle();
        Hand::Press(Key::Enter);
        AwaitText("Bubble/Words", "Drag your tiles");
        Settle();
    }
};

}

TEST_F(NewPlayer, IsWelcomedTaughtAndThenChallenged) {
    AgreeAndBegin();
    Look("road-2-hello");
    EXPECT_EQ(profile->Self()->DisplayName(), "Walter");

    const auto rack = Rack();
    const auto words =
        FindAnagrams(*DictionaryManager::ForLocale(GameLocale::English_US, DawgType::Familiar)->Dawg(),
            {GameLocale::English_US, rack});
    // The player finds a common word in the first rack.
    EXPECT_TRUE(!words.empty() && words.begin()->first >= 5) << rack;

    // No tile is laid while the greeting is on the screen.
    Hand::Type(rack.substr(0, 1));
    EXPECT_EQ(Rack(), rack);
    Hand::Press(Key::Enter);
    Until([] { return Sees("Bubble/Words"); });
    Look("road-3-drag");
    EXPECT_TRUE(Reads("Bubble/Words").starts_with("Drag your tiles")) << Reads("Bubble/Words");

    // The guide disappears while the player looks at something else.
    for (const char* panel : {"TileBag", "Menu"}) {
        Tap(panel);
        Until([] { return !Sees("Ftue_VM"); }, 1);
        Wait(0.5);
        Look(Concat("road-3-", panel));
        Hand::Press(Key::Back);
        Until([] { return Sees("Bubble/Words"); }, 1);
        Wait(0.5);
    }

    // A player who has no word must be able to pass.
    auto& boosts = Service<ILexaroGameService>()->Boosts();
    const int possibleWords = boosts.PossibleWords;
    boosts.SetPossibleWordCount(0);
    Choose({"Pass"});
    Await("ConfirmPass");
    boosts.SetPossibleWordCount(possibleWords);
    Wait(0.5);
    Hand::Press(Key::Back);
    Wait(0.5);
    Hand::Press(Key::Back);
    Until([] { return Sees("Bubble/Words"); }, 1);
    Wait(0.5);

    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(Reads("Lines/Reason"), "Lay a word first");
    Hand::Press(Key::Left);
    Wait(0.5);
    EXPECT_TRUE(Sees("Bubble/Words")) << "The guide still says how to lay a word";

    const auto expectRefusal = [&] {
        Look("road-4-refused");
        EXPECT_TRUE(Sees("Lines/Reason"));
        EXPECT_FALSE(Sees("Bubble/Words")) << "The guide would cover the reason";
        Hand::Press(Key::Back);
        Hand::Press(Key::Back);
        Wait(0.5);
        EXPECT_TRUE(Sees("Bubble/Words"));
    };
    // A single letter is no word.
    Hand::Type(rack.substr(0, 1));
    Wait(0.5);
    Tap("Play");
    Wait(0.5);
    expectRefusal();

    // The second letter isn't on the rack, and it doesn't help to press Enter twice.
    const std::string hardLetters = "ZQXJKVWY";
    const char missing = hardLetters[hardLetters.find_first_not_of(rack)];
    Hand::Type(rack.substr(0, 1) + missing);
    Wait(0.5);
    for (int press = 0; press < 2; ++press) {
        Hand::Press(Key::Enter);
        Wait(0.5);
    }
    expectRefusal();

    ASSERT_TRUE(LayWord());
    Look("road-4-play");
    EXPECT_TRUE(Reads("Bubble/Words").starts_with("Finish your word")) << Reads("Bubble/Words");
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    // There are no other games yet that the button could offer.
    EXPECT_EQ(Reads("Playing/Play/Text"), "Waiting…");
    Until([] { return !Sees("Ftue_VM"); }, 3);
    AwaitTurn();

    // The player can only leave the match after the second word.
    EXPECT_NE(Hand::Obstacle("Back"), "");
    Tap("Boost_QuickWordV2Boost");
    Wait(8);
    Look("road-4-locked");
    EXPECT_EQ(Reads("BoostMessage"), "Boosters open after your first 2 words");
    PlayAWord();
    // The guide explains the boosters, which are open now.
    Until(
        [] { return Sees("Bubble/Words") && Reads("Bubble/Words").find("costs gems") != std::string::npos; });
    Wait(1.5);

    Service<IGameDataService> games;
    Until([&] { return games->Games().size() == 2; });
    EXPECT_EQ(games->Games().back()->CurrentPlayerId, profile->Self()->UserId);
    Look("road-5-second-turn");

    Tap("Back");
    AwaitLobby();
    // A match pays only when it ends.
    EXPECT_EQ(profile->Self()->Xp, 0);
    Await("Floating/Buttons/NextStep");
    Look("road-6-home");
    EXPECT_TRUE(Reads("Floating/Words").starts_with("This is home")) << Reads("Floating/Words");
    Tap("Floating/Buttons/NextStep");
    Look("road-7-challenge");
    const std::string cards = Reads("Home/Games");
    EXPECT_TRUE(cards.find("Bram") != std::string::npos && cards.find("Invitation") != std::string::npos)
        << cards;

    // After a restart, nothing is shown a second time.
    Quit();
    Start();
    AwaitLobby();
    Wait(3);
    EXPECT_FALSE(Sees("Ftue_VM") || popups->IsPopupOpen()) << popups->CurrentPopupName();

    // The next evening, the player knows how to play, and nothing needs to be explained.
    Quit();
    Skip(TimeSpan::FromDays(1));
    Start();
    AwaitLobby();
    GoRound();
    Wait(3);
    EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
}

TEST_F(NewPlayer, SeesTheHomeTipRightAfterANewLevel) {
    BeginHisFirstTurn();
    PlayAWord();
    PlayAWord();

    EarnLevel(2);
    Tap("Back");
    AwaitPopup("LevelUp");
    TakePrizes();
    Await("Floating/Buttons/NextStep");
    EXPECT_TRUE(Reads("Floating/Words").starts_with("This is home")) << Reads("Floating/Words");
}

TEST_F(NewPlayer, SeesHomeBeforeAWaitingLevelIsCelebrated) {
    SkipWelcome();
    Start();
    EarnLevel(2);

    Quit();
    Skip(TimeSpan::FromDays(1));
    Start();
    Wait(5);

    EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
    GoRound();
    AwaitPopup("LevelUp");
}

TEST_F(NewPlayer, CanKeepTypingAfterChoosingALanguage) {
    Begin();
    Await("NameField");
    Wait(1);

    EXPECT_EQ(Reads("NameField"), "Player 1") << "A player who enters no name keeps this one";
    Hand::Type("Wal");

    TapChild("Languages", 3);  // French
    Wait(0.5);
    Hand::Type("ter");
    EXPECT_EQ(Reads("NameField"), "Walter");
}

TEST_F(NewPlayer, CanPressEnterThroughTheWelcomeAndPlay) {
    Begin();
    Tap("NameField");
    Hand::Type("Wilmä");
    Until(
        [&] {
            const bool isGreeted =
                popups->IsPopupOpen() || Sees("ONBOARDING_play_button") || !Sees("Bubble/Words");
            if (isGreeted) Hand::Press(Key::Enter);
            return !isGreeted;
        },
        60);
    Wait(0.5);  // the greeting fades out
    ASSERT_TRUE(LayWord());
    const auto rack = Rack();

    // The back key takes the tiles back, although the guide is still there.
    Hand::Press(Key::Back);
    Wait(0.5);
    EXPECT_NE(Rack(), rack);
    EXPECT_TRUE(IsOnBoard());
    EXPECT_EQ(profile->Self()->DisplayName(), "Wilma")
        << "The game offers a valid name, and Enter accepts it";
}

TEST_F(NewPlayer, FinishesTheLessonWithAWordLaidBeforeARestart) {
    BeginHisFirstTurn();
    ASSERT_TRUE(LayWord());
    Quit();
    Start();
    Await("ONBOARDING_play_button/Button");
    Settle();
    Hand::Press(Key::Enter);
    AwaitText("Bubble/Words", "Finish your word");

    Tap("Play");
    Until([] { return !Sees("Ftue_VM"); }, 3);
}

TEST_F(NewPlayer, CanBeOfferedOtherGamesAfterTheFirstTurn) {
    settings["ftue-flow-config-abtest"] = R"({"Weights": [100], "Configs": [
        {"ShowAuthGate": false, "ShowStartGamesPopupAfterFirstTurn": true, "TutorialTurnsBeforeEnterLobby": 3, "FirstChallengerBotId": 31}]})";
    BeginHisFirstTurn();

    ASSERT_TRUE(LayWord());
    Tap("Play");

    AwaitPopup("PlayWithMultiFriends");
    Look("road-other-games");
    Tap("Card/Close");

    AwaitTurn();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    Await("Footer/Tray");
    Look("road-tray");
}

TEST_F(NewPlayer, SeesOnePopupAtATimeUpToLevelEight) {
    SkipWelcome();
    // Packs of cards are opened in their own way.
    settings["collections-enabled"] = "false";
    Start();
    std::map<Text, int> seen;  // how often each popup has opened
    int opened = 0;  // the number of popups since the player came home
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (!e.Opening) return;
        ++opened;
        ExpectOnePopup(e);
        ++seen[popups->CurrentPopupName()];
    });

    // Comes home from another page, and accepts everything that opens there. Returns the numbers of popups
    // and tutorials.
    auto arrive = [&](const std::string& shot) {
        Tap("QuestsTab");
        AwaitView(NavigationViews::LOBBY_CHALLENGES);
        Tap("HomeTab");
        opened = 0;
        int tutorials = 0;
        // Ends when nothing has opened for a while.
        for (int quiet = 0; quiet < 3; ++quiet) {
            Wait(1);
            if (!popups->IsPopupOpen() && !Sees("Floating/Buttons/NextStep")) continue;
            Look(Concat(shot, "-", opened + tutorials));
            quiet = 0;
            if (Sees("Floating/Buttons/NextStep")) {
                ++tutorials;
                Tap("Floating/Buttons/NextStep");
            } else {
                TakePrizes();
            }
        }
        return std::pair(opened, tutorials);
    };

    arrive("road-level-1");
    for (int level = 2; level <= 8; ++level) {
        EarnLevel(level);
        auto [popupsShown, tutorials] = arrive(Concat("road-level-", level));
        // At most the new level, its box, and the feature that it opens.
        EXPECT_LE(popupsShown, 3) << level;
        EXPECT_LE(tutorials, 1) << level;
        // The player comes home once more, without a new level.
        EXPECT_LE(arrive(Concat("road-after-", level)).first, 2) << level;
    }
    for (auto& [popup, times] : seen) {
        if (popup != "LevelUpPopupContent" && popup != "PrizeBox_Popup") EXPECT_EQ(times, 1) << popup;
    }
}

// A player who comes home from a match with a new level needs two clicks: one on the back arrow, and one for
// the level, whose chest waits in the inbox. A feature that the level opens needs a third one. After the
// first quest, the clicks are for the arrow, the quest's prizes, and the new tile style among them.
TEST_F(NewPlayer, ReturnsHomeInAtMostThreeClicks) {
    SkipWelcome();
    settings["tutorials-enabled"] = "false";
    Start();
    TakePrizes();
    std::string way;  // the names of all popups that have opened, each after a space
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (e.Opening) way += Concat(' ', popups->CurrentPopupName());
    });
    // Returns how many clicks it takes.
    const auto comeHome = [&](const std::string& shot) {
        way.clear();
        Tap("Back");
        int clicks = 1;
        // Prizes fly to their counters before the next popup opens, so it must stay quiet for some seconds.
        for (double quiet = 0; quiet < 6; quiet += 0.5) {
            Wait(0.5);
            for (const char* button : {"Collect", "Claim", "Equip", "Card/Close"}) {
                if (!Sees(button) || !Hand::Obstacle(button).empty()) continue;
                Look(Concat(shot, '-', clicks));
                Tap(button);
                ++clicks;
                quiet = 0;
                break;
            }
        }
        EXPECT_EQ(std::ranges::count(way, ' '), clicks - 1) << shot << way;
        EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
        EXPECT_EQ(navigation->Current()->View, NavigationViews::LOBBY_HOME);
        return clicks;
    };
    for (int level = 2; level <= 8; ++level) {
        Enter(Create(Lexaro::GameMode::MODERN)->GameId);
        EarnLevel(level);
        const int clicks = comeHome(Concat("home-", level));
        EXPECT_EQ(clicks, way.find(" unlocked") != std::string::npos ? 3 : 2) << level << way;
    }

    Enter(Create(Lexaro::GameMode::MODERN)->GameId);
    // Completes the tasks of the first quest in the server's database.
    for (auto* count : {"Words.ScoreBuckets.Thirty", "Wins", "GamesCompleted"}) {
        ServerDatabase().Run("INSERT OR REPLACE INTO tallies VALUES (?, ?, ?, 3)",
            {profile->Self()->UserId, count, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay});
    }

    DomainEvents::Raise(ChallengesAssignedDomainEvent{});
    Until([] { return Service<IQuestService>()->GetQuest("100")->RewardState(); });
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitTurn();
    EXPECT_FALSE(popups->IsPopupOpen()) << "No popup interrupts a match";
    EXPECT_EQ(comeHome("home-quest"), 3) << way;

    // In the inbox, taking an entry costs one click. Each popup that shows the contents of chests or packs of
    // cards costs another.
    Tap("InboxButton");
    for (const char* entry : {"gift", "chests"}) {
        Await("Entries").Children()[0]->name = "First";
        way.clear();
        Tap("First/Entry/Take");
        int clicks = 1;
        for (double quiet = 0; quiet < 2; quiet += 0.5) {
            Wait(0.5);
            if (popups->CurrentPopupName() != "InboxPopupContent") quiet = 0;
            for (const char* button : {"Summary/Done", "Open/Done"}) {
                if (!Sees(button) || !Hand::Obstacle(button).empty()) continue;
                Look(Concat("home-", entry, '-', clicks));
                Tap(button);
                ++clicks;
                break;
            }
        }
        EXPECT_EQ(clicks, 1 + std::ranges::count(way, ' ')) << entry << way;
        EXPECT_EQ(way.find("PrizeBox_Popup") == std::string::npos, entry == std::string_view("gift")) << way;
    }
}

// The player plays the first match and comes back every evening, each time some levels higher, to visit a few
// pages and to accept or close what opens there.
TEST_F(NewPlayer, SeesAtMostOneServerPopupADayInTheFirstWeek) {
    std::string diary;
    auto note = [&](auto&&... words) { diary += Concat(words..., '\n'); };
    std::map<Text, int> serverPopups;  // how often each popup that the server's rules demand has opened
    int serverPopupsToday = 0;
    std::map<std::string, int> tips;  // how often the guide has said these words

    // Writes what opens into the diary.
    auto follow = [&] {
        Connections following;
        following += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
            if (!e.Opening) return;
            note("    ", popups->CurrentPopupName(),
                e.Popups.size() > 1 ? Concat(" over ", popups->PreviousPopupName()) : "");
            ExpectOnePopup(e);
        });
        following += DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>([&](auto& e) {
            const auto& rule = *Service<IDynamicContentRuleService>()->GetById(e.FeatureId)->Dto;
            const Text kind = EnumName(rule.ServerComponents.at(0)->Type);
            if (kind.View().find("POPUP") != std::string_view::npos) {
                ++serverPopupsToday;
                EXPECT_EQ(++serverPopups[rule.TemplateId], 1) << rule.TemplateId;
            }
            note("    (", rule.TemplateId, ", ", kind, ')');
        });
        return following;
    };
    // Accepts or closes everything that opens.
    auto lookRound = [&](const std::string& shot) {
        int picture = 0;
        // Prizes fly to their counters before the next popup opens, so it must stay quiet for some seconds.
        for (double quiet = 0; quiet < 6; quiet += 0.5) {
            Wait(0.5);
            const bool isGuided = Sees("Floating/Buttons/NextStep");
            if (!popups->IsPopupOpen() && !isGuided) continue;
            quiet = 0;
            Look(Concat(shot, '-', ++picture));
            if (!isGuided) {
                TakePrizes();
                continue;
            }
            const std::string words = Reads("Floating/Words");
            note("    guide: ", words);
            EXPECT_EQ(++tips[words], 1) << words;
            Tap("Floating/Buttons/NextStep");
        }
    };

    BeginHisFirstTurn();
    PlayAWord();
    PlayAWord();
    for (int day = 0; int level : {5, 7, 8, 9, 10, 11, 12, 13}) {
        SCOPED_TRACE(Concat("day ", day));
        serverPopupsToday = 0;
        note("day ", day);
        auto following = follow();
        if (day == 0) {
            Tap("Back");
        } else {
            Start();
        }
        lookRound(Concat("week-", day, "-coming"));
        EXPECT_EQ(serverPopupsToday, 0) << "The player has only just arrived";

        EarnLevel(level);
        for (const char* tab : {"StoreTab", "HomeTab"}) {
            note("  ", tab);
            Tap(tab);
            lookRound(Concat("week-", day, '-', tab));
        }
        for (int time : {1, 2, 3}) {
            note("  home again");
            GoRound();
            lookRound(Concat("week-", day, "-home-", time));
        }
        EXPECT_LE(serverPopupsToday, day == 0 ? 0 : 1);

        following.Clear();
        Quit();
        Skip(TimeSpan::FromDays(1));
        ++day;
    }
    // The popups about friends only open for players who have some.
    EXPECT_GE(serverPopups.size(), 4u);
    if (const char* folder = std::getenv("LEXARO_SHOTS")) {
        std::ofstream(std::filesystem::path(folder) / "week.txt") << diary;
    }
}

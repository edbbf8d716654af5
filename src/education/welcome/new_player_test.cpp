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

    NewPlayer() { UseNewPlayerSettings(); }
    void AwaitView(NavigationViews view) {
        WaitUntil([&] { return navigation->Current()->View == view && !navigation->IsBusy(); });
    }
    void AwaitLobby() {
        WaitUntil(
            [&] { return navigation->CurrentScene() == NavigationRoute::LOBBY && !navigation->IsBusy(); });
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
    void AcceptTermsAndBegin() {
        BeginStart();
        AwaitNode("NameField");
        // The player first looks at the form for existing accounts.
        Tap("Known");
        AwaitPopup("EmailAccountPopupContent");
        Hand::Press(Key::Back);
        AwaitNode("NameField");
        Wait(1);

        Hand::Type("Wal");
        EventSystem::Select(nullptr);  // as after a click beside the field
        Hand::Type("ter");
        Hand::Press(Key::Enter);  // also accepts the terms

        AwaitNode("Controls/Footer");
        // The first match begins by itself, so there is nothing to press.
        EXPECT_FALSE(IsShown("Footer/Buttons"));
        AwaitNode("ONBOARDING_play_button/Button");
        EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
    }
    // Leaves the home page and returns to it.
    void LeaveHomeAndReturn() {
        Tap("QuestsTab");
        AwaitView(NavigationViews::LOBBY_CHALLENGES);
        Tap("HomeTab");
        AwaitView(NavigationViews::LOBBY_HOME);
    }
    // Returns when the guide asks the player for the first word.
    void BeginFirstTurn() {
        AcceptTermsAndBegin();
        WaitUntilStill();
        Hand::Press(Key::Enter);
        AwaitText("Bubble/Words", "Drag your tiles");
        WaitUntilStill();
    }
    // After the second word, the guide explains the boosters, which are open now.
    void AwaitBoosterLesson() {
        WaitUntil([] {
            return IsShown("Bubble/Words") && TextOf("Bubble/Words").find("costs gems") != std::string::npos;
        });
        Wait(1.5);
    }
};

}

TEST_F(NewPlayer, IsGreetedAndGetsARackWithACommonWord) {
    AcceptTermsAndBegin();
    WaitUntilStill();
    EXPECT_EQ(profile->Self()->DisplayName(), "Walter");

    const auto rack = Rack();
    const auto words =
        FindAnagrams(*DictionaryManager::ForLocale(GameLocale::English_US, DawgType::Familiar)->Dawg(),
            {GameLocale::English_US, rack});
    EXPECT_TRUE(!words.empty() && words.begin()->first >= 5) << rack;

    // No tile is laid while the greeting is on the screen.
    Hand::Type(rack.substr(0, 1));
    EXPECT_EQ(Rack(), rack);
    Hand::Press(Key::Enter);
    WaitUntil([] { return IsShown("Bubble/Words"); });
    WaitUntilStill();
    EXPECT_TRUE(TextOf("Bubble/Words").starts_with("Drag your tiles")) << TextOf("Bubble/Words");
}

TEST_F(NewPlayer, CanOpenPanelsAndPassWhileTheGuideIsThere) {
    BeginFirstTurn();
    // The guide disappears while the player looks at something else.
    for (const char* panel : {"TileBag", "Menu"}) {
        Tap(panel);
        WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
        Wait(0.5);
        Hand::Press(Key::Back);
        WaitUntil([] { return IsShown("Bubble/Words"); }, 1);
        Wait(0.5);
    }

    // A player who has no word must be able to pass.
    auto& boosts = Service<ILexaroGameService>()->Boosts();
    const int possibleWords = boosts.PossibleWords;
    boosts.SetPossibleWordCount(0);
    ChooseInMenu({"Pass"});
    AwaitNode("ConfirmPass");
    boosts.SetPossibleWordCount(possibleWords);
    Wait(0.5);
    Hand::Press(Key::Back);
    Wait(0.5);
    Hand::Press(Key::Back);
    WaitUntil([] { return IsShown("Bubble/Words"); }, 1);
}

TEST_F(NewPlayer, SeesWhyAWordIsRefused) {
    BeginFirstTurn();
    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(TextOf("Lines/Reason"), "Lay a word first");
    Hand::Press(Key::Left);
    Wait(0.5);
    EXPECT_TRUE(IsShown("Bubble/Words")) << "The guide still says how to lay a word";

    const auto expectRefusal = [&] {
        WaitUntilStill();
        EXPECT_TRUE(IsShown("Lines/Reason"));
        EXPECT_FALSE(IsShown("Bubble/Words")) << "The guide would cover the reason";
        Hand::Press(Key::Back);
        Hand::Press(Key::Back);
        Wait(0.5);
        EXPECT_TRUE(IsShown("Bubble/Words"));
    };
    // A single letter is no word.
    const auto rack = Rack();
    Hand::Type(rack.substr(0, 1));
    Wait(0.5);
    Tap("Play");
    Wait(0.5);
    expectRefusal();

    // The second letter isn't on the rack, and it doesn't help to press Enter twice.
    const std::string hardLetters = "ZQXJKVWY";
    const char missingLetter = hardLetters[hardLetters.find_first_not_of(rack)];
    Hand::Type(rack.substr(0, 1) + missingLetter);
    Wait(0.5);
    for (int press = 0; press < 2; ++press) {
        Hand::Press(Key::Enter);
        Wait(0.5);
    }
    expectRefusal();
}

TEST_F(NewPlayer, CanLeaveAfterTwoWords) {
    BeginFirstTurn();
    ASSERT_TRUE(LayWord());
    EXPECT_TRUE(TextOf("Bubble/Words").starts_with("Finish your word")) << TextOf("Bubble/Words");
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    // There are no other games yet that the button could offer.
    EXPECT_EQ(TextOf("Playing/Play/Text"), "Waiting…");
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 3);
    AwaitTurn();

    EXPECT_NE(Hand::Obstacle("Back"), "");
    Tap("Boost_QuickWordV2Boost");
    Wait(8);
    EXPECT_EQ(TextOf("BoostMessage"), "Boosters open after your first 2 words");

    PlayAWord();
    AwaitBoosterLesson();
    Tap("Back");
    AwaitLobby();
    EXPECT_EQ(profile->Self()->Xp, 0) << "A match pays only when it ends";
}

TEST_F(NewPlayer, IsChallengedAndSeesHomeExplainedOnce) {
    BeginFirstTurn();
    PlayAWord();
    PlayAWord();
    AwaitBoosterLesson();
    Service<IGameDataService> games;
    WaitUntil([&] { return games->Games().size() == 2; });
    EXPECT_EQ(games->Games().back()->CurrentPlayerId, profile->Self()->UserId);

    Tap("Back");
    AwaitLobby();
    AwaitNode("Floating/Buttons/NextStep");
    EXPECT_TRUE(TextOf("Floating/Words").starts_with("This is home")) << TextOf("Floating/Words");
    Tap("Floating/Buttons/NextStep");
    const std::string cards = TextOf("Home/Games");
    EXPECT_TRUE(cards.find("Bram") != std::string::npos && cards.find("Invitation") != std::string::npos)
        << cards;

    // After a restart, nothing is shown a second time.
    Quit();
    Start();
    AwaitLobby();
    Wait(3);
    EXPECT_FALSE(IsShown("Ftue_VM") || popups->IsPopupOpen()) << popups->CurrentPopupName();

    // The next evening, the player knows how to play, and nothing needs to be explained.
    Quit();
    Skip(TimeSpan::FromDays(1));
    Start();
    AwaitLobby();
    LeaveHomeAndReturn();
    Wait(3);
    EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
}

TEST_F(NewPlayer, WhoLeavesEarlyStillSeesHomeAndBoostersExplained) {
    BeginFirstTurn();
    PlayAWord();
    PlayAWord();
    // The explanation of the boosters is about to begin.
    Tap("Back");
    AwaitLobby();
    AwaitText("Floating/Words", "This is home");
    Tap("Floating/Buttons/NextStep");

    EnterGame(Service<IGameDataService>()->Games().front()->GameId);
    AwaitBoosterLesson();
}

TEST_F(NewPlayer, SeesTheHomeTipRightAfterANewLevel) {
    BeginFirstTurn();
    PlayAWord();
    PlayAWord();

    EarnLevel(2);
    Tap("Back");
    AwaitPopup("LevelUp");
    CollectPrizes();
    AwaitNode("Floating/Buttons/NextStep");
    EXPECT_TRUE(TextOf("Floating/Words").starts_with("This is home")) << TextOf("Floating/Words");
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
    LeaveHomeAndReturn();
    AwaitPopup("LevelUp");
}

TEST_F(NewPlayer, GetsSeveralWaitingLevelsAndThenRefundsAtTheStart) {
    SkipWelcome();
    Start();
    EarnLevel(3);
    // The player has paid for an arena that doesn't exist any more.
    ServerDatabase().Run(
        "INSERT INTO arena_games (game_id, user, room, paid, price) "
        "VALUES ('round', ?, '99-5', 'Coins', 100)",
        {profile->Self()->UserId});

    Quit();
    Start();
    AwaitPopup("LevelUp");
    CollectPrizes();
    EXPECT_EQ(Service<ILevelUpService>()->CountUnclaimedLevels(), 0);
    WaitUntil([&] { return ServerDatabase().Run("SELECT price FROM arena_games")[0][0].To<int>() == 0; });
    AwaitPopup("Refund");
    Wait(1);  // the popup gets the coins from the server
}

TEST_F(NewPlayer, CanKeepTypingAfterChoosingALanguage) {
    BeginStart();
    AwaitNode("NameField");
    Wait(1);

    EXPECT_EQ(TextOf("NameField"), "Player1") << "A player who enters no name keeps this one";
    Hand::Type("Wal");

    TapChild("Languages", 3);  // French
    Wait(0.5);
    Hand::Type("ter");
    EXPECT_EQ(TextOf("NameField"), "Walter");
}

TEST_F(NewPlayer, CanPressEnterThroughTheWelcomeAndPlay) {
    BeginStart();
    Tap("NameField");
    Hand::Type("Wilmä");
    WaitUntil(
        [&] {
            const bool isGreeted =
                popups->IsPopupOpen() || IsShown("ONBOARDING_play_button") || !IsShown("Bubble/Words");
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
    BeginFirstTurn();
    ASSERT_TRUE(LayWord());
    Quit();
    Start();
    AwaitNode("ONBOARDING_play_button/Button");
    WaitUntilStill();
    Hand::Press(Key::Enter);
    AwaitText("Bubble/Words", "Finish your word");

    Tap("Play");
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 3);
}

TEST_F(NewPlayer, GetsTheMenuOnlyWhenTheOpponentsWordIsShown) {
    BeginFirstTurn();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    WaitUntil([] { return Board().Tiles.IsBusy.Value(); });

    TapAt(Hand::Middle(Hand::Find("Playing/Menu")));
    Wait(0.5);
    EXPECT_FALSE(IsShown("Resign"));

    AwaitTurn();
    Wait(1);
    EXPECT_TRUE(IsShown("Resign"));
}

TEST_F(NewPlayer, CanPassBetweenTheFirstWords) {
    BeginFirstTurn();
    PlayAWord();
    Service<ILexaroGameService>()->Boosts().SetPossibleWordCount(0);

    ChooseInMenu({"Pass", "ConfirmPass"});

    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    PlayAWord();
}

TEST_F(NewPlayer, CanBeOfferedOtherGamesAfterTheFirstTurn) {
    settings["ftue-flow-config-abtest"] = R"({"Weights": [100], "Configs": [
        {"ShowAuthGate": false, "ShowStartGamesPopupAfterFirstTurn": true, "TutorialTurnsBeforeEnterLobby": 3, "FirstChallengerBotId": 31}]})";
    BeginFirstTurn();

    ASSERT_TRUE(LayWord());
    Tap("Play");

    AwaitPopup("PlayWithMultiFriends");
    Tap("Card/Close");

    AwaitTurn();
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitNode("Footer/Tray");
    WaitUntilStill();
    EXPECT_NE(Hand::Obstacle("Playing/Play"), "") << "The player has to start another game";
}

TEST_F(NewPlayer, SeesOnePopupAtATimeUpToLevelEight) {
    SkipWelcome();
    // Packs of cards are opened in their own way.
    settings["collections-enabled"] = "false";
    Start();
    std::map<Text, int> openCounts;  // how often each popup has opened
    int openedCount = 0;  // the number of popups since the player came home
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (!e.Opening) return;
        ++openedCount;
        ExpectOnePopup(e);
        ++openCounts[popups->CurrentPopupName()];
    });

    // Comes home from another page, and accepts everything that opens there. Returns the numbers of popups
    // and tutorials.
    auto comeHome = [&] {
        Tap("QuestsTab");
        AwaitView(NavigationViews::LOBBY_CHALLENGES);
        Tap("HomeTab");
        openedCount = 0;
        int tutorials = 0;
        // Ends when nothing has opened for a while.
        for (int quietSeconds = 0; quietSeconds < 3; ++quietSeconds) {
            Wait(1);
            if (!popups->IsPopupOpen() && !IsShown("Floating/Buttons/NextStep")) continue;
            quietSeconds = 0;
            if (IsShown("Floating/Buttons/NextStep")) {
                ++tutorials;
                Tap("Floating/Buttons/NextStep");
            } else {
                CollectPrizes();
            }
        }
        return std::pair(openedCount, tutorials);
    };

    comeHome();
    for (int level = 2; level <= 8; ++level) {
        EarnLevel(level);
        auto [popupsShown, tutorials] = comeHome();
        // At most the new level, its box, and the feature that it opens.
        EXPECT_LE(popupsShown, 3) << level;
        EXPECT_LE(tutorials, 1) << level;
        // The player comes home once more, without a new level.
        EXPECT_LE(comeHome().first, 2) << level;
    }
    for (auto& [popup, times] : openCounts) {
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
    CollectPrizes();
    std::string openedPopups;  // the names of all popups that have opened, each after a space
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (e.Opening) openedPopups += Concat(' ', popups->CurrentPopupName());
    });
    // Returns how many clicks it takes. `when` describes the visit in failures.
    const auto comeHome = [&](const std::string& when) {
        openedPopups.clear();
        Tap("Back");
        int clicks = 1;
        // Prizes fly to their counters before the next popup opens, so it must stay quiet for some seconds.
        for (double quietSeconds = 0; quietSeconds < 6; quietSeconds += 0.5) {
            Wait(0.5);
            for (const char* button : {"Collect", "Claim", "Equip", "Card/Close"}) {
                if (!IsShown(button) || !Hand::Obstacle(button).empty()) continue;
                Tap(button);
                ++clicks;
                quietSeconds = 0;
                break;
            }
        }
        EXPECT_EQ(std::ranges::count(openedPopups, ' '), clicks - 1) << when << ':' << openedPopups;
        EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
        EXPECT_EQ(navigation->Current()->View, NavigationViews::LOBBY_HOME);
        return clicks;
    };
    for (int level = 2; level <= 8; ++level) {
        EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
        EarnLevel(level);
        const int clicks = comeHome(Concat("level ", level));
        EXPECT_EQ(clicks, openedPopups.find(" unlocked") != std::string::npos ? 3 : 2)
            << level << openedPopups;
    }

    EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
    // Completes the tasks of the first quest in the server's database.
    for (auto* count : {"Words.ScoreBuckets.Thirty", "Wins", "GamesCompleted"}) {
        ServerDatabase().Run("INSERT OR REPLACE INTO tallies VALUES (?, ?, ?, 3)",
            {profile->Self()->UserId, count, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay});
    }

    DomainEvents::Raise(ChallengesAssignedDomainEvent{});
    WaitUntil([] { return Service<IQuestService>()->GetQuest("100")->RewardState(); });
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitTurn();
    EXPECT_FALSE(popups->IsPopupOpen()) << "No popup interrupts a match";
    EXPECT_EQ(comeHome("first quest"), 3) << openedPopups;

    // In the inbox, taking an entry costs one click. Each popup that shows the contents of chests or packs of
    // cards costs another.
    Tap("InboxButton");
    for (const char* entry : {"gift", "chests"}) {
        AwaitNode("Entries").Children()[0]->name = "First";
        openedPopups.clear();
        Tap("First/Entry/Take");
        int clicks = 1;
        for (double quietSeconds = 0; quietSeconds < 3; quietSeconds += 0.5) {
            Wait(0.5);
            if (popups->CurrentPopupName() != "InboxPopupContent") quietSeconds = 0;
            for (const char* button : {"Summary/Done", "Open/Done"}) {
                if (!IsShown(button) || !Hand::Obstacle(button).empty()) continue;
                Tap(button);
                ++clicks;
                break;
            }
        }
        EXPECT_EQ(clicks, 1 + std::ranges::count(openedPopups, ' ')) << entry << openedPopups;
        EXPECT_EQ(openedPopups.find("PrizeBox_Popup") == std::string::npos, entry == std::string_view("gift"))
            << openedPopups;
    }
}

// The player plays the first match and comes back every evening, each time some levels higher, to visit a few
// pages and to accept or close what opens there.
TEST_F(NewPlayer, SeesAtMostOneServerPopupADayInTheFirstWeek) {
    std::string diary;
    auto writeDown = [&](auto&&... words) { diary += Concat(words..., '\n'); };
    std::map<Text, int> serverPopups;  // how often each popup that the server's rules demand has opened
    int serverPopupsToday = 0;
    std::map<std::string, int> tipCounts;  // how often the guide has said these words

    // Writes what opens into the diary.
    auto watchPopups = [&] {
        Connections watchers;
        watchers += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
            if (!e.Opening) return;
            writeDown("    ", popups->CurrentPopupName(),
                e.Popups.size() > 1 ? Concat(" over ", popups->PreviousPopupName()) : "");
            ExpectOnePopup(e);
        });
        watchers += DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>([&](auto& e) {
            const auto& rule = *Service<IDynamicContentRuleService>()->GetById(e.FeatureId)->Dto;
            const Text kind = EnumName(rule.ServerComponents.at(0)->Type);
            if (kind.View().find("POPUP") != std::string_view::npos) {
                ++serverPopupsToday;
                EXPECT_EQ(++serverPopups[rule.TemplateId], 1) << rule.TemplateId;
            }
            writeDown("    (", rule.TemplateId, ", ", kind, ')');
        });
        return watchers;
    };
    // Accepts or closes everything that opens.
    auto acceptEverything = [&] {
        // Prizes fly to their counters before the next popup opens, so it must stay quiet for some seconds.
        for (double quietSeconds = 0; quietSeconds < 6; quietSeconds += 0.5) {
            Wait(0.5);
            const bool isGuided = IsShown("Floating/Buttons/NextStep");
            if (!popups->IsPopupOpen() && !isGuided) continue;
            quietSeconds = 0;
            if (!isGuided) {
                CollectPrizes();
                continue;
            }
            const std::string words = TextOf("Floating/Words");
            writeDown("    guide: ", words);
            EXPECT_EQ(++tipCounts[words], 1) << words;
            Tap("Floating/Buttons/NextStep");
        }
    };

    BeginFirstTurn();
    PlayAWord();
    PlayAWord();
    for (int day = 0; int level : {5, 7, 8, 9, 10, 11, 12, 13}) {
        SCOPED_TRACE(Concat("day ", day));
        serverPopupsToday = 0;
        writeDown("day ", day);
        auto following = watchPopups();
        if (day == 0) {
            Tap("Back");
        } else {
            Start();
        }
        acceptEverything();
        EXPECT_EQ(serverPopupsToday, 0) << "The player has only just arrived";

        EarnLevel(level);
        for (const char* tab : {"StoreTab", "HomeTab"}) {
            writeDown("  ", tab);
            Tap(tab);
            acceptEverything();
        }
        for (int visit = 0; visit < 3; ++visit) {
            writeDown("  home again");
            LeaveHomeAndReturn();
            acceptEverything();
        }
        EXPECT_LE(serverPopupsToday, day == 0 ? 0 : 1);

        following.Clear();
        Quit();
        Skip(TimeSpan::FromDays(1));
        ++day;
    }
    // The popups about friends only open for players who have some.
    EXPECT_GE(serverPopups.size(), 3u);
    if (const char* folder = std::getenv("LEXARO_SHOTS")) {
        std::ofstream(std::filesystem::path(folder) / "week.txt") << diary;
    }
}

// A new player's road: from the first window through a match that teaches, to whatever each level opens.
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
    void PlayAWord() {
        ASSERT_TRUE(LayWord());
        Tap("Play");
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }
    void AgreeAndBegin() {
        Begin();
        Await("NameField");
        Look("road-1-welcome");
        Tap("Known"), AwaitPopup("EmailAccountPopupContent");  // he looks at something else first
        Hand::Press(Key::Back);
        Await("NameField"), Wait(1);
        Hand::Type("Wal");
        EventSystem::Select(nullptr);  // a click beside the field
        Hand::Type("ter");
        Hand::Press(Key::Enter);  // agrees to the terms, too
        Await("Controls/Footer");
        EXPECT_FALSE(Sees("Footer/Buttons"));  // his match begins by itself
        Await("ONBOARDING_play_button/Button");
        EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
    }
    void GoRound() {
        Tap("QuestsTab");
        Until([&] {
            return navigation->Current()->View == NavigationViews::LOBBY_CHALLENGES && !navigation->IsBusy();
        });
        Tap("HomeTab");
        Until([&] {
            return navigation->Current()->View == NavigationViews::LOBBY_HOME && !navigation->IsBusy();
        });
    }
    void BeginHisFirstTurn() {
        AgreeAndBegin();
        Settle();
        Hand::Press(Key::Enter);
        Until([] { return Sees("Bubble/Words") && Reads("Bubble/Words").starts_with("Drag your tiles"); });
        Settle();
    }
};

}

TEST_F(NewPlayer, IsWelcomedTaughtByHisFirstWordAndChallengedByASecondRival) {
    AgreeAndBegin();
    Look("road-2-hello");
    EXPECT_EQ(profile->Self()->DisplayName(), "Walter");
    const auto rack = Rack();
    const auto words =
        FindAnagrams(*DictionaryManager::ForLocale(GameLocale::English_US, DawgType::Familiar)->Dawg(),
            {GameLocale::English_US, rack});
    EXPECT_TRUE(!words.empty() && words.begin()->first >= 5) << rack;  // he has a word that he knows
    Hand::Type(rack.substr(0, 1));
    EXPECT_EQ(Rack(), rack);  // nothing is laid under a greeting
    Hand::Press(Key::Enter);
    Until([] { return Sees("Bubble/Words"); });
    Look("road-3-drag");
    EXPECT_TRUE(Reads("Bubble/Words").starts_with("Drag your tiles")) << Reads("Bubble/Words");
    for (const char* panel : {"TileBag", "Menu"}) {
        Tap(panel);
        Until([] { return !Sees("Ftue_VM"); }, 1);  // he is looking at something else
        Wait(0.5);
        Look(Concat("road-3-", panel));
        Hand::Press(Key::Back);
        Until([] { return Sees("Bubble/Words"); }, 1);
        Wait(0.5);
    }
    auto& boosts = Service<ILexaroGameService>()->Boosts();
    const int possibleWords = boosts.PossibleWords;
    boosts.SetPossibleWordCount(0);
    Choose({"Pass"});
    Await("ConfirmPass");  // who has no word must be able to go on
    boosts.SetPossibleWordCount(possibleWords);
    Wait(0.5), Hand::Press(Key::Back), Wait(0.5), Hand::Press(Key::Back);
    Until([] { return Sees("Bubble/Words"); }, 1);
    Wait(0.5);
    Tap("Play"), Wait(0.5);
    EXPECT_EQ(Reads("Lines/Reason"), "Lay a word first");
    Hand::Press(Key::Left), Wait(0.5);
    EXPECT_TRUE(Sees("Bubble/Words")) << "how, the guide still says";
    const auto playInVain = [&](const std::string& letters, const char* way) {
        Hand::Type(letters), Wait(0.5);
        way ? Tap(way) : Hand::Press(Key::Enter);
        Wait(0.5);
        if (!way) Hand::Press(Key::Enter), Wait(0.5);  // he insists
        Look("road-4-refused");
        EXPECT_TRUE(Sees("Lines/Reason"));
        EXPECT_FALSE(Sees("Bubble/Words"));  // it would lie over the reason
        Hand::Press(Key::Back), Hand::Press(Key::Back), Wait(0.5);
        EXPECT_TRUE(Sees("Bubble/Words"));
    };
    const std::string hardLetters = "ZQXJKVWY";
    const char missing = hardLetters[hardLetters.find_first_not_of(rack)];
    playInVain(rack.substr(0, 1), "Play");
    playInVain(rack.substr(0, 1) + missing, nullptr);
    ASSERT_TRUE(LayWord());
    Look("road-4-play");
    EXPECT_TRUE(Reads("Bubble/Words").starts_with("Finish your word")) << Reads("Bubble/Words");
    Tap("Play");
    AwaitState(BoardManagerStates::TILES_ANIMATE);
    EXPECT_EQ(Reads("Playing/Play/Text"), "Waiting…");  // no other games yet
    Until([] { return !Sees("Ftue_VM"); }, 3);
    AwaitTurn();
    EXPECT_NE(Hand::Obstacle("Back"), "");  // one word more, then the lobby
    Tap("Boost_QuickWordV2Boost"), Wait(8);
    Look("road-4-locked");
    EXPECT_EQ(Reads("BoostMessage"), "Boosters open after your first 2 words");
    PlayAWord();
    // now they are open
    Until(
        [] { return Sees("Bubble/Words") && Reads("Bubble/Words").find("costs gems") != std::string::npos; });
    Wait(1.5);

    Service<IGameDataService> games;
    Until([&] { return games->Games().size() == 2; });
    EXPECT_EQ(games->Games().back()->CurrentPlayerId, profile->Self()->UserId);
    Look("road-5-second-turn");
    Tap("Back");
    Until([&] { return navigation->CurrentScene() == NavigationRoute::LOBBY && !navigation->IsBusy(); });
    EXPECT_EQ(profile->Self()->Xp, 0);  // his match pays at its end
    Await("Floating/Buttons/NextStep");
    Look("road-6-home");
    EXPECT_TRUE(Reads("Floating/Words").starts_with("This is home")) << Reads("Floating/Words");
    Tap("Floating/Buttons/NextStep");
    Look("road-7-challenge");
    const std::string cards = Reads("Home/Games");
    EXPECT_TRUE(cards.find("Bram") != std::string::npos && cards.find("Invitation") != std::string::npos)
        << cards;

    Quit();
    Start();
    Until([&] { return navigation->CurrentScene() == NavigationRoute::LOBBY && !navigation->IsBusy(); });
    Wait(3);
    // nothing comes twice
    EXPECT_FALSE(Sees("Ftue_VM") || popups->IsPopupOpen()) << popups->CurrentPopupName();

    Quit();
    Skip(TimeSpan::FromDays(1));
    Start();
    Until([&] { return navigation->CurrentScene() == NavigationRoute::LOBBY && !navigation->IsBusy(); });
    GoRound();
    Wait(3);
    // the next evening he knows how to play
    EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
}

TEST_F(NewPlayer, IsToldWhatHomeIsAtOnceAlsoWhenHeBringsANewLevel) {
    BeginHisFirstTurn();
    PlayAWord();
    PlayAWord();
    Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(2).Min);
    Tap("Back");
    AwaitPopup("LevelUp");
    TakePrizes();
    Await("Floating/Buttons/NextStep");
    EXPECT_TRUE(Reads("Floating/Words").starts_with("This is home")) << Reads("Floating/Words");
}

TEST_F(NewPlayer, SeesHomeFirstWhenANewLevelHasWaitedForHim) {
    settings["ftue-flow-config-abtest"] = "{}";  // begins in the lobby
    settings["terms-of-service-feature-enabled"] = "false";
    Start();
    Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(2).Min);
    Quit();
    Skip(TimeSpan::FromDays(1));
    Start();
    Wait(5);
    EXPECT_FALSE(popups->IsPopupOpen()) << popups->CurrentPopupName();
    GoRound();
    AwaitPopup("LevelUp");
}

TEST_F(NewPlayer, WritesOnAfterChoosingALanguage) {
    Begin();
    Await("NameField");
    Wait(1);
    EXPECT_EQ(Reads("NameField"), "Player 1") << "so he is called if he writes nothing";
    Hand::Type("Wal");
    Await("Languages").Children()[3]->name = "French";
    Tap("French");
    Wait(0.5);
    Hand::Type("ter");
    EXPECT_EQ(Reads("NameField"), "Walter");
}

TEST_F(NewPlayer, MayPressEnterAsOftenAsHeLikesAndStillPlays) {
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
    Wait(0.5);  // the greeting fades
    ASSERT_TRUE(LayWord());
    const auto rack = Rack();
    Hand::Press(Key::Back);  // takes them back, though the guide goes on
    Wait(0.5);
    EXPECT_NE(Rack(), rack);
    EXPECT_TRUE(IsOnBoard());
    EXPECT_EQ(profile->Self()->DisplayName(), "Wilma") << "what was proposed to him";
}

TEST_F(NewPlayer, IsTaughtNoLongerThanHisFirstWordAlsoWhenItLayThereBeforeHeClosedTheGame) {
    BeginHisFirstTurn();
    ASSERT_TRUE(LayWord());
    Quit();
    Start();
    Await("ONBOARDING_play_button/Button"), Settle();
    Hand::Press(Key::Enter);
    Until([] { return Sees("Bubble/Words") && Reads("Bubble/Words").starts_with("Finish your word"); });
    Tap("Play");
    Until([] { return !Sees("Ftue_VM"); }, 3);
}

TEST_F(NewPlayer, CanBeMadeToBeginOtherGamesBetweenHisFirstTurns) {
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

TEST_F(NewPlayer, HasOneThingAtATimeAtEachArrivalUpToLevelEight) {
    settings["ftue-flow-config-abtest"] = "{}";  // begins in the lobby
    // packs of cards have their own way to be opened
    settings["terms-of-service-feature-enabled"] = settings["collections-enabled"] = "false";
    Start();
    std::map<Text, int> seen;
    int opened = 0;
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (!e.Opening) return;
        ++opened;
        // chests, and what the level opens
        const bool isCelebration = popups->PreviousPopupName() == "LevelUpPopupContent";
        EXPECT_TRUE(e.Popups.size() == 1 || isCelebration)
            << popups->CurrentPopupName() << " over " << popups->PreviousPopupName();
        ++seen[popups->CurrentPopupName()];
    });
    auto arrive = [&](const std::string& shot) {
        Tap("QuestsTab");
        Until([&] {
            return navigation->Current()->View == NavigationViews::LOBBY_CHALLENGES && !navigation->IsBusy();
        });
        Tap("HomeTab");
        opened = 0;
        int tutorials = 0;
        for (int quiet = 0; quiet < 3; ++quiet) {
            Wait(1);
            if (!popups->IsPopupOpen() && !Sees("Floating/Buttons/NextStep")) continue;
            Look(Concat(shot, "-", opened + tutorials));
            quiet = 0;
            if (Sees("Floating/Buttons/NextStep")) {
                ++tutorials, Tap("Floating/Buttons/NextStep");
            } else {
                TakePrizes();
            }
        }
        return std::pair(opened, tutorials);
    };
    arrive("road-level-1");
    for (int level = 2; level <= 8; ++level) {
        Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(level).Min - profile->GetInventory("Stars"));
        auto [popupsShown, tutorials] = arrive(Concat("road-level-", level));
        EXPECT_LE(popupsShown, 3) << level;  // the level, its chest, and what it opens
        EXPECT_LE(tutorials, 1) << level;
        // the first pack of cards, and its opening
        EXPECT_LE(arrive(Concat("road-after-", level)).first, 2) << level;
    }
    for (auto& [popup, times] : seen) {
        if (popup != "LevelUpPopupContent" && popup != "PrizeBox_Popup") EXPECT_EQ(times, 1) << popup;
    }
}

// From the match home: the arrow, the new level, and what it opens; its chest waits in the inbox. Or the arrow, the first quest, and its tile.
TEST_F(NewPlayer, ComesHomeFromEachOfHisFirstMatchesInTwoClicksOrThreeWhereSomethingOpens) {
    settings["ftue-flow-config-abtest"] = "{}";  // begins in the lobby
    settings["terms-of-service-feature-enabled"] = settings["tutorials-enabled"] = "false";
    Start();
    TakePrizes();
    std::string way;
    auto listening = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
        if (e.Opening) way += Concat(' ', popups->CurrentPopupName());
    });
    const auto comeHome = [&](const std::string& shot) {
        way.clear();
        Tap("Back");
        int clicks = 1;
        for (double quiet = 0; quiet < 6; quiet += 0.5) {  // prizes fly first
            Wait(0.5);
            for (const char* button : {"Collect", "Claim", "Equip", "Card/Close"}) {
                if (!Sees(button) || !Hand::Obstacle(button).empty()) continue;
                Look(Concat(shot, '-', clicks));
                Tap(button);
                ++clicks, quiet = 0;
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
        Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(level).Min - profile->GetInventory("Stars"));
        const int clicks = comeHome(Concat("home-", level));
        EXPECT_EQ(clicks, way.find(" unlocked") != std::string::npos ? 3 : 2) << level << way;
    }
    Enter(Create(Lexaro::GameMode::MODERN)->GameId);
    for (auto* count : {"Words.ScoreBuckets.Thirty", "Wins", "GamesCompleted"}) {
        SqliteFile(_serverData / "0" / "server.db")
            .Run("INSERT OR REPLACE INTO tallies VALUES (?, ?, ?, 3)",
                {profile->Self()->UserId, count, Clock::Instance()->ServerTime().Ticks() / TimeSpan::PerDay});
    }
    DomainEvents::Raise(ChallengesAssignedDomainEvent{});
    Until([] { return Service<IQuestService>()->GetQuest("100")->RewardState(); });
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitTurn();
    EXPECT_FALSE(popups->IsPopupOpen()) << "nobody is called away from his match";
    EXPECT_EQ(comeHome("home-quest"), 3) << way;

    // Then the inbox: numbers that stand on an entry cost one click, what comes out of its chests another, and so do cards.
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

// He plays his first match, comes back every evening, a level further each time, looks round, and closes whatever greets him.
TEST_F(NewPlayer, LivesThroughHisFirstWeekWithOneThingOfOursAnEvening) {
    std::string diary;
    auto note = [&](auto&&... words) { diary += Concat(words..., '\n'); };
    std::map<Text, int> ours;  // popups that nobody has asked for, in the whole week
    std::map<std::string, int> tips;
    int oursToday = 0;

    auto follow = [&] {
        Connections following;
        following += DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([&](auto& e) {
            if (!e.Opening) return;
            // chests, and what the level opens
            const bool isCelebration = popups->PreviousPopupName() == "LevelUpPopupContent";
            note("    ", popups->CurrentPopupName(),
                e.Popups.size() > 1 ? Concat(" over ", popups->PreviousPopupName()) : "");
            EXPECT_TRUE(e.Popups.size() == 1 || isCelebration)
                << popups->CurrentPopupName() << " over " << popups->PreviousPopupName();
        });
        following += DomainEvents::RegisterDomainEventHandler<DynamicImpressionEvent>([&](auto& e) {
            const auto& rule = *Service<IDynamicContentRuleService>()->GetById(e.FeatureId)->Dto;
            const Text kind = EnumName(rule.ServerComponents.at(0)->Type);
            if (kind.View().find("POPUP") != std::string_view::npos) {
                ++oursToday;
                EXPECT_EQ(++ours[rule.TemplateId], 1) << rule.TemplateId;
            }
            note("    (", rule.TemplateId, ", ", kind, ')');
        });
        return following;
    };
    auto lookRound = [&](const std::string& shot) {
        int picture = 0;
        for (double quiet = 0; quiet < 6; quiet += 0.5) {  // prizes fly first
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
        oursToday = 0;
        note("day ", day);
        auto following = follow();
        if (day == 0) {
            Tap("Back");
        } else {
            Start();
        }
        lookRound(Concat("week-", day, "-coming"));
        EXPECT_EQ(oursToday, 0) << "he has just come";
        Give("Stars", Service<ILevelUpService>()->GetMinMaxXP(level).Min - profile->GetInventory("Stars"));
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
        EXPECT_LE(oursToday, day == 0 ? 0 : 1);
        following.Clear();
        Quit();
        Skip(TimeSpan::FromDays(1));
        ++day;
    }
    EXPECT_GE(ours.size(), 4u);  // those about friends are for who has some
    if (const char* folder = std::getenv("LEXARO_SHOTS")) {
        std::ofstream(std::filesystem::path(folder) / "week.txt") << diary;
    }
}

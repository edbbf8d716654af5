#include <gtest/gtest.h>

#include "app/lobby/tooltips/in_reach.h"
#include "app/popups/api/app_state_popups.h"
#include "education/tutorial/ftue_service.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/binders/touch_manager.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/board/testing.h"
#include "match/core/turn_data.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/game.h"

using namespace Lexaro;
using enum FtueStepType;

namespace {

struct Tutorial : testing::Test, RunningMatch {
    Service<ITriggerService> triggers;

    Tutorial() { settings.erase("tutorials-enabled"); }
    void Look(const char* shot, const char* begins) {
        Wait(0.6);
        Shot(shot);
        EXPECT_TRUE(Reads("Floating/Words").starts_with(begins)) << Reads("Floating/Words");
    }
    // The console stays enabled as long as the returned connection lives.
    Connection PlayWithConsoleAndNoLesson() {
        GameConsole::Enable();
        Connection console([] { GameConsole::Disable(); });
        Start();
        Wait(1);
        Enter(Create(Lexaro::GameMode::MODERN)->GameId);
        Wait(1);
        GameConsole::Parse("ftue-stop-current-sequence");
        Wait(0.5);
        return console;
    }
};

}

TEST_F(Tutorial, TheFirstMatchIsExplainedUntilThePlayerHasSeenItToItsEnd) {
    Start();
    Until([] { return Sees("Practice"); });
    Wait(1);
    Tap("Practice");
    Wait(0.5);
    TellServer("seed=7");
    Tap("EASY");
    Until([] { return Sees("Anywhere"); });
    Look("tutorial-1", "These are your tiles");
    EXPECT_NE(Hand::Obstacle("Back"), "");
    Service<IPopupsService>()->OpenPopup(Make<MaintenancePopupContent::Config>());
    EXPECT_FALSE(Sees("Ftue_VM"));
    Service<IPopupsService>()->DestroyAllPopups();
    Tap("Floating/Buttons/NextStep");
    Look("tutorial-2", "The first word");

    Quit();
    Open(Lexaro::GameMode::CLASSIC, 8);
    Until([] { return Sees("Anywhere"); });
    Tap("Anywhere");
    Tap("Floating/Buttons/NextStep");
    Look("tutorial-3", "When this button");
    EXPECT_FALSE(Sees("Floating/Buttons/SkipTutorial"));  // that was the last of it
    Tap("Floating/Buttons/NextStep");
    Until([] { return !Sees("Ftue_VM"); }, 1);
    ASSERT_TRUE(LayWord());
    Tap("Play");
    AwaitTurn();

    Quit();
    Start();
    EXPECT_FALSE(triggers->CheckTrigger(Triggers::EnterGameBoard));
}

TEST_F(Tutorial, StepsWaitForTheirTimeOrTheirTriggerAndWhatTheyLiftComesDownAgain) {
    Start();
    Wait(1);
    auto script = Make<FtueSequence>();
    auto add = [&](FtueStepType type) -> auto& {
        auto& step = script->Steps.emplace_back();
        step.StepType = type;
        return step;
    };
    add(OVERLAY);
    auto& bubble = add(BUBBLE);
    bubble.Text = {{}, "Begin here"}, bubble.LookupObject = "NewGame", bubble.Position = {0, 140},
    bubble.BubbleTailPosition = BubbleTailPosition::Bottom;
    add(DELAY).Delay = 2;
    add(SORT_ORDER).LookupObject = "NewGame";
    auto& blocking = add(BLOCKING);
    blocking.TriggerToContinue = "C", blocking.TriggersToContinue = {"A", "B"};
    add(CLEAR).ClearBubbles = true;
    add(ANIMATION_WAIT);
    add(RETURN_IF_OBJECT_NOT_FOUND).LookupObject = "NewGame|Nothing";
    add(BLOCKING);

    std::vector<int> steps;
    auto listening = DomainEvents::RegisterDomainEventHandler<FtueStepEvent>(
        [&](auto& e) { steps.push_back(e.IsComplete ? -e.Step : e.Step); });
    auto& view =
        *Assets::Load<Template>("ftue/visuals/Ftue_VM")->Instantiate(&Hand::Find("FtueCanvas")).Get<FtueVM>();
    view.Run(Make<FtueModel>(FtueConfiguration::Sequence{}, script), [&] { view.FadeAway(); });
    Wait(1.9);
    EXPECT_EQ(steps, (std::vector{0, 1, 2}));
    EXPECT_NE(Hand::Obstacle("NewGame"), "");
    Wait(0.3);
    Shot("tutorial-lifted");
    EXPECT_EQ(Hand::Obstacle("NewGame"), "");
    view.TryUnblockSequence("C");
    EXPECT_EQ(steps.back(), 4);
    view.TryUnblockSequence("b");
    EXPECT_EQ(steps.back(), 6);
    Until([] { return !Sees("Ftue_VM"); }, 1);
    EXPECT_EQ(steps.back(), -8);
    EXPECT_FALSE(*Hand::Find("NewGame").Get<Canvas>()->overrideSorting);

    ASSERT_TRUE(triggers->CheckTrigger(FtueSequences::ONBOARDING_FIRST_MATCH_WELCOME));  // by its name
    EXPECT_TRUE(triggers->IsFtueBlockingNavigation() && !triggers->FtueBackEnabled());
    Service<FtueService>()->View()->NextStep(true);
    EXPECT_FALSE(triggers->FtueRunning() || triggers->CheckTrigger(Triggers::EnterGameBoard));
}

TEST_F(Tutorial, ATapOnWhatAHintShowsCountsThereAndGoesOn) {
    Start();
    Wait(1);
    auto script = Make<FtueSequence>();
    auto add = [&](FtueStepType type) -> auto& {
        auto& step = script->Steps.emplace_back();
        step.StepType = type;
        return step;
    };
    add(OVERLAY);
    add(HIGHLIGHT).LookupObject = "NewGame";
    auto& wait = add(DELAY);
    wait.Delay = 60, wait.ClickToContinue = true;
    auto& view =
        *Assets::Load<Template>("ftue/visuals/Ftue_VM")->Instantiate(&Hand::Find("FtueCanvas")).Get<FtueVM>();
    view.Run(Make<FtueModel>(FtueConfiguration::Sequence{}, script), [&] { view.FadeAway(); });
    Wait(0.5);
    int taps = 0;
    auto listening = Hand::Find("NewGame").Get<TouchManager>()->TouchUp.Connect([&](auto&) { ++taps; });
    Tap("NewGame");
    EXPECT_EQ(taps, 1);
    Until([] { return !Sees("Ftue_VM"); }, 1);
}

TEST_F(Tutorial, AScreenCanStandOutByItselfAndTheConsoleStartsAndStopsSequences) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    Wait(1);
    Template::Parse(
        R"({"name": "Lifted", "rect": {"y": 400, "width": 80, "height": 80}, "Image": {}, "TouchManager": {},
        "FtueHighlightVM": {"_applicableSequenceType": "GAME_FIRST", "_applicableSteps": [4], "_allowInteraction": true}})")
        ->Instantiate(Hand::Find("NewGame").Parent());

    GameConsole::Parse("ftue-start-sequence-by-type GAME_FIRST");
    Until([] { return Sees("Anywhere"); });
    Wait(0.3);
    EXPECT_EQ(Hand::Obstacle("Lifted"), "");
    Tap("Anywhere");
    Wait(0.3);
    EXPECT_NE(Hand::Obstacle("Lifted"), "");

    GameConsole::Parse("ftue-stop-current-sequence");
    Until([] { return !Sees("Ftue_VM"); }, 1);
    EXPECT_TRUE(triggers->CheckTrigger(Triggers::EnterGameBoard));  // stopped is not complete
}

TEST_F(Tutorial, WhatExplainsTheLobbyEndsWhenAPopupOpensAndComesAgain) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    Wait(1);
    GameConsole::Parse("ftue-start-sequence-by-type LOBBY_FIRST");
    Service<IPopupsService>()->OpenPopup(Make<WelcomeToLexaroVaudryPopupContent::Config>());
    Await("WelcomeToLexaroVaudryPopupContentPopup");
    Wait(1);
    EXPECT_FALSE(Sees("Ftue_VM"));
    Service<IPopupsService>()->DestroyAllPopups();
    Wait(1);
    EXPECT_FALSE(Sees("Ftue_VM"));
    GameConsole::Parse("ftue-start-sequence-by-type LOBBY_FIRST");
    Await("Ftue_VM");
}

TEST_F(Tutorial, TheProfilesScoreIsExplainedInAnyWindow) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    for (int width : {549, 1600}) {
        Display::OpenHidden(width, 900);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
        Wait(2);
        GameConsole::Parse("ftue-stop-current-sequence");
        Until([] { return !Sees("Ftue_VM"); }, 1);
        GameConsole::Parse("ftue-start-sequence-by-type SCORE");
        Wait(0.5);
        EXPECT_TRUE(Sees("Ftue_VM")) << width;
    }
}

TEST_F(Tutorial, InAWideWindowTheGuideCoversNoButton) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    Display::OpenHidden(1600, 900);
    Wait(1);
    auto expectAllInReach = [this](const char* tip, std::initializer_list<const char*> buttons) {
        GameConsole::Parse(Concat("ftue-start-sequence-by-type ", tip));
        Wait(1);
        Shot(Concat("guide-", tip));
        for (auto* button : buttons) EXPECT_EQ(Hand::Obstacle(button), "") << tip;
        Tap("Floating/Buttons/NextStep");
        Until([] { return !Sees("Ftue_VM"); });
    };
    expectAllInReach("LOBBY_FIRST",
        {"NewGame", "Practice", "MatchMe", "PuzzleCard", "MotdCard", "EventsTab", "InboxButton"});
    Tap("EventsTab");
    Await("EventCardDailyPuzzle");
    GameConsole::Parse("ftue-stop-current-sequence");
    Wait(0.5);
    expectAllInReach("EVENTSLOBBY_WELCOME",
        {"EventCardDailyPuzzle", "EventCardDuels", "EventCardQuest", "HomeTab", "FriendsTab"});
}

TEST_F(Tutorial, InAWideWindowTheGuideCoversNoText) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    ReachLevel(6);
    Display::OpenHidden(1680, 1000);
    struct {
        const char *tip, *text;
        NavigationViews page;
    } pages[]{
        {"ADVENTURES_LOBBY_PLAY", "Stage/Card/Panel", NavigationViews::POPUP_ADVENTURES_LOBBY},
        {"GAMEROOMS_GROUPSLOBBY_ONBOARDING", "Picked/Title", NavigationViews::POPUP_GAME_ROOM_MAIN},
    };
    for (auto [tip, text, page] : pages) {
        Service<INavigationService>()->Navigate(page);
        Wait(2);
        if (Sees("WelcomePopupContentPopup")) Tap("WelcomePopupContentPopup/Card/Accept");
        Wait(1);
        GameConsole::Parse("ftue-stop-current-sequence");
        Wait(0.5);
        GameConsole::Parse(Concat("ftue-start-sequence-by-type ", tip));
        Wait(1.5);
        Shot(Concat("guide-", tip));
        auto& guide = Hand::Find("Ftue_VM/Floating");
        EXPECT_EQ(Covered({SeenFrom(Hand::Find(text), guide)}, guide.Rect()->LocalRect()), 0) << tip;
        GameConsole::Parse("ftue-stop-current-sequence");
        Service<IPopupsService>()->DestroyAllPopups();
        Wait(0.5);
    }
}

TEST_F(Tutorial, WhatIsTappedOrTypedBesideATipCountsThereAndEndsIt) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    Wait(1);
    auto begin = [&](const char* tip) {
        GameConsole::Parse(Concat("ftue-start-sequence-by-type ", tip));
        Wait(1);
        ASSERT_TRUE(Sees("Floating/Buttons/NextStep"));
    };
    begin("LOBBY_FIRST");
    Tap("QuestsTab");
    Await("QuestCards");
    EXPECT_FALSE(triggers->FtueRunning());
    EXPECT_TRUE(Service<FtueService>()->IsComplete("ENTER_HOME_LOBBY", "LOBBY_FIRST"));

    Tap("InboxButton");
    Await("CharmsTab");
    begin("CHARMS_INBOX_POPUP");
    EXPECT_TRUE(Sees("Floating/Buttons/SkipTutorial"));  // it has a second part
    Tap("PageHeader/Back");
    Wait(1);
    EXPECT_FALSE(triggers->FtueRunning());

    Enter(Create()->GameId);
    Wait(1);
    GameConsole::Parse("ftue-stop-current-sequence");
    begin("REWARDED_INVITES");
    const auto rack = Rack();
    Hand::Type(rack.substr(0, 1));
    Wait(0.5);
    EXPECT_NE(Rack(), rack);
    EXPECT_FALSE(triggers->FtueRunning());
}

TEST_F(Tutorial, TheGuideLeavesTheReasonForARefusalToBeRead) {
    Start();
    Display::OpenHidden(1600, 900);
    Enter(Create()->GameId);
    Wait(1);
    triggers->FtueStopCurrentSequence();
    for (int word = 0; word < 4; ++word) {  // then the history leaves no room
        ASSERT_TRUE(LayWord());
        Tap("Play");
        Until([] { return Manager().State() != BoardManagerStates::READY_SELF_PLAYER; });
        AwaitTurn();
    }
    const auto isWrong = [] {
        return Manager().PlayedTurn() &&
            Manager().PlayedTurn()->PlayWordStatus == PlayWordStatus::ERROR_INVALID_WORD_FORMED;
    };
    for (int square = 0; !isWrong(); ++square) {
        if (Board().Tiles.GetTile(square, TileLayer::BOARD)) continue;
        Board().Tiles.RackRecall(TileAnimationType::SNAP);
        Board().Tiles.GetRackTiles()[0]->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
    }
    Tap("Play");
    Until([] { return Sees("Ftue_VM") && Hand::Find("Ftue_VM/Bubble").Get<CanvasGroup>()->alpha == 1; });
    Shot("refused-wide");
    EXPECT_TRUE(Reads("Bubble/Words").starts_with("Nothing is lost"));
    Node& layer = Hand::Find("Ftue_VM");
    EXPECT_FALSE(
        SeenFrom(Hand::Find("Lines/Reason"), layer).Overlaps(SeenFrom(Hand::Find("Ftue_VM/Bubble"), layer)));
    Tap("ShuffleRecall"), Wait(0.5);
    EXPECT_FALSE(triggers->FtueRunning() || Sees("Lines/Reason"));
}

TEST_F(Tutorial, WhatBoostersCostIsToldToWhoGoesOnPlaying) {
    const Connection console = PlayWithConsoleAndNoLesson();
    const std::function<void()> ways[] = {
        [&] {
            Wait(20);
            // he looked elsewhere
            for (auto kind : {Input::Event::Down, Input::Event::Up}) {
                Input::Post({.kind = kind, .isArrival = true});
            }
            Wait(0.5);
            EXPECT_TRUE(Sees("Bubble/Words"));
            Tap("ShuffleRecall");
        },
        [&] {
            Choose({"Exchange"});
            Until([] { return !Sees("Ftue_VM"); }, 3);
            Wait(0.5);
            Tap("CancelSwap");
            Until([] { return !Sees("CancelSwap"); });
        },
        [&] { EXPECT_TRUE(LayWord()); },
        [&] { Tap("Back"); },
    };
    for (auto& leave : ways) {
        GameConsole::Parse("ftue-start-sequence-by-type GAME_SECOND");
        Until([] { return Sees("Bubble/Words") && Reads("Bubble/Words").starts_with("Stuck?"); });
        Wait(1.5);
        Shot("free-boosters");
        EXPECT_EQ(Hand::Obstacle("ShuffleRecall"), "");
        leave();
        Until([] { return !Sees("Ftue_VM"); }, 3);
    }
}

TEST_F(Tutorial, ALessonAboutTheBoardWaitsForWhatLiesOverItAndIsOverOnlyWhenItCouldBeRead) {
    const Connection console = PlayWithConsoleAndNoLesson();
    const auto isTold = [] { return Sees("Bubble/Words") && Reads("Bubble/Words").starts_with("Stuck?"); };
    const auto isOver = [] { return Service<FtueService>()->IsComplete(nullptr, "GAME_SECOND"); };

    GameConsole::Parse("ftue-start-sequence-by-type GAME_SECOND");
    Choose({"Exchange"});
    Wait(3);
    Shot("exchange-alone");
    EXPECT_TRUE(Sees("CancelSwap") && !Sees("Ftue_VM"));
    Tap("CancelSwap");
    Until(isTold, 3);

    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    Until([] { return !Sees("Ftue_VM"); }, 1);
    Hand::Press(Key::Back);
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); });
    EXPECT_FALSE(isOver());

    GameConsole::Parse("ftue-start-sequence-by-type GAME_SECOND");
    Until(isTold);
    Wait(1.5);
    Tap("ShuffleRecall");
    Until(isOver, 1);
}

TEST_F(Tutorial, NothingIsExplainedWhileAClockRuns) {
    Start();
    Wait(1);
    EXPECT_TRUE(triggers->CheckTrigger(FtueSequences::EOTT));
    Service<FtueService>()->CompleteSequence(FtueSequences::EOTT);
    Enter(Create(Lexaro::GameMode::BLITZ)->GameId);
    EXPECT_FALSE(triggers->CheckTrigger(FtueSequences::INVALID_WORD));
}

// Each begins over the same match. What it explains on other screens is stood for by things of the same names.
TEST_F(Tutorial, EveryWayOutOfEachLeadsBackToTheNextWord) {
    GameConsole::Enable();
    Connection console([] { GameConsole::Disable(); });
    Start();
    Wait(1);
    Enter(Create()->GameId);
    auto pass = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.1) Frame(0.1);
    };
    auto press = [&](const char* button) {
        Tap(button);
        pass(0.6);
    };
    auto takeBack = [&] {
        Hand::Press(Key::Back);
        pass(0.5);
        ASSERT_EQ(Rack().find('.'), std::string::npos) << Rack();
    };
    pass(1);
    GameConsole::Parse("ftue-stop-current-sequence");
    pass(0.5);
    ASSERT_TRUE(LayWord());
    std::vector<std::tuple<Text, int, bool>> word;
    for (auto& tile : Board().Tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        word.emplace_back(tile->Content, tile->Index, tile->IsBlank);
    }
    takeBack();

    Service<IPopupsService> popups;
    Text explained;
    int shown = 0;
    auto goOn = [&] { press(Sees("Floating/Buttons/NextStep") ? "Floating/Buttons/NextStep" : "Floating"); };
    // and whether all of it is over then
    const std::tuple<const char*, bool, std::function<void()>> ways[] = {
        {"its target", false,
            [&] {
                const Vec2 middle = Hand::Middle(*SearchPaths(explained));
                Carry(middle, middle);
            }},
        {"Got it", false, goOn},
        {"Skip", true,
            [&] { Sees("Floating/Buttons/SkipTutorial") ? press("Floating/Buttons/SkipTutorial") : goOn(); }},
        {"Escape", true, [] { Hand::Press(Key::Back); }},
        {"a popup that is taken away", false,
            [&] {
                popups->OpenPopup(Make<WelcomeToLexaroVaudryPopupContent::Config>());
                AwaitPopup("WelcomeToLexaroVaudry");
                popups->DestroyAllPopups();
            }},
    };
    for (auto& tutorial : Assets::Load<FtueConfiguration>("ftue/data/FtueConfigs")->Sequences) {
        const Text type = EnumName(tutorial.SequenceType);
        auto script = tutorial.Explains.empty()
            ? Assets::Load<FtueSequence>(
                  Concat(Replace(tutorial.Config.assetBundleName, ".ab", ""), '/', tutorial.Config.assetName))
            : FtueSequence::Explaining(tutorial.Explains);
        const auto has = [&](FtueStepType step) {
            return std::ranges::count(script->Steps, step, &FtueStep::StepType) > 0;
        };
        if (has(BLOCKING_TILE_MOVE) || !has(CHARACTER)) continue;  // it ends with a word, or with any click
        for (auto& [name, endsAll, leave] : ways) {
            SCOPED_TRACE(Concat(type, ", ", name));
            std::vector<Weak<Node>> standIns;
            explained = nullptr;
            for (auto& step : script->Steps) {
                if (explained.Empty()) explained = step.LookupObject;
                if (step.LookupObject.Empty() || SearchPaths(step.LookupObject)) continue;
                Node* parent = &Hand::Find("MatchScreen/Match/Panels");
                for (auto& part : Split(step.LookupObject, "|")) {
                    parent = &Template::Parse(
                        Concat(
                            R"({"rect": {"width": 160, "height": 80}, "Image": {}, "TouchManager": {}, "name": ")",
                            part, "\"}"))
                                  ->Instantiate(parent);
                    standIns.emplace_back(parent);
                }
            }
            if (explained.Empty() && name == std::string_view("its target")) continue;
            GameConsole::Parse("ftue-start-sequence-by-type " + type);
            pass(1.2);  // it begins a little later
            const bool isShown = triggers->FtueRunning();  // else what it explains isn't there today
            shown += isShown;
            if (isShown) leave();
            pass(0.6);
            EXPECT_FALSE(endsAll && triggers->FtueRunning());
            while (triggers->FtueRunning()) goOn();
            EXPECT_FALSE(Sees("Ftue_VM"));
            for (auto& thing : standIns) thing ? thing->Destroy() : void();
            ASSERT_TRUE(IsOnBoard());
            for (auto& [letter, square, isBlank] : word) Lay(letter, square, isBlank);
            takeBack();
        }
    }
    EXPECT_GT(shown, 280);
}

/*
 * Plays tutorials in the running game with simulated taps, keys and frames, and checks what the
 * player sees and can reach. A lesson begins in one of three ways: by its trigger, by a console
 * command after StartWithConsole, or from a script that the test builds and gives to RunScript.
 * Tests then find nodes by name, ask the trigger service whether a tutorial still runs, or listen
 * to step events. Pages and matches can begin lessons of their own, so many tests stop the current
 * one before they start the one they are about.
 */
#include <gtest/gtest.h>

#include "app/lobby/tooltips/visible_rects.h"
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

    // The base RunningMatch is constructed first, so this removes an entry that it may have made,
    // and does so before a test calls Start.
    Tutorial() { settings.erase("tutorials-enabled"); }

    // Checks how the guide's words begin.
    void ExpectGuideSays(const char* beginning) {
        // The wait gives the view time to change its words. Only their beginning is compared, so
        // the rest can be reworded without breaking tests.
        Wait(0.6);
        EXPECT_TRUE(TextOf("Floating/Words").starts_with(beginning)) << TextOf("Floating/Words");
    }

    // ---- With the developers' console ----

    void StartWithConsole() {
        GameConsole::Enable();
        // The connection belongs to the fixture, so the console is disabled again when the test
        // ends, even after a failed assertion.
        _console = Connection([] { GameConsole::Disable(); });
        Start();
    }
    // The name is that of a sequence type, such as GAME_FIRST. The last test gets these names from
    // the enum.
    static void StartLesson(std::string_view name) {
        GameConsole::Parse(Concat("ftue-start-sequence-by-type ", name));
    }
    static void StopLesson() { GameConsole::Parse("ftue-stop-current-sequence"); }
    // Enters a match, and ends the lesson that begins there.
    void EnterMatchWithoutLesson() {
        StartWithConsole();
        Wait(1);
        EnterGame(CreateGame(Lexaro::GameMode::MODERN)->GameId);
        Wait(1);
        // Stopping doesn't complete the lesson. The wait before it lets the lesson begin, as there
        // would be nothing to stop otherwise, and the one after it lets the view fade out.
        StopLesson();
        Wait(0.5);
    }

    // ---- Tutorials that a test writes itself ----

    static FtueScriptStep& AddStep(FtueSequence& script, FtueStepType type) {
        // The reference may dangle once another step is added, because Steps may move its elements
        // when it grows. Callers therefore fill in a step before they add the next one.
        auto& step = script.Steps.emplace_back();
        step.StepType = type;
        return step;
    }
    // Puts the view directly into the tutorial canvas and runs it with an empty configuration,
    // without asking FtueService to start anything. When the script ends, the callback fades the
    // view away, which is what tests wait for.
    static FtueVM& RunScript(const Ref<FtueSequence>& script) {
        Node& canvas = Hand::Find("FtueCanvas");
        auto& view = *Assets::Load<Template>("ftue/visuals/Ftue_VM")->Instantiate(&canvas).Get<FtueVM>();
        view.Run(Make<FtueModel>(FtueConfiguration::Sequence{}, script), [&view] { view.FadeAway(); });
        return view;
    }

    // ---- Tutorials of the game ----

    static Ref<FtueSequence> ScriptOf(const FtueConfiguration::Sequence& tutorial) {
        // A tutorial either carries its explanations in the configuration, from which the steps
        // are made, or names an asset that holds them.
        if (!tutorial.Explains.empty()) return FtueSequence::FromExplanations(tutorial.Explains);
        // The path is the bundle's name without its ending, followed by the asset's name: "a/b.ab"
        // and "C" give "a/b/C".
        const Text folder = Replace(tutorial.Config.assetBundleName, ".ab", "");
        return Assets::Load<FtueSequence>(Concat(folder, '/', tutorial.Config.assetName));
    }
    // Puts simple nodes where the tutorial looks for what it explains, and returns them.
    static std::vector<Weak<Node>> AddStandIns(const FtueSequence& script) {
        // The JSON stops inside the name on purpose; each part of a path is appended to it,
        // followed by the closing quote and brace.
        constexpr const char* beginning =
            R"({"rect": {"width": 160, "height": 80}, "Image": {}, "TouchManager": {}, "name": ")";
        std::vector<Weak<Node>> standIns;
        for (auto& step : script.Steps) {
            if (step.LookupObject.Empty() || SearchPaths(step.LookupObject)) continue;
            Node* parent = &Hand::Find("MatchScreen/Match/Panels");
            for (auto& part : Split(step.LookupObject, "|")) {
                const auto standIn = Template::Parse(Concat(beginning, part, "\"}"));
                // Each part becomes the parent of the next. For "Footer|Bar|Play", Footer is put
                // into Panels, Bar into Footer and Play into Bar, the nesting that SearchPaths
                // follows.
                parent = &standIn->Instantiate(parent);
                // The pointers are weak because destroying an outer node can take its children
                // along before the caller gets to them.
                standIns.emplace_back(parent);
            }
        }
        return standIns;
    }
    // Like Wait, but with longer frames, for tests that have to wait for a long time.
    void PassTime(double seconds) {
        // The time is rounded up to whole frames: 0.25 seconds take three, with 0.25, 0.15 and
        // 0.05 left before each.
        for (; seconds > 0; seconds -= 0.1) Frame(0.1);
    }

private:
    Connection _console;
};

}

// Leaves the lesson halfway by quitting, expects it from its first step in the next match, and
// then finishes it.
TEST_F(Tutorial, TheFirstLessonRepeatsUntilItIsFinished) {
    Start();
    WaitUntil([] { return IsShown("Practice"); });
    Wait(1);
    Tap("Practice");
    Wait(0.5);

    // The server must have the seed before the next tap creates the match.
    ControlServer("seed=7");
    Tap("EASY");
    WaitUntil([] { return IsShown("Anywhere"); });
    ExpectGuideSays("These are your tiles");
    EXPECT_NE(Hand::Obstacle("Back"), "");

    // No wait stands between opening the popup and the check, so the tutorial has to hide at once.
    // It must also come back when the popup is gone, since the next tap needs its button.
    Service<IPopupsService>()->OpenPopup(Make<MaintenancePopupContent::Config>());
    EXPECT_FALSE(IsShown("Ftue_VM"));
    Service<IPopupsService>()->DestroyAllPopups();

    Tap("Floating/Buttons/NextStep");
    ExpectGuideSays("The first word");

    Quit();
    StartMatch(Lexaro::GameMode::CLASSIC, 8);
    WaitUntil([] { return IsShown("Anywhere"); });
    // The lesson has begun again, so two taps lead from the first words past the second to the
    // third. One goes to the screen and one to the button, as both must lead on.
    Tap("Anywhere");
    Tap("Floating/Buttons/NextStep");
    ExpectGuideSays("When this button");
    // No later step has words, so there is nothing to skip.
    EXPECT_FALSE(IsShown("Floating/Buttons/SkipTutorial"));

    Tap("Floating/Buttons/NextStep");
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
    // The board must be usable as soon as the tutorial has gone.
    PlayAWord();

    Quit();
    Start();
    // The lesson was finished this time, so the trigger finds nothing to start, even after the
    // game was started anew.
    EXPECT_FALSE(triggers->CheckTrigger(Triggers::EnterGameBoard));
}

// Steps are counted from 0 in the order in which they are added here, so the DELAY is step 2, the
// first BLOCKING step 4 and the last one step 8.
TEST_F(Tutorial, StepsWaitForTheirDelayOrTrigger) {
    Start();
    Wait(1);

    auto script = Make<FtueSequence>();
    auto add = [&](FtueStepType type) -> auto& { return AddStep(*script, type); };
    add(OVERLAY);
    auto& bubble = add(BUBBLE);
    bubble.Text = {{}, "Begin here"};
    bubble.LookupObject = "NewGame";
    bubble.Position = {0, 140};
    bubble.BubbleTailPosition = BubbleTailPosition::Bottom;
    add(DELAY).Delay = 2;
    add(SORT_ORDER).LookupObject = "NewGame";
    auto& blocking = add(BLOCKING);
    blocking.TriggerToContinue = "C";
    blocking.TriggersToContinue = {"A", "B"};
    add(CLEAR).ClearBubbles = true;
    add(ANIMATION_WAIT);
    // NewGame exists but has no child called Nothing, so the tutorial must end here. The BLOCKING
    // after it would otherwise hold the tutorial on the screen, and the wait below would fail.
    add(RETURN_IF_OBJECT_NOT_FOUND).LookupObject = "NewGame|Nothing";
    add(BLOCKING);

    std::vector<int> steps;  // negative: the tutorial was complete at this step
    // Registered before the script runs, so that step 0 is recorded too. The variable keeps the
    // handler registered until the test ends.
    auto listening = DomainEvents::RegisterDomainEventHandler<FtueStepEvent>(
        [&](auto& e) { steps.push_back(e.IsComplete ? -e.Step : e.Step); });
    auto& view = RunScript(script);

    // After 1.9 seconds the delay of 2 seconds still holds step 2. At 2.2 seconds it is over, and
    // SORT_ORDER has lifted NewGame above the overlay, where it can be tapped.
    Wait(1.9);
    EXPECT_EQ(steps, (std::vector{0, 1, 2}));
    EXPECT_NE(Hand::Obstacle("NewGame"), "");
    Wait(0.3);
    EXPECT_EQ(Hand::Obstacle("NewGame"), "");

    // TriggersToContinue replaces TriggerToContinue, so "C" doesn't count.
    view.TryUnblockSequence("C");
    EXPECT_EQ(steps.back(), 4);
    // One trigger of the list is enough, and its case doesn't matter. CLEAR doesn't wait, so the
    // same call goes from step 4 through 5 to 6.
    view.TryUnblockSequence("b");
    EXPECT_EQ(steps.back(), 6);

    WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
    EXPECT_EQ(steps.back(), -8);
    // The lift must end with the tutorial, or the button would go on being drawn above other
    // things.
    EXPECT_FALSE(*Hand::Find("NewGame").Get<Canvas>()->overrideSorting);

    // The name of a tutorial is a trigger, too.
    ASSERT_TRUE(triggers->CheckTrigger(FtueSequences::ONBOARDING_FIRST_MATCH_WELCOME));
    // CheckTrigger doesn't just answer: it has started the tutorial, which now blocks navigation.
    EXPECT_TRUE(triggers->IsFtueBlockingNavigation() && !triggers->FtueBackEnabled());
    Service<FtueService>()->View()->NextStep(/*forceEnd=*/true);
    EXPECT_FALSE(triggers->FtueRunning() || triggers->CheckTrigger(Triggers::EnterGameBoard));
}

TEST_F(Tutorial, TappingAHighlightedButtonPressesItAndContinues) {
    Start();
    Wait(1);

    auto script = Make<FtueSequence>();
    AddStep(*script, OVERLAY);
    AddStep(*script, HIGHLIGHT).LookupObject = "NewGame";
    auto& wait = AddStep(*script, DELAY);
    // The delay is far longer than the wait at the end, so only the tap can have ended the step.
    wait.Delay = 60;
    wait.ClickToContinue = true;
    RunScript(script);
    Wait(0.5);

    int taps = 0;
    auto listening = Hand::Find("NewGame").Get<TouchManager>()->TouchUp.Connect([&](auto&) { ++taps; });

    Tap("NewGame");

    // The same tap has to do two things: reach the button through the overlay's window, exactly
    // once, and continue the tutorial.
    EXPECT_EQ(taps, 1);
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
}

TEST_F(Tutorial, ScreensCanHighlightThemselvesDuringASequence) {
    StartWithConsole();
    Wait(1);
    // The node asks to be lifted during step 4 of GAME_FIRST only, and to stay open to taps
    // meanwhile.
    Template::Parse(
        R"({"name": "Lifted", "rect": {"y": 400, "width": 80, "height": 80}, "Image": {}, "TouchManager": {},
        "FtueHighlightVM": {"_applicableSequenceType": "GAME_FIRST", "_applicableSteps": [4], "_allowInteraction": true}})")
        ->Instantiate(Hand::Find("NewGame").Parent());

    StartLesson("GAME_FIRST");
    WaitUntil([] { return IsShown("Anywhere"); });
    Wait(0.3);
    // Step 4 is the one that waits for a tap here, so the node lies above the overlay. The tap
    // leads to a later step, and the node must be covered again.
    EXPECT_EQ(Hand::Obstacle("Lifted"), "");
    Tap("Anywhere");
    Wait(0.3);
    EXPECT_NE(Hand::Obstacle("Lifted"), "");

    StopLesson();
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
    // A tutorial that was stopped isn't complete, so it can start again.
    EXPECT_TRUE(triggers->CheckTrigger(Triggers::EnterGameBoard));
}

// Unlike the first lesson, which returns after a popup, a lobby tip must stay away once a popup
// has interrupted it.
TEST_F(Tutorial, ALobbyTipEndsAtAPopupAndCanStartAgain) {
    StartWithConsole();
    Wait(1);

    StartLesson("LOBBY_FIRST");
    Service<IPopupsService>()->OpenPopup(Make<WelcomeToLexaroVaudryPopupContent::Config>());
    AwaitNode("WelcomeToLexaroVaudryPopupContentPopup");
    Wait(1);
    EXPECT_FALSE(IsShown("Ftue_VM"));

    Service<IPopupsService>()->DestroyAllPopups();
    Wait(1);
    EXPECT_FALSE(IsShown("Ftue_VM"));

    StartLesson("LOBBY_FIRST");
    AwaitNode("Ftue_VM");
}

TEST_F(Tutorial, TheScoreTipAppearsAtAnyWindowWidth) {
    StartWithConsole();
    for (int width : {549, 1600}) {
        Display::OpenHidden(width, 900);
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE);
        Wait(2);
        // The profile may have begun a tip by itself. Without this, the check below could find
        // that one instead of SCORE.
        StopLesson();
        WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
        StartLesson("SCORE");
        Wait(0.5);
        EXPECT_TRUE(IsShown("Ftue_VM")) << width;
    }
}

TEST_F(Tutorial, TheGuideCoversNoButtonInAWideWindow) {
    StartWithConsole();
    Display::OpenHidden(1600, 900);
    Wait(1);
    // Starts a tip of the guide, and expects that it covers none of these buttons.
    auto expectAllInReach = [this](const char* tip, std::initializer_list<const char*> buttons) {
        StartLesson(tip);
        Wait(1);
        for (auto* button : buttons) EXPECT_EQ(Hand::Obstacle(button), "") << tip;
        Tap("Floating/Buttons/NextStep");
        WaitUntil([] { return !IsShown("Ftue_VM"); });
    };
    expectAllInReach("LOBBY_FIRST",
        {"NewGame", "Practice", "MatchMe", "PuzzleCard", "MotdCard", "EventsTab", "InboxButton"});
    Tap("EventsTab");
    AwaitNode("EventCardDailyPuzzle");
    // Opening the tab may start its tip unasked; it is stopped so that the helper can start it
    // from the beginning.
    StopLesson();
    Wait(0.5);
    expectAllInReach("EVENTSLOBBY_WELCOME",
        {"EventCardDailyPuzzle", "EventCardDuels", "EventCardQuest", "HomeTab", "FriendsTab"});
}

TEST_F(Tutorial, TheGuideCoversNoTextInAWideWindow) {
    StartWithConsole();
    ReachLevel(6);
    Display::OpenHidden(1680, 1000);
    struct {
        const char* tip;
        const char* text;  // the guide must not cover it
        NavigationViews page;
    } pages[]{
        {"ADVENTURES_LOBBY_PLAY", "Stage/Card/Panel", NavigationViews::POPUP_ADVENTURES_LOBBY},
        {"GAMEROOMS_GROUPSLOBBY_ONBOARDING", "Picked/Title", NavigationViews::POPUP_GAME_ROOM_MAIN},
    };
    for (auto [tip, text, page] : pages) {
        Service<INavigationService>()->Navigate(page);
        Wait(2);
        // On a first visit, a welcome popup may lie over the page and has to be accepted first.
        if (IsShown("WelcomePopupContentPopup")) Tap("WelcomePopupContentPopup/Card/Accept");
        Wait(1);
        StopLesson();
        Wait(0.5);
        StartLesson(tip);
        Wait(1.5);

        auto& guide = Hand::Find("Ftue_VM/Floating");
        // The text's rectangle is converted to the guide's own coordinates, so that both can be
        // compared. Any shared area fails: a text from x = 10 to 50 and a guide from 40 to 200
        // share a strip 10 wide if their heights meet.
        EXPECT_EQ(CoveredArea({RectSeenFrom(Hand::Find(text), guide)}, guide.Rect()->LocalRect()), 0) << tip;

        StopLesson();
        Service<IPopupsService>()->DestroyAllPopups();
        Wait(0.5);
    }
}

TEST_F(Tutorial, TapsAndKeysOutsideATipStillWorkAndEndTheTip) {
    StartWithConsole();
    Wait(1);
    auto startLesson = [&](const char* tip) {
        StartLesson(tip);
        Wait(1);
        // In a lambda, a failed ASSERT leaves only the lambda, so the test itself goes on.
        ASSERT_TRUE(IsShown("Floating/Buttons/NextStep"));
    };

    startLesson("LOBBY_FIRST");
    Tap("QuestsTab");
    AwaitNode("QuestCards");
    EXPECT_FALSE(triggers->FtueRunning());
    // Going elsewhere completes the tip, whereas StopLesson leaves a tutorial incomplete.
    EXPECT_TRUE(Service<FtueService>()->IsComplete("ENTER_HOME_LOBBY", "LOBBY_FIRST"));

    Tap("InboxButton");
    AwaitNode("CharmsTab");
    startLesson("CHARMS_INBOX_POPUP");
    // A later step has words, too, which the player may want to skip.
    EXPECT_TRUE(IsShown("Floating/Buttons/SkipTutorial"));
    Tap("PageHeader/Back");
    Wait(1);
    EXPECT_FALSE(triggers->FtueRunning());

    EnterGame(CreateGame()->GameId);
    Wait(1);
    StopLesson();
    startLesson("REWARDED_INVITES");
    const auto rack = Rack();

    // The key is a letter from the rack, so it has a tile to lay. The changed rack then shows that
    // the key reached the board despite the tip.
    Hand::Type(rack.substr(0, 1));
    Wait(0.5);
    EXPECT_NE(Rack(), rack);
    EXPECT_FALSE(triggers->FtueRunning());
}

TEST_F(Tutorial, TheGuideDoesNotCoverTheReasonForARefusal) {
    Start();
    Display::OpenHidden(1600, 900);
    EnterGame(CreateGame()->GameId);
    Wait(1);
    // This test doesn't enable the console, so it stops the match's lesson through the service.
    triggers->FtueStopCurrentSequence();
    // After four words, the list of turns leaves no room for the guide beside the board.
    for (int word = 0; word < 4; ++word) PlayAWord();

    // Lays a tile on one square after the other until it forms an invalid word.
    const auto isWrong = [] {
        // There may be no played turn, for example while no tile is laid, so the pointer is
        // checked before its status is read.
        return Manager().PlayedTurn() &&
            Manager().PlayedTurn()->PlayWordStatus == PlayWordStatus::ERROR_INVALID_WORD_FORMED;
    };
    for (int square = 0; !isWrong(); ++square) {
        if (Board().Tiles.GetTile(square, TileLayer::BOARD)) continue;
        // Takes back the tile of the previous try, so that each try has one tile on the board.
        // SNAP is used because the loop reads the result without letting a frame pass.
        Board().Tiles.RackRecall(TileAnimationType::SNAP);
        Board().Tiles.GetRackTiles()[0]->Move(square, TileLayer::BOARD, TileAnimationType::SNAP);
    }

    Tap("Play");
    // Waits until the bubble is fully opaque, so that it is measured when it has settled.
    WaitUntil(
        [] { return IsShown("Ftue_VM") && Hand::Find("Ftue_VM/Bubble").Get<CanvasGroup>()->alpha == 1; });
    EXPECT_TRUE(TextOf("Bubble/Words").starts_with("Nothing is lost"));

    // Both rectangles are taken in the coordinates of the tutorial's layer; otherwise Overlaps
    // would compare unrelated numbers.
    Node& layer = Hand::Find("Ftue_VM");
    EXPECT_FALSE(RectSeenFrom(Hand::Find("Lines/Reason"), layer)
            .Overlaps(RectSeenFrom(Hand::Find("Ftue_VM/Bubble"), layer)));

    Tap("ShuffleRecall");
    Wait(0.5);
    EXPECT_FALSE(triggers->FtueRunning() || IsShown("Lines/Reason"));
}

TEST_F(Tutorial, TheBoosterLessonEndsWhenThePlayerGoesOn) {
    EnterMatchWithoutLesson();
    const auto shuffle = [&] {
        // The lesson must not end by itself, however long the player takes.
        Wait(20);
        // The click that activates the window doesn't end the lesson: the player can't have read it yet.
        for (auto kind : {Input::Event::Down, Input::Event::Up}) {
            Input::Post({.kind = kind, .isArrival = true});
        }
        Wait(0.5);
        EXPECT_TRUE(IsShown("Bubble/Words"));
        Tap("ShuffleRecall");
    };
    const auto beginExchange = [&] {
        // Choosing from the menu has to end the lesson already. The exchange is then cancelled, so
        // that the next round finds the board again.
        ChooseInMenu({"Exchange"});
        WaitUntil([] { return !IsShown("Ftue_VM"); }, 3);
        Wait(0.5);
        Tap("CancelSwap");
        WaitUntil([] { return !IsShown("CancelSwap"); });
    };
    const auto layWord = [&] { EXPECT_TRUE(LayWord()); };
    const auto goBack = [&] { Tap("Back"); };

    // The order matters: goBack leaves the match in which the other ways need the board, so it
    // comes last.
    const std::function<void()> waysToLeave[] = {shuffle, beginExchange, layWord, goBack};
    for (auto& leave : waysToLeave) {
        StartLesson("GAME_SECOND");
        AwaitText("Bubble/Words", "Stuck?");
        Wait(1.5);
        EXPECT_EQ(Hand::Obstacle("ShuffleRecall"), "");

        leave();
        WaitUntil([] { return !IsShown("Ftue_VM"); }, 3);
    }
}

TEST_F(Tutorial, ABoardLessonWaitsUntilTheBoardIsVisible) {
    EnterMatchWithoutLesson();
    const auto isLessonComplete = [] { return Service<FtueService>()->IsComplete(nullptr, "GAME_SECOND"); };

    StartLesson("GAME_SECOND");
    // The exchange begins before the lesson has appeared, so the lesson has to wait. It must show
    // up once the exchange is cancelled.
    ChooseInMenu({"Exchange"});
    Wait(3);
    EXPECT_TRUE(IsShown("CancelSwap") && !IsShown("Ftue_VM"));
    Tap("CancelSwap");
    AwaitText("Bubble/Words", "Stuck?", 3);

    // The first press opens a prompt over the board, which hides the lesson, and the second closes
    // it. An interruption like this must not count as having completed the lesson.
    Hand::Press(Key::Back);
    AwaitPopup("GenericPrompt");
    WaitUntil([] { return !IsShown("Ftue_VM"); }, 1);
    Hand::Press(Key::Back);
    WaitUntil([] { return !Service<IPopupsService>()->IsPopupOpen(); });
    EXPECT_FALSE(isLessonComplete());

    StartLesson("GAME_SECOND");
    AwaitText("Bubble/Words", "Stuck?");
    Wait(1.5);

    Tap("ShuffleRecall");
    WaitUntil(isLessonComplete, 1);
}

TEST_F(Tutorial, NoLessonStartsInATimedMatch) {
    Start();
    Wait(1);
    // Shows that triggers do start tutorials here, so the refusal in the timed match below means
    // something. The tutorial it started is completed before the match, as a running one could be
    // the reason for a refusal.
    EXPECT_TRUE(triggers->CheckTrigger(FtueSequences::EOTT));

    Service<FtueService>()->CompleteSequence(FtueSequences::EOTT);
    EnterGame(CreateGame(Lexaro::GameMode::BLITZ)->GameId);

    EXPECT_FALSE(triggers->CheckTrigger(FtueSequences::INVALID_WORD));
}

// Starts every tutorial over the same match, and leaves it in every way there is. Objects that a tutorial
// explains on other screens are replaced by simple nodes with the same names.
TEST_F(Tutorial, ThePlayerCanGoOnAfterLeavingAnyLesson) {
    StartWithConsole();
    Wait(1);
    EnterGame(CreateGame()->GameId);
    auto tapAndPassTime = [&](const char* button) {
        Tap(button);
        PassTime(0.6);
    };
    auto takeBack = [&] {
        Hand::Press(Key::Back);
        PassTime(0.5);
        // A dot stands for an empty place in the rack, so none may be left once all tiles are
        // back.
        ASSERT_EQ(Rack().find('.'), std::string::npos) << Rack();
    };

    PassTime(1);
    StopLesson();
    PassTime(0.5);
    ASSERT_TRUE(LayWord());
    std::vector<std::tuple<Text, int, bool>> laidTiles;
    // Remembers the letters and squares before the word is taken back, so that each round can lay
    // the same word again.
    for (auto& tile : Board().Tiles.GetTilesOfLayer(TileLayer::BOARD)) {
        laidTiles.emplace_back(tile->Content, tile->Index, tile->IsBlank);
    }
    takeBack();

    Service<IPopupsService> popups;
    Text target;
    auto tapTarget = [&] { TapAt(Hand::Middle(*SearchPaths(target))); };
    auto goOn = [&] {
        // Some steps have no button; then a tap on the guide itself leads on.
        tapAndPassTime(IsShown("Floating/Buttons/NextStep") ? "Floating/Buttons/NextStep" : "Floating");
    };
    auto skip = [&] {
        if (IsShown("Floating/Buttons/SkipTutorial")) {
            tapAndPassTime("Floating/Buttons/SkipTutorial");
        } else {
            // The skip button is missing if no later step has words. Then going on ends the
            // tutorial as well, which is why this way counts as one that ends all.
            goOn();
        }
    };
    auto pressEscape = [] { Hand::Press(Key::Back); };
    auto openAndRemovePopup = [&] {
        popups->OpenPopup(Make<WelcomeToLexaroVaudryPopupContent::Config>());
        AwaitPopup("WelcomeToLexaroVaudry");
        popups->DestroyAllPopups();
    };
    const struct {
        const char* name;
        bool endsAll;  // also skips what the tutorial still has to say
        std::function<void()> leave;
    } waysToLeave[] = {
        {"its target", false, tapTarget},
        {"Got it", false, goOn},
        {"Skip", true, skip},
        {"Escape", true, pressEscape},
        {"a popup that is taken away", false, openAndRemovePopup},
    };

    int shownCount = 0;
    for (auto& tutorial : Assets::Load<FtueConfiguration>("ftue/data/FtueConfigs")->Sequences) {
        const Text type = EnumName(tutorial.SequenceType);
        const auto script = ScriptOf(tutorial);
        const auto hasStep = [&](FtueStepType step) {
            return std::ranges::count(script->Steps, step, &FtueStep::StepType) > 0;
        };
        // These end when the player lays a word, or with any click.
        if (hasStep(BLOCKING_TILE_MOVE) || !hasStep(CHARACTER)) continue;
        // Clears the path of the previous tutorial; the loop then keeps the first path that any
        // step names.
        target = nullptr;
        for (auto& step : script->Steps) {
            if (target.Empty()) target = step.LookupObject;
        }

        for (auto& [name, endsAll, leave] : waysToLeave) {
            // Adds the tutorial and the way of leaving to each failure message of this round.
            SCOPED_TRACE(Concat(type, ", ", name));
            // The string_view makes this compare characters; two const char pointers would be
            // compared by address.
            if (target.Empty() && name == std::string_view("its target")) continue;
            const auto standIns = AddStandIns(*script);

            StartLesson(type);
            PassTime(1.2);  // tutorials begin with a short delay
            // A tutorial may have ended already, if what it explains isn't there today.
            if (triggers->FtueRunning()) {
                ++shownCount;
                leave();
            }
            PassTime(0.6);
            // Ways that don't end all may leave later steps, and the loop below goes through those
            // until the tutorial is over.
            EXPECT_FALSE(endsAll && triggers->FtueRunning());
            while (triggers->FtueRunning()) goOn();
            EXPECT_FALSE(IsShown("Ftue_VM"));
            for (auto& standIn : standIns) {
                if (standIn) standIn->Destroy();
            }

            // The player can still lay a word and take it back.
            ASSERT_TRUE(IsOnBoard());
            for (auto& [letter, square, isBlank] : laidTiles) LayTile(letter, square, isBlank);
            takeBack();
        }
    }
    // Guards against a test that passes because hardly any lesson appeared. Each tutorial counts
    // at most five times, once for each way, so more than 280 needs at least 57 tutorials.
    EXPECT_GT(shownCount, 280);
}

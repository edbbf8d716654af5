// Tests what stands around the board: header, footer, menu, messages and panels.
#include <gmock/gmock.h>

#include "engine/hand.h"
#include "engine/input.h"
#include "engine/node.h"
#include "framework/shell/api/navigation_service.h"
#include "match/hud/celebration_vm.h"
#include "match/hud/definitions.h"
#include "match/hud/footer.h"
#include "match/hud/header_vm.h"
#include "match/hud/letter_count.h"
#include "match/hud/messages.h"
#include "match/hud/target_score_meter.h"
#include "match/hud/timer_vm.h"
#include "match/board/testing.h"
#include "match/board/view/board_camera.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "match/core/player_data.h"
#include "match/core/saved_tiles.h"
#include "match/core/turn_data.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/random.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

// Every test built on this fixture starts with a fresh match. The helpers reach view models
// through node names and post raw input events, so the tests run through the same views as a
// player does.
struct Hud : testing::Test, RunningMatch {
    // SDL's codes of some keys.
    static constexpr int F1 = (1 << 30) + 58, F4 = F1 + 3, F10 = F1 + 9, F12 = F1 + 11;

    Hud() {
        // If this feature is on, the tray opens only when the player asks for it.
        settings["eott-next-game-button-feature-enabled"] = "false";
        // Comes last, so that the match starts with the setting above already in place.
        StartMatch();
    }

    // The path of a node below another one.
    static std::string PathIn(std::string_view node, std::string_view path) {
        // Short names such as "Points" or "Score" may occur below more than one node, so the full
        // path of a named ancestor is put in front to pick the right one.
        return Concat(Hand::Find(node).Path(), "/", path);
    }
    // The result of Get is dereferenced without a check, so the node must exist and carry a V.
    template <class V>
    static V& View(std::string_view node) {
        return *Hand::Find(node).Get<V>();
    }
    // The field is looked up by its name as a string. Whoever renames a field of a view must also
    // change the string in the tests, because the compiler won't notice.
    template <class T>
    static T ReadField(ObservableBehaviour& view, const char* name) {
        return Observer(&view, name).GetValue<T>();
    }
    // Sends a key by its code, with Control held if asked, then waits so that whatever the key
    // opens or moves has time to appear.
    void PressCode(int code, bool control = false) {
        Input::Post({Input::Event::Type, Input::Mouse, {}, {.control = control, .code = code}});
        Wait(1);
    }
    // A long press.
    void PressLong(Vec2 at) {
        // The button stays down for a whole second. A hold of 0.35 is still a click, as the
        // exchange in a test below shows.
        Input::Post({Input::Event::Down, Input::Mouse, at});
        Wait(1);
        Input::Post({Input::Event::Up, Input::Mouse, at});
        Wait(0.6);
    }
};

}

TEST_F(Hud, AWordIsScoredExplainedAndKeptInTheHistory) {
    EXPECT_EQ(TextOf("Heading"), "Your turn");
    // These two squares leave the star uncovered, so Play must give the reason instead of playing
    // the tiles.
    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::BOARD, 16));
    Drag(PositionOf(TileLayer::RACK, 1), PositionOf(TileLayer::BOARD, 17));
    Tap("Play");
    EXPECT_EQ(TextOf("Reason"), "The first word must cover the star");
    Tap("ShuffleRecall");
    Wait(1);

    ASSERT_TRUE(LayWord());
    // Taken before the move is played, so the checks of the score compare with this one turn, even
    // after the opponent has answered.
    auto turn = Manager().PlayedTurn();
    Text word = ReadableWord(GameLocale::English_US, turn->Words.front()->Word);
    EXPECT_EQ(TextOf("TurnInfo"), Concat("<b>", word, "</b> for ", turn->TurnScore, " points"));
    EXPECT_EQ(TextOf(PathIn("Ready", "Points")), Concat(turn->TurnScore));

    Tap("Play");
    AwaitState(BoardManagerStates::TILES_COMPLETE);
    // The player's score is already up when the tiles are done. Only after SYNC does the heading
    // pass to the opponent.
    EXPECT_EQ(TextOf(PathIn("Self", "Score")), Concat(turn->TurnScore));
    AwaitState(BoardManagerStates::SYNC);
    EXPECT_EQ(TextOf("Heading"), "Tobias’s turn");
    AwaitTurn();
    // The opponent's move must leave the player's own score as it was.
    EXPECT_EQ(TextOf(PathIn("Self", "Score")), Concat(turn->TurnScore));
    EXPECT_THAT(TextOf("TurnInfo"), HasSubstr("Tobias played"));

    Tap("Turn");
    AwaitNode("Meaning");
    Hand::Press(Key::Back);

    // In a narrow window, the history is a panel.
    UseNarrowWindow();
    Wait(0.5);
    Tap("History");
    Tap("Turn");
    AwaitNode("Meaning");
    Hand::Press(Key::Back);

    Tap("BagTab");
    Hand::Press(Key::Back);
    Wait(0.4);

    // This works because the word laid above covers square 112.
    PressLong(PositionOf(TileLayer::BOARD, 112));
    EXPECT_THAT(TextOf("WordDefinition"), HasSubstr(word.Str()));
}

TEST(Definitions, TheServerExplainsWordsInAllTheirForms) {
    RunningGame game;
    game.Start();
    // The answer arrives later, and its callback writes into a local vector by reference, so the
    // lambda waits until something has come before it returns. Each definition is cut to 15 bytes
    // to keep the expectations short.
    auto define = [&](GameLocale locale, const std::vector<Text>& words) {
        std::vector<std::string> definitions;
        Service<IDictionaryService>()->DefineWords(locale, words, [&](const auto& response) {
            for (auto& word : response->Definitions) {
                definitions.push_back(Concat(word->Function, ": ", word->Definition.View().substr(0, 15)));
            }
        });
        game.WaitUntil([&] { return !definitions.empty(); });
        return definitions;
    };
    // One entry comes back for each word, in the order asked. A word without an explanation still
    // has its entry, with function and definition empty, which leaves just ": ".
    EXPECT_THAT(define(GameLocale::English_US, {"geese", "baking", "zyme", "a b", "eff", "he"}),
        testing::ElementsAre("noun, from “goose”: web-footed long", "verb, from “bake”: cook and make e",
            ": ", ": ", ": ", "pronoun: the man, boy or"));
    EXPECT_THAT(define(GameLocale::English_US, {"hale"})[0], testing::Not(testing::HasSubstr("\"")));
    // Plurals lead to their singular, and "sarten" is found although it lacks the accent of
    // "sartén".
    EXPECT_THAT(define(GameLocale::Spanish, {"casas", "sarten", "qqq"}),
        testing::ElementsAre("casa: Sinónimos: apa", testing::StartsWith("sartén: "), ": "));
    EXPECT_THAT(define(GameLocale::Turkish, {"ev"}), testing::ElementsAre(": "));
}

TEST_F(Hud, HoldingShuffleSortsTheRackAndPassingIsConfirmed) {
    PressLong(Hand::Middle(Hand::Find("ShuffleRecall")));
    EXPECT_TRUE(std::ranges::is_sorted(Rack())) << Rack();

    Tap("Menu");
    Tap("Pass");
    Tap("No");
    WaitUntil([] { return !IsShown("ConfirmPass"); });
    EXPECT_TRUE(Board().IsMyTurn());
    // The menu still offers Resign after passing was declined, so it isn't opened again.
    Tap("Resign");
    Tap("No");

    Tap("Exchange");
    Wait(0.6);
    Input::Post({Input::Event::Down, Input::Mouse, PositionOf(TileLayer::RACK, 2)});
    Wait(0.35);  // a slow click
    Input::Post({Input::Event::Up, Input::Mouse, PositionOf(TileLayer::RACK, 2)});
    Frame();
    Drag(PositionOf(TileLayer::RACK, 4), PositionOf(TileLayer::TILE_SWAP_RACK, 3));
    // Rack() writes "." for a place whose tile has left it. The slow click moved one tile and the
    // drag another, which makes two.
    EXPECT_EQ(std::ranges::count(Rack(), '.'), 2);
    Tap("CancelSwap");
    WaitUntil([] { return !IsShown("CancelSwap"); });
    EXPECT_EQ(std::ranges::count(Rack(), '.'), 0);

    // The tiles are pulled straight out of the game's data, so the footer learns of the empty bag
    // only through RefreshUI. That is why FooterPass is still absent just before that call.
    auto& bag = *Service<ILexaroGameService>()->Game()->ClassicLexaroDataParcel->TileBag;
    while (bag.TilesLeft() > 0) bag.TryPullLetter(*Make<GeneralRandom>(1));
    EXPECT_FALSE(IsShown("FooterPass"));
    Service<ILexaroGameService>()->RefreshUI();

    Tap("FooterPass");  // asks for a confirmation, as the menu does
    EXPECT_THAT(TextOf("PassQuestion/Card/Note"), HasSubstr("cost you their points"));
}

TEST_F(Hud, EveryButtonHasAKeyAndItsTipNamesTheKey) {
    const auto rack = Rack();
    // Space shuffles while no tile is laid, and takes the tiles back once a word lies on the
    // board.
    PressCode(' ');
    EXPECT_NE(Rack(), rack);
    ASSERT_TRUE(LayWord());
    PressCode(' ');
    EXPECT_FALSE(Board().Tiles.DirtyTiles);

    const struct {
        int key;
        bool control;
        const char* opens;  // the node that appears
    } cases[] = {
        {F4, false, "BagTab"},
        {F10, false, "Resign"},
        {'\t', false, "Exchange"},  // another Tab chooses it
        // These keys choose entries of the menu.
        {F12, false, "ConfirmPass"},
        {'r', true, "ConfirmResign"},
        {F1, false, "InfoHowToPlayClassicPopupContentPopup"},
    };
    for (auto& [key, control, opens] : cases) {
        PressCode(key, control);
        AwaitNode(opens);
        // More than one layer may be open, so Back is pressed until both the node and the menu's
        // entries are gone. Otherwise the next key would meet the remains of this case.
        while (IsShown(opens) || IsShown("Resign")) {
            Hand::Press(Key::Back);
            Wait(0.7);
        }
    }
    // Opening and leaving the questions about passing and resigning must not have ended the turn.
    EXPECT_TRUE(Board().IsMyTurn());

    // The value is read before the key is pressed, because the test expects a change and doesn't
    // depend on the setting's initial value.
    const bool canZoom = LexaroBoardModel::GetCanZoom();
    PressCode('b', /*control=*/true);
    EXPECT_NE(LexaroBoardModel::GetCanZoom(), canZoom);
    Hand::Press(Key::Back);

    WaitUntil([] { return Hand::Obstacle("TileBag").empty(); });  // until the menu has disappeared
    Hand::HoverOver("TileBag");
    AwaitNode("TileBag/MouseTip");
    WaitUntilStill();
    // The tip names the key that opened the bag in the cases above.
    EXPECT_EQ(TextOf("TileBag/MouseTip"), "F4");
    Hand::Press(Key::Other);
    Frame();
    EXPECT_FALSE(IsShown("TileBag/MouseTip")) << "The tip disappears when the player presses a key";

    // The opponent's rack isn't a button, so a click shows its tip at once.
    Hand::HoverOver("OpponentRack");
    Frame();
    Tap("OpponentRack");
    EXPECT_EQ(TextOf("OpponentRack/MouseTip"), "Your opponent’s tiles");
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
    WaitUntil([] { return !IsShown("OpponentRack/MouseTip"); });  // the inbox has covered the board
}

TEST_F(Hud, ExchangingAndPassingWorkWithTheKeyboardAlone) {
    const auto rack = Rack();
    // A blank appears as "_" in Rack(), which isn't a letter to type, so the first other tile is
    // taken. From "_AE", for example, this gives "A".
    const auto letter = rack.substr(rack.find_first_not_of('_'), 1);

    PressCode('\t');
    PressCode('\t');
    Hand::Type(letter);
    Wait(0.4);
    // Typing a letter moves its tile out of the rack, and Backspace puts it back in the same
    // place, so the whole string must match again.
    EXPECT_EQ(std::ranges::count(Rack(), '.'), 1);
    Hand::Press(Key::Backspace);
    Wait(0.4);
    EXPECT_EQ(Rack(), rack);
    Hand::Type(letter);
    Wait(0.4);
    // With a letter chosen again, Enter completes the exchange and the turn goes to the opponent.
    Hand::Press(Key::Enter);
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();

    PressCode(F12);
    EXPECT_FALSE(IsShown("Resign")) << "The question opens without the rest of the menu";
    Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_FALSE(IsShown("ConfirmPass") || IsShown("Resign"));
    EXPECT_TRUE(Board().IsMyTurn()) << "Enter chooses to keep playing";
    PressCode(F12);
    // The second F12 confirms the question that the first one opened, whereas Enter declined it
    // above.
    PressCode(F12);
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
}

TEST_F(Hud, TheTrayOpensByItselfOnlyIfAnotherGameWaits) {
    auto& footer = *Hand::Find(PathIn("Match", "Footer")).Get<LexaroFooterVM>();
    // Only one game exists so far, so the request to show the tray has no effect. The same call
    // opens it once a second game has been created below.
    footer.ShowTray(true);
    EXPECT_FALSE(footer.GameTrayIsVisible());

    ControlServer("seed=5000");
    CreateGame(Lexaro::GameMode::CLASSIC, {12});
    footer.ShowTray(true);
    Tap("YourGames");
    WaitUntil([] { return !IsOnBoard(); });
}

TEST(Blank, IsGivenALetterOrGoesBackToWhereItWas) {
    RunningMatch match;
    match.Start();
    match.Wait(1);
    // Looks for a match in which the player has a blank.
    for (int seed = 1000; !match.IsOnBoard(); seed += 1000) {
        match.ControlServer(Concat("seed=", seed));
        auto game = match.CreateGame();
        auto player =
            GetParcel<ClassicLexaroDataParcel>(game->Data)->Players[0].As<LexaroPlayerStateDataParcel>();
        // The game's data writes a blank as a space, unlike Rack(), which writes "_". Entering a
        // game ends the loop. Without a blank, the next seed is tried.
        if (std::ranges::count(player->Rack, Text(" ")) > 0) match.EnterGame(game->GameId);
    }

    // Remembered while the blank is still on the rack, both to find its place later and to check
    // that it returns there.
    std::string rack = match.Rack();
    match.LayTile("z", 112, /*asBlank=*/true);
    EXPECT_EQ(match.Board().Tiles.GetTile(112, TileLayer::BOARD)->Content, "z");

    // Dropping the blank asks for a letter. Closing that question without choosing sends the tile
    // back, and the wait lasts until it has arrived.
    auto carryAndClose = [&](Vec2 from, Vec2 to) {
        match.Drag(from, to);
        match.Tap("Close");
        match.WaitUntil([&] { return !match.Board().Tiles.IsBusy; });
    };
    const Vec2 square = match.PositionOf(TileLayer::BOARD, 112);
    const Vec2 beside = square + Vec2{500, 0};
    // One target is another square and the other lies beside the board. From both, the blank must
    // return to square 112 and remain a "z".
    for (Vec2 to : {match.PositionOf(TileLayer::BOARD, 114), beside}) {
        carryAndClose(square, to);
        EXPECT_EQ(match.Board().Tiles.GetTile(112, TileLayer::BOARD)->Content, "z");
        // A laid blank is saved as a space followed by its letter, so the saved text has two
        // characters.
        EXPECT_EQ(GetLaidLetters(match.Board().GameId()).Get(112), " z");
    }

    match.Board().Tiles.RackRecall(TileAnimationType::SNAP);
    // After the recall the blank has no letter. Closing the question now sends it back to the rack
    // instead of a square.
    carryAndClose(match.PositionOf(TileLayer::RACK, int(rack.find('_'))), square);
    EXPECT_EQ(match.Rack(), rack);
}

TEST_F(Hud, ATurnsClockEndsOnceDespitePausesAndRestarts) {
    auto& header = View<LexaroHeaderVM>("Header");
    int endCount = 0;
    header.RegisterCallbacks(nullptr, [&] { ++endCount; });
    auto startTurn = [&](double seconds) {
        header.Model()->HydrateTimeData(30, Clock::Instance()->DeviceTime().AddSeconds(seconds));
        header.TriggerTimerActive(true);
    };

    startTurn(0.4);
    // Restarts the clock before the first 0.4 seconds are over. If the first end still counted,
    // endCount would be 1 after the next second.
    startTurn(2.5);
    // 2.5 seconds are left, and the display rounds them down.
    EXPECT_EQ(ReadField<Text>(header, "_secondsLeft"), "2");
    Wait(1);
    EXPECT_EQ(endCount, 0);

    header.TriggerTimerPause(true);
    header.TriggerTimerPause(false);
    // Together with the second above, 3 seconds have passed, more than the 2.5 of the turn. The
    // pause in between must neither lose the end nor report it twice.
    Wait(2);
    EXPECT_EQ(endCount, 1);
    EXPECT_TRUE(header.IsOutOfTime());
}

TEST_F(Hud, CelebrationsAndTheCountdownAlwaysEnd) {
    auto& celebration = View<CelebrationVM>("Celebration");
    int endCount = 0;
    for (auto state :
        {CELEBRATION_STATES::TIER_ZERO, CELEBRATION_STATES::TIER_TWO, CELEBRATION_STATES::TIER_TWO}) {
        celebration.Hydrate(state, [&] { ++endCount; });
        // Each celebration has 0.9 seconds before the next is hydrated. The last two have the same
        // state, and still each must report its own end.
        Wait(0.9);
    }
    EXPECT_EQ(endCount, 3);

    auto& message = View<LexaroMessageVM>("Message");
    message.RegisterCallback([&] { ++endCount; }, nullptr);
    message.ChangeGameStartState(GameStartStates::INTRO);
    // IsShown is asked first, so the text is read only once the node is there.
    WaitUntil([] { return IsShown("Step") && TextOf("Step") == "3"; });
    WaitUntil([&] { return !message.IsBusy(); });
    // The three celebrations plus one call from the countdown.
    EXPECT_EQ(endCount, 4);
}

TEST_F(Hud, TheScoreMeterContinuesFromItsCurrentValue) {
    auto& header = View<LexaroHeaderVM>("Header");
    auto model = Make<LexaroHeaderModel>(false);
    model->Init(header.Model()->Game);
    model->TargetScoreMeter = Make<TargetScoreMeterModel>();
    // The meter's model is complete before Bind, so the header finds it when it creates its views.
    model->TargetScoreMeter->TargetScore = 40;
    header.Bind(model);
    auto& meter = *AwaitNode("Lexaro_TargetScoreMeter").Get<TargetScoreMeterVM>();

    header.LocalRackUp(10, /*isFirstTileAnimating=*/true, /*isLastTileAnimating=*/false);
    Wait(0.3);
    int scoreUnderWay = ReadField<int>(meter, "_score");
    // Arrives while the first 10 points are still being counted up. The meter must go on from the
    // number it shows and not drop back.
    header.LocalRackUp(20, /*isFirstTileAnimating=*/false, /*isLastTileAnimating=*/true);
    EXPECT_GE(ReadField<int>(meter, "_score"), scoreUnderWay);
    WaitUntilStill();
    // 10 and 20 points make 30 of 40, which is 0.75 and below the target.
    EXPECT_EQ(ReadField<float>(meter, "_fillPercent"), 0.75f);
    EXPECT_FALSE(ReadField<bool>(meter, "_targetReached"));
}

TEST_F(Hud, ARoundsClockStandsStillWhileItIsPaused) {
    auto& timer = Node::New("Timer").Add<Lexaro::TimerVM>();
    int endCount = 0;
    timer.TimerEnded = [&] { ++endCount; };
    DateTime now = Clock::Instance()->DeviceTime();
    auto start = [&](double secondsLeft) {
        return timer.Initialize(now.AddSeconds(secondsLeft), TimeRangeDisplay::MINUTES, /*autoStart=*/true,
            /*lexicalDisplay=*/false, /*calculatePercent=*/false, /*totalTime=*/0);
    };
    // An end that already lies in the past is refused.
    EXPECT_FALSE(start(-1));
    EXPECT_TRUE(start(2));

    timer.Pause();
    // The pause is longer than the 2 seconds left, so a clock that ran on would have ended here.
    Wait(3);
    timer.UnPause();
    EXPECT_NEAR(timer.RemainingTime().TotalSeconds(), 2, 0.01);
    Wait(3.5);
    // A single end also shows that the refused start above didn't report one.
    EXPECT_EQ(endCount, 1);
}

TEST_F(Hud, TheChatNoticeStaysUntilTheNextKeyIsPressed) {
    // The server is still looking for an opponent.
    View<LexaroHeaderVM>("Header").Model()->Game.OpponentData->UserId = -1;
    Tap("Chat");
    // A long wait, to show that time alone doesn't remove the notice.
    Wait(5);
    EXPECT_EQ(TextOf("TooltipText"), "You can chat once somebody plays with you.");
    Hand::Press(Key::Left);
    WaitUntil([] { return !IsShown("TooltipText/Bubble/Body"); }, 1);
}

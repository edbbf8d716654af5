// Tests boosters on the screen. The test uses them with the pointer, against the real server.
#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/node.h"
#include "framework/shell/api/navigation_service.h"
#include "match/hud/boosts/quick_word_wheel.h"
#include "match/board/testing.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/profile_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/boost_parcels.h"
#include "sdk/ads/api/testing.h"

namespace Lexaro {
namespace {

using enum BoostType;

// With weights 1, 1 and 2, the slice of score 30 covers a quarter of the wheel, from 90 to 180
// degrees, so its middle is at 135. The tolerance of 42 is less than half its width, 45, so a stop
// on the border of two slices fails the test.
TEST(QuickWordWheel, StopsInTheSliceOfItsWord) {
    Wheel wheel;
    wheel.Data = {{10, 1}, {30, 1}, {20, 2}};
    auto slices = WheelSliceModel::Of(wheel);
    EXPECT_EQ(slices[1]->Rank, 0);
    EXPECT_EQ(slices[2]->SumWeight, 0.5f);
    EXPECT_EQ(slices[2]->Angle(), 90);

    // The wheel makes four whole turns, then stops somewhere in the slice. If there is no slice with this
    // score, it stops after the four turns.
    for (int spin = 0; spin < 50; ++spin) EXPECT_NEAR(SpinDegrees(slices, 30), 1440 + 135, 42);
    // No slice has the score 25, so just the 4 * 360 degrees remain.
    EXPECT_EQ(SpinDegrees(slices, 25), 1440);

    // The weights add up to zero here, so the slices can't get shares by weight and split the
    // wheel equally.
    wheel.Data = {{10, 0}, {30, 0}};
    EXPECT_EQ(WheelSliceModel::Of(wheel)[1]->FillPercentage, 0.5f);
}

// Starts each test in a new match, at the player's turn. Games are created until one suits,
// because the tests count blanks and need a second word for the wheel. The helpers wait after each
// step, since the screen and the server react later than the call returns.
struct BoostBar : testing::Test, RunningMatch {
    static constexpr int RespinPrice = 4, SpyPrice = 5;  // gems
    Service<ILexaroProfileService> profile;

    BoostBar() {
        StartWithSeed();
        auto game = CreateGame(GameMode::MODERN);
        while (!IsSuitable(*game)) game = CreateGame(GameMode::MODERN);
        EnterGame(game->GameId);
        AwaitTurn();
    }
    // Whether the rack has no blank, and the wheel has a better word for a second spin.
    static bool IsSuitable(const GameDetailDto& game) {
        auto& rack =
            GetParcel<ClassicLexaroDataParcel>(game.Data)->Players[0].As<LexaroPlayerStateDataParcel>()->Rack;
        // The record writes a blank as a space, while Rack() shows it as an underscore. More than
        // one word is needed because the second spin lays the word with index 1.
        return std::ranges::count(rack, Text(" ")) == 0 &&
            GetParcel<QuickWordV2DataParcel>(game.Data)->SortedWordMoves.size() > 1;
    }
    // The result of the lookup is dereferenced unchecked, so ask only for boosters that the open
    // match has.
    static LexaroBoostModel& Boost(BoostType type) {
        return *Service<ILexaroGameService>()->Boosts().GetBoostByType(type);
    }
    void PressBooster(BoostType type) {
        // Waits only until the booster is no longer NOT_AVAILABLE. Other refusals, such as too few
        // gems, don't hold up the press, so tests can provoke their messages.
        WaitUntil(
            [&] { return Boost(type).BoostErrorMessageStates != BoostErrorMessageStates::NOT_AVAILABLE; });
        Tap(Concat("Boost_", EnumName(type)));
        Wait(0.4);
    }
    void TapSlot(int slot) {
        TapAt(PositionOf(TileLayer::RACK, slot));
        Wait(0.4);
    }
    void BuyOfferedGems() {
        AwaitNode("Packs/WeeklyGems");
        Tap("Packs/WeeklyGems/Buy");
        Tap("Dialog/Box/Accept");
        Tap("Collect");
        // Both the pack and its reward must be gone before a test goes on, or they could catch its
        // next tap.
        WaitUntil([&] { return !IsShown("Collect") && !IsShown("Packs/WeeklyGems"); });
        Wait(1);
    }
    void MakeBlank(int slot) {
        PressBooster(BlankTileBoost);
        // The player presses the tile for a long time, and the pointer moves a little.
        const Vec2 tile = PositionOf(TileLayer::RACK, slot);
        // The events are posted one by one because the button has to stay down for 0.8 seconds.
        // The small move in between must not turn the long press into a drag, and the release
        // comes at the place where the pointer ended.
        Input::Post({Input::Event::Down, Input::Mouse, tile});
        Input::Post({Input::Event::Move, Input::Mouse, tile + Vec2{8, -10}});
        Wait(0.8);
        Input::Post({Input::Event::Up, Input::Mouse, tile + Vec2{8, -10}});
        Wait(0.4);
        Tap("Convert");
    }
    void PlayAndAwaitAnswer() {
        // Read before the tap, while the laid word is still there. A word must be on the board,
        // because the result is dereferenced.
        int score = Board().PlaceTurn(false)->TurnScore;
        Tap("Play");
        // Waits for the opponent's state first. Otherwise AwaitTurn could return at once, while it
        // is still the turn that has just been played.
        AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
        EXPECT_FALSE(IsShown("BoostNote")) << "The note disappears with the marks that it explains";
        AwaitTurn();
        EXPECT_EQ(Board().Rules().Game->Players[0]->Scores.back(), score);
    }
    // Checks that client and server count the same gems, and returns their number.
    int CheckGems() {
        // The client's own count is taken before the refresh, which may replace it with the
        // server's. The refresh waits until no action is pending, because an answer from before a
        // purchase would show the old balance.
        int counted = profile->GetInventory("Gems");
        WaitUntil([] { return !Service<IGameDataService>()->HasAnyPendingAction(); });
        profile->RefreshInventory();
        Wait(0.2);
        EXPECT_EQ(profile->GetInventory("Gems"), counted);
        return counted;
    }
};

TEST_F(BoostBar, TheWheelLaysAWordAndGemsBuyABetterOne) {
    // Taken before the first spin. The first spin lays the word with index 0 and the second one
    // the word with index 1.
    auto words = Board().Boosts.PreparedParcel<QuickWordV2DataParcel>()->SortedWordMoves;
    const int gems = CheckGems();

    PressBooster(QuickWordV2Boost);
    AwaitNode("Respin");
    WaitUntilStill();
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, words[0]->Score);
    EXPECT_EQ(CheckGems(), gems);

    // The menu hides the offer only for a while. Closing it must bring the offer back without
    // finishing the spin a second time.
    Tap("Menu");
    Wait(0.6);
    EXPECT_FALSE(IsShown("Respin")) << "The offer would cover the menu";
    Tap("Close");
    AwaitNode("Respin");
    Wait(0.5);
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, words[0]->Score)
        << "Closing the menu has laid the word again";

    Tap("CloseRespin");
    Board().Tiles.RackRecall(TileAnimationType::SNAP);
    // This rack already has one spin, so the booster lays the word with index 0 again and takes no
    // payment. The offer returns although it was closed, because a closed offer counts only after
    // a wheel has spun.
    PressBooster(QuickWordV2Boost);
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, words[0]->Score);

    Tap("Respin");
    AwaitTurn();
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, words[1]->Score);
    // The second spin is the first one that is paid. Taking the old word back and laying it again
    // must not have cost anything.
    EXPECT_EQ(CheckGems(), gems - RespinPrice);

    PlayAndAwaitAnswer();
    EXPECT_FALSE(IsShown("Respin"));
    EXPECT_EQ(Boost(QuickWordV2Boost).BoostState, BoostStates::IAC);

    // The new rack starts again with a first spin, which now costs gems. The controller still
    // remembers that the offer was closed, so it makes none after this spin.
    PressBooster(QuickWordV2Boost);
    AwaitTurn();
    EXPECT_TRUE(Manager().PlayedTurn());
    EXPECT_FALSE(IsShown("Respin")) << "The player has closed the offer before";
    EXPECT_EQ(TextOf("Purse"), Concat(CheckGems()));
}

TEST_F(BoostBar, TheWheelTakesNothingIfItCannotBeatTheLaidWord) {
    // A refusal must leave no trace: the same tiles in the rack, the same state of the booster and
    // the same gems. The values are taken anew at each call, so the check works for a free, a paid
    // and an unaffordable use.
    const auto expectRefusal = [&] {
        const int gems = CheckGems();
        const auto state = Boost(QuickWordV2Boost).BoostState;
        const std::string rack = Rack();

        PressBooster(QuickWordV2Boost);
        EXPECT_EQ(TextOf("BoostMessage"), "It finds nothing better than your word");
        EXPECT_EQ(Rack(), rack);
        EXPECT_EQ(Boost(QuickWordV2Boost).BoostState, state);
        EXPECT_EQ(CheckGems(), gems);
    };
    ASSERT_TRUE(LayWord());
    expectRefusal();

    // The wheel replaces a weak word at once. This is the free use.
    Board().Tiles.RackRecall(TileAnimationType::SNAP);
    // Skill 0 gives a word that the wheel can beat, while LayWord() without a skill gives one that
    // it can't. The score is kept to prove that the wheel's word is better.
    ASSERT_TRUE(LayWord(/*skill=*/0));
    const int score = Manager().PlayedTurn()->TurnScore;
    PressBooster(QuickWordV2Boost);
    AwaitTurn();
    EXPECT_GT(Manager().PlayedTurn()->TurnScore, score);
    PlayAndAwaitAnswer();

    // The free use is spent now, so this refusal concerns a use that costs gems.
    ASSERT_TRUE(LayWord());
    expectRefusal();

    // Without gems, the player isn't offered any for it either.
    Give("Gems", -CheckGems());
    // The balance was changed behind the boosters' back, so they have to work out their states
    // again before the check.
    Service<ILexaroGameService>()->Boosts().Refresh();
    EXPECT_EQ(Boost(QuickWordV2Boost).BoostState, BoostStates::OOC);
    expectRefusal();
}

TEST_F(BoostBar, ARefusalMessageDoesNotCoverTheBoosters) {
    // The window is put back to this size at the end, because later tests use the same display.
    // The checks in between are EXPECT and not ASSERT, so a failure doesn't skip that step.
    const auto size = Screen::Size();
    Display::OpenHidden(1600, 900);
    Wait(0.5);

    Tap("Play");
    Wait(0.5);
    EXPECT_EQ(TextOf("Reason"), "Lay a word first");
    EXPECT_EQ(Hand::Obstacle("Boost_WordSpyBoost"), "");

    Display::OpenHidden(int(size.x), int(size.y));
    Wait(0.5);
}

TEST_F(BoostBar, RadarAndSpyShowWhereWordsFit) {
    LayWord();
    PlayAndAwaitAnswer();
    int gems = CheckGems();

    // Zooms in first, so that the next check can tell whether the radar zoomed out.
    Manager().LexaroBoardVm()->ZoomIn({});
    PressBooster(WordRadarBoost);
    EXPECT_FALSE(Manager().LexaroBoardVm()->IsZoomedIn()) << "The radar's marks may be anywhere on the board";
    PressBooster(WordRadarBoost);

    // The first press uses the spy, and later presses in the same turn only hide its marks or show
    // them again. Three presses therefore leave the frame visible, and the gems must be as before.
    PressBooster(WordSpyBoost);
    EXPECT_TRUE(IsShown("SpyFrame"));
    EXPECT_EQ(TextOf("Boost_WordSpyBoost"), "Spy | In use");
    PressBooster(WordSpyBoost);
    EXPECT_FALSE(IsShown("SpyFrame"));
    EXPECT_EQ(TextOf("Boost_WordSpyBoost"), "Spy | Show");
    PressBooster(WordSpyBoost);
    EXPECT_EQ(CheckGems(), gems);

    LayWord();
    PlayAndAwaitAnswer();
    // The marks belong to the turn in which the booster was used, so they must be gone when the
    // player's next turn begins.
    EXPECT_FALSE(IsShown("SpyFrame"));
    // A balance above 999 makes the tip longer and gives it a thousands separator. The search
    // below stops after "4," because the last three digits depend on what the player had before.
    Give("Gems", 4000);
    gems = CheckGems();  // the player may also have got some for a new level

    Hand::HoverOver("Boost_WordSpyBoost");
    Wait(0.5);
    EXPECT_FALSE(AwaitNode("BoostTip/Text").Get<Label>()->IsCutOff())
        << "The player must be able to read the end of the tip, which names the gems and the key";
    EXPECT_NE(TextOf("BoostTip/Text").find("Your gems: 4,"), std::string::npos);
    PressBooster(WordSpyBoost);
    EXPECT_EQ(CheckGems(), gems - SpyPrice);

    // With 4050 gems, for example, the spy leaves 4045, and a debit of 4044 leaves 1. That is too
    // little for the radar.
    profile->DebitInventory("Gems", gems - SpyPrice - 1);  // leaves a single gem
    PressBooster(WordRadarBoost);
    EXPECT_EQ(TextOf("BoostMessage"), "Not enough gems");
    EXPECT_FALSE(Board().Boosts.FindUse(WordRadarBoost));

    // The refused press has opened the offer of gems. Buying some doesn't use the radar by itself:
    // the player has to press it again, and no use may be recorded until then.
    BuyOfferedGems();
    EXPECT_EQ(Boost(WordRadarBoost).BoostState, BoostStates::IAC);
    PressBooster(WordRadarBoost);
    EXPECT_TRUE(Board().Boosts.FindUse(WordRadarBoost));

    Hand::HoverOver("Boost_WordSpyBoost");
    WaitUntil([] { return IsShown("BoostTip"); });
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_INBOX);
    WaitUntil([] { return !IsShown("BoostTip"); });  // the inbox has covered the board
}

TEST_F(BoostBar, AKeySpendsGemsOnlyWhenItsPriceIsVisible) {
    Give("Gems", 40);
    // SDL marks the codes of keys without a character with bit 30 and adds the scancode, here 66.
    constexpr int F9 = (1 << 30) + 66;  // SDL's code; the key of the spy
    auto pressF9 = [&] {
        Input::Post({Input::Event::Type, Input::Mouse, {}, {.code = F9}});
        Wait(0.5);
    };
    // A free use needs no price, so the first press works at once.
    pressF9();
    EXPECT_EQ(Boost(WordSpyBoost).BoostState, BoostStates::IN_USE) << "The first use is free";
    LayWord();
    PlayAndAwaitAnswer();
    const int gems = CheckGems();

    pressF9();
    EXPECT_NE(TextOf("BoostTip/Text").find(Concat("Costs ", SpyPrice, ".")), std::string::npos);
    // Another key closes the tip. The next press of the booster's key must then show the price
    // again instead of paying, because the player no longer sees it.
    Hand::Press(Key::Other);
    WaitUntil([] { return !IsShown("BoostTip"); });
    pressF9();
    EXPECT_TRUE(IsShown("BoostTip"));
    EXPECT_EQ(CheckGems(), gems);

    // The price is still visible from the press before, so this one pays.
    pressF9();
    EXPECT_FALSE(IsShown("BoostTip"));
    EXPECT_EQ(CheckGems(), gems - SpyPrice);
}

TEST_F(BoostBar, AFingerThatRestsOnABoosterOnlyReadsItsPrice) {
    Give("Gems", 40);
    // Pointer 0 is a finger, unlike Input::Mouse. The button is looked up at each press. The pause
    // after the release gives a use time to show in the state and the gems.
    auto press = [&](double seconds, int pointer = 0) {
        const Vec2 spy = Hand::Middle(Hand::Find("Boost_WordSpyBoost"));
        Input::Post({Input::Event::Down, pointer, spy});
        Wait(seconds);
        Input::Post({Input::Event::Up, pointer, spy});
        Wait(0.6);
    };
    press(0.1);
    EXPECT_EQ(Boost(WordSpyBoost).BoostState, BoostStates::IN_USE) << "A short tap uses it, for free";
    LayWord();
    PlayAndAwaitAnswer();
    const int gems = CheckGems();

    // The finger rests long enough for the tip to appear, so lifting it must not use the booster.
    press(1);
    EXPECT_NE(TextOf("BoostTip/Text").find(Concat("Costs ", SpyPrice, ".")), std::string::npos);
    EXPECT_EQ(CheckGems(), gems);

    // This press lasts as long as the one before, but now the price has been read, so it pays.
    press(1);
    EXPECT_FALSE(IsShown("BoostTip"));
    EXPECT_EQ(CheckGems(), gems - SpyPrice) << "Some hands are slow, and the player has read the price";

    // A long press of the mouse acts like a short one. The spy is in use, so the press hides its
    // marks, and the button offers to show them.
    press(1, Input::Mouse);
    EXPECT_EQ(TextOf("Boost_WordSpyBoost"), "Spy | Show") << "The mouse shows tips without a press";
}

TEST_F(BoostBar, MessagesAndTipsAreGoneWhenTheBoardReopens) {
    const Text id = Board().GameId();
    Hand::HoverOver("Boost_WordSpyBoost");
    WaitUntil([] { return IsShown("BoostTip"); });
    // Raises the event directly, because the test needs a message on the screen but no real
    // refusal.
    Service<ILexaroGameService>()->Boosts().OnUseRefused.Raise(BoostErrorMessageStates::NOT_AVAILABLE);
    AwaitNode("BoostMessage");

    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    // The board has to be closed before the match is entered again. Otherwise the test would look
    // at the old board and prove nothing about reopening.
    WaitUntil([] { return !IsOnBoard(); });
    EnterGame(id);

    EXPECT_FALSE(IsShown("BoostMessage"));
    EXPECT_FALSE(IsShown("BoostTip"));
}

TEST_F(BoostBar, AVideoPaysForTheRadarEvenIfItsPriceChanges) {
    // Stands in for the real ads. It always has a video ready, and instead of playing it, it keeps
    // the callback in `end`, so the test decides when the video is over.
    struct Videos : QuietAds {
        Answer<bool> end;
        bool IsRewardedVideoEligible(const Placement&) override { return true; }
        bool IsRewardedVideoLoaded() const override { return true; }
        void ShowRewardedVideo(const Placement&, Answer<bool> watched) override { end = std::move(watched); }
    };
    const auto videos = Make<Videos>();
    CommonServiceFactory::Register<IAdsService>(videos);

    auto& boosts = Service<ILexaroGameService>()->Boosts();
    // The first use is free, the next one costs a video.
    PressBooster(WordRadarBoost);
    LayWord();
    PlayAndAwaitAnswer();
    boosts.UseStandardBoosts();
    // The state follows the switch to the standard boosters with a delay. Pressing earlier could
    // use the radar at another price.
    WaitUntil([] { return Boost(WordRadarBoost).BoostState == BoostStates::IAA; });
    const int gems = CheckGems();

    LayWord();
    // This press starts the video, which stays open until the test calls `end`. The word laid
    // before it gives the radar tiles to send back to the rack.
    PressBooster(WordRadarBoost);

    // The opponent joins to play live, so the radar costs gems now.
    boosts.UseCustomBoosts("LivePVPGameSessionBoost");
    WaitUntil([] { return Boost(WordRadarBoost).BoostState == BoostStates::IAC; });
    // Empties `end` before the call, so the callback runs once and isn't kept afterwards.
    std::exchange(videos->end, nullptr)(/*watched=*/true);
    boosts.UseCustomBoosts("LivePVPGameSessionBoost");  // once more, while the tiles return to the rack
    WaitUntil([] { return Board().Boosts.FindUse(WordRadarBoost) != nullptr; });
    // The player has paid with the video, so the price in gems that came up meanwhile must not be
    // charged.
    EXPECT_EQ(CheckGems(), gems);
}

TEST_F(BoostBar, GemsAreOfferedIfThePlayerCannotPayForASpin) {
    // The first spin is free, so an empty purse doesn't stop it. The offer of a second spin
    // appears even though the player can't pay for it.
    profile->DebitInventory("Gems", CheckGems());
    PressBooster(QuickWordV2Boost);
    AwaitNode("Respin");
    Wait(0.8);

    // The first tap only leads to the gems. The offer stays open during the purchase, and the
    // second tap pays for the spin.
    Tap("Respin");
    BuyOfferedGems();
    const int gems = profile->GetInventory("Gems");
    Tap("Respin");
    // Waits instead of checking at once, because the payment is made only when the wheel has
    // opened.
    WaitUntil([&] { return profile->GetInventory("Gems") == gems - RespinPrice; });
}

TEST_F(BoostBar, BoostersChangeTheRackWithoutCostingTheTurn) {
    PressBooster(SwapTileBoost);
    Tap("CancelSwap");
    Wait(0.5);
    // A cancelled swap must not use up the free one.
    EXPECT_EQ(Boost(SwapTileBoost).BoostState, BoostStates::FREE);

    std::string before = Rack();
    PressBooster(SwapTileBoost);
    for (int slot : {0, 1, 2}) TapSlot(slot);
    Tap("ConfirmSwap");
    Wait(0.2);
    AwaitTurn();
    EXPECT_NE(Rack(), before);
    // The tiles of slots 0 to 2 were swapped, so the text from slot 3 on has to stay as it was.
    EXPECT_EQ(Rack().substr(3), before.substr(3));

    before = Rack();
    PressBooster(BlankTileBoost);
    // Only one tile can be chosen, and the last tap counts. From ABCDEFG, the result is ABCD_FG,
    // and slot 1 keeps its letter.
    TapSlot(1);
    TapSlot(4);
    Tap("Convert");
    before[4] = '_';
    EXPECT_EQ(Rack(), before);

    PressBooster(QuickWordV2Boost);  // finds a word for the new rack
    AwaitTurn();
    PlayAndAwaitAnswer();
}

TEST_F(BoostBar, ASecondBlankReplacesTheChosenTile) {
    std::string rack = Rack();
    // The second slot is the first one with another letter than slot 0: for AABCDEF, the slots are
    // 0 and 2. The list is built before the loop starts, so the first blank doesn't affect the
    // choice. With equal letters, a mix-up of the tiles would go unnoticed.
    for (int slot : {0, int(rack.find_first_not_of(rack[0]))}) {
        MakeBlank(slot);
        Wait(0.8);
        rack[size_t(slot)] = '_';
        EXPECT_EQ(Rack(), rack);
        CheckGems();
    }
    // Translates a letter of the record into the way Rack() shows it. The two are compared without
    // regard to order, because the tiles on the screen may be arranged differently.
    const auto asShown = [](const Text& letter) {
        return letter == Tile::BLANK_LETTER ? '_' : letter.Str()[0];
    };
    const auto record = Board().Rules().RackOf(profile->Self()->UserId);
    EXPECT_TRUE(std::ranges::is_permutation(record, rack, {}, asShown));

    // Types a letter that the rack still has. The blanks are skipped, because an underscore is no
    // letter to type.
    Hand::Type(rack.substr(rack.find_first_not_of('_'), 1));
    Wait(0.5);
    EXPECT_TRUE(Board().Tiles.DirtyTiles) << "A typed letter is laid on the board again";
}

TEST_F(BoostBar, AnInterruptedSpinSurvivesARestart) {
    auto id = Board().GameId();
    float score = Board().Boosts.PreparedParcel<QuickWordV2DataParcel>()->SortedWordMoves[0]->Score;
    // PressBooster waits less than half a second, so the wheel is still busy when the Back key
    // comes.
    PressBooster(QuickWordV2Boost);
    Hand::Press(Key::Back);
    Wait(1);
    ASSERT_TRUE(IsOnBoard()) << "The player can't leave the board while the wheel is spinning";

    Quit();
    Start();
    EnterGame(id);
    AwaitTurn();

    const int gems = CheckGems();
    // The number of spins is read from the match's record, so a recorded spin isn't repeated after
    // the restart. The booster lays the word with index 0, and no gems are taken.
    PressBooster(QuickWordV2Boost);
    EXPECT_EQ(Manager().PlayedTurn()->TurnScore, score);
    EXPECT_EQ(CheckGems(), gems);
}

TEST_F(BoostBar, ABoosterThatTheServerRefusesIsUndone) {
    MakeBlank(0);
    EXPECT_EQ(Boost(WordSpyBoost).BoostErrorMessageStates, BoostErrorMessageStates::NOT_AVAILABLE)
        << "The spy's words were for the old rack";
    // Waits until the server has confirmed the first blank, so that the refusal below can only
    // concern the second one.
    CheckGems();

    // The client believes that the player may make another blank for free, but the server refuses that.
    auto& freebies = Service<ILexaroGameService>()->Game()->BoostDataParcel->FreebiesLeft;
    freebies[profile->Self()->UserId][BlankTileBoost] = 1;
    // The record was changed directly, so the boosters have to be told to read it again.
    Service<ILexaroGameService>()->RefreshUI();
    MakeBlank(1);
    WaitUntil([] {
        // One blank means that the second one was taken back and the first one kept. IAC means
        // that the invented free use is gone as well.
        return std::ranges::count(Rack(), '_') == 1 && Boost(BlankTileBoost).BoostState == BoostStates::IAC;
    });

    AwaitRack();
    // A word that the server accepts proves that both sides agree on the rack again.
    ASSERT_TRUE(LayWord());
    PlayAndAwaitAnswer();
}

}
}

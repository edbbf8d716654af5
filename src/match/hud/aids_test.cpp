// Tests what helps the player during a match, or leads away from the board: the word meter, the scholar,
// sharing and chat.
#include <gmock/gmock.h>

#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/node.h"
#include "engine/particles.h"
#include "engine/preferences.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/screenshot_utils.h"
#include "match/board/testing.h"
#include "match/board/view/board_vm.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "match/core/turn_data.h"
#include "metagame/api/profile_service.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/dawg_board_scanner.h"
#include "social/api/share_service.h"
#include "social/chat/chat_room_lexaro_service.h"

using namespace Lexaro;
using testing::HasSubstr;

namespace {

struct Aids : testing::Test, RunningMatch {
    // Creates an account that never makes a move, and clears the device. Returns the account's user id.
    int SomebodyElse() {
        Start();
        int userId = Service<ILexaroProfileService>()->Self()->UserId;
        Quit();
        std::filesystem::remove_all(Device::DataFolder());
        Preferences::Shared().DeleteAll();
        return userId;
    }
    void OpenAgainst(int opponent, Lexaro::GameMode mode = Lexaro::GameMode::MODERN) {
        StartWithSeed();
        Enter(Create(mode, {opponent})->GameId);
    }
    // Lays the word that scores least.
    void LayWorstWord() {
        auto& rules = Board().Rules();
        auto& layout = *rules.Classic->BoardLayout;
        auto& state = *rules.Classic->BoardState;
        auto rack = BotMoveHelper::CreateRack(
            GameLocale::English_US, rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
        auto worst = std::ranges::min(
            DawgBoardScanner(rules.Dictionary->Dawg()).Scan(layout, state, rack), {}, &Move::score);
        Board().Boosts.LayWord(MoveToPlayedTiles(rack, worst, layout, state, GameLocale::English_US));
        Wait(0.6);
    }
    void Recall() {
        Tap("ShuffleRecall");
        Wait(1);
    }
    // The number of tiles that the scholar shows on the board.
    static size_t Ghosts() { return Board().Tiles.GetTilesOfLayer(TileLayer::GHOST).size(); }
};

// Stands in for the services that share pictures and open the chat.
struct Neighbours : IShareService, ChatRoomLexaroService {
    bool IsAvailable() const override { return true; }
    void ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) override {
        asked += "board ";
        pictures = {board, rack};
    }
    void ShareBigWord(const Ref<Texture>&, const Ref<LexaroTurnData>&) override { asked += "word "; }
    void OpenChatRoomPopup(Lexaro::GameMode) override { asked += "chat "; }

    std::string asked;
    std::vector<Ref<Texture>> pictures;
    void ShareSummary(const Ref<Texture>& /*board*/, bool /*isDuel*/) override {}
    void ShareScore(const Ref<ScoreMeterModel>&) override {}
    void ShareCompletedCollection(const Ref<Texture>& /*album*/, const Text& /*name*/) override {}
    void ShareProfile() override {}
    void ShareLink(ShareApplication) override {}
};

}

TEST_F(Aids, TheMeterRatesAWordUntilItIsSwitchedOff) {
    UseNarrowWindow();
    Open(Lexaro::GameMode::MODERN);
    EXPECT_FALSE(Sees("Rating"));
    LayWord(1);
    Look("meter-best");
    EXPECT_EQ(Reads("Power"), "10");

    Tap("Gauge");
    EXPECT_TRUE(Manager().LexaroBoardVm()->IsZoomedIn());
    Tap("Gauge");
    Look("meter-explained");
    EXPECT_THAT(Reads("Tooltip"), HasSubstr("The fuller the meter"));
    Wait(9);
    EXPECT_TRUE(Sees("Tooltip/Card")) << "The tooltip stays open, because the player may still be reading it";
    Tap("Level");
    Wait(0.5);
    EXPECT_FALSE(Sees("Tooltip/Card"));
    Manager().LexaroBoardVm()->ZoomOut();

    Display::OpenHidden(1600, 900);
    Wait(0.5);
    Tap("Gauge");
    Look("meter-wide");
    EXPECT_FALSE(Manager().LexaroBoardVm()->IsZoomedIn()) << "In a wide window, the word is large enough";
    EXPECT_TRUE(Sees("Tooltip/Card"));
    UseNarrowWindow();
    Wait(0.5);

    // The player types a letter that isn't on the rack.
    const std::string hardLetters = "qzxjkvwy";
    Hand::Type(hardLetters.substr(hardLetters.find_first_not_of(Rack()), 1));
    Wait(0.5);
    EXPECT_FALSE(Sees("Rating")) << "The rating would cover the line that says which letter is missing";
    Recall();
    EXPECT_FALSE(Sees("Rating") || Sees("Gauge"));

    LayWorstWord();
    Shot("meter-weak");
    EXPECT_THAT(std::stoi(Reads("Power")), testing::AllOf(testing::Ge(1), testing::Le(9)));

    Choose({"Meter", "Close"});
    Wait(0.5);
    Recall();  // the menu has laid the word again when it closed
    LayWord();
    Wait(0.6);
    EXPECT_FALSE(Sees("Rating") || Sees("Gauge"));
}

TEST_F(Aids, TheScholarCanShowTheBestMoveAgainForFree) {
    OpenAgainst(SomebodyElse());
    EXPECT_FALSE(Sees("Boost_ScholarBoost"));

    LayWord(1);
    int best = Manager().PlayedTurn()->TurnScore;
    Recall();
    LayWorstWord();
    ASSERT_LT(Manager().PlayedTurn()->TurnScore, best);

    // While the opponent is thinking, the button opens the tray, and the scholar comes with it.
    Tap("Play");
    Until([] { return Reads("Playing/Play/Text") == "More games"; }, 15);
    Tap("Play");
    Look("scholar-offered");

    for (int times = 0; times < 2; ++times) {
        Tap("Boost_ScholarBoost");
        Look("scholar");
        EXPECT_THAT(Reads("Lexaro_ScholarVM"), HasSubstr(Concat(best, " points")));
        EXPECT_GT(Ghosts(), 1u);
        if (times == 0) {
            Tap("CloseScholar");
        } else {
            Hand::Press(Key::Back);
        }
        Wait(0.5);
        EXPECT_EQ(Ghosts(), 0u);
        EXPECT_FALSE(Board().Tiles.IsBusy);
    }

    Tap("Play");
    Tap("Boost_ScholarBoost");
    Until([] { return Ghosts() > 0; });
    const auto rack = Rack();
    Hand::Type(rack.substr(rack.find_first_not_of("_."), 1));
    Wait(0.5);
    EXPECT_EQ(Ghosts(), 0u) << "Typing a letter closes the scholar";
    EXPECT_TRUE(Board().Tiles.DirtyTiles);
    Recall();

    Until([] { return !Service<IGameDataService>()->HasAnyPendingAction(); });
    Board().Refresh();
    Wait(1);
    auto onServer =
        GetParcel<BoostsDataParcel>(Service<IGameDataService>()->GetGameById(Board().GameId())->Data);
    auto used = onServer->BoostsUsed.Get(Service<ILexaroGameService>()->Game()->SelfUserId);
    EXPECT_EQ(used.Get(BoostType::ScholarBoost), 1);
}

TEST_F(Aids, ShareAndChatAreOfferedOnlyWhenAvailable) {
    settings["chatroom-enabled"] = "false";
    Open();
    EXPECT_TRUE(Sees("Share"));
    EXPECT_FALSE(Sees("Chat"));

    auto neighbours = Make<Neighbours>();
    CommonServiceFactory::Register<IShareService>(neighbours);
    CommonServiceFactory::Register<IChatRoomLexaroService>(neighbours);

    LayWord();
    Manager().LexaroBoardVm()->ZoomIn({});
    Tap("Chat");
    auto& boosters = Hand::Find("Match/BoostBar").GetOrAdd<CanvasGroup>();
    boosters.alpha = 0;  // as during the opponent's turn in a live match
    Tap("Share");
    Look("share");
    EXPECT_EQ(boosters.alpha, 0);
    EXPECT_EQ(neighbours->asked, "chat board ");
    EXPECT_FALSE(Manager().LexaroBoardVm()->IsZoomedIn() || Board().Tiles.DirtyTiles);

    ASSERT_EQ(neighbours->pictures.size(), 2u);
    auto& board = *neighbours->pictures[0];
    auto& rack = *neighbours->pictures[1];
    EXPECT_NEAR(board.Width(), board.Height(), 1);
    EXPECT_GT(board.Width(), Screen::Size().x) << "A friend's screen may be larger than the player's";
    EXPECT_GT(board.GetPixel(board.Width() / 2, board.Height() / 2).r, 0.4f);  // the star in the middle
    EXPECT_GT(rack.Width(), 5 * rack.Height());
}

TEST_F(Aids, OnlyLaidTilesHaveEffectsUntilTheyArePlayed) {
    Open();
    // The number of particle effects that are running.
    auto puffs = [] {
        return std::ranges::count_if(Hand::Find("Match").GetInChildren<UiParticles>(),
            [](auto* effect) { return effect->Alive() > 0; });
    };

    Carry(At(TileLayer::RACK, 0), At(TileLayer::RACK, 3));
    Wait(0.15);
    EXPECT_EQ(puffs(), 0);

    Carry(At(TileLayer::RACK, 0), At(TileLayer::BOARD, 112));
    Wait(0.2);
    Shot("puff");
    EXPECT_EQ(puffs(), 1);

    Recall();
    LayWord();
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_TRUE(Hand::Find("Grid").GetInChildren<UiParticles>().empty());
}

TEST_F(Aids, TheMenusHelpExplainsTheGameSlideBySlide) {
    Open(Lexaro::GameMode::EXPRESS);
    Choose({"Help"});
    for (const char* heading : {"Every turn counts", "Make a word", "Build on", "Aim for", "Use all seven",
             "Blanks and swaps", "A little help"}) {
        Look(Concat("help-", heading));
        EXPECT_THAT(Reads("Pages"), HasSubstr(heading));
        Tap("Next");
    }
    Until([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 2);
}

TEST_F(Aids, AButtonLeadsToTheNextWaitingGameAfterATurn) {
    settings["eott-next-game-button-feature-enabled"] = "true";
    settings["home-lobby-enabled"] = "false";
    OpenAgainst(SomebodyElse());
    Text waiting = Create()->GameId;
    EXPECT_FALSE(Sees("NextGame"));

    LayWorstWord();
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    Look("next-game");
    Tap("NextGame");
    Until([&] { return IsOnBoard() && Board().GameId() == waiting; }, 5);
}

TEST_F(Aids, AfterATurnTheTrayOpensOnlyOnRequest) {
    settings["eott-next-game-button-feature-enabled"] = "true";
    const int opponent = SomebodyElse();
    settings.erase("tutorials-enabled");
    OpenAgainst(opponent, Lexaro::GameMode::EXPRESS);
    Service<ITriggerService>()->FtueStopCurrentSequence();

    Create(Lexaro::GameMode::EXPRESS);  // another game, in which it is the player's turn
    LayWorstWord();
    Tap("Play");
    bool offersOthers = false;
    Until([&] {
        offersOthers |= Reads("Playing/Play/Text") == "More games";
        return Manager().State() == BoardManagerStates::READY_OPPONENT_PLAYER;
    });
    EXPECT_FALSE(offersOthers);
    Wait(3);

    // What the player sees of the footer and of the tray above it.
    auto seen = [] {
        std::string parts = Reads("Playing/Play/Text");
        if (Sees("Footer/Tray")) parts += ", tray";
        if (Sees("Boost_ScholarBoost")) parts += ", scholar";
        if (Sees("Floating/Words")) parts += ", lesson";
        return parts;
    };
    EXPECT_EQ(seen(), "Waiting…");
    Hand::Press(Key::Enter);
    Wait(0.5);
    EXPECT_EQ(seen(), "Waiting…");

    Until([&] { return seen() != "Waiting…"; }, 10);
    Wait(3);
    EXPECT_EQ(seen(), "More games");
    Hand::Press(Key::Enter);
    Wait(1);
    Look("tray-explained");
    EXPECT_EQ(seen(), "Waiting…, tray, scholar, lesson");
}

TEST_F(Aids, TheHeaderSaysWhichWordListIsUsed) {
    Open();
    Tap("Header/Info");
    Look("word-lists");
    EXPECT_THAT(Reads("WordLists"), HasSubstr("English word list"));

    Tap("ShuffleRecall");
    Wait(0.4);
    EXPECT_FALSE(Sees("WordLists"));
}

TEST(Screenshots, AreMeasuredFromBelowAndClippedToTheScreen) {
    Bitmap screen(4, 4);
    screen.Row(3)[0] = {255, 0, 0, 255};
    auto corner = ScreenshotUtils::Cut(screen, {-5, -5, 7, 6});
    EXPECT_EQ(corner->Size(), (Vec2{2, 1}));
    EXPECT_EQ(corner->GetPixel(0, 0).r, 1);
    EXPECT_EQ(ScreenshotUtils::Cut(screen, {1, 2, 9, 9})->Size(), (Vec2{3, 2}));
}

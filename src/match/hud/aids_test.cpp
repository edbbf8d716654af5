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

// Each test drives a real match with taps, keys and waits, then checks what the screen shows. The
// helpers here prepare opponents and lay or recall tiles, so that a test starts from a known
// board.
struct Aids : testing::Test, RunningMatch {
    // Creates an account that never makes a move, and clears the device. Returns the account's user id.
    int CreateSilentOpponent() {
        Start();
        int userId = Service<ILexaroProfileService>()->Self()->UserId;
        Quit();
        // Both stores have to go, or the next start could continue with this account, and the
        // player would have no separate opponent.
        std::filesystem::remove_all(Device::DataFolder());
        Preferences::Shared().DeleteAll();
        return userId;
    }
    // In a call such as StartMatchAgainst(CreateSilentOpponent()), the argument is evaluated
    // first, so the opponent's session has ended before the player's own one starts here.
    void StartMatchAgainst(int opponent, Lexaro::GameMode mode = Lexaro::GameMode::MODERN) {
        StartWithSeed();
        EnterGame(CreateGame(mode, {opponent})->GameId);
    }
    // Lays the word that scores least.
    void LayWorstWord() {
        auto& rules = Board().Rules();
        auto& layout = *rules.Classic->BoardLayout;
        auto& state = *rules.Classic->BoardState;
        auto rack = BotMoveHelper::CreateRack(
            GameLocale::English_US, rules.RackOf(Service<ILexaroGameService>()->Game()->SelfUserId));
        // The projection compares moves by score alone, and the first of several equal ones wins.
        // The range must not be empty, so the rack has to allow at least one word.
        auto worst = std::ranges::min(
            DawgBoardScanner(rules.Dictionary->Dawg()).Scan(layout, state, rack), {}, &Move::score);
        Board().Boosts.LayWord(MoveToPlayedTiles(rack, worst, layout, state, GameLocale::English_US));
        Wait(0.6);
    }
    void RecallTiles() {
        Tap("ShuffleRecall");
        Wait(1);
    }
    // The number of tiles that the scholar shows on the board.
    static size_t CountGhosts() { return Board().Tiles.GetTilesOfLayer(TileLayer::GHOST).size(); }
};

// Stands in for the services that share pictures and open the chat.
struct SharingAndChat : IShareService, ChatRoomLexaroService {
    bool IsAvailable() const override { return true; }
    void ShareMyBoard(const Ref<Texture>& board, const Ref<Texture>& rack) override {
        // Each recorded call appends its name and a space, so a single comparison with "chat board
        // " checks which calls came and in what order.
        requests += "board ";
        sharedPictures = {board, rack};
    }
    void ShareBigWord(const Ref<Texture>&, const Ref<LexaroTurnData>&) override { requests += "word "; }
    void OpenChatRoomPopup(Lexaro::GameMode) override { requests += "chat "; }

    std::string requests;
    std::vector<Ref<Texture>> sharedPictures;
    // The remaining ways to share leave no trace. If the wrong one were called, its entry would be
    // missing from `requests`.
    void ShareSummary(const Ref<Texture>& /*board*/, bool /*isDuel*/) override {}
    void ShareScore(const Ref<ScoreMeterModel>&) override {}
    void ShareCompletedCollection(const Ref<Texture>& /*album*/, const Text& /*name*/) override {}
    void ShareProfile() override {}
    void ShareLink(ShareApplication) override {}
};

}

TEST_F(Aids, TheMeterRatesAWordUntilItIsSwitchedOff) {
    UseNarrowWindow();
    StartMatch(Lexaro::GameMode::MODERN);
    EXPECT_FALSE(IsShown("Rating"));
    LayWord(1);
    EXPECT_EQ(TextOf("Power"), "10");

    // In a narrow window the first tap on the gauge zooms in on the word, and only the second one
    // opens the tooltip.
    Tap("Gauge");
    EXPECT_TRUE(Manager().LexaroBoardVm()->IsZoomedIn());
    Tap("Gauge");
    EXPECT_THAT(TextOf("Tooltip"), HasSubstr("The fuller the meter"));
    Wait(9);
    EXPECT_TRUE(IsShown("Tooltip/Card"))
        << "The tooltip stays open, because the player may still be reading it";
    Tap("Level");
    Wait(0.5);
    EXPECT_FALSE(IsShown("Tooltip/Card"));
    // The wide window is to be checked from an unzoomed board, otherwise the zoom left over from
    // above would fail that check.
    Manager().LexaroBoardVm()->ZoomOut();

    Display::OpenHidden(1600, 900);
    Wait(0.5);
    Tap("Gauge");
    WaitUntilStill();
    EXPECT_FALSE(Manager().LexaroBoardVm()->IsZoomedIn()) << "In a wide window, the word is large enough";
    EXPECT_TRUE(IsShown("Tooltip/Card"));
    UseNarrowWindow();
    Wait(0.5);

    // The player types a letter that isn't on the rack.
    const std::string hardLetters = "qzxjkvwy";
    // The list has eight different letters and a rack holds seven tiles, so at least one letter is
    // missing. With q on the rack but no z, the search stops at position 1 and z is typed.
    Hand::Type(hardLetters.substr(hardLetters.find_first_not_of(Rack()), 1));
    Wait(0.5);
    EXPECT_FALSE(IsShown("Rating")) << "The rating would cover the line that says which letter is missing";
    RecallTiles();
    EXPECT_FALSE(IsShown("Rating") || IsShown("Gauge"));

    LayWorstWord();
    // The best word was rated 10 above, so the worst one must get less, but still at least 1.
    EXPECT_THAT(std::stoi(TextOf("Power")), testing::AllOf(testing::Ge(1), testing::Le(9)));

    ChooseInMenu({"Meter", "Close"});
    Wait(0.5);
    RecallTiles();  // the menu has laid the word again when it closed
    // Without a word on the board the meter would be hidden anyway, so only a laid word proves
    // that it is switched off.
    LayWord();
    Wait(0.6);
    EXPECT_FALSE(IsShown("Rating") || IsShown("Gauge"));
}

TEST_F(Aids, TheScholarCanShowTheBestMoveAgainForFree) {
    StartMatchAgainst(CreateSilentOpponent());
    EXPECT_FALSE(IsShown("Boost_ScholarBoost"));

    LayWord(1);
    int bestScore = Manager().PlayedTurn()->TurnScore;
    RecallTiles();
    LayWorstWord();
    // If both words scored the same, finding `bestScore` in the scholar's text would not show that
    // it presents the better move.
    ASSERT_LT(Manager().PlayedTurn()->TurnScore, bestScore);

    // While the opponent is thinking, the button opens the tray, and the scholar comes with it.
    Tap("Play");
    WaitUntil([] { return TextOf("Playing/Play/Text") == "More games"; }, 15);
    Tap("Play");

    // Two rounds show that the scholar can be opened again, and that both its close button and the
    // Back key remove the ghosts and leave the board usable.
    for (int times = 0; times < 2; ++times) {
        Tap("Boost_ScholarBoost");
        EXPECT_THAT(TextOf("Lexaro_ScholarVM"), HasSubstr(Concat(bestScore, " points")));
        EXPECT_GT(CountGhosts(), 1u);
        if (times == 0) {
            Tap("CloseScholar");
        } else {
            Hand::Press(Key::Back);
        }
        Wait(0.5);
        EXPECT_EQ(CountGhosts(), 0u);
        EXPECT_FALSE(Board().Tiles.IsBusy);
    }

    Tap("Play");
    Tap("Boost_ScholarBoost");
    WaitUntil([] { return CountGhosts() > 0; });
    const auto rack = Rack();
    // Skips the characters "_" and "." to find a letter that can be typed: a rack of "_.ab" gives
    // "a".
    Hand::Type(rack.substr(rack.find_first_not_of("_."), 1));
    Wait(0.5);
    EXPECT_EQ(CountGhosts(), 0u) << "Typing a letter closes the scholar";
    EXPECT_TRUE(Board().Tiles.DirtyTiles);
    RecallTiles();

    // Reading the game too early would miss a use that is still waiting to be sent.
    WaitUntil([] { return !Service<IGameDataService>()->HasAnyPendingAction(); });
    Board().Refresh();
    Wait(1);
    auto onServer =
        GetParcel<BoostsDataParcel>(Service<IGameDataService>()->GetGameById(Board().GameId())->Data);
    auto used = onServer->BoostsUsed.Get(Service<ILexaroGameService>()->Game()->SelfUserId);
    // The scholar was opened three times, twice in the loop and once before typing, yet a single
    // use is counted.
    EXPECT_EQ(used.Get(BoostType::ScholarBoost), 1);
}

TEST_F(Aids, ShareAndChatAreOfferedOnlyWhenAvailable) {
    settings["chatroom-enabled"] = "false";
    StartMatch();
    EXPECT_TRUE(IsShown("Share"));
    EXPECT_FALSE(IsShown("Chat"));

    // One object serves both interfaces, so the calls for sharing and for chat end up in the same
    // string in their true order.
    auto neighbours = Make<SharingAndChat>();
    CommonServiceFactory::Register<IShareService>(neighbours);
    CommonServiceFactory::Register<IChatRoomLexaroService>(neighbours);

    LayWord();
    // A laid word and a zoomed board are what sharing has to tidy up first, as the check for zoom
    // and dirty tiles below expects.
    Manager().LexaroBoardVm()->ZoomIn({});
    Tap("Chat");
    auto& boosters = Hand::Find("Match/BoostBar").GetOrAdd<CanvasGroup>();
    boosters.alpha = 0;  // as during the opponent's turn in a live match
    Tap("Share");
    WaitUntilStill();
    // Nodes hidden for a picture must get back the alpha they had. Setting it to 1 would make the
    // bar appear during the opponent's turn.
    EXPECT_EQ(boosters.alpha, 0);
    EXPECT_EQ(neighbours->requests, "chat board ");
    EXPECT_FALSE(Manager().LexaroBoardVm()->IsZoomedIn() || Board().Tiles.DirtyTiles);

    ASSERT_EQ(neighbours->sharedPictures.size(), 2u);
    auto& board = *neighbours->sharedPictures[0];
    auto& rack = *neighbours->sharedPictures[1];
    EXPECT_NEAR(board.Width(), board.Height(), 1);
    EXPECT_GT(board.Width(), Screen::Size().x) << "A friend's screen may be larger than the player's";
    EXPECT_GT(board.GetPixel(board.Width() / 2, board.Height() / 2).r, 0.4f);  // the star in the middle
    EXPECT_GT(rack.Width(), 5 * rack.Height());
}

TEST_F(Aids, OnlyLaidTilesHaveEffectsUntilTheyArePlayed) {
    StartMatch();
    // The number of particle effects that are running.
    auto countEffects = [] {
        // Counts only components that have live particles, as an idle one may exist without
        // showing anything.
        return std::ranges::count_if(Hand::Find("Match").GetInChildren<UiParticles>(),
            [](auto* effect) { return effect->ParticleCount() > 0; });
    };

    // Moving a tile within the rack lays nothing, so no effect may start.
    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::RACK, 3));
    Wait(0.15);
    EXPECT_EQ(countEffects(), 0);

    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::BOARD, 112));
    Wait(0.2);
    EXPECT_EQ(countEffects(), 1);

    RecallTiles();
    LayWord();
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    AwaitTurn();
    Wait(1);  // the last effects end after the opponent's turn
    // Stricter than a count of zero: not even an idle effect component may remain in the grid.
    EXPECT_TRUE(Hand::Find("Grid").GetInChildren<UiParticles>().empty());
}

TEST_F(Aids, TheMenusHelpExplainsTheGameSlideBySlide) {
    StartMatch(Lexaro::GameMode::EXPRESS);
    ChooseInMenu({"Help"});
    // The headings stand in the order of the slides, and each tap on "Next" leads to the following
    // one. The tap on the seventh slide closes the help, which the wait after the loop confirms.
    for (const char* heading : {"Every turn counts", "Make a word", "Build on", "Aim for", "Use all seven",
             "Blanks and exchanges", "A little help"}) {
        EXPECT_THAT(TextOf("Pages"), HasSubstr(heading));
        EXPECT_THAT(TextOf("Pages"), Not(HasSubstr("runs out of tiles"))) << "Tiles left over don't count";
        Tap("Next");
    }
    WaitUntil([] { return !Service<IPopupsService>()->IsPopupOpen(); }, 2);
}

TEST_F(Aids, AButtonLeadsToTheNextWaitingGameAfterATurn) {
    settings["eott-next-game-button-feature-enabled"] = "true";
    settings["home-lobby-enabled"] = "false";
    StartMatchAgainst(CreateSilentOpponent());
    // This second game is the one that waits for the player. Its id is kept to recognise the board
    // that the button opens.
    Text waitingGameId = CreateGame()->GameId;
    EXPECT_FALSE(IsShown("NextGame"));

    LayWorstWord();
    Tap("Play");
    AwaitState(BoardManagerStates::READY_OPPONENT_PLAYER);
    Tap("NextGame");
    // IsOnBoard() comes first, so that Board() isn't asked while the games are being switched.
    WaitUntil([&] { return IsOnBoard() && Board().GameId() == waitingGameId; }, 5);
}

TEST_F(Aids, AfterATurnTheTrayOpensOnlyOnRequest) {
    settings["eott-next-game-button-feature-enabled"] = "true";
    // The opponent is created before "tutorials-enabled" is erased, so the erased setting affects
    // just the player's own start.
    const int opponent = CreateSilentOpponent();
    settings.erase("tutorials-enabled");
    StartMatchAgainst(opponent, Lexaro::GameMode::EXPRESS);
    Service<ITriggerService>()->FtueStopCurrentSequence();

    CreateGame(Lexaro::GameMode::EXPRESS);  // another game, in which it is the player's turn
    LayWorstWord();
    Tap("Play");
    bool hasOfferedGames = false;
    WaitUntil([&] {
        // The |= remembers a caption that appears only briefly between two states. A plain
        // assignment would keep just the last one.
        hasOfferedGames |= TextOf("Playing/Play/Text") == "More games";
        return Manager().State() == BoardManagerStates::READY_OPPONENT_PLAYER;
    });
    EXPECT_FALSE(hasOfferedGames);
    Wait(3);

    // What the player sees of the footer and of the tray above it.
    auto describeFooter = [] {
        // Joining the visible parts lets one comparison also prove what is absent: "More games"
        // alone means that tray, scholar and lesson are all hidden.
        std::string parts = TextOf("Playing/Play/Text");
        if (IsShown("Footer/Tray")) parts += ", tray";
        if (IsShown("Boost_ScholarBoost")) parts += ", scholar";
        if (IsShown("Floating/Words")) parts += ", lesson";
        return parts;
    };
    EXPECT_EQ(describeFooter(), "Waiting…");
    // Enter presses "Play". While the footer says "Waiting…", that must not open the tray.
    Hand::Press(Key::Enter);
    Wait(0.5);
    EXPECT_EQ(describeFooter(), "Waiting…");

    WaitUntil([&] { return describeFooter() != "Waiting…"; }, 10);
    // Gives the tray time to open by itself, which it must not do.
    Wait(3);
    EXPECT_EQ(describeFooter(), "More games");
    Hand::Press(Key::Enter);
    Wait(1);
    EXPECT_EQ(describeFooter(), "Waiting…, tray, scholar, lesson");
}

TEST_F(Aids, TheHeaderSaysWhichWordListIsUsed) {
    StartMatch();
    Tap("Header/Info");
    EXPECT_THAT(TextOf("WordLists"), HasSubstr("English word list"));

    // A tap on another button is enough to close the word list's bubble.
    Tap("ShuffleRecall");
    Wait(0.4);
    EXPECT_FALSE(IsShown("WordLists"));
}

TEST(Screenshots, AreMeasuredFromBelowAndClippedToTheScreen) {
    Bitmap screen(4, 4);
    // Row 3 is the last row of the bitmap and the lowest on the screen, so the red pixel lies in
    // the bottom left corner.
    screen.Row(3)[0] = {255, 0, 0, 255};
    // The rectangle gives x, y, width and height. From -5, a width of 7 ends at 2 and a height of
    // 6 ends at 1, which leaves 2 by 1 pixels at the bottom left, the red one first.
    auto corner = ScreenshotUtils::Crop(screen, {-5, -5, 7, 6});
    EXPECT_EQ(corner->Size(), (Vec2{2, 1}));
    EXPECT_EQ(corner->GetPixel(0, 0).r, 1);
    // Here the far edges are clipped: from 1 to 4 leaves a width of 3, and from 2 to 4 a height of
    // 2.
    EXPECT_EQ(ScreenshotUtils::Crop(screen, {1, 2, 9, 9})->Size(), (Vec2{3, 2}));
}

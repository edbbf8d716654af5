#include <gmock/gmock.h>

#include "app/popups/api/app_state_popups.h"
#include "app/startup/quick_typist.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "modes/api/arena_models.h"
#include "modes/arenas/arena_service.h"
#include "modes/arenas/testing.h"
#include "modes/minigames/tumbler/game_service.h"
#include "modes/minigames/word_find/game_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/tumbler.h"
#include "rules/modes/word_find.h"

using namespace Lexaro;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Minigames : testing::Test, InTheArenas<> {
    void TearDown() override { Quit(); }

    static Vec2 PositionOf(std::string_view name, int number) {
        return Hand::Middle(Hand::Find(Concat(name, number)));
    }
    void Point(Input::Event::Kind kind, Vec2 at) {
        Input::Post({kind, Input::Mouse, at});
        Frame();
    }
    void Press(Vec2 at) {
        Point(Input::Event::Move, at);
        Point(Input::Event::Down, at);
    }

    // Draws from cell to cell, one cell per frame, and doesn't release the pointer.
    void Trace(const std::vector<int>& cells) {
        Press(PositionOf("Cell", cells[0]));
        for (int cell : cells) Point(Input::Event::Move, PositionOf("Cell", cell));
    }
    void ReleasePointer() { Point(Input::Event::Up, Input::MousePosition()); }
    void PlayBestWord(const VadiRiveGameModule& rules) {
        Trace(rules.BestWords().at(0).indices);
        ReleasePointer();
    }
    void TapReels(const std::vector<int>& reels) {
        for (int reel : reels) {
            Press(PositionOf("Front", reel));
            ReleasePointer();
        }
    }

    // These functions start the client and enter an arena. They return while the round is being prepared. A
    // test that ends the client must first release the service.
    Ref<VadiRiveGameService> EnterWordTrail() { return Enter("Arena1", TheWordFind); }
    Ref<RaradidGameService> EnterWordReels() { return Enter("Arena2", TheTumbler); }

    // These return when words can be played and boosts used.
    void AwaitRound(const VadiRiveGameService& game) {
        WaitUntil([&] { return game.IsPlaying() && game.IsBoostEnabled(BoostType::VadiRiveVortex); });
        Wait(0.5);
    }
    void AwaitRound(const RaradidGameService& game) {
        WaitUntil([&] { return game.IsPlaying() && game.SlotMachineModel->IsAtRest(); });
        Wait(0.5);
    }
    Ref<VadiRiveGameService> BeginWordTrail() {
        auto game = EnterWordTrail();
        AwaitRound(*game);
        return game;
    }
    Ref<RaradidGameService> BeginWordReels() {
        auto game = EnterWordReels();
        AwaitRound(*game);
        return game;
    }

    static std::string LetterOf(const RaradidGameService& game, int reel) {
        return game.SlotMachineModel->ReelModels[size_t(reel)]->TileAt(0)->Letter.Str();
    }
    // Lays the best word that the reels allow, and returns the words that they allow.
    ReelWords TypeBestReels(const RaradidGameService& game) {
        const auto words = game.Networking().Module<RaradidGameModule>().FindWords();
        for (int reel : words.BestSolution) Hand::Type(LetterOf(game, reel));
        Frame();
        return words;
    }

    // Lets the time of the round pass, as if the program had been in the background. The player is back for
    // the last two seconds.
    void SkipToLastSeconds(MinigameGameService& game) {
        Skip(*game.CountersModel->TurnEndTime - Clock::Instance()->DeviceTime() - TimeSpan::FromSeconds(2));
        Frame();
        ApplicationPauseEvent::Raise(false);
        Frame();
    }
    int ScoreOnTheServer(const Text& gameId) {
        int score = -1;
        Service<IGameDataService>()->GetGameFromServer(
            gameId, [&](auto answer) { score = answer->Data->Players[0]->Score; });
        WaitUntil([&] { return score >= 0; });
        return score;
    }

private:
    template <class Game>
    Ref<Game> Enter(const char* arena, Ref<Game> (*findGame)()) {
        Start();
        OpenArenas();
        Tap(arena);
        Tap("Enter");
        auto game = findGame();
        WaitUntil([&] { return game->CurrentPhase() == MinigameGameService::Phase::ROUND_START; });
        return game;
    }
};

// A grid of seven columns. Each # is a cell, and everything else is a hole.
std::vector<Ref<PremiumTile>> GridOf(std::initializer_list<std::string_view> rows) {
    std::vector<Ref<PremiumTile>> grid;
    for (size_t i = 0; i < VadiRiveGrid::TILE_COUNT; ++i) {
        const size_t row = i / VadiRiveGrid::TILE_COLLECTION_WIDTH;
        const size_t column = i % VadiRiveGrid::TILE_COLLECTION_WIDTH;
        const std::string_view cells = row < rows.size() ? rows.begin()[row] : "";
        const bool isCell = column < cells.size() && cells[column] == '#';
        grid.emplace_back(Make<PremiumTile>())->Type =
            isCell ? PremiumTileType::NONE : PremiumTileType::DISABLED;
    }
    return grid;
}

}

TEST(WordFindBoard, TilesFallPastHolesAndNewOnesComeFromAbove) {
    using enum VadiRiveTileVisualState;
    auto grid = GridOf({"", "..##", "...#", "..##", "..##"});
    VadiRiveBoardModel board(grid);
    EXPECT_EQ(board.Columns, 2);
    EXPECT_EQ(board.Rows, 4);
    EXPECT_EQ(board.TileAt(0, 0)->Index, 9);
    for (auto& tile : board.Tiles) tile->SetVisualState(READY);

    // The tile in cell 23 vanishes. The one in cell 9 falls into its place, past a hole, and is replaced by a
    // new tile from above the grid.
    board.TileByIndex(23)->SetVisualState(DISABLED);
    grid[23] = std::exchange(grid[9], Make<PremiumTile>());
    board.Refill(grid);

    std::vector<std::tuple<int, int, int>> falling;  // cell, number of rows, position in the order
    for (auto& tile : board.Tiles) {
        if (tile->VisualState == FALLING) {
            falling.emplace_back(tile->Index, tile->FallingFrom, tile->DelayMultiplier);
        }
    }
    EXPECT_THAT(falling, ElementsAre(std::tuple(9, 1, 1), std::tuple(23, 2, 0)));
}

TEST(WordFindBoard, TheSelectionGoesToNeighboursAndCanStepBack) {
    VadiRiveBoardModel board(GridOf({"###", "###", "###"}));
    for (auto& tile : board.Tiles) {
        tile->SetVisualState(
            tile->Index == 2 ? VadiRiveTileVisualState::FALLING : VadiRiveTileVisualState::READY);
    }
    VadiRiveSelectedModel selection;
    selection.ShowHint({board.TileByIndex(0), board.TileByIndex(8), board.TileByIndex(16)});

    const struct {
        int touched;
        std::vector<int> selected;
        int nextHint;  // -1 if the selected tiles don't follow the hint
    } steps[] = {
        {0, {0}, 8},
        {16, {0}, 8},
        {8, {0, 8}, 16},
        {2, {0, 8}, 16},
        {7, {0, 8, 7}, -1},
        {0, {0, 8, 7}, -1},
        {8, {0, 8}, 16},
    };
    for (auto& step : steps) {
        selection.AddToSelection(board.TileByIndex(step.touched));
        EXPECT_EQ(selection.GetSelectedIndices(), step.selected);
        EXPECT_EQ(selection.NextHintTile() ? selection.NextHintTile()->Index : -1, step.nextHint);
    }
}

TEST_F(Minigames, GridWordsCanBeTracedTypedAndCorrected) {
    auto game = BeginWordTrail();
    auto& rules = game->Networking().Module<VadiRiveGameModule>();

    // The player traces the best word, takes back its last letter, and adds it again.
    auto best = rules.BestWords().at(0);
    Trace(best.indices);
    EXPECT_EQ(TextOf("Plate/Letters"), game->ToDisplayedLetters(best.word));
    Point(Input::Event::Move, PositionOf("Cell", best.indices.end()[-2]));
    EXPECT_EQ(game->WordModel->Length, best.indices.size() - 1);
    Point(Input::Event::Move, PositionOf("Cell", best.indices.back()));
    ReleasePointer();
    Wait(1);
    EXPECT_EQ(TextOf("Score/Value"), Concat(best.score));
    for (auto& tile : game->BoardModel->Tiles) {
        EXPECT_EQ(tile->Tile, rules.PlayerState()->TileCollection->Tiles[size_t(tile->Index)]);
    }

    // The pointer crosses a whole row within one frame. All cells on its way are selected, but form no word.
    Press(PositionOf("Cell", 14));
    Point(Input::Event::Move, PositionOf("Cell", 19));
    EXPECT_THAT(game->SelectedModel->GetSelectedIndices(), ElementsAre(14, 15, 16, 17, 18, 19));
    ReleasePointer();
    WaitUntil([] { return IsShown("Message/Bad"); });
    EXPECT_EQ(TextOf("Words/Value"), "1");
    Wait(0.8);

    // Words can be typed, too. The player takes back the last letter, and types it again.
    const auto typedWord = rules.BestWords().at(0);
    Hand::Type(typedWord.word.Str());
    Frame();
    EXPECT_EQ(game->WordModel->Length, typedWord.indices.size());
    Hand::Press(Key::Backspace);
    Frame();
    EXPECT_EQ(game->WordModel->Length, typedWord.indices.size() - 1);
    Hand::Type(typedWord.word.Str().substr(typedWord.word.Str().size() - 1));
    Hand::Press(Key::Enter);
    WaitUntil([] { return TextOf("Words/Value") == "2"; });
}

TEST_F(Minigames, EachBoostIsFreeOnceAndTheVortexThenCostsGems) {
    constexpr int vortexGems = 3;
    auto game = BeginWordTrail();
    auto& rules = game->Networking().Module<VadiRiveGameModule>();
    const int gems = CountOnServer("Gems");

    const size_t plainTiles = game->BoardModel->TilesWithoutPremium().size();
    Tap("VadiRiveVortex");
    Wait(1.4);
    const auto shuffledTiles = rules.PlayerState()->TileCollection->Tiles;
    Tap("VadiRiveVortex");
    EXPECT_EQ(rules.PlayerState()->TileCollection->Tiles, shuffledTiles)
        << "After its use, a boost is disabled for a while";
    Tap("VadiRiveUpgrade");
    Wait(1.2);
    EXPECT_LT(game->BoardModel->TilesWithoutPremium().size(), plainTiles);
    Tap("VadiRiveHint");
    Wait(1.2);
    EXPECT_EQ(profile->GetInventory("Gems"), gems);

    std::vector<int> hinted;
    for (auto& tile : game->SelectedModel->HintedModels) hinted.push_back(tile->Index);
    Trace(hinted);
    ReleasePointer();
    Wait(1.5);
    EXPECT_EQ(TextOf("Words/Value"), "1");

    Tap("VadiRiveVortex");
    EXPECT_EQ(profile->GetInventory("Gems"), gems - vortexGems);
    Wait(1.5);
    EXPECT_EQ(CountOnServer("Gems"), gems - vortexGems);
}

TEST_F(Minigames, AnExtendedGridRoundScoresTheSameOnTheServer) {
    constexpr int overtimeGems = 8;
    constexpr int pointsPerDifferentWord = 2;  // they count after the round
    auto game = BeginWordTrail();
    auto& rules = game->Networking().Module<VadiRiveGameModule>();
    const Text gameId = game->Networking().Game()->GameId;
    const int gems = CountOnServer("Gems");
    for (const char* boost : {"VadiRiveVortex", "VadiRiveUpgrade"}) {  // each is free once
        Tap(boost);
        Wait(1.4);
    }
    for (int word = 0; word < 2; ++word) {
        PlayBestWord(rules);
        Wait(1.5);
    }

    // The player may finish the word that is being traced when the time is up.
    Trace(rules.BestWords().at(0).indices);
    SkipToLastSeconds(*game);
    Wait(3);
    EXPECT_TRUE(game->IsPlaying());
    ReleasePointer();
    EXPECT_EQ(rules.PlayerState()->SubmittedWords.size(), 3u);
    AwaitPopup("ArenaRoundExtensionPopupContent");
    const int bonus = 3 * pointsPerDifferentWord;
    EXPECT_EQ(TextOf("Stage/Message"),
        Concat("With ", bonus, " more for different words you have ", rules.PlayerState()->TotalScore + bonus,
            " points. They are yours."));

    Tap("Extend");
    WaitUntil([&] { return game->IsPlaying() && !popups->IsPopupOpen(); });
    EXPECT_EQ(CountOnServer("Gems"), gems - overtimeGems);
    do {
        Wait(1);
        PlayBestWord(rules);
    } while (rules.PlayerState()->TotalScore < 380 && game->IsPlaying());
    Wait(1);

    SkipToLastSeconds(*game);
    const size_t words = rules.PlayerState()->SubmittedWords.size();
    PlayBestWord(rules);
    EXPECT_EQ(rules.PlayerState()->SubmittedWords.size(), words + 1)
        << "The player has paid for the last seconds, too";

    // With the third star, the player has earned a chest.
    AwaitPopup("PrizeBox_Popup");
    WaitUntil([&] {
        Wait(0.5);
        for (const char* button : {"Collect", "Skip", "Done"}) TryTap(button);
        return popups->CurrentPopupName() == "Arena_SummaryPopup";
    });
    AwaitNode("End");
    const int score = game->Networking().Game()->Players[0]->Score;
    EXPECT_GE(score, rules.PlayerState()->TotalScore + 4 * pointsPerDifferentWord);
    EXPECT_EQ(ScoreOnTheServer(gameId), score);
    EXPECT_EQ(TextOf("Total"), Concat(score));
    EXPECT_THAT(TextOf("Standing"), HasSubstr(Concat(score)));

    // In the next round, the boosts are free again.
    Tap("PlayAgain");
    WaitUntil([&] { return game->CurrentPhase() == MinigameGameService::Phase::ROUND_START; });
    AwaitRound(*game);
    EXPECT_EQ(Hand::Find("Boosts").Children().size(), 3u);
    EXPECT_TRUE(game->Networking().IsBoostUsageFree(BoostType::VadiRiveVortex));
}

TEST_F(Minigames, AGridWithoutWordsIsReplacedForFree) {
    auto game = EnterWordTrail();
    auto& rules = game->Networking().Module<VadiRiveGameModule>();
    auto& grid = *rules.PlayerState()->TileCollection;
    for (auto& tile : grid.Tiles) tile->Letter = "q";
    grid.ConsonantTilesCount += grid.VowelTilesCount;
    grid.VowelTilesCount = 0;

    AwaitNode("Countdown/Curtain");
    AwaitRound(*game);
    EXPECT_TRUE(rules.HasSolutions());
    EXPECT_EQ(Hand::Find("Boosts").Children().size(), 3u);
    EXPECT_TRUE(game->Networking().IsBoostUsageFree(BoostType::VadiRiveVortex));
}

TEST_F(Minigames, AWordCanBeTypedToItsEndAfterTheTimeIsUp) {
    auto game = BeginWordTrail();
    const std::string word = game->Networking().Module<VadiRiveGameModule>().BestWords().at(0).word.Str();
    size_t typedLetters = 0;
    // If the typed letters were a word, it would be played at once.
    while (typedLetters < 2 || game->WordModel->IsCorrect) {
        Hand::Type(word.substr(typedLetters++, 1));
        Frame();
    }
    SkipToLastSeconds(*game);
    Wait(2);
    EXPECT_TRUE(game->IsPlaying());
    Hand::Type(word.substr(typedLetters));
    Hand::Press(Key::Enter);
    WaitUntil([] { return TextOf("Words/Value") == "1"; });
}

TEST_F(Minigames, ARoundEndsInItsArenaEvenIfALinkRemovesAllPopups) {
    auto game = BeginWordTrail();
    PlayBestWord(game->Networking().Module<VadiRiveGameModule>());
    SkipToLastSeconds(*game);
    AwaitPopup("ArenaRoundExtensionPopupContent");
    popups->DestroyAllPopups();
    AwaitPopup("Arena_SummaryPopup");
    popups->DestroyAllPopups();
    WaitUntil([] { return Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_ARENA; });
    AwaitPopup("Arena_Popup");
}

TEST_F(Minigames, WordsCanBeTypedInTheGridWhileTilesMove) {
    auto game = BeginWordTrail();
    auto& rules = game->Networking().Module<VadiRiveGameModule>();
    auto submitted = [&] { return rules.PlayerState()->SubmittedWords.size(); };
    auto typeBestWord = [&] {
        Hand::Type(rules.BestWords().at(0).word.Str());
        Hand::Press(Key::Enter);
    };

    typeBestWord();
    Frame();
    ASSERT_EQ(submitted(), 1u);
    for (size_t words = 2; words < 4; ++words) {  // while the tiles of the last word are vanishing
        typeBestWord();
        WaitUntil([&] { return submitted() == words; }, 3);
    }
    Wait(1);

    // The player decides to go on, and types before the question has disappeared.
    Tap("Hud/Header/Back");
    AwaitPopup("Forfeit");
    Wait(1);
    Hand::Press(Key::Back);
    const auto best = rules.BestWords().at(0);
    Hand::Type(best.word.Str());
    Wait(0.5);
    EXPECT_EQ(game->WordModel->Length, best.indices.size());
    while (game->WordModel->Length > 0) Hand::Press(Key::Backspace);

    // If no tile has the first letter, the other letters aren't played as another word.
    int refused = 0;
    const Connection refusal = game->LetterRefused.Connect([&] { ++refused; });
    std::string missingLetters = "qjxzkvw";
    std::erase_if(missingLetters, [&](char letter) {
        return std::ranges::any_of(game->BoardModel->Tiles,
            [&](auto& tile) { return tile->Tile->Letter == std::string(1, letter); });
    });
    Hand::Type(
        missingLetters.substr(0, 1) + rules.BestWords().at(0).word.Str());  // all letters arrive at once
    Frame();
    EXPECT_EQ(refused, 1);
    Hand::Press(Key::Enter);
    Frame();
    EXPECT_EQ(refused, 2);
    EXPECT_EQ(submitted(), 3u);
    Wait(1);

    // When the player traces a word, the typed letters are dropped.
    Hand::Type(rules.BestWords().at(0).word.Str().substr(0, 2));
    Frame();
    EXPECT_EQ(game->WordModel->Length, 2u);
    PlayBestWord(rules);
    EXPECT_EQ(submitted(), 4u);
    Wait(1);

    // A wide window has room for all words that the player has found.
    Display::OpenHidden(1680, 1000);
    for (size_t words = 5; words < 9; ++words) {
        typeBestWord();
        WaitUntil([&] { return submitted() == words; }, 3);
    }
    Wait(1);
    const auto bank = Hand::Find("Bank").Rect()->WorldRect();
    for (Node* word : Hand::Find("Bank/Content/List").Children()) {
        EXPECT_LE(word->Rect()->WorldRect().Max().x, bank.Max().x) << word->name;
    }

    // A complete word that is typed when the time is up is played at once.
    Hand::Type(rules.BestWords().at(0).word.Str());
    Frame();
    SkipToLastSeconds(*game);
    Wait(2.5);
    EXPECT_EQ(submitted(), 9u);
    EXPECT_FALSE(game->IsPlaying());
    AwaitPopup("ArenaRoundExtensionPopupContent");
}

TEST_F(Minigames, TheHeaderAndTheCurtainsFillAVeryWideWindow) {
    auto game = BeginWordTrail();
    Display::OpenHidden(2560, 1080);
    Frame();
    Node& page = Hand::Find("VadiRive/Screen/Page");
    const auto screen = Hand::Find("VadiRive/Screen").Rect()->WorldRect();
    for (const char* path : {"Hud/Header/Strip", "Countdown/Curtain/Cloth", "RoundOver/Curtain/Cloth"}) {
        const auto cover = page.Find(path)->Rect()->WorldRect();
        EXPECT_LE(cover.x, screen.x) << path;
        EXPECT_GE(cover.Max().x, screen.Max().x) << path;
        EXPECT_GE(cover.Max().y, screen.Max().y) << path;
    }
}

TEST_F(Minigames, AnInterruptedRoundKeepsItsPoints) {
    auto game = BeginWordTrail();
    const auto best = game->Networking().Module<VadiRiveGameModule>().BestWords().at(0);
    Trace(best.indices);
    ReleasePointer();
    Wait(0.5);
    game = nullptr;

    Quit();
    Skip(TimeSpan::FromMinutes(4));
    Start();
    WaitUntil([&] {
        const auto room = TheArenas()->FindActiveRoom("1");
        return room && room->Points >= best.score;
    });
}

TEST_F(Minigames, ASummaryDoesNotWaitForALostServer) {
    auto game = BeginWordTrail();
    PlayBestWord(game->Networking().Module<VadiRiveGameModule>());
    Wait(0.5);
    RefuseRequests();
    profile->RefreshInventory();
    WaitUntil([] { return !NetworkHealthHelper::IsServerReachable(); });

    game->Forfeit();
    WaitUntil([&] { return popups->CurrentPopupName() == "Arena_SummaryPopup"; }, 10);

    // The player is also told why the score can't be sent now.
    Tap("Leave");
    Tap("SendScore");
    AwaitPopup("NetworkTimeoutPopupContent");
}

TEST_F(Minigames, TilesOfTheReelsCanBeTappedAndDragged) {
    auto game = BeginWordReels();
    auto& laidReels = game->SlotMachineModel->BoardTiles;

    // A tap adds a tile to the row, or takes it back. The row makes room for a tile that is dragged there.
    TapReels({0, 1, 2});
    Wait(0.4);
    Press(PositionOf("Front", 1));
    Wait(0.4);  // a slow tap counts, too
    ReleasePointer();
    EXPECT_THAT(laidReels, ElementsAre(0, 2));

    Press(PositionOf("Front", 5));
    Point(Input::Event::Move, PositionOf("Slot", 1));
    Wait(0.4);
    EXPECT_THAT(laidReels, ElementsAre(0, RaradidSlotMachineModel::InsertionPoint, 2));
    ReleasePointer();

    Press(PositionOf("Slot", 0));
    Point(Input::Event::Move, PositionOf("Slot", 6));
    Wait(0.3);
    ReleasePointer();
    EXPECT_THAT(laidReels, ElementsAre(5, 2, 0));

    Tap("Recall");
    EXPECT_THAT(laidReels, ElementsAre());
}

TEST_F(Minigames, WordReelsCanBePlayedWithTheKeyboard) {
    auto game = BeginWordReels();
    auto& laidReels = game->SlotMachineModel->BoardTiles;

    // Typed letters wait until no reel is moving, and no tile is being dragged.
    game->SlotMachineModel->ReelModels[0]->SetAnimateState(RaradidTileAnimationType::WRONG_WORD);
    Hand::Type(LetterOf(*game, 1));
    Press(PositionOf("Front", 5));
    Point(Input::Event::Move, PositionOf("Slot", 0));
    Hand::Type(LetterOf(*game, 2));
    Wait(0.6);
    EXPECT_THAT(laidReels, ElementsAre(RaradidSlotMachineModel::InsertionPoint));
    ReleasePointer();
    Wait(0.4);
    EXPECT_EQ(laidReels.size(), 3u);
    Tap("Recall");
    Wait(0.4);

    // If the best word is already in the row, a hint isn't used up.
    const auto best = TypeBestReels(*game);
    EXPECT_TRUE(game->WordModel->IsCorrect);
    Wait(0.5);
    Tap("RaradidHint");
    EXPECT_TRUE(game->Networking().IsBoostUsageFree(BoostType::RaradidHint));

    Hand::Press(Key::Enter);
    Wait(1.3);
    EXPECT_EQ(TextOf("Score/Value"), Concat(best.BestSolutionScore));

    // The boosts can be reached with Tab.
    WaitUntil(
        [] {
            Hand::Press(Key::Tab);
            return IsShown("RaradidRespin/TabFrame");
        },
        5);
    Hand::Press(Key::Enter);
    Wait(0.35);
    EXPECT_FALSE(game->Networking().IsBoostUsageFree(BoostType::RaradidRespin));
}

TEST_F(Minigames, AReelRoundCanBeResumedAfterTheProgramHasEnded) {
    auto game = BeginWordReels();
    const int firstScore = TypeBestReels(*game).BestSolutionScore;
    Hand::Press(Key::Enter);
    Wait(1.3);
    Tap("RaradidRespin");
    Wait(1.35);
    Tap("RaradidUpgrade");
    Wait(1);

    // The player rejoins the round with the time that is left.
    const Text gameId = game->Networking().Game()->GameId;
    game = nullptr;
    Quit();
    Skip(TimeSpan::FromSeconds(40));
    Start();
    Wait(0.5);
    Tap("ArenasTab");
    AwaitNode("Arena2/Go/GoOn");
    EXPECT_EQ(QuitAppPopupContent::Config().Message, "QUIT_APP_CLOCK"_text);
    Tap("Arena2");
    WaitUntil([] { return TextOf("Enter") == "Continue"; });
    Tap("Enter");
    game = TheTumbler();
    AwaitRound(*game);
    EXPECT_EQ(game->Networking().Game()->GameId, gameId);
    EXPECT_EQ(TextOf("Score/Value"), Concat(firstScore));
    EXPECT_LT(game->CountersModel->RoundLengthMS, 55'000);
    EXPECT_FALSE(game->Networking().IsBoostUsageFree(BoostType::RaradidRespin));

    // The word that is in the row when the time is up is played.
    auto& rules = game->Networking().Module<RaradidGameModule>();
    const int lastScore = rules.FindWords().BestSolutionScore;
    Tap("RaradidHint");
    SkipToLastSeconds(*game);
    AwaitPopup("ArenaRoundExtensionPopupContent");
    Wait(1);
    Hand::Press(Key::Back);
    AwaitPopup("Arena_SummaryPopup");
    EXPECT_EQ(rules.PlayerState()->TotalScore, firstScore + lastScore);
    EXPECT_EQ(ScoreOnTheServer(gameId), game->Networking().Game()->Players[0]->Score);

    Tap("PlayAgain");
    WaitUntil([&] { return game->CurrentPhase() == MinigameGameService::Phase::ROUND_START; });
    EXPECT_NE(game->Networking().Game()->GameId, gameId);
    AwaitRound(*game);
    EXPECT_EQ(TextOf("Score/Value"), "0");
}

TEST_F(Minigames, ReelsWithoutAWordTurnByThemselves) {
    auto game = EnterWordReels();
    auto& rules = game->Networking().Module<RaradidGameModule>();
    // All words that the reels allow seem to have been played already.
    rules.PlayerState()->SubmittedWords = rules.FindWords().PossibleSolutions;
    WaitUntil([] { return IsShown("Message/Neutral"); });
    EXPECT_FALSE(game->IsUIInteractable());
    WaitUntil([&] { return game->IsUIInteractable(); });
    EXPECT_FALSE(rules.FindWords().BestSolution.empty());
    EXPECT_EQ(TextOf("Score/Value"), "0");
}

TEST_F(Minigames, APlayerWhoGivesUpWithoutAWordSeesNoSummary) {
    BeginWordReels();
    Tap("Hud/Header/Back");
    Tap("Leave");
    AwaitPopup("Arena_Popup");
    EXPECT_EQ(Service<INavigationService>()->Current()->View, NavigationViews::LOBBY_ARENA);
    EXPECT_NE(TextOf("Enter"), "Continue");
}

namespace {

struct TypedRounds : Minigames {
    // Plays a whole round by typing. `nextWord` returns a word that the tiles can spell now, or "".
    template <class Module>
    void TypeRound(GameLocale locale, const char* arena, const Function<Ref<MinigameGameService>()>& enter,
        const Function<Text(Module&)>& nextWord) {
        Start();
        profile->SetLanguages(locale, {locale});
        OpenArenas();
        Tap(arena);
        Tap("Enter");
        auto game = enter();
        WaitUntil([&] { return game->IsPlaying(); });
        auto& rules = game->Networking().Module<Module>();
        const auto& submitted = rules.PlayerState()->SubmittedWords;
        size_t typedCount = 0;
        while (game->IsPlaying()) {
            const Text word = nextWord(rules);
            if (!word.Empty()) {
                TypeQuickly(locale, word, typedCount % 4);
                ++typedCount;
            }
            Frame();
            WaitUntil([&] { return submitted.size() == typedCount || !game->IsPlaying(); }, 5);
        }
        EXPECT_GE(submitted.size() + 1, typedCount);  // the last word may have come too late
        EXPECT_GT(typedCount, 20u);
    }
    void TypeGrid(GameLocale locale) {
        TypeRound<VadiRiveGameModule>(locale, "Arena1", TheWordFind,
            [](auto& rules) { return rules.HasSolutions() ? rules.BestWords()[0].word : Text(""); });
    }
    void TypeReels(GameLocale locale) {
        TypeRound<RaradidGameModule>(locale, "Arena2", TheTumbler, [](auto& rules) {
            Text word = "";
            for (int reel : rules.FindWords().BestSolution) {
                word += TheTumbler()->SlotMachineModel->ReelModels[size_t(reel)]->TileAt(0)->Letter;
            }
            return word;
        });
    }
};

}

TEST_F(TypedRounds, NoKeyIsLostInTheEnglishGrid) {
    TypeGrid(GameLocale::English_US);
}
TEST_F(TypedRounds, NoKeyIsLostInTheFrenchGrid) {
    TypeGrid(GameLocale::French);
}
TEST_F(TypedRounds, NoKeyIsLostInTheSpanishGrid) {
    TypeGrid(GameLocale::Spanish);
}
TEST_F(TypedRounds, NoKeyIsLostOnTheEnglishReels) {
    TypeReels(GameLocale::English_US);
}
TEST_F(TypedRounds, NoKeyIsLostOnTheFrenchReels) {
    TypeReels(GameLocale::French);
}
TEST_F(TypedRounds, NoKeyIsLostOnTheSpanishReels) {
    TypeReels(GameLocale::Spanish);
}

/*
 * Plays small daily puzzles through the game manager, and checks the puzzles that the maker
 * produces. A test may change the parcels of the fixture first, then calls Open, and only then
 * submits words or asks for hints. Reopen sends the game through the serializers, so that the
 * progress has to be worked out again from the recorded actions. The last two tests call the maker
 * directly and need no open game.
 */
#include "rules/modes/daily_puzzle.h"

#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "rules/modes/daily_puzzle_maker.h"
#include "match/core/game_action_event.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/classic_stats.h"
#include "rules/words/anagram_finder.h"
#include "wire/serializers.h"

using namespace Lexaro;
using enum SubmissionResult;
using enum DailyPuzzleHintResult;

namespace {

struct DailyPuzzles : testing::Test {
    // The position of a letter is its tile index: "t" is 0 and "h" is 4. No letter occurs twice,
    // so Submit can look the index up.
    static constexpr std::string_view Wheel = "teash";
    // Members are initialized in this order, so the rules are registered before the next line
    // makes a game.
    Ref<StoppedClock> clock = RegisterRules();
    Ref<GameDetailDto> game = NewClassicGame("day", {11}, ClassicBoard(), GameLocale::English_US, 12345);
    Ref<DailyPuzzleDataParcel> puzzle = Make<DailyPuzzleDataParcel>();
    Ref<DailyPuzzleBoostsDataParcel> boosts = Make<DailyPuzzleBoostsDataParcel>();
    std::unique_ptr<HxGameProgressManager> manager;

    DailyPuzzles() {
        puzzle->TilesCollection = Make<DailyPuzzleTileCollection>();
        for (char letter : Wheel) {
            auto tile = puzzle->TilesCollection->Tiles.emplace_back(Make<PremiumTile>());
            tile->Letter = std::string(1, letter);
            tile->Score = letter == 'h' ? 4 : 1;
        }
        puzzle->RequiredWords = {"tea", "hat", "east", "haste"};  // 3, 6, 4 and 8 points
        puzzle->BaseScoreMinPercentageCompletion = 0.75f;
        puzzle->NormalizedScoreMilestones = {0.3f, 0.6f, 1};
        puzzle->BonusWordsMeterScore = 9;
        boosts->BoostsData = Make<BoostsDataParcel>();
        // The first hint costs an ad, and the endless second tier asks for 10, 15, 20 coins and so
        // on. So there is a price at any time, which UseHint and DescribeHints rely on.
        boosts->HintPrices = {
            FromJson<VariableIncrementalPrice>(R"({"CommodityKey": "VideoAd", "MaxUsages": 1})"),
            FromJson<VariableIncrementalPrice>(
                R"({"CommodityKey": "Coins", "Price": 10, "PriceIncrement": 5, "MaxUsages": -1})")};
        game->GameType = GameType::ANAGRAM;
        game->GameMode = Lexaro::GameMode::DAILY_PUZZLE;
        game->Config->Modules = {"DailyPuzzleGameModule", "DailyPuzzleBoostModule"};
        // Of the classic game's parcels, only the header stays.
        game->Data = {GetParcel<GameHeaderDataParcel>(game->Data), puzzle, boosts};
    }
    void Open() {
        manager = std::make_unique<HxGameProgressManager>(game);
        manager->Init(DictionaryManager::ForLocale(GameLocale::English_US));
        // A reopened game has its players already and must not start twice.
        if (puzzle->Players.empty()) manager->ProcessAction(MakeStartAction(*game));
    }
    // Loads the game as the server would send it back.
    void Reopen() {
        Serializers serializers;
        ISerializer& serializer = serializers;
        game = serializer.Deserialize<GameDetailDto>(serializer.Serialize(*game));
        // The loaded game has its own parcels. Progress() would read the old game if `puzzle`
        // didn't move on to the new one.
        puzzle = GetParcel<DailyPuzzleDataParcel>(game->Data);
        Open();
    }
    DailyPuzzleProgress& Progress() { return *puzzle->Progress; }
    DailyPuzzleGameModule& Module() { return manager->Module<DailyPuzzleGameModule>(); }

    SubmissionResult Submit(
        std::string_view word, GameModuleProcessFlags flags = GameModuleProcessFlags::None) {
        auto submit = TestGame::By(11, Make<WordSubmitAction>());
        // A letter that isn't on the wheel gives the index -1, and a repeated letter gives the
        // same index twice. The tests use both as bad selections.
        for (char letter : word) submit->SelectedIndices.push_back(int(Wheel.find(letter)));
        manager->ProcessAction(submit, flags);
        return Module().SubmissionResult;
    }
    // Asks for a hint and offers its current price, or another one.
    DailyPuzzleHintResult UseHint(std::optional<int> price = {}) {
        auto hint = TestGame::By(11, Make<DailyPuzzleHintBoostAction>());
        // A test that names a price wants to pay, even if a free hint is left.
        hint->IsFreebie = !price && Progress().Hints.HasFreebieHint();
        // The copy lets the next line change the offer without changing the price that is due.
        hint->Price = DeepCopy(Progress().Hints.CurrentHintPrice);
        if (price) hint->Price->Price = *price;
        manager->ProcessAction(hint);
        return hint->Result;
    }
    // The hints that the player has got so far, and the price of the next one: "haste h for 40 Coins".
    std::string DescribeHints() {
        std::string description;
        auto& hints = Progress().Hints;
        for (auto& word : hints.ActiveHintWords) {
            // Compares addresses, not texts. The index applies only to the newest word; older ones
            // are shown in full.
            const bool isLast = &word == &hints.ActiveHintWords.back();
            const auto letters = isLast ? word.substr(0, size_t(hints.CurrentHintWordIndex) + 1) : word;
            description += FromUtf16(letters) + " ";
        }
        if (hints.IsHintFree()) return Concat(description, "for nothing");
        return Concat(
            description, "for ", hints.CurrentHintPrice->Price, ' ', hints.CurrentHintPrice->CommodityKey);
    }
};

}

TEST(SubtractiveRandom, DrawsTheSameNumbersAsTheServer) {
    SubtractiveRandom steps(12345);
    SubtractiveRandom hundreds(12345);
    for (int step : {143337951, 150666398, 1663795458}) EXPECT_EQ(steps.Next(), step);
    // These are the same draws, scaled down: 143337951 is 6.67 percent of 2^31, which gives 6.
    for (int drawn : {6, 7, 77, 51, 79}) EXPECT_EQ(hundreds.Next(100), drawn);
}

TEST_F(DailyPuzzles, RequiredWordsEarnPiecesAndEndTheGame) {
    Open();
    // The required words are worth 21 points. 75 percent of that is 15.75, cut to 15, and the
    // milestones are 0.3, 0.6 and 1 times 15, also rounded down.
    EXPECT_EQ(puzzle->ScoreMilestones, (std::vector{4, 9, 15}));
    // A simulated word gets its verdict and score, but adds nothing to the progress, so "haste"
    // can still be played below.
    EXPECT_EQ(Submit("haste", GameModuleProcessFlags::Simulate), RequiredWord);
    EXPECT_EQ(Module().WordScore, 8);
    EXPECT_EQ(Progress().TotalScore, 0);

    // The cases share one game, so their order matters. "tea" brings the total to 3, "haste" to
    // 11, which passes the milestones 4 and 9 at once, and "hat" to 17, which passes 15.
    struct {
        const char* word;
        SubmissionResult verdict;
        int pieces;
    } cases[] = {
        {"at", InvalidSize, 0},
        {"tsh", InvalidWord, 0},
        {"t?a", InvalidSize, 0},  // there is no "?" to select
        {"tee", InvalidSize, 0},  // there is only one "e"
        {"eat", BonusWord, 0},
        {"eat", DuplicatedWord, 0},
        {"tea", RequiredWord, 0},
        {"haste", RequiredWord, 2},
        {"tea", DuplicatedWord, 0},
        {"hat", RequiredWord, 1},
    };
    for (auto [word, verdict, pieces] : cases) {
        EXPECT_EQ(Submit(word), verdict) << word;
        EXPECT_EQ(Module().ObtainedPuzzlePieces, pieces) << word;
    }

    // Only the accepted words count as turns: "eat", "tea", "haste" and "hat".
    EXPECT_EQ(puzzle->TurnCount(), 4);
    auto hat = puzzle->Actions.end()[-2];  // the last action is for the piece that it has earned
    EXPECT_EQ(GameActionDataEvent::Generate(*game, hat, {})->Values.Get("game_progress").ToText(), "2/2");
    EXPECT_EQ(
        WordPuzzleGameTurnTakenEvent(*hat.As<WordSubmitAction>()).StatUpdates.Get("Words.TotalScore"), 6);

    Reopen();
    EXPECT_EQ(Progress().TotalScore, 17);
    // The last milestone was passed at 17 points, but the day is completed only when no required
    // word remains.
    EXPECT_EQ(Submit("east"), RequiredWord);
    EXPECT_EQ(game->Status, GameStatus::Won);
    EXPECT_EQ(puzzle->Actions.back().As<GameOverAction>()->BonusScore, 1);
}

TEST_F(DailyPuzzles, RequiredWordsCountEvenIfNotInTheWordList) {
    puzzle->RequiredWords = {"tsh"};
    Open();
    // The same letters in another order are neither required nor in the word list.
    EXPECT_EQ(Submit("sth"), InvalidWord);
    EXPECT_EQ(Submit("tsh"), RequiredWord);
    EXPECT_EQ(game->Status, GameStatus::Won);
}

TEST_F(DailyPuzzles, ThePremiumTileMovesAfterAWordOfItsLength) {
    // No required word has 7 letters, so that length must be left out despite its weight of 99.
    // Otherwise the premium would hardly ever wait for a word of 3 letters.
    puzzle->PremiumTileGeneratorConfiguration = FromJson<PremiumTileGeneratorConfiguration>(R"({
        "PremiumWeights": [{"PremiumType": "TRIPLE_LETTER", "Weight": 1}],
        "WordLengthWeights": [{"WordLength": 3, "Weight": 1}, {"WordLength": 7, "Weight": 99}]})");
    Open();

    // Neither word uses up the premium: "haste" has the wrong length, and "has" is only a bonus
    // word.
    EXPECT_EQ(Submit("haste"), RequiredWord);
    EXPECT_EQ(Submit("has"), BonusWord);
    EXPECT_EQ(Submit("hat"), RequiredPremiumWord);
    EXPECT_EQ(Module().WordScore, 3 * 4 + 2);  // the premium lies on the first letter
    EXPECT_EQ(puzzle->TilesCollection->Tiles[4]->Type, PremiumTileType::NONE);

    Reopen();
    EXPECT_EQ(Submit("tea"), RequiredPremiumWord);
    // "tea" was the last required word of 3 letters, and "east" has a length without a weight, so
    // there is nothing to place a premium for.
    EXPECT_FALSE(Progress().CurrentPremiumTileData.IsActive());
}

TEST_F(DailyPuzzles, HintsShowOneLetterEachAndGetDearer) {
    Open();
    EXPECT_EQ(DescribeHints(), "for 0 VideoAd");

    auto skip = TestGame::By(11, Make<SkipBoostVariablePriceAction>());
    skip->CommoditiesToSkip = {"VideoAd", "Coins"};  // the last price can't be skipped
    manager->ProcessAction(skip);
    // The due price is 10, because skipping the ad counts as using up its tier. A refused hint
    // leaves the price and the letters as they are.
    EXPECT_EQ(UseHint(/*price=*/9), UNDEFINED);
    EXPECT_EQ(DescribeHints(), "for 10 Coins");
    // Five hints show "haste" and the sixth begins "hat". They cost 10 to 35 coins, so the next
    // costs 10 + 5 * 6 = 40.
    for (int i = 0; i < 6; ++i) EXPECT_EQ(UseHint(), SUCCESS);
    EXPECT_EQ(DescribeHints(), "haste h for 40 Coins");

    Submit("hat");
    // "has" brings 6 points and "eat" 3, which is exactly the 9 that the meter needs.
    Submit("has");
    Submit("eat");  // fills the meter for bonus words
    Submit("the");  // doesn't count while the meter is full
    EXPECT_EQ(Progress().BonusWordsScore, 9);

    Reopen();
    EXPECT_EQ(DescribeHints(), "haste for nothing");
    EXPECT_EQ(UseHint(/*price=*/40), UNDEFINED);  // the player must not pay for a free hint
    EXPECT_EQ(UseHint(), SUCCESS);
    // The free hint began "east" without raising the price, and emptied the meter.
    EXPECT_EQ(DescribeHints(), "haste e for 40 Coins");
    EXPECT_EQ(Progress().BonusWordsScore, 0);

    while (Progress().CanUseHint()) UseHint();
    // Three letters of "east" and three of "tea" were still to be shown: six paid hints raise the
    // price from 40 to 70.
    EXPECT_EQ(DescribeHints(), "haste east tea for 70 Coins");
    // The offer is right, but the missing words have three lengths, and each has its hinted word.
    EXPECT_EQ(UseHint(), ALL_SIZES_HINTED);
}

TEST_F(DailyPuzzles, EachDayHasItsOwnFamiliarWords) {
    auto familiar = DictionaryManager::ForLocale(GameLocale::English_US, DawgType::Familiar);
    auto commonWords = DictionaryManager::ForLocale(GameLocale::English_US, DawgType::Common)->Dawg();
    std::set<Text> longestWords;
    // Common words that the letters spell and the puzzle doesn't require: players will try them in vain.
    size_t unrequiredCount = 0;
    for (int day = 9000; day < 9030; ++day) {
        auto dailyPuzzle = MakeDailyPuzzle(GameLocale::English_US, day);
        for (auto& [length, words] :
            FindAnagrams(*commonWords, {GameLocale::English_US, Join(dailyPuzzle->Tiles, "")})) {
            if (length > 2) unrequiredCount += words.size();
        }
        // The required words are among the common words counted above, so they are taken off
        // again.
        unrequiredCount -= dailyPuzzle->RequiredWords.size();
        longestWords.insert(dailyPuzzle->RequiredWords.at(0));
        for (auto& word : dailyPuzzle->RequiredWords) {
            EXPECT_TRUE(familiar->IsWordValid(word)) << word;
            EXPECT_NE(word, "ass");
        }
    }

    EXPECT_FALSE(familiar->IsWordValid("sop"));
    // One repeated word in 30 days is tolerated.
    EXPECT_GE(longestWords.size(), 29u);
    // This allows five such words a day on average.
    EXPECT_LE(unrequiredCount, 150u);
    EXPECT_TRUE(
        Equal(MakeDailyPuzzle(GameLocale::English_US, 1), MakeDailyPuzzle(GameLocale::English_US, 1)));
}

// Successive days take successive groups of wheels. A repeat can appear if a group comes round
// again with the same wheel, or if it has no fit wheel and borrows from the next group.
TEST_F(DailyPuzzles, NoLettersRepeatWithinTwoHundredDays) {
    std::set<std::vector<Text>> wheels;
    for (int day = 9800; day < 10000; ++day) {
        auto letters = MakeDailyPuzzle(GameLocale::French, day)->Tiles;
        // The tiles are shuffled for each day, so only sorted letters show that two wheels are the
        // same.
        std::ranges::sort(letters);
        EXPECT_TRUE(wheels.insert(letters).second) << day << ": " << Join(letters, "");
    }
}

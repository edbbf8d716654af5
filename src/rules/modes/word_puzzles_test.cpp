/*
 * Checks the word puzzles at three levels: single draws and selections, small boards with chosen
 * letters, and whole games played with the words that the game itself suggests. TestBoard and
 * ReelsOf build boards whose results can be worked out by hand. WordFindGame and TumblerGame set
 * up the parcels and a seeded generator, call Init on the module and then start the game, in that
 * order, because each step needs the one before. Two games with the same seed must end in the same
 * state, which fails if a result depends on anything but the seed and the moves.
 */
#include <gmock/gmock.h>

#include "base/json.h"
#include "rules/play/classic_stats.h"
#include "rules/modes/testing.h"
#include "rules/modes/tumbler.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/records/puzzle_boost_actions.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using testing::ElementsAre;

static Ref<PremiumTypeWeightData> PremiumWeight(PremiumTileType type, int weight) {
    auto data = Make<PremiumTypeWeightData>();
    data->PremiumType = type;
    data->Weight = weight;
    return data;
}

// `weights` has a digit from 0 to 9 for each letter.
static std::vector<Ref<LetterWeightData>> Weights(std::string_view letters, std::string_view weights) {
    std::vector<Ref<LetterWeightData>> list;
    for (size_t i = 0; i < letters.size(); ++i) {
        auto letter = list.emplace_back(Make<LetterWeightData>());
        letter->Letter = letters.substr(i, 1);
        // Digits belong to letters by position, so both strings need the same length.
        letter->Weight = weights[i] - '0';
        letter->Score = 1 + int(i % 4);
    }
    return list;
}

static Ref<GeneratorConfiguration> PuzzleSettings(
    std::string_view letters = "abcdefghilmnoprstuwy", std::string_view weights = "92249223633363666321") {
    auto settings = Make<GeneratorConfiguration>();
    settings->LetterWeights = Weights(letters, weights);
    settings->PremiumWeightsSetup = {
        PremiumWeight(PremiumTileType::DOUBLE_LETTER, 5), PremiumWeight(PremiumTileType::TRIPLE_WORD, 5)};
    settings->PremiumWeightsGameBelowMinimum = settings->PremiumWeightsSetup;
    settings->PremiumWeightsGameBetweenMinMax = {
        PremiumWeight(PremiumTileType::NONE, 9), PremiumWeight(PremiumTileType::DOUBLE_WORD, 1)};
    settings->PremiumWeightsGameAfterMaximum = {PremiumWeight(PremiumTileType::NONE, 1)};
    settings->MinPremiumTilesSetup = settings->MaxPremiumTilesSetup = 5;
    settings->MinPremiumTilesGame = 3;
    settings->MaxPremiumTilesGame = 6;
    settings->MinVowelsRatioPercent = 30;
    settings->MaxVowelsRatioPercent = 50;
    settings->MaxWordPremiumTiles = 2;
    settings->DefaultSameLetterLimit = 2;
    return settings;
}

// ---- Draws and scores ----

TEST(WordPuzzle, KeepsVowelsAndConsonantsInBalance) {
    PseudoRandom random(7);
    // With limits of 30 and 60 percent, no tiles at all make a share of 0, so only vowels fit; 2
    // of 5 make 40, so all letters fit; 2 of 3 make 66, so only consonants fit. In the last case
    // "a" is excluded and "e" has reached 1 + 7 = 8 tiles, so no vowel is left and the balance is
    // given up.
    struct {
        int consonants, vowels;
        const char* excluded;
        int copies;  // of "e"
        const char* expected;
    } cases[] = {
        {0, 0, "", 0, "ae"}, {3, 2, "", 0, "aebc"}, {1, 2, "", 0, "bc"}, {3, 0, "a", 0, "e"},
        {3, 0, "a", 7, "e"}, {3, 0, "a", 8, "bc"},  // no more than eight tiles may have an "e"
    };
    for (auto [consonants, vowels, excluded, copies, expected] : cases) {
        BalancedLetterGenerator letters(GameLocale::English_US, Weights("aebc", "1111"),
            /*minVowelPercent=*/30, /*maxVowelPercent=*/60, /*sameLetterLimit=*/1);
        std::vector<Text> excludedLetters = *excluded ? std::vector<Text>{excluded} : std::vector<Text>();
        OrderedMap<Text, int> usage{{"e", copies}};
        std::set<std::string> drawn;
        // A hundred draws from at most four equally likely letters practically never miss one, so
        // the sets can be compared for equality and not just for stray letters.
        for (int i = 0; i < 100; ++i) {
            auto letter = letters.NextLetter(consonants, vowels, usage, excludedLetters, random);
            drawn.emplace(std::string_view(letter->Letter));
        }

        std::set<std::string> allowed;
        for (char letter : std::string_view(expected)) allowed.insert(std::string(1, letter));
        // An excluded letter has the weight 0. The first letter of a list can be drawn all the same.
        if (*excluded) allowed.insert(excluded);
        EXPECT_EQ(drawn, allowed) << consonants << vowels << excluded << copies;
    }

    BalancedLetterGenerator none(GameLocale::English_US, Weights("ab", "00"), /*minVowelPercent=*/0,
        /*maxVowelPercent=*/100, /*sameLetterLimit=*/1);
    // Even the last list, which ignores balance and limits, has no weight here. Without the throw,
    // PickWeightedObject could still return its first letter.
    EXPECT_THROW(none.NextLetter(0, 0, {}, {}, random), InvalidOperation);
}

// A grid of 7 × 7 tiles. '#' stands for a hole.
struct TestBoard {
    // The default settings offer "x" as the only letter, so new tiles stand out in the tests from
    // those that fell.
    explicit TestBoard(
        std::string_view letters, Ref<GeneratorConfiguration> settings = PuzzleSettings("x", "1"))
        : grid(data, GameLocale::English_US, settings, Make<PseudoRandom>(5)) {
        for (char letter : letters) {
            auto tile = data->Tiles.emplace_back(Make<PremiumTile>());
            tile->Letter = std::string(1, letter);
            tile->Score = 1;
            if (letter == '#') tile->Type = PremiumTileType::DISABLED;
        }
    }
    std::string Column(int column) const {
        std::string letters;
        for (int i = column; i < 49; i += 7) letters += std::string_view(data->Tiles[size_t(i)]->Letter);
        return letters;
    }
    // Must be declared before `grid`: members are initialized in this order, and the constructor
    // passes `data` to `grid`.
    Ref<VadiRiveTileCollection> data = Make<VadiRiveTileCollection>();
    VadiRiveGrid grid;
};

TEST(WordFind, TilesFallPastHoles) {
    // In the first case "c" and "e" go. "d" falls one row, "a" and "b" fall two, and two new tiles
    // fill the top. In the third, "b" jumps from row 1 over the hole in row 2 into row 3, and "a"
    // takes row 1. In the last, the hole is in the top row, so the new tile appears below it.
    struct {
        const char* before;
        std::vector<int> used;  // rows of the selected tiles
        const char* after;
    } cases[] = {
        {"abcdefg", {2, 4}, "xxabdfg"},
        {"abcdefg", {0}, "xbcdefg"},
        {"ab#defg", {4}, "xa#bdfg"},
        {"#bcdefg", {3}, "#xbcefg"},
    };
    for (auto& [before, used, after] : cases) {
        std::string letters(49, 'z');
        for (int row = 0; row < 7; ++row) letters[size_t(row * 7 + 3)] = before[row];
        TestBoard board(letters);
        std::vector<int> cells;
        for (int row : used) cells.push_back(row * 7 + 3);

        board.grid.MoveSelectedTiles(cells);
        EXPECT_EQ(board.Column(3), after);
        EXPECT_EQ(board.Column(2), "zzzzzzz");
    }
}

TEST(WordFind, RefusesInvalidSelections) {
    TestBoard board("#" + std::string(48, 'a'));
    // After the valid pair come a hole, a repeated cell, the first index past the end, and a
    // negative one. Only the override in VadiRiveGrid refuses the repeated cell; the base method
    // accepts it.
    const std::pair<std::vector<int>, bool> cases[] = {
        {{1, 2}, true},
        {{0, 1}, false},
        {{1, 1}, false},
        {{1, 49}, false},
        {{-1, 1}, false},
    };
    for (auto& [selection, isValid] : cases) {
        EXPECT_EQ(board.grid.ValidateSelection(selection), isValid);
    }
}

TEST(WordFind, FindsWordsOnNeighbouringTiles) {
    // A word is found only if a longer one starts with it: "cats" is there for "cat" and "ate" for
    // "at", although neither can be traced on this board.
    auto words = EnglishWords({"cat", "cats", "tac", "at", "ate"});
    std::string letters(49, 'z');
    letters[0] = 'c';
    letters[8] = 'a';
    letters[2] = 't';
    // Neither "s" touches the "t".
    letters[6] = 's';
    letters[7] = 's';
    TestBoard board(letters);
    auto traceWords = [&](std::vector<Text> submitted) {
        std::vector<std::string> found;
        auto scoreOf = [](auto path) { return int(path.size()); };
        for (auto& word : TraceWords(board.grid, *words, submitted, scoreOf)) {
            found.emplace_back(std::string_view(word.word));
        }
        return found;
    };

    EXPECT_THAT(traceWords({}), ElementsAre("cat", "at"));  // "tac" can't be lengthened, so it isn't found
    EXPECT_THAT(traceWords({"cat"}), ElementsAre("at"));

    // Cells 6 and 7 have consecutive numbers but lie at opposite ends of rows 0 and 1, so neither
    // may list the other.
    EXPECT_THAT(NeighboursOf(6), testing::UnorderedElementsAre(5, 12, 13));
    EXPECT_THAT(NeighboursOf(7), testing::UnorderedElementsAre(0, 1, 8, 14, 15));
}

// ---- A game ----

struct WordFindGame {
    WordFindGame() {
        auto header = Make<GameHeaderDataParcel>();
        header->Locale = GameLocale::English_US;
        header->RandomSeed = 42;
        data->GeneratorSettings = PuzzleSettings();
        data->BoardLayout.assign(49, PremiumTileType::NONE);
        data->BoardLayout[0] = data->BoardLayout[24] = PremiumTileType::DISABLED;
        data->BonusesSettings = Make<BonusPointsConfiguration>();
        data->BonusesSettings->WordLength = {{4, 10}};
        data->BonusesSettings->UniqueWord = 3;
        boosts->UpgradeSpawnPremiumCount = 4;
        boosts->UpgradePremiumWeights = data->GeneratorSettings->PremiumWeightsSetup;
        parcels = {header, data, boosts};
        parameters = {GameType::WORD_FIND, {}, DictionaryManager::ForLocale(GameLocale::English_US),
            Make<PseudoRandom>(42)};
        module.Init(parcels, parameters);
        auto start = Make<StartGameAction>();
        start->Players = {11};
        Process(start);
    }
    void Process(const Ref<ActionBase>& action, GameModuleProcessFlags flags = GameModuleProcessFlags::None) {
        module.ProcessAction(action, flags);
        // A refused action isn't stored. Accepted ones must be, since AddBonuses looks through the
        // stored actions for earlier ends of the game.
        if (!action->StopPropagation) module.AfterAction(action, flags);
    }
    Ref<WordSubmitAction> Submit(
        std::vector<int> cells, GameModuleProcessFlags flags = GameModuleProcessFlags::None) {
        auto submit = Make<WordSubmitAction>();
        submit->SelectedIndices = std::move(cells);
        Process(submit, flags);
        return submit;
    }

    Ref<StoppedClock> clock = RegisterRules();
    Ref<VadiRiveDataParcel> data = Make<VadiRiveDataParcel>();
    Ref<BoostsDataParcel> boosts = Make<BoostsDataParcel>();
    DataParcels parcels;
    GameModuleParameters parameters;
    VadiRiveGameModule module;
};

TEST(WordFind, EqualSeedsGiveEqualGames) {
    WordFindGame games[2];
    for (auto& game : games) {
        int total = 0;
        std::set<std::string> differentWords;
        for (int turn = 0; turn < 40; ++turn) {
            auto words = game.module.BestWords();
            if (words.empty()) {
                // A reset only replaces the tiles if no word is left, so it is sent just then. It
                // uses up a turn without a submission.
                game.Process(Make<BoardResetAction>());
                continue;
            }
            auto submit = game.Submit(words[0].indices);
            ASSERT_TRUE(submit->PlayedWord);
            EXPECT_EQ(submit->Score(), words[0].score);
            total += submit->Score();
            differentWords.emplace(std::string_view(words[0].word));
            auto& grid = *game.module.PlayerState()->TileCollection;
            EXPECT_EQ(grid.VowelTilesCount + grid.ConsonantTilesCount, 47);  // 49 without the two holes
        }

        // Guards against a game that stalls: two games without any words would be equal as well.
        EXPECT_GT(differentWords.size(), 20u);
        EXPECT_EQ(game.module.PlayerState()->TotalScore, total);
        // Only the first end of the game brings the bonus for different words.
        for (int expected : {int(differentWords.size()) * 3, 0}) {
            auto over = Make<GameOverAction>();
            // The second end computes the same total again and then subtracts the score of the
            // first, which Process has stored. With 30 different words that is 90, then 90 - 90 =
            // 0. The length bonus isn't in it, as ScoreOf has already added it to each word.
            game.Process(over);
            EXPECT_EQ(over->BonusScore, expected);
        }
    }
    EXPECT_TRUE(Equal(games[0].module.PlayerState(), games[1].module.PlayerState()));
}

TEST(WordFind, PreviewsAndRefusalsChangeNothing) {
    WordFindGame game;
    auto before = DeepCopy(game.data);
    auto best = game.module.BestWords().at(0);

    EXPECT_EQ(game.Submit(best.indices, GameModuleProcessFlags::Simulate)->Score(), best.score);
    // Cell 0 is a hole, so the selection is refused before a word is formed.
    EXPECT_TRUE(game.Submit({0, 1})->StopPropagation);
    // LastResult belongs to the module and not to the parcel, so it may change without breaking
    // the comparison below.
    EXPECT_EQ(game.module.LastResult->Score, 0);
    game.Process(Make<BoardResetAction>(), GameModuleProcessFlags::Simulate);
    EXPECT_TRUE(Equal(before, game.data));
}

TEST(WordFind, BoostsChangeTheGrid) {
    WordFindGame game;
    VadiRiveBoostModule boosts;
    boosts.Init(game.parcels, game.parameters);
    auto& grid = *game.module.PlayerState()->TileCollection;
    boosts.ProcessAction(Make<VadiRiveUpgradeBoostAction>(), GameModuleProcessFlags::None);
    EXPECT_EQ(std::ranges::count_if(grid.Tiles, [](auto& tile) { return tile->IsTemporaryPremiumTile; }), 4);

    // Holds the old tile objects themselves. A new tile may have the same letter as an old one, so
    // objects are compared, not letters; holes stay and are left out.
    auto oldTiles = grid.Tiles;
    boosts.ProcessAction(Make<VadiRiveVortexBoostAction>(), GameModuleProcessFlags::None);
    EXPECT_TRUE(std::ranges::none_of(
        grid.Tiles, [&](auto& tile) { return !IsHole(*tile) && std::ranges::count(oldTiles, tile); }));
    // The actions name no user, so the uses are stored under id 0 instead of the player's 11. Two
    // different boosts make two entries.
    EXPECT_EQ(game.boosts->BoostsUsed.Get(0).Count(), 2u);
}

// ---- Reels ----

// The letters in front of the reels.
static std::string VisibleLetters(const RaradidReels& reels) {
    std::vector<int> allIndices(size_t(reels.SelectableTilesCount()));
    std::iota(allIndices.begin(), allIndices.end(), 0);
    return CreateWordFromSelectedIndices(reels, allIndices);
}

// The first letter of each string starts in front: "abcd" shows "a", then "b" after a turn
// forward.
static Ref<RaradidReelCollection> ReelsOf(std::initializer_list<std::string_view> letters) {
    auto reels = Make<RaradidReelCollection>();
    for (auto reel : letters) {
        auto& tiles = reels->Reels.emplace_back(Make<RaradidReel>())->Tiles;
        for (char letter : reel) {
            auto tile = tiles.emplace_back(Make<PremiumTile>());
            tile->Letter = std::string(1, letter);
            tile->Score = 1;
        }
    }
    return reels;
}

TEST(Tumbler, ReelsTurnBothWays) {
    RaradidReels reels(ReelsOf({"abcd", "efgh"}));
    reels.SetSelectableTileTemporaryPremiumTypeByIndex(0, PremiumTileType::TRIPLE_WORD);
    auto usedTile = reels.GetSelectableTileByIndex(0);

    reels.MoveSelectedTiles(std::vector{0});
    EXPECT_EQ(VisibleLetters(reels), "be");
    EXPECT_EQ(usedTile->Type, PremiumTileType::NONE);

    // Backward from the first letter, the reel wraps to its last, "h"; the other reel stays put.
    reels.TurnReel(1, /*isForward=*/false);
    EXPECT_EQ(VisibleLetters(reels), "bh");
}

TEST(Tumbler, HintsTheBestInoffensiveWord) {
    auto clock = RegisterRules();
    RaradidReels reels(ReelsOf({"txx", "exx", "axx", "exx"}));
    // With this premium, "tea" scores 1 + 3 + 1 = 5 through reel 3, against 3 through reel 1, so
    // the best path is 0, 3, 2.
    reels.GetSelectableTileByIndex(3)->Type = PremiumTileType::TRIPLE_LETTER;
    auto words = EnglishWords({"tea", "at", "a"});
    // The lambdas refer to `reels` and `words` by reference, so they use the new ones assigned
    // further down.
    auto scoreOf = [&](auto selection) { return CalculateWordScore(reels, selection); };
    auto findWords = [&](std::vector<Text> submitted) {
        return FindReelWords(reels, words, submitted, scoreOf);
    };

    EXPECT_THAT(findWords({}).BestSolution, ElementsAre(0, 3, 2));
    EXPECT_EQ(findWords({}).BestSolutionScore, 5);
    EXPECT_THAT(findWords({"tea"}).BestSolution, ElementsAre(2, 0));
    EXPECT_THAT(findWords({"tea", "at"}).BestSolution, ElementsAre());
    // PossibleSolutions keeps both words after they are submitted; only BestSolution leaves them
    // out.
    EXPECT_EQ(findWords({"tea", "at"}).PossibleSolutions.size(), 2u);

    reels = RaradidReels(ReelsOf({"axx", "sxx", "sxx"}));
    // The longer word would win with 3 points against 2 if it weren't held back.
    words = EnglishWords({"ass", "as"});
    EXPECT_THAT(findWords({}).BestSolution, ElementsAre(0, 1));  // offensive words aren't suggested
}

struct TumblerGame {
    TumblerGame() {
        auto header = Make<GameHeaderDataParcel>();
        header->Locale = GameLocale::English_US;
        auto data = Make<RaradidDataParcel>();
        data->BoardSettings = Make<BoardConfiguration>();
        data->BoardSettings->ReelCount = 7;
        data->BoardSettings->ReelLength = 12;
        auto settings = Make<Veruvov::GeneratorConfiguration>();
        data->GeneratorSettings = settings;
        // j, q and x have the top weight of 9, so among 7 * 12 = 84 tiles they would almost
        // certainly come up more than once if only the weights decided. ExpectVariedReels can thus
        // tell whether rare letters are limited.
        settings->LetterWeights = Weights("abcdefghijlmnopqrstuwxyz", "922492236933636966663966");
        settings->PremiumWeights = {
            PremiumWeight(PremiumTileType::DOUBLE_LETTER, 5), PremiumWeight(PremiumTileType::DOUBLE_WORD, 5)};
        settings->PremiumOccurrence = 0.5;
        settings->MaxPremiumTiles = 3;
        settings->MaxWordPremiumTiles = 4;
        settings->MinVowelsRatioPercent = 30;
        settings->MaxVowelsRatioPercent = 50;
        settings->DefaultSameLetterLimit = 2;
        auto boosts = Make<BoostsDataParcel>();
        boosts->UpgradeSpawnPremiumCount = 2;

        DataParcels parcels{header, data, boosts};
        GameModuleParameters parameters{GameType::RARADID, {},
            DictionaryManager::ForLocale(GameLocale::English_US), Make<PseudoRandom>(42)};
        module.Init(parcels, parameters);
        auto start = Make<StartGameAction>();
        start->Players = {11};
        module.ProcessAction(start, GameModuleProcessFlags::None);
        boostModule.Init(parcels, parameters);
    }
    // Checks the letters and premiums of the new reels.
    void ExpectVariedReels() const {
        // `letters` counts across all reels to catch repeated rare letters, while `ofReel` starts
        // afresh for each reel, which may not repeat a letter.
        OrderedMap<Text, int> letters;
        int wordPremiums = 0;
        for (auto& reel : module.PlayerState()->Reels->Reels) {
            OrderedMap<Text, int> ofReel;
            for (auto& tile : reel->Tiles) {
                ++letters[tile->Letter];
                ++ofReel[tile->Letter];
                if (IsWordPremium(tile->Type)) ++wordPremiums;
            }
            for (auto& [letter, copies] : ofReel) {
                // The first vowel and the first consonant can be drawn even if their weight is 0.
                if (letter != "a" && letter != "b") EXPECT_EQ(copies, 1) << letter;
            }
            EXPECT_LE(
                std::ranges::count_if(reel->Tiles, [](auto& tile) { return IsPremium(tile->Type); }), 3);
        }
        EXPECT_LE(wordPremiums, 4);
        for (auto rare : {"j", "q", "x", "z"}) EXPECT_LE(letters.Get(rare), 1);
    }
    // Plays the best word, or turns all reels if there is none.
    void PlayTurn() {
        const auto words = module.FindWords();
        if (words.BestSolution.empty()) {
            const auto before = VisibleLetters(RaradidReels(module.PlayerState()->Reels));
            module.ProcessAction(Make<BoardResetAction>(), GameModuleProcessFlags::None);
            EXPECT_NE(VisibleLetters(RaradidReels(module.PlayerState()->Reels)), before);
            return;
        }
        auto submit = Make<WordSubmitAction>();
        submit->SelectedIndices = words.BestSolution;
        module.ProcessAction(submit, GameModuleProcessFlags::None);
        EXPECT_EQ(submit->Score(), words.BestSolutionScore);
    }

    RaradidGameModule module;
    RaradidBoostModule boostModule;
};

TEST(Tumbler, EqualSeedsGiveEqualGames) {
    auto clock = RegisterRules();
    TumblerGame games[2];
    for (auto& game : games) {
        game.ExpectVariedReels();
        EXPECT_TRUE(game.module.HasSolutions());

        for (int turn = 0; turn < 5; ++turn) game.PlayTurn();
        game.boostModule.ProcessAction(Make<RaradidUpgradeBoostAction>(), GameModuleProcessFlags::None);
        for (int turn = 5; turn < 9; ++turn) game.PlayTurn();
        game.boostModule.ProcessAction(Make<RaradidRespinBoostAction>(), GameModuleProcessFlags::None);
        for (int turn = 9; turn < 20; ++turn) game.PlayTurn();
        // Turns without a word pass too, so this makes sure that words were really played.
        EXPECT_GT(game.module.PlayerState()->TotalScore, 50);
    }
    EXPECT_TRUE(Equal(games[0].module.PlayerState(), games[1].module.PlayerState()));
}

// ---- Around a game ----

TEST(WordPuzzle, BoostsAndPhrasesAreCreatedByTheirType) {
    // Counted because the handler below accepts the exception for any type: without the count, a
    // factory that refuses all types would pass.
    int createdCount = 0;
    for (BoostType type : EnumValues<BoostType>()) {
        try {
            EXPECT_EQ(BoostActionFactory::FromBoostType(type)->BoostType(), type);
            ++createdCount;
        } catch (const InvalidArgument& e) {
            EXPECT_EQ(e.what(), Concat("No such boost available: ", EnumName(type)));
        }
    }
    EXPECT_EQ(createdCount, 14);

    EXPECT_THAT(PhrasesCollection::Default().ToFeedbackPhrases().At(PhraseType::DUPLICATE),
        ElementsAre("Duplicate Word"));
    // Names are compared with their case, so "invalid" doesn't match INVALID, and the lookup
    // throws even though the list of phrases is empty.
    EXPECT_THROW((PhrasesCollection{{{"invalid", {}}}}.ToFeedbackPhrases()), InvalidArgument);
}

TEST(WordPuzzle, StatisticsUseTheLettersOfTheLanguage) {
    // "ä" stands for the Spanish "ch" here. Its score of 99 differs from the expected 5, which
    // shows that the score is looked up by letter instead of taken from the tile. The second tile
    // has no Type, and must count as having no premium.
    auto word = FromJson<WordSubmissionResult>(
        R"({"Tiles": [{"Letter": "ä", "Score": 99, "Type": "TRIPLE_WORD"}, {"Letter": "e"}]})");
    auto letters = ToStatWord(*word, GameLocale::Spanish)->Letters;
    EXPECT_EQ(letters[0]->Letter, "ch");
    EXPECT_EQ(letters[0]->Score, 5);
    EXPECT_EQ(letters[0]->Modifier, TileModifier::TRIPLE_WORD);
    EXPECT_EQ(letters[1]->Modifier, TileModifier::NONE);
}

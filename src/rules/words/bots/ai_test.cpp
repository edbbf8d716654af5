#include <gmock/gmock.h>

#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/modes/set_up_rules.h"
#include "rules/words/bots/ai_behavior.h"
#include "rules/words/bots/ai_strategies.h"
#include "rules/words/bots/draw_probability.h"
#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"

using namespace Lexaro;

namespace {

// Provides the same short word list for all languages and types.
class FewWords : public IWordDictionaryFactory {
public:
    explicit FewWords(Ref<Dawg> words) : _words(std::move(words)) {}
    Ref<Dawg> GetDictionaryForLocale(const DawgFile&) override { return _words; }
    Bytes GenerateRawDictionary(const DawgFile&) override { return {}; }

private:
    Ref<Dawg> _words;
};

// Always returns the lowest number, and counts the draws.
class LowestRandom : public GeneralRandom {
public:
    double NextDouble() override {
        ++draws;
        return 0.001;
    }
    int Next(int min, int) override {
        ++draws;
        return min;
    }
    int draws = 0;
};

class Ai : public testing::Test {
protected:
    Ai() {
        situation.layout = Make<BoardLayout>(TestLayout());
        situation.layout->TileBagState = NewEnglishBag();
        situation.bag = DeepCopy(situation.layout->TileBagState);
        situation.board = Make<BoardState>(*situation.layout);
        // With these settings, no strategy rules out any move, and `random` takes the best one.
        phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 100;
        phase.ChasePlayer = phase.AttemptRackClear = phase.BlockRackEmpty = 0;
        SetUpRules("content/rules");
        UseWords({"cat"});
    }
    // Replaces the word list.
    void UseWords(std::initializer_list<std::string_view> words) {
        CommonServiceFactory::Register<IWordDictionaryFactory>(Make<FewWords>(EnglishWords(words)));
    }

    // Returns the word that the computer player lays on a board with "cat". Null if it lays none.
    Text ChooseWord(std::string_view rack, std::string_view playersRack) {
        if (situation.board->Tiles().empty()) {
            Lay(*situation.board, *situation.layout, "cat", 6, 7, /*isVertical=*/false);
        }
        AiTurn turn(*situation.layout, *situation.board, EnglishRack(rack), EnglishRack(playersRack), phase,
            /*scoreDelta=*/0);
        auto chosen = ChooseMove(turn, {}, random);
        return chosen ? turn.Moves[*chosen].word : Text();
    }

    AiSituation situation;
    AiPhaseData phase;
    LowestRandom random;
};

}

TEST(AiTunings, AnOpponentMayHaveNoPhases) {
    const auto file = std::filesystem::temp_directory_path() / Concat("tunings-", getpid(), ".json").c_str();
    std::ofstream(file) << R"({"ai-easy": {}})";
    EXPECT_NO_THROW(AiTunings{file});
    std::filesystem::remove(file);
}

TEST(AiPhases, DependOnTilesLeftOrTurns) {
    struct Case {
        TilesRemainingPhases phases;
        int turn, left;
        AiPhaseState expected;
    };
    using enum AiPhaseState;
    const Case cases[] = {
        {{}, 1, 86, Start},
        {{}, 5, 78, MidUpper},
        {{}, 9, 35, MidUpper},
        {{}, 9, 34, MidLower},
        {{}, 9, 9, PreEnd},
        {{}, 9, 0, End},
        {{.EndPhaseTurnsOverride = 20}, 20, 50, End},
        {{.StartPhaseTurnsOverride = 4}, 4, 40, Start},
        {{.StartPhaseTurnsOverride = 4}, 5, 86, MidUpper},
    };
    for (auto& [phases, turn, left, expected] : cases) {
        EXPECT_EQ(phases.PhaseAt(turn, /*allTiles=*/100, left), expected) << turn << " " << left;
    }

    TilesRemainingPhases overlapping{.EndPhase = 80, .EndPhaseTurnsOverride = 30};
    EXPECT_THROW(overlapping.PhaseAt(/*turnNumber=*/9, /*allTiles=*/100, /*tilesLeft=*/40), InvalidOperation);
}

TEST_F(Ai, PlaysItsOnlyMoveWithoutRandomNumbers) {
    UseWords({"cat", "cats"});
    EXPECT_EQ(ChooseWord("s", "s"), "cats");
    EXPECT_EQ(random.draws, 0);
    EXPECT_EQ(ChooseWord("x", "s"), nullptr);
}

// The player has only an "s", and could clear the rack with "cats". The computer player can lay "cats" itself
// to prevent this. "tax" has a higher score, but prevents nothing.
TEST_F(Ai, WeighsThePlayersReplies) {
    UseWords({"cat", "cats", "tax"});
    EXPECT_EQ(ChooseWord("axs", "s"), "tax");

    phase.BlockRackEmpty = 1;
    EXPECT_EQ(ChooseWord("axs", "s"), "cats");
    EXPECT_EQ(ChooseWord("axs", "q"), "tax");

    phase.BlockRackEmpty = 0;
    // Now the difference between the move's score and that of the best reply counts.
    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = -1;
    EXPECT_EQ(ChooseWord("axs", "s"), "cats");
    EXPECT_EQ(ChooseWord("axs", "q"), "tax");
}

// Until the bag is empty, nobody can know what the opponent has.
TEST_F(Ai, UsesThePlayersLettersOnlyWhenTheBagIsEmpty) {
    UseWords({"cat", "cats", "tax"});
    Lay(*situation.board, *situation.layout, "cat", 6, 7, /*isVertical=*/false);
    situation.rack = EnglishRack("axs");
    auto chooseAgainst = [&](std::string_view playersRack) {
        situation.opponentRack = EnglishRack(playersRack);
        return PlayAiTurn(situation, random).move.value();
    };
    for (int left = situation.bag->TilesLeft(); left > 0; left = situation.bag->TilesLeft()) {
        for (int strength = 0; strength <= int(BotDifficultyKey::GRANDMASTER); ++strength) {
            situation.botDifficultyKey = BotDifficultyKey(strength);
            EXPECT_EQ(chooseAgainst("s"), chooseAgainst("q")) << left << ' ' << strength;
        }
        situation.bag->TryPullLetter(random);
    }
    // The player could lay "cats". The grandmaster prevents it.
    EXPECT_EQ(chooseAgainst("s").word, "cats");
    EXPECT_EQ(chooseAgainst("q").word, "tax");
}

TEST_F(Ai, LeavesAGreatWordToThePlayer) {
    phase.GrantBingoProbability = 1;
    UseWords({"cat", "cats", "tax"});
    EXPECT_EQ(ChooseWord("axs", "s"), "tax");

    UseWords({"cat", "cats", "so"});
    // Each possible move would take the square that the player needs for "cats".
    EXPECT_EQ(ChooseWord("so", "s"), nullptr);
}

TEST_F(Ai, AimsAtAScore) {
    UseWords({"cat", "tax", "at", "ta"});

    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 0;
    phase.ScoreShift = 10;
    EXPECT_EQ(ChooseWord("ax", ""), "tax");
    phase.ScoreShift = -1;
    EXPECT_NE(ChooseWord("ax", ""), "tax");

    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 100;
    phase.UseHighScoreTiles = 1;
    EXPECT_EQ(ChooseWord("ax", ""), "tax");

    phase.UseHighScoreTiles = 0;
    phase.WordLengthProbability = 1;
    // Keeps the half of the moves that lays the fewest tiles.
    phase.WordLengthDimension = 0.5f;
    EXPECT_NE(ChooseWord("ax", ""), "tax");
}

TEST_F(Ai, ExchangesTilesToBalanceTheRack) {
    // Returns the letters that the computer player exchanges. Without any, it must pass.
    auto exchanged = [&](std::string_view rack) {
        situation.rack = EnglishRack(rack);
        BotTurn turn = PlayAiTurn(situation, random);
        std::string letters;
        for (auto& tile : turn.swappingTiles) letters += tile->Content.Letter.Str();
        EXPECT_EQ(turn.turnType, letters.empty() ? TurnActionType::Pass : TurnActionType::SwapLetters);
        return letters;
    };
    // There are enough vowels, so only the most valuable consonant goes.
    EXPECT_EQ(exchanged("aeioxqu"), "q");
    // There are only vowels.
    EXPECT_EQ(exchanged("aeiouae"), "");
    // There is no vowel. Of the unseen tiles, 65 % aren't vowels, so 65 % of the 7 tiles go.
    EXPECT_EQ(exchanged("bdfgxq ").size(), 5u);

    // With fewer than 7 tiles in the bag, exchanging isn't allowed.
    while (situation.bag->TilesLeft() > 6) situation.bag->TryPullLetter(random);
    EXPECT_EQ(exchanged("aeioxqu"), "");
}

TEST_F(Ai, LaysTheWordItChose) {
    situation.rack = EnglishRack("c tx");
    BotTurn turn = PlayAiTurn(situation, random);

    EXPECT_EQ(turn.turnType, TurnActionType::PlaceWord);
    ASSERT_EQ(turn.tileSubmissions.size(), 3u);
    EXPECT_EQ(turn.tileSubmissions[1]->Flags(), 0x81);  // the blank as an "a"
}

TEST_F(Ai, TheEducationLevelPlaysItsMedianMove) {
    UseWords({"at", "cat", "cats", "scat"});
    situation.rack = EnglishRack("scatxxx");
    situation.opponentRack = EnglishRack("xxxxxxx");
    situation.botDifficultyKey = BotDifficultyKey::EDUCATION_FIRST_AVAILABLE_MOVE;

    const auto turn = PlayAiTurn(situation, random);

    AiTurn all(*situation.layout, *situation.board, situation.rack, situation.opponentRack, phase,
        /*scoreDelta=*/0);
    ASSERT_TRUE(turn.move);
    EXPECT_EQ(turn.move->score, all.Moves[all.Moves.size() - 1 - all.Moves.size() / 2].score);
    EXPECT_EQ(random.draws, 0);
}

TEST_F(Ai, CountsTheUnseenTiles) {
    Lay(*situation.board, *situation.layout, "qa", 7, 7, /*isVertical=*/false);
    DrawProbability unseen(*situation.layout->TileBagState, *situation.board, EnglishRack("zzaaaaa"));
    EXPECT_EQ(unseen.Counts().Get("q"), 0);
    EXPECT_EQ(unseen.Counts().Get("z"), 0);  // the full bag has only one "z"
    EXPECT_EQ(unseen.Counts().Get("a"), 1);
    EXPECT_EQ(unseen.Total(), 100);
    EXPECT_FLOAT_EQ(unseen.ProbabilityOf("a"), 0.01f);
    EXPECT_FLOAT_EQ(unseen.VowelShare(), 0.29f);

    // Only one "a" is left to be removed.
    for (int i = 0; i < 9; ++i) unseen.RemoveLetter("a");
    EXPECT_EQ(unseen.Total(), 99);
}

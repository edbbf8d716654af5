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

// Word lists of a few words, the same for every kind.
class FewWords : public IWordDictionaryFactory {
public:
    explicit FewWords(Ref<Dawg> words) : _words(std::move(words)) {}
    Ref<Dawg> GetDictionaryForLocale(const DawgFile&) override { return _words; }
    Bytes GenerateRawDictionary(const DawgFile&) override { return {}; }

private:
    Ref<Dawg> _words;
};

// Always the lowest number, and a record of how many were asked for.
class Lowest : public GeneralRandom {
public:
    double NextDouble() override { return ++draws, 0.001; }
    int Next(int min, int) override { return ++draws, min; }
    int draws = 0;
};

class Ai : public testing::Test {
protected:
    Ai() {
        situation.layout = Make<BoardLayout>(TestLayout());
        situation.layout->TileBagState = Make<TileBagState>();
        situation.layout->TileBagState->Locale = "en-us";
        for (int letter : NewBag(GameLocale::English_US)) {
            situation.layout->TileBagState->ReturnLetter({GameLocale::English_US,
                letter < 0 ? " " : Dawg::IndexToLetter(letter, GameLocale::English_US)});
        }
        situation.bag = DeepCopy(situation.layout->TileBagState);
        situation.board = Make<BoardState>(*situation.layout);
        phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 100;
        phase.ChasePlayer = phase.AttemptRackClear = phase.BlockRackEmpty = 0;
        SetUpRules("content/rules");
        Words({"cat"});
    }
    void Words(std::initializer_list<std::string_view> words) {
        CommonServiceFactory::Register<IWordDictionaryFactory>(Make<FewWords>(EnglishWords(words)));
    }

    // The word that is laid by this tuning, on a board with "cat"; none for no word.
    Text Choose(std::string_view rack, std::string_view playersRack) {
        if (situation.board->Tiles().empty()) Lay(*situation.board, *situation.layout, "cat", 6, 7, false);
        AiTurn turn(
            *situation.layout, *situation.board, EnglishRack(rack), EnglishRack(playersRack), phase, 0);
        auto chosen = ChooseMove(turn, {}, random);
        return chosen ? turn.Moves[*chosen].word : Text();
    }

    AiSituation situation;
    AiPhaseData phase;
    Lowest random;
};

}

TEST(AiTunings, AnOpponentMayHaveNoPhases) {
    const auto file = std::filesystem::temp_directory_path() / Concat("tunings-", getpid(), ".json").c_str();
    std::ofstream(file) << R"({"ai-easy": {}})";
    EXPECT_NO_THROW(AiTunings{file});
    std::filesystem::remove(file);
}

TEST(AiPhases, BeginByTilesOrTurns) {
    struct Case {
        TilesRemainingPhases phases;
        int turn, left;
        AiPhaseState expected;
    };
    using enum AiPhaseState;
    for (auto& c : std::initializer_list<Case>{{{}, 1, 86, Start}, {{}, 5, 78, MidUpper},
             {{}, 9, 35, MidUpper}, {{}, 9, 34, MidLower}, {{}, 9, 9, PreEnd}, {{}, 9, 0, End},
             {{.EndPhaseTurnsOverride = 20}, 20, 50, End}, {{.StartPhaseTurnsOverride = 4}, 4, 40, Start},
             {{.StartPhaseTurnsOverride = 4}, 5, 86, MidUpper}}) {
        EXPECT_EQ(c.phases.Pick(c.turn, 100, c.left), c.expected) << c.turn << " " << c.left;
    }
    TilesRemainingPhases overlapping{.EndPhase = 80, .EndPhaseTurnsOverride = 30};
    EXPECT_THROW(overlapping.Pick(9, 100, 40), InvalidOperation);
}

TEST_F(Ai, PlaysItsOnlyMoveWithoutADraw) {
    Words({"cat", "cats"});
    EXPECT_EQ(Choose("s", "s"), "cats");
    EXPECT_EQ(random.draws, 0);
    EXPECT_EQ(Choose("x", "s"), nullptr);
}

// The player has an "s" alone, which "cats" would clear. "tax" is worth more, but leaves that open.
TEST_F(Ai, WeighsThePlayersReplies) {
    Words({"cat", "cats", "tax"});
    EXPECT_EQ(Choose("axs", "s"), "tax");
    phase.BlockRackEmpty = 1;
    EXPECT_EQ(Choose("axs", "s"), "cats");
    EXPECT_EQ(Choose("axs", "q"), "tax");

    phase.BlockRackEmpty = 0;
    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = -1;  // by what it gains over the best reply
    EXPECT_EQ(Choose("axs", "s"), "cats");
    EXPECT_EQ(Choose("axs", "q"), "tax");
}

TEST_F(Ai, LeavesAGreatWordToThePlayer) {
    phase.GrantBingoProbability = 1;
    Words({"cat", "cats", "tax"});
    EXPECT_EQ(Choose("axs", "s"), "tax");
    Words({"cat", "cats", "so"});
    EXPECT_EQ(Choose("so", "s"), nullptr);  // each of its moves would take that square
}

TEST_F(Ai, AimsAtAScore) {
    Words({"cat", "tax", "at", "ta"});
    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 0;
    phase.ScoreShift = 10;
    EXPECT_EQ(Choose("ax", ""), "tax");
    phase.ScoreShift = -1;
    EXPECT_NE(Choose("ax", ""), "tax");
    phase.ScoreBoundsLower = phase.ScoreBoundsUpper = 100;
    phase.UseHighScoreTiles = 1;
    EXPECT_EQ(Choose("ax", ""), "tax");
    phase.UseHighScoreTiles = 0;
    phase.WordLengthProbability = 1;
    phase.WordLengthDimension = 0.5f;  // of all moves the half that lays the fewest tiles
    EXPECT_NE(Choose("ax", ""), "tax");
}

TEST_F(Ai, ExchangesForBalance) {
    auto exchanged = [&](std::string_view rack) {
        situation.rack = EnglishRack(rack);
        BotTurn turn = PlayAiTurn(situation, random);
        std::string letters;
        for (auto& tile : turn.swappingTiles) letters += tile->Content.Letter.Str();
        EXPECT_EQ(turn.turnType, letters.empty() ? TurnActionType::Pass : TurnActionType::SwapLetters);
        return letters;
    };
    EXPECT_EQ(exchanged("aeioxqu"), "q");       // vowels enough: the dearest consonant
    EXPECT_EQ(exchanged("aeiouae"), "");        // nothing but vowels
    EXPECT_EQ(exchanged("bdfgxq ").size(), 5u);  // none: what vowels are not, 0.65 of 7
    while (situation.bag->TilesLeft() > 6) situation.bag->TryPullLetter(random);
    EXPECT_EQ(exchanged("aeioxqu"), "");
}

TEST_F(Ai, LaysTheWordItChose) {
    situation.rack = EnglishRack("c tx");
    BotTurn turn = PlayAiTurn(situation, random);
    EXPECT_EQ(turn.turnType, TurnActionType::PlaceWord);
    ASSERT_EQ(turn.tileSubmissions.size(), 3u);
    EXPECT_EQ(turn.tileSubmissions[1]->Flags(), 0x81);
}

TEST_F(Ai, AMiddlingOnePlaysTheMiddleOfItsMoves) {
    Words({"at", "cat", "cats", "scat"});
    situation.rack = EnglishRack("scatxxx");
    situation.opponentRack = EnglishRack("xxxxxxx");
    situation.botDifficultyKey = BotDifficultyKey::EDUCATION_FIRST_AVAILABLE_MOVE;
    const auto turn = PlayAiTurn(situation, random);
    AiTurn all(*situation.layout, *situation.board, situation.rack, situation.opponentRack, phase, 0);
    ASSERT_TRUE(turn.move);
    EXPECT_EQ(turn.move->score, all.Moves[all.Moves.size() - 1 - all.Moves.size() / 2].score);
    EXPECT_EQ(random.draws, 0);
}

TEST_F(Ai, KnowsWhatMayStillBeDrawn) {
    Lay(*situation.board, *situation.layout, "qa", 7, 7, false);
    DrawProbability unseen(*situation.layout->TileBagState, *situation.board, EnglishRack("zzaaaaa"));
    EXPECT_EQ(unseen.Counts().Get("q"), 0);
    EXPECT_EQ(unseen.Counts().Get("z"), 0);  // of which there was but one
    EXPECT_EQ(unseen.Counts().Get("a"), 1);
    EXPECT_EQ(unseen.Total(), 100);
    EXPECT_FLOAT_EQ(unseen.Of("a"), 0.01f);
    EXPECT_FLOAT_EQ(unseen.VowelShare(), 0.29f);
    for (int i = 0; i < 9; ++i) unseen.Remove("a");
    EXPECT_EQ(unseen.Total(), 99);
}

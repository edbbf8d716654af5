#include "rules/words/bots/minds.h"

#include <gtest/gtest.h>

#include "rules/modes/self_play/self_play.h"
#include "rules/modes/testing.h"

using namespace Lexaro;

TEST(Minds, AreCreatedByNameAndNumbers) {
    RegisterRules();
    for (auto* validName : {"person 0.9", "0.9", "common 0.3", "random", "even", "common even 18 6",
             "close -5 5", "elastic 0 4 5 11 20 0", "adaptive", "learner", "phased-grandmaster"}) {
        EXPECT_NO_THROW(MakeMind(validName)) << validName;
    }
    for (auto* invalidName : {"", "common", "genius", "person", "person good", "even much", "even 1 2 3",
             "elastic 4 0", "phased"}) {
        EXPECT_THROW(MakeMind(invalidName), InvalidArgument) << invalidName;
    }
}

// The highest strength beats the lowest by far. Strengths that are next to each other differ less than the
// luck in a few games. `selfplay strengths` plays enough of them.
TEST(Minds, AllStrengthsPlayAndTheHighestBeatsTheLowest) {
    RegisterRules();
    const std::vector<const char*> ladders[] = {
        {"phased-beginner", "phased-easy", "phased-medium", "phased-hard", "phased-master",
            "phased-grandmaster"},
        {"person -0.7", "person 0.3", "person 0.7", "person 0.93", "phased-master"},
    };
    for (auto& strengths : ladders) {
        int lead = 0;  // that of the strength which has played last
        for (size_t i = 1; i < strengths.size(); ++i) {
            lead = 0;
            const std::array opponents{MakeMind(strengths[0]), MakeMind(strengths[i])};
            for (int seed = 1; seed <= 3; ++seed) {
                const auto report = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents);
                ASSERT_EQ(report.error, "") << strengths[i];
                lead += report.game->Players[1]->Score - report.game->Players[0]->Score;
            }
        }
        EXPECT_GT(lead, 0) << strengths.back();
    }
}

// The number of a game is enough to repeat it, whatever the thread has played before.
TEST(Minds, PlayTheSameGameAgain) {
    RegisterRules();
    const std::array opponents{MakeMind("master"), MakeMind("0.5")};
    auto play = [&] { return SelfPlay::Play("classic", GameLocale::English_US, /*seed=*/7, opponents).game; };
    const auto first = play();
    EXPECT_EQ(first->Players[0]->Score, play()->Players[0]->Score);
}

// Opponents that adapt to the player keep the difference between the scores small.
TEST(Minds, AdaptiveOpponentsKeepGamesClose) {
    RegisterRules();
    const std::pair<const char*, const char*> cases[] = {
        {"common 0.2", "common elastic 0 4 5 11 20 0"},
        {"common 0.7", "common elastic 0 4 5 11 20 0"},
        {"common 0.7", "person 0.5"},
    };
    for (auto [player, opponent] : cases) {
        const std::array opponents{MakeMind(player), MakeMind(opponent)};
        int totalDifference = 0;  // the sum of the differences
        for (int seed = 1; seed <= 4; ++seed) {
            auto game = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents).game;
            totalDifference += std::abs(game->Players[0]->Score - game->Players[1]->Score);
        }
        EXPECT_LT(totalDifference / 4, 80) << opponent << " against " << player;
    }
}

// A weak opponent must not suddenly lay words with very high scores when it is behind.
TEST(Minds, WeakOpponentsStayWeakWhenBehind) {
    RegisterRules();
    const std::array opponents{MakeMind("phased-master"), MakeMind("person 0.1")};
    int words = 0;
    for (int seed = 1; seed <= 4; ++seed) {
        const auto report = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents);
        ASSERT_EQ(report.error, "");
        for (auto& action : GetParcelOrFail<GameRulesDataParcel>(report.game->Data)->Actions) {
            auto play = action.As<PlayTilesAction>();
            if (!play || play->UserId != report.game->Players[1]->UserId) continue;
            ++words;
            EXPECT_LT(play->Score(), 30) << "game " << seed;
        }
    }
    EXPECT_GT(words, 40);
}

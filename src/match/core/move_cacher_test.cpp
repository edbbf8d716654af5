#include "match/core/move_cacher.h"

#include <gtest/gtest.h>

#include "rules/modes/testing.h"
#include "rules/words/bots/bot_move_helper.h"

using namespace Lexaro;

namespace {

struct MoveCache : testing::Test {
    TestGame match;
    MoveCacher cacher;
    std::vector<size_t> answers;

    MoveCache() { match.Start(); }
    static MoveCacher::Tiles RackOf(std::vector<Text> letters) {
        return BotMoveHelper::CreateRack(GameLocale::English_US, letters);
    }
    bool Cache(const MoveCacher::Tiles& rack,
        Ref<Dawg> words = DictionaryManager::ForLocale(GameLocale::English_US)->Dawg()) {
        auto classic = GetParcel<ClassicLexaroDataParcel>(match.game->Data);
        return cacher.Cache(words, *classic->BoardLayout, *classic->BoardState, rack,
            [this](auto& moves) { answers.push_back(moves.size()); });
    }
    void Finish() {
        while (cacher.CacheState() == MoveCacheStates::CACHING) Frame::Step(0.01);
    }
};

}

TEST_F(MoveCache, ScansAgainOnlyAfterAChange) {
    auto rack = RackOf({"a", "t"});
    auto other = RackOf({"q", "z"});
    EXPECT_TRUE(Cache(rack));
    EXPECT_TRUE(Cache(other));  // gets the answer of the first scan, which is still running
    Finish();
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_GT(answers[0], 0u);
    EXPECT_EQ(answers[1], answers[0]);
    EXPECT_FALSE(Cache(rack));

    cacher.Clear();
    EXPECT_TRUE(Cache(rack));
    Finish();
    EXPECT_TRUE(Cache(other));
    Finish();
    EXPECT_EQ(answers.back(), 0u);

    // The board changes, but not the rack.
    EXPECT_FALSE(Cache(other));
    auto& layout = *match.Data().BoardLayout;
    layout.Extra = Make<BoardExtraFeatures>();
    layout.Extra->ChangingMultipliers.Set(112, BoardSquareMultiplier::TL);
    EXPECT_TRUE(Cache(other));
}

TEST_F(MoveCache, AFailedScanAnswersWithNoMoves) {
    Cache(RackOf({"a", "t"}), nullptr);
    Finish();
    EXPECT_EQ(answers, std::vector<size_t>{0});
    EXPECT_FALSE(cacher.Active());
}

/*
 * Checks when MoveCacher scans again and what it answers, with a started test game as the board.
 * Cache passes the game's current layout and state along with a rack, and its callback notes the
 * number of moves in moveCounts. A test has to call FinishScan before it reads the counts, because
 * the scan runs on another thread.
 */
#include "match/core/move_cacher.h"

#include <gtest/gtest.h>

#include "platform/foundation/testing.h"
#include "rules/modes/testing.h"
#include "rules/words/bots/bot_move_helper.h"

using namespace Lexaro;

namespace {

struct MoveCache : testing::Test {
    TestGame match;
    MoveCacher cacher;
    std::vector<size_t> moveCounts;

    MoveCache() { match.Start(); }
    static MoveCacher::Tiles RackOf(std::vector<Text> letters) {
        return BotMoveHelper::CreateRack(GameLocale::English_US, letters);
    }
    bool Cache(const MoveCacher::Tiles& rack,
        Ref<Dawg> words = DictionaryManager::ForLocale(GameLocale::English_US)->Dawg()) {
        auto classic = GetParcel<ClassicLexaroDataParcel>(match.game->Data);
        return cacher.Cache(words, *classic->BoardLayout, *classic->BoardState, rack,
            [this](auto& moves) { moveCounts.push_back(moves.size()); });
    }
    void FinishScan() {
        Testing::RunUntil([&] { return cacher.CacheState() != MoveCacheStates::CACHING; });
    }
};

}

TEST_F(MoveCache, ScansAgainOnlyAfterAChange) {
    auto rack = RackOf({"a", "t"});
    auto other = RackOf({"q", "z"});
    EXPECT_TRUE(Cache(rack));
    EXPECT_TRUE(Cache(other));  // gets the answer of the first scan, which is still running
    FinishScan();
    ASSERT_EQ(moveCounts.size(), 2u);
    EXPECT_GT(moveCounts[0], 0u);
    EXPECT_EQ(moveCounts[1], moveCounts[0]);
    EXPECT_FALSE(Cache(rack));

    // The last scan was for this same rack, so without Clear the next call would return false.
    cacher.Clear();
    EXPECT_TRUE(Cache(rack));
    FinishScan();
    EXPECT_TRUE(Cache(other));
    FinishScan();
    // Finding no moves is also a result that is kept: the same rack isn't scanned again below.
    EXPECT_EQ(moveCounts.back(), 0u);

    // The board changes, but not the rack.
    EXPECT_FALSE(Cache(other));
    auto& layout = *match.Data().BoardLayout;
    layout.Extra = Make<BoardExtraFeatures>();
    layout.Extra->ChangingMultipliers.Set(112, BoardSquareMultiplier::TL);
    EXPECT_TRUE(Cache(other));
}

TEST_F(MoveCache, AFailedScanAnswersWithNoMoves) {
    // Without a dictionary the scan fails, which still calls the callback once, with an empty
    // list.
    Cache(RackOf({"a", "t"}), nullptr);
    FinishScan();
    EXPECT_EQ(moveCounts, std::vector<size_t>{0});
    EXPECT_FALSE(cacher.Active());
}

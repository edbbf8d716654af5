/*
 * Plays two spins, a word spy and a word in one test game, and compares the JSON reported after
 * them. The steps share that game, so each expectation depends on the actions before it.
 */
#include "match/core/boost_analytics.h"

#include <gtest/gtest.h>

#include "rules/modes/testing.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"

using namespace Lexaro;

TEST(BoostUsageData, DescribesTheOfferAndItsResult) {
    auto wordMove = [](float score, std::vector<uint16_t> squares) {
        auto move = Make<WordMove>();
        move->Score = score;
        move->BoardIndexes = std::move(squares);
        return move;
    };
    auto wheel = Make<QuickWordV2DataParcel>();
    wheel->SortedWordMoves = {wordMove(11, {}), wordMove(18, {}), wordMove(24, {})};
    auto spy = Make<WordSpyDataParcel>();
    spy->HighScoringWordMoves = {wordMove(24, {112, 113, 114})};
    // "at" played at 7, 7 covers squares 112 and 113. That matches the ends of the first frame
    // here, while the highest one also starts at 112 but ends at 114.
    spy->WordMoves = {wordMove(4, {112, 113}), wordMove(2, {97, 112})};
    TestGame match;
    match.Start({11, 22}, {}, {wheel, spy});
    match.Player(0).Rack = {"a", "t"};
    // Plays a move, and returns what is reported about it.
    auto playAndDescribe = [&](Ref<ActionBase> action) {
        // The action has to be processed first, because the report looks for it in the game's
        // list.
        EXPECT_TRUE(match.manager->ProcessAction(TestGame::By(11, action)));
        return BoostUsageData(*match.game, action);
    };

    // This report is ignored. The spin only moves the wheel on, so that the next one reaches 18.
    playAndDescribe(Make<QuickWordV2Action>());
    EXPECT_EQ(playAndDescribe(Make<QuickWordV2Action>()),
        R"({"offer":{"score_list":[11,18,24],"score":18,"try_count":2}})");
    EXPECT_EQ(playAndDescribe(Make<WordSpyAction>()), R"({"offer":{"highest_score":1,"regular_score":2}})");
    // The word itself has a result for each use of a booster before it.
    EXPECT_EQ(playAndDescribe(match.Word("at", 7, 7)),
        R"({"boost_type":"WordSpyBoost","result":"regular_score"}{"boost_type":"QuickWordBoostV2","score":18}{"boost_type":"QuickWordBoostV2","score":18})");
}

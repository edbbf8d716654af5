/*
 * Checks the index names of a booster's use for three game modes, joined with slashes.
 */
#include "match/core/api/boost_used_event.h"

#include "base/strings.h"

namespace Lexaro {

TEST(BoostUsedEvent, IsIndexedByGameModeAndBooster) {
    auto indicesOf = [](Lexaro::GameMode mode) {
        return Join(BoostUsedEvent(Lexaro::GameType::LEXARO, mode, "Radar").GetEventIndices(), "/");
    };
    EXPECT_EQ(indicesOf(Lexaro::GameMode::CLASSIC), "boost_used/lexaro/classic/radar");
    EXPECT_EQ(indicesOf(Lexaro::GameMode::DUEL), "boost_used/duels/radar");
    // This mode's family is empty, but still takes its place in the list.
    EXPECT_EQ(indicesOf(Lexaro::GameMode::TOURNAMENT), "boost_used//lexaro/radar");
}

}

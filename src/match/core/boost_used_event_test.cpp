#include "match/core/api/boost_used_event.h"

#include "base/strings.h"

namespace Lexaro {

TEST(BoostUsedEvent, IsCountedUnderItsIndices) {
    auto boost = [](GameMode mode) { return Join(BoostUsedEvent(GameType::LEXARO, mode, "Radar").GetEventIndices(), "/"); };
    EXPECT_EQ(boost(GameMode::CLASSIC), "boost_used/lexaro/classic/radar");
    EXPECT_EQ(boost(GameMode::DUEL), "boost_used/duels/radar");
    EXPECT_EQ(boost(GameMode::TOURNAMENT), "boost_used//lexaro/radar");
}

}

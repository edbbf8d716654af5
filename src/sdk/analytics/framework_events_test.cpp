#include "sdk/analytics/api/framework_events.h"

#include "base/strings.h"

using namespace Lexaro;

TEST(FrameworkEvents, AreCountedUnderTheirIndices) {
    auto boost = [](GameMode mode) { return Join(BoostUsedEvent(GameType::LEXARO, mode, "Radar").GetEventIndices(), "/"); };
    EXPECT_EQ(boost(GameMode::CLASSIC), "boost_used/lexaro/classic/radar");
    EXPECT_EQ(boost(GameMode::DUEL), "boost_used/duels/radar");
    EXPECT_EQ(boost(GameMode::TOURNAMENT), "boost_used//lexaro/radar");
    EXPECT_EQ(TurnScoreEvent(GameType::LEXARO, GameMode::MODERN, CELEBRATION_STATES::TIER_THREE).GetAnalyticsEventName(), "turn_score_lexaro_modern_fourty");

    ScreenInteractionEvent tap;
    EXPECT_EQ(tap.GetEventIndices().size(), 3);
    tap.ButtonName = "play";
    EXPECT_EQ(tap.GetEventIndices().back(), "play");
}

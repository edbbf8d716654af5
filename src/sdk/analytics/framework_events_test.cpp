/*
 * Checks a name that is composed from enumeration members, and the indices with and without a
 * button.
 */
#include "sdk/analytics/api/framework_events.h"

#include "base/strings.h"

using namespace Lexaro;

TEST(FrameworkEvents, HaveTheExpectedNamesAndIndices) {
    EXPECT_EQ(TurnScoreEvent(GameType::LEXARO, Lexaro::GameMode::MODERN, CELEBRATION_STATES::TIER_THREE)
                  .GetAnalyticsEventName(),
        "turn_score_lexaro_modern_fourty");

    ScreenInteractionEvent tap;
    // No field is set yet, but the three fixed indices are there.
    EXPECT_EQ(tap.GetEventIndices().size(), 3);
    tap.ButtonName = "play";
    EXPECT_EQ(tap.GetEventIndices().back(), "play");
}

#include "rules/modes/self_play/self_play.h"

#include "base/files.h"
#include "base/json.h"
#include "platform/foundation/testing.h"
#include "rules/modes/coach.h"
#include "rules/modes/testing.h"

using namespace Lexaro;

// These opponents take all random numbers from the game's seed, so every run is the same.
static SelfPlay::Report Play(std::string_view mode, int seed, GameLocale locale = GameLocale::English_US) {
    const std::array opponents{MakeMind("phased-easy"), MakeMind("phased-hard")};
    return SelfPlay::Play(mode, locale, seed, opponents);
}

struct SelfPlayed : testing::TestWithParam<std::string_view> {};

TEST_P(SelfPlayed, ClientAndServerAgreeOnEveryGame) {
    RegisterRules();
    Testing::HeardLog refusals;
    EXPECT_EQ(Play(GetParam(), 1).error, "");
    EXPECT_EQ(Play(GetParam(), 2, GameLocale::Spanish).error, "");  // Spanish has letters of two characters
}

INSTANTIATE_TEST_SUITE_P(Modes, SelfPlayed, testing::ValuesIn(SelfPlay::Modes()));

#include "server/checks/unlikely_edits.h"

#include <gmock/gmock.h>

#include "base/json.h"

using namespace Lexaro;

TEST(UnlikelyEdits, AreNumbersThatBecomeManyTimesLargerOrSmaller) {
    const char* before =
        R"({"Goal": 12, "Chance": 60, "Levels": [{"Id": "a", "Turns": 5}, {"Id": "b", "Turns": 50}]})";
    const struct {
        const char* now;
        std::vector<std::string> messages;
    } cases[] = {
        {before, {}},
        {R"({"Goal": 120, "Chance": 0.6})",
            {"Goal: this was 12 and is now 120", "Chance: this was 60 and is now 0.6"}},
        {R"({"Goal": 24, "Chance": 0})", {}},  // easily meant
        {R"({"Levels": [{"Id": "b", "Turns": 50}, {"Id": "a", "Turns": 5}]})", {}},  // only moved
        {R"({"Levels": [{"Id": "new", "Turns": 1}, {"Id": "a", "Turns": 500}]})",
            {"Levels[1].Turns: this was 5 and is now 500"}},
    };
    for (auto& [now, messages] : cases) {
        SCOPED_TRACE(now);
        EXPECT_EQ(Server::FindUnlikelyEdits(ParseJson(before), ParseJson(now)), messages);
    }
}

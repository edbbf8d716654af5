/*
 * Runs small lists of rules through FirstMatchingRule with the tag "rule_static" and compares the
 * whole description that comes back, so its format is tested along with the choice of the rule.
 */
#include "sdk/ads/player_shield.h"

#include <gtest/gtest.h>

#include "sdk/config/dynamic_config.h"

using namespace Harbix;

TEST(PlayerShield, TheFirstMatchingRuleBlocksAdverts) {
    using Rule = std::tuple<const char*, const char*, const char*>;  // tag, id, value
    struct Case {
        std::vector<Rule> rules;
        // The id and the predicate of the rule that is found. The id is empty if there is none.
        const char *triggered, *predicate;
    };
    // In the second case a is false, so b is found and c is never reached. In the third a has the
    // wrong tag, and the empty predicate of b holds. In the last, a isn't JSON, b has no predicate
    // and that of c is a number, so no rule is found.
    const Case cases[] = {
        {{}, "", ""},
        {{{"rule_static", "a", R"({"predicate": "1 > 2"})"},
             {"rule_static", "b", R"({"predicate": "2 > 1"})"}, {"rule_static", "c", R"({"predicate": ""})"}},
            "b", "2 > 1"},
        {{{"rule_dynamic", "a", R"({"predicate": ""})"}, {"rule_static", "b", R"({"predicate": ""})"}}, "b",
            ""},
        {{{"rule_static", "a", "no rule"}, {"rule_static", "b", "{}"},
             {"rule_static", "c", R"({"predicate": 7})"}},
            "", ""},
    };
    for (auto& [rules, triggered, predicate] : cases) {
        Corvane::ConfigType::Properties properties;
        for (auto& [tag, id, value] : rules) {
            auto& property = *properties.emplace_back(Make<Corvane::ConfigProperty>());
            property.id = id;
            property.value = value;
            // The second tag shows that a rule is found even if the requested tag is only one of
            // several.
            property.tags = {tag, "any"};
            property.version = 2;
        }
        Text expected = "";
        if (*triggered) {
            expected = Concat(R"(Player Shield - {"id":")", triggered, R"(","version":"2","predicate":")",
                predicate, "\"}");
        }
        EXPECT_EQ(PlayerShield::FirstMatchingRule(Corvane::ConfigType(properties), "rule_static"), expected);
    }
}

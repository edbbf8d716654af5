/*
 * Runs a table of predicates against a fixed "Event" namespace and checks both the result and the
 * error log. The log is needed because Eval() returns false for an unmet condition as well as for
 * a failed one.
 */
#include "sdk/predicates/predicates.h"

#include "platform/foundation/api/error_reporter.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/testing.h"

using namespace Corvane;

TEST(Predicates, AreEvaluatedAsInEarlierVersions) {
    // Failed evaluations are reported through this service, so it must exist before the first of
    // them.
    CommonServiceFactory::Register<IErrorReporterApi, NoErrorReports>();
    Predicates predicates;
    predicates.AddNamespace("Event", [](const Text& key) {
        if (key == "levelup.level") return Value(12);
        if (key == "tier") return Value("gold");
        return Value();
    });
    enum Answer { No, Yes, Fails };
    // Some answers follow from how the text is split. TRUEANDFALSE gives three tokens and is a
    // valid AND. In "1e3 = 1", the characters e3 fit no token and are dropped, which leaves 1 = 1.
    // In NOT(TRUE), the dropped part is "NOT(", so TRUE remains. Equal operators group from the
    // left: 1 = 1 = TRUE means (1 = 1) = TRUE.
    const std::pair<const char*, Answer> cases[] = {
        {"", Yes},
        {"  \n", Yes},
        {"TRUE", Yes},
        {"false", No},
        {"5", Fails},
        {"\"TRUE\"", Fails},
        {"Event:unknown", Fails},
        // Precedence
        {"TRUE OR TRUE AND FALSE", No},
        {"TRUE OR (TRUE AND FALSE)", Yes},
        {"1=1 AND 2=2 OR FALSE", Yes},
        {"1 = 1 = TRUE", Yes},
        {"TRUEANDFALSE", No},
        // Numbers
        {"Event:levelup.level>=12 AND Event:levelup.level<12.5", Yes},
        {"-0.25 > -5", Yes},
        {"1 = 1.0", Yes},
        {"1 = \"1\"", No},
        {"\"2\" > 1", No},
        // Unknown attributes
        {"User:level > 5", No},
        {"User:level = User:xp", Yes},
        {"User:level != 3", Yes},
        {"User:level =", Yes},
        {"= 5", Fails},
        {"!= 5", Fails},
        // Lists
        {"Event:tier IN [\"gold\",\"silver\"]", Yes},
        {"Event:tier IN [ \"silver\" , \"bronze\" ]", No},
        {"(\"a\" IN [\"a\"]) AND 1 IN [1,2]", Yes},
        {"2.5 IN [2.5]", Yes},
        {"TRUE IN [True]", No},
        {"Event:unknown IN [\"\"]", No},
        {"[1] = [1]", No},
        {"Event:tier IN \"gold\"", Fails},
        {"\"gold\" IN [\"gold\",\"s\"]", Yes},
        {"\"x\" IN User:list", No},
        // An unknown namespace is an error only if it is evaluated.
        {"FALSE AND Foo:x = 1", No},
        {"TRUE AND Foo:x = 1", Fails},
        {"TRUE OR Foo:x", Yes},
        // Superfluous and missing parts
        {"TRUE && FALSE", Yes},
        {"NOT(TRUE)", Yes},
        {"(TRUE", Yes},
        {"TRUE)", Yes},
        {"\"abc", Fails},
        {"1e3 = 1", Yes},
    };
    for (auto& [text, answer] : cases) {
        // A new log for each case, so that errors of earlier cases aren't counted.
        Kindrel::Testing::HeardLog log;
        EXPECT_EQ(predicates.Eval(text), answer == Yes) << text;
        // The comparison serves as a number: exactly one error if the case fails, otherwise none.
        // Warnings about superfluous parts don't count.
        EXPECT_EQ(log.Messages(Kindrel::LogLevel::Error).size(), answer == Fails) << text;
    }

    Kindrel::Testing::HeardLog log;
    // Neither namespace exists. The message names Bar because IN evaluates its right side first.
    EXPECT_FALSE(predicates.Eval("Foo:x IN Bar:y"));
    EXPECT_EQ(log.Messages(Kindrel::LogLevel::Error).at(0),
        "[CORVANE-SDK] Error while eval predicate: Foo:x IN Bar:y with error: Invalid namespace processor :Bar");
    EXPECT_TRUE(predicates.Eval("Device:OSName = \"android\" AND Device:AppVersion != User:version"));

    // Predicates that are nested too deeply or too long are false, and don't crash the program.
    EXPECT_FALSE(predicates.Eval(std::string(101, '(')));
    // The parser gives up at the operator after the thousandth. Without that limit, the tree would
    // be 200,000 levels deep, and the recursion of the evaluation could exhaust the stack. The 101
    // parentheses above exceed the limit of 100 in the same way.
    std::string endless = "TRUE";
    for (int i = 0; i < 200'000; ++i) endless += " AND TRUE";
    EXPECT_FALSE(predicates.Eval(endless));
}

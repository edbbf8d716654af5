/*
 * Tests the two bases for state binders through YesNo and Looks, which write each call into a
 * string. A test loads a screen, lets a first frame start the binder, changes the observables of
 * the view model and compares the whole string. That checks the number and the order of the calls
 * as well as their values. Screens with states or options that do not fit must fail while they
 * load.
 */
#include "framework/binders/state_binder_base.h"

#include "framework/binders/testing.h"

using namespace Harbix;

namespace {

struct YesNo : StateBinderBase {
    std::string calls;
    // This assigns and does not append, so a call of OnBind before OnStart would be lost from the
    // string and the test would fail.
    void OnStart() override { calls = "start"; }
    void OnBind(bool state) override { calls += state ? " yes" : " no"; }
};

struct Look {
    Color color;
    int size = 0;
    static void Describe(PartFields& f) {
        // exposedProperties has to use the names given here, not those of the members.
        f.Field("Color", &Look::color);
        f.Field("Size", &Look::size);
    }
};
struct Looks : MultipleStatesBinderBase<Look> {
    std::string calls;
    void Bind(int i) override {
        calls += Concat(' ', i, Exposes("Size") ? Concat(':', _properties[size_t(i)].size) : "");
    }
    void UnBind() override { calls += " none"; }
};

struct StateBinders : BinderTest {
    StateBinders() { REGISTER_PARTS(YesNo, Looks); }
};

}

TEST_F(StateBinders, EveryFieldTypeIsConvertedToAFlag) {
    struct Case {
        const char *field, *rest, *expectedCalls;
    };
    const Case cases[] = {
        {"_flag", "", "start yes no"},
        {"_flag", R"(, "_activeState": 1)", "start no yes"},
        {"_flag", R"(, "inverseState": true)", "start no yes"},
        {"_number", R"(, "_activeState": 3)", "start no yes no"},
        {"_weather", R"(, "_activeState": 3)", "start no yes no"},
        {"_event", "", "start yes yes"},
        {"_weather", R"(, "_activeState": "RAIN")", "start no yes no"},
        {"_event", R"(, "inverseState": true)", "start no no"},
    };
    // All observables change in each case, but only the bound one may leave a trace. For _number
    // with the active state 3, the start value gives "no", the first 3 "yes", the second 3
    // nothing, and 4 "no". An event has no value, so it adds a call for each of its two raises.
    for (auto& [field, rest, expectedCalls] : cases) {
        Show(Concat(R"("YesNo": {"_dataSource": "@)", field, "\"", rest, "}"));
        // Loading alone does not start the binder; the first frame does.
        EXPECT_EQ(Part<YesNo>().calls, "");
        App::Step(0);

        vm->_flag.Set(true);
        for (int number : {3, 3, 4}) vm->_number.Set(number);
        for (auto weather : {Weather::RAIN, Weather::SNOW}) vm->_weather.Set(weather);
        vm->_event.Raise();
        screen->SetActive(false);  // the binder still listens
        vm->_event.Raise();

        EXPECT_EQ(Part<YesNo>().calls, expectedCalls) << field << rest;
    }
}

TEST_F(StateBinders, AValueSelectsAnOption) {
    struct Case {
        const char* rest;
        const char* expectedCalls;  // after the numbers 5, 7, 9 and 4
    };
    const Case cases[] = {
        {R"("_states": [5, 7, 9], "_skips": [false, true, false])", " none 0 0 2 none"},
        {R"("_states": [5, 7, 9], "_skips": [true], "_hasDefault": true)", " 2 0 1 2 2"},
        {R"("_states": [5, 5], "exposedProperties": ["Size"])", " none 0:1 none none none"},
        {R"("_hasDefault": true)", ""},
    };
    // The first entry of each result comes from the start value, before any number is set. In the
    // second case it matches no state, so the default chooses the last option, 2. Then 5 gives 0
    // although it is skipped, because no option comes before it. In the third case both states are
    // 5, and the first one wins.
    for (auto& [rest, expectedCalls] : cases) {
        Show(Concat(R"("Looks": {
            "_dataSource": "@_number", "_properties": [{"Size": 1}, {"Size": 2}, {"Color": "gold"}], )",
            rest, "}"));
        App::Step(0);

        for (int number : {5, 7, 9, 4}) vm->_number.Set(number);

        EXPECT_EQ(Part<Looks>().calls, expectedCalls) << rest;
    }
}

TEST_F(StateBinders, AScreenThatNamesAnUnknownStateIsRefused) {
    const char* const binders[] = {
        R"("YesNo": {"_dataSource": "@_weather", "_activeState": )",
        R"("ActiveGreaterOrEqualStateBinder": {"_dataSource": "@_weather", "_activeState": )",
        R"("TabBinder": {"_isEnabled": "@_weather", "_state": )",
    };
    for (auto* binder : binders) {
        EXPECT_NO_THROW(Show(Concat(binder, "\"RAIN\"}"))) << binder;
        // The unknown name is found while the screen loads, so no frame is needed.
        EXPECT_THROW(Show(Concat(binder, "\"HAIL\"}")), FormatError) << binder;
    }
}

TEST_F(StateBinders, ATemplateNamesTheStatesOfASourceThatTheScreenLinks) {
    auto show = [&](const char* source) {
        Show(Concat(R"("templates": {"Icon": {
                "name": "Icon", "Looks": {"_states": ["RAIN", "SNOW"], "_properties": [{}, {}]}}},
            "children": [{"template": "Icon"},
                {"template": "Icon", "name": "Linked", "Looks": {"_dataSource": ")",
            source, "\"}}]"));
    };

    show("@_weather");
    App::Step(0);
    vm->_weather.Set(Weather::SNOW);

    // The start value matches neither state, and SNOW is the second one. The node without a source
    // is never bound and records nothing.
    EXPECT_EQ(Part<Looks>("Linked").calls, " none 1");
    EXPECT_EQ(Part<Looks>("Icon").calls, "");
    // The names of the states mean nothing to a number, so linking this source has to fail.
    EXPECT_THROW(show("@_number"), FormatError);
}

TEST_F(StateBinders, MismatchedOptionsAreFormatErrors) {
    auto messageFor = [&](const char* rest) -> std::string {
        try {
            Show(Concat(R"("Looks": {"_dataSource": "@_number", "_properties": [{}], )", rest, "}"));
        } catch (const FormatError& e) {
            return e.what();
        }
        // An empty text means that the screen was accepted, and then the checks below fail.
        return "";
    };
    EXPECT_THAT(
        messageFor(R"("_states": [1, 2])"), testing::HasSubstr("_properties has 1 options for 2 states"));
    // There are no states here, so the number of options passes and the check reaches the name,
    // which Look does not have.
    EXPECT_THAT(
        messageFor(R"("exposedProperties": ["Colour"])"), testing::HasSubstr("no option has a \"Colour\""));
}

// A node that is created in a tick is bound in the same frame, so the player never sees it without its state.
TEST_F(StateBinders, ANewNodeIsBoundInItsFirstFrame) {
    struct Maker : Component {
        Ref<Template> rowTemplate;
        Node* row = nullptr;
        void OnTick() override {
            // The row is created once, in the middle of the frame. Its flag is false, which equals
            // the default active state 0, so the same frame must already give "yes".
            if (!row) row = &rowTemplate->Instantiate();
        }
    };
    auto& maker = Node::New("maker").Add<Maker>();
    maker.rowTemplate = Template::Parse(
        R"({"name": "Row", "AnyVM": {}, "YesNo": {"_dataSource": {"vm": ":AnyVM", "field": "_flag"}}})");

    App::Step(0);
    EXPECT_EQ(maker.row->Get<YesNo>()->calls, "start yes");
}

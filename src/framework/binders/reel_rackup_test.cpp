#include "engine/label.h"
#include "framework/binders/tween_testing.h"

using namespace Harbix;

namespace {

struct Reels : TweenTest {
    // Shows a counter of four digits. R0 is the last one: its component is of this type, has the fields in
    // `counter`, and drives the others.
    void ShowReels(std::string_view type, std::string_view counter, std::string_view binder) {
        auto slots = R"("children": [{"name": "A", "Label": {}}, {"name": "B", "Label": {}}])";
        std::string reels;
        for (int i = 1; i < 4; ++i) {
            reels += Concat(R"({"name": "R)", i,
                R"(", "ReelPreciseRackup": {"_lowerSlot": "A", "_upperSlot": "B"}, )", slots, "}, ");
        }
        Show(Concat(R"("children": [)", reels, R"({"name": "R0", ")", type, R"(": {
            "_lowerSlot": "A", "_upperSlot": "B", "_leftReels": ["../R1", "../R2", "../R3"],
            "_reelTimeMultiplier": 1, )",
            counter, "}, ", binder, ", ", slots, "}]"));
        App::Step(0);
    }
    // Returns the digits, each with a tilde behind it while it is rolling.
    std::string Shown() {
        std::string digits;
        for (int i = 3; i >= 0; --i) {
            auto& slot = Part<Label>(Concat("R", i, "/A"));
            digits += Concat(*slot.text, slot.Rect()->anchorMin->y < 0 ? "~" : "");
        }
        return digits;
    }
    void Pass(double seconds) {
        for (int i = 0; i < seconds * 8; ++i) App::Step(0.125);
    }
};

const char* rackUp = R"("ReelRackupBinder": {
    "_countToRackup": "@_number", "_onComplete": "@_done", "_rackupType": "FROM_CURRENT"})";

}

TEST_F(Reels, TheTensDigitRollsOnlyAfterANine) {
    ShowReels("ReelPreciseRackupMaster", R"("_isTimeBased": false)", rackUp);
    vm->done = 0;

    vm->_number.Set(10);
    Pass(8.5);
    EXPECT_EQ(Shown(), "0008~");
    Pass(1);
    EXPECT_EQ(Shown(), "000~9~");

    vm->_number.Set(12);
    Pass(5);
    EXPECT_EQ(Shown(), "0012");
    EXPECT_EQ(vm->done, 1);
}

TEST_F(Reels, SecondsRollFromFiftyNineToTheNextMinute) {
    ShowReels("ReelPreciseRackupMaster", R"("_lowerBlock": "SECONDS", "_higherBlock": "MINUTES")",
        R"("ReelRackupSetValueBinder": {"_initialValue": "@_text", "_inputType": "SECONDS"},
        "ReelRackupBinder": {
            "_countToRackup": "@_number", "_inputType": "SECONDS", "_rackupType": "FROM_CURRENT"})");

    vm->_text.Set("119");
    vm->_text.Set("soon");
    EXPECT_EQ(Shown(), "0159");

    vm->_number.Set(121);
    Pass(0.5);
    EXPECT_EQ(Shown(), "01~5~9~");
    Pass(1.5);
    EXPECT_EQ(Shown(), "0201");
}

TEST_F(Reels, ASteppedCounterFinishesItsStepBeforeReversing) {
    ShowReels("ReelRackupMaster", R"("_isTimeBased": false)", rackUp);
    vm->_number.Set(9);

    Pass(3.5);
    vm->_number.Set(2);
    Pass(0.5);
    EXPECT_EQ(Shown(), "0004");
    Pass(4);
    EXPECT_EQ(Shown(), "0002");
}

TEST_F(TweenTest, ARevealCanReverseAndReportsEachArrivalOnce) {
    Show(R"("RevealBinder": {
            "_dataSource": "@_number", "_states": [1, 2], "_target": "Sheet", "_done": "@_done"},
        "children": [{"name": "Sheet"}])");
    Frames(2);
    EXPECT_EQ(Read("Sheet.active"), "False");

    vm->done = 0;
    vm->_number.Set(1);
    Frames(2);
    EXPECT_EQ(Read("Sheet.active"), "True");
    vm->_number.Set(0);
    Frames(30);
    EXPECT_EQ(Read("Sheet.active"), "False");
    EXPECT_EQ(vm->done, 1);

    vm->_number.Set(3);  // the sheet is out already
    Frames(30);
    EXPECT_EQ(vm->done, 2);
}

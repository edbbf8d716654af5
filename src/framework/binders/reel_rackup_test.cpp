/*
 * Checks rolling counters and a reveal on real screens. Each test builds a screen from JSON text,
 * sets values in the view model, lets frames pass and compares what is shown. The counters run at
 * one step a second, so the waiting times can be read as distances, and waits that end on half a
 * second catch digits in the middle of a roll.
 */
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
    std::string ShownDigits() {
        std::string digits;
        // R3 is the highest place, so counting down gives the digits in reading order.
        for (int i = 3; i >= 0; --i) {
            auto& slot = Part<Label>(Concat("R", i, "/A"));
            // ShowDigits puts the bottom of the lower slot at minus the progress, so it is below 0
            // just while the digit is moving out.
            digits += Concat(*slot.text, slot.Rect()->anchorMin->y < 0 ? "~" : "");
        }
        return digits;
    }
    void Wait(double seconds) {
        // An eighth of a second is exact in binary, so the steps add up without rounding errors.
        for (int i = 0; i < seconds * 8; ++i) App::Step(0.125);
    }
};

const char* RackUp = R"("ReelRackupBinder": {
    "_countToRackup": "@_number", "_onComplete": "@_done", "_rackupType": "FROM_CURRENT"})";

}

TEST_F(Reels, TheTensDigitRollsOnlyAfterANine) {
    ShowReels("ReelPreciseRackupMaster", R"("_isTimeBased": false)", RackUp);
    // Leaves out whatever was reported while the screen was being shown.
    vm->doneCount = 0;

    vm->_number.Set(10);
    Wait(8.5);
    EXPECT_EQ(ShownDigits(), "0008~");
    Wait(1);
    // At 9.5 the next number is 10, so both the last digit and the tens change.
    EXPECT_EQ(ShownDigits(), "000~9~");

    // Arrives while the count to 10 is still running. It extends that count, which is why only one
    // completion is expected.
    vm->_number.Set(12);
    Wait(5);
    EXPECT_EQ(ShownDigits(), "0012");
    EXPECT_EQ(vm->doneCount, 1);
}

TEST_F(Reels, SecondsRollFromFiftyNineToTheNextMinute) {
    ShowReels("ReelPreciseRackupMaster", R"("_lowerBlock": "SECONDS", "_higherBlock": "MINUTES")",
        R"("ReelRackupSetValueBinder": {"_initialValue": "@_text", "_inputType": "SECONDS"},
        "ReelRackupBinder": {
            "_countToRackup": "@_number", "_inputType": "SECONDS", "_rackupType": "FROM_CURRENT"})");

    vm->_text.Set("119");
    vm->_text.Set("soon");
    // 119 seconds are 1 minute and 59 seconds. The text that isn't a number leaves the counter as
    // it was.
    EXPECT_EQ(ShownDigits(), "0159");

    vm->_number.Set(121);
    Wait(0.5);
    // Halfway from 119 to 120 seconds, 0159 turns into 0200: three digits roll together, and the
    // first stays 0.
    EXPECT_EQ(ShownDigits(), "01~5~9~");
    Wait(1.5);
    EXPECT_EQ(ShownDigits(), "0201");
}

TEST_F(Reels, ASteppedCounterFinishesItsStepBeforeReversing) {
    ShowReels("ReelRackupMaster", R"("_isTimeBased": false)", RackUp);
    vm->_number.Set(9);

    Wait(3.5);
    // The counter is between 3 and 4 and already beyond the new target. It first completes the
    // step to 4, then goes down to 2; a ReelPreciseRackupMaster would jump to 2 at once.
    vm->_number.Set(2);
    Wait(0.5);
    EXPECT_EQ(ShownDigits(), "0004");
    Wait(4);
    EXPECT_EQ(ShownDigits(), "0002");
}

TEST_F(TweenTest, ARevealCanReverseAndReportsEachArrivalOnce) {
    Show(R"("RevealBinder": {
            "_dataSource": "@_number", "_states": [1, 2], "_target": "Sheet", "_done": "@_done"},
        "children": [{"name": "Sheet"}])");
    RunFrames(2);
    EXPECT_EQ(ReadField("Sheet.active"), "False");

    vm->doneCount = 0;
    vm->_number.Set(1);
    RunFrames(2);
    EXPECT_EQ(ReadField("Sheet.active"), "True");
    // Reverses the reveal after two frames, before it has arrived. Only the arrival at the hidden
    // end is counted.
    vm->_number.Set(0);
    RunFrames(30);
    EXPECT_EQ(ReadField("Sheet.active"), "False");
    EXPECT_EQ(vm->doneCount, 1);

    // Neither 0 nor 3 is among the states, but the new value is reported all the same.
    vm->_number.Set(3);  // the sheet is out already
    RunFrames(30);
    EXPECT_EQ(vm->doneCount, 2);

    vm->_number.Set(1);
    RunFrames(30);
    screen->SetActive(false);
    // Changes while the screen is inactive. No frame runs before the check, so the sheet has to be
    // hidden as soon as the screen is active again, without an animation.
    vm->_number.Set(0);
    screen->SetActive(true);
    EXPECT_EQ(ReadField("Sheet.active"), "False");
}

/*
 * Plays tests of a few steps against three rows of the same name on a hidden display. The fixture
 * builds the rows and counts their clicks; Play runs the steps to their end, frame by frame, and
 * hands back the outcome. One test checks addresses and clicks, the other what happens when steps
 * fail.
 */
#include "tools/harness/harness.h"

#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/pointer.h"
#include "engine/scene.h"

using namespace Lexaro::Harness;
using namespace Engine;

namespace {

struct Counter : Component, IPointerClick {
    int clicks = 0;
    void OnPointerClick(PointerEvent&) override { ++clicks; }
};

struct RecordedTests : testing::Test {
    Node* canvas;
    std::vector<Counter*> rows;
    Routines routines;

    RecordedTests() {
        Display::OpenHidden(366, 650);
        canvas = &Node::New("Canvas");
        canvas->Add<Canvas>();
        // The rows are 100 high and 200 apart, so none covers another.
        for (float y : {200, 0, -200}) {
            auto& row = Node::New("Row", canvas);
            row.Rect()->SetSize({400, 100});
            row.Rect()->anchoredPosition = Vec2{0, y};
            row.Add<Image>();
            rows.push_back(&row.Add<Counter>());
        }
        App::Step(0.1);
    }
    ~RecordedTests() override { App::End(); }

    static Ref<Step> Make_(StepType type, const char* target, const char* data = nullptr) {
        auto step = Make<Step>();
        step->Type = type;
        step->Target = target;
        step->Data = data;
        // Short, so that a step which is meant to fail doesn't use up the frames that Play allows.
        step->Timeout = 1;
        return step;
    }
    Outcome Play(std::vector<Ref<Step>> steps) {
        auto test = Make<Lexaro::Harness::Test>();
        test->Name = "rows";
        test->Steps = std::move(steps);
        auto outcome = std::make_shared<Outcome>();
        auto running = routines.Start(Lexaro::Harness::Run(test, outcome));
        // 300 frames of a sixtieth are five seconds, enough for several steps to time out one
        // after the other. The bound keeps a test that never ends from hanging here.
        for (int i = 0; i < 300 && running.Running(); ++i) App::Step(1 / 60.0);
        EXPECT_FALSE(running.Running());
        return *outcome;
    }
};

}

TEST_F(RecordedTests, TapWhatTheyName) {
    EXPECT_EQ(AddressOf(*rows[2]->node), "Canvas/Row[2]");
    EXPECT_EQ(FindNode("Row[1]"), rows[1]->node);
    // "Row" without a number is the first row, so the clicks come to one, two and none.
    EXPECT_EQ(Play({Make_(StepType::Click, "Row[1]"), Make_(StepType::Click, "Row[1]"), Make_(StepType::Click, "Row")}).failure, "");
    EXPECT_EQ(rows[0]->clicks, 1);
    EXPECT_EQ(rows[1]->clicks, 2);
}

TEST_F(RecordedTests, SayWhereTheyStopped) {
    auto optional = Make_(StepType::Click, "Nowhere");
    optional->IsRequired = false;
    optional->SkipOnFailure = 1;
    // The first step fails but is optional and takes the click after it along, which makes two
    // skipped. The third is required and fails because the row stays, so the last click never
    // comes and the first row counts none.
    const auto outcome = Play({optional, Make_(StepType::Click, "Row"), Make_(StepType::AwaitInactive, "Row[1]"), Make_(StepType::Click, "Row")});
    EXPECT_EQ(outcome.failure, "Step 3 of rows, AwaitInactive Row[1]: it is still there");
    EXPECT_EQ(outcome.skipped, 2);
    EXPECT_EQ(rows[0]->clicks, 0);
}

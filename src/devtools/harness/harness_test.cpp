/*
 * Checks recording and playback against three clickable rows on a hidden display. The fixture sets
 * up the canvas anew for each test and shuts the app down afterwards. Play runs a list of steps
 * through RunTest by advancing the app frame by frame, and returns the outcome for comparison with
 * the clicks that the rows have counted. The editor and the recorder are driven by the simulated
 * hand instead.
 */
#include "devtools/harness/results.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/input_field.h"
#include "engine/label.h"
#include "engine/pointer.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/mvvm/main.h"
#include "all_features.h"
#include "devtools/harness/overlay.h"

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
        // The rows are 100 high and 200 apart, so they don't overlap and a press on the middle of
        // one reaches that row alone.
        for (float y : {200, 0, -200}) {
            auto& row = Node::New("Row", canvas);
            row.Rect()->SetSize({400, 100});
            row.Rect()->anchoredPosition = Vec2{0, y};
            row.Add<Image>();
            rows.push_back(&row.Add<Counter>());
        }
        App::Step(0.1);
    }
    ~RecordedTests() override { App::ShutDown(); }

    static Ref<Step> NewStep(StepType type, const char* target, const char* data = nullptr) {
        auto step = Make<Step>();
        step->Type = type;
        step->Target = target;
        step->Data = data;
        // Shorter than the default of 30 seconds, as several tests wait for a step to fail.
        step->Timeout = 1;
        return step;
    }
    Outcome Play(std::vector<Ref<Step>> steps) {
        auto test = Make<Lexaro::Harness::Test>();
        test->Name = "rows";
        test->Steps = std::move(steps);
        auto outcome = std::make_shared<Outcome>();
        auto running = routines.Start(Lexaro::Harness::RunTest(test, outcome));
        // At most 300 frames, or five seconds of app time, so a run that doesn't end fails the
        // check below instead of blocking.
        for (int i = 0; i < 300 && running.IsRunning(); ++i) App::Step(1 / 60.0);
        EXPECT_FALSE(running.IsRunning());
        return *outcome;
    }
};

}

TEST_F(RecordedTests, TapTheNamedNodes) {
    EXPECT_EQ(AddressOf(*rows[2]->node), "Canvas/Row[2]");
    EXPECT_EQ(FindNode("Row[1]"), rows[1]->node);
    const auto outcome = Play({NewStep(StepType::Click, "Row[1]"), NewStep(StepType::Click, "Row[1]"),
        NewStep(StepType::Click, "Row")});
    EXPECT_EQ(outcome.failure, "");
    EXPECT_EQ(rows[0]->clicks, 1);
    EXPECT_EQ(rows[1]->clicks, 2);
}

TEST_F(RecordedTests, ReportTheStepThatFailed) {
    auto optional = NewStep(StepType::Click, "Nowhere");
    optional->IsRequired = false;
    optional->SkipOnFailure = 1;
    // The optional first step fails and takes the second with it, which makes two skipped steps
    // and leaves the first row without a click. The third fails because Row[1] stays active, and
    // ends the test before the fourth.
    const auto outcome = Play({optional, NewStep(StepType::Click, "Row"),
        NewStep(StepType::AwaitInactive, "Row[1]"), NewStep(StepType::Click, "Row")});
    EXPECT_EQ(outcome.failure, "Step 3 of rows, AwaitInactive Row[1]: it is still there");
    EXPECT_EQ(outcome.skippedSteps, 2);
    EXPECT_EQ(rows[0]->clicks, 0);

    std::filesystem::create_directories(FileOf("misspelt").parent_path());
    ASSERT_TRUE(WriteFile(FileOf("misspelt"), AsBytes(R"({"Stepps": []})")));
    const auto misspelt = Play({NewStep(StepType::RunTest, "", "misspelt")});
    EXPECT_NE(misspelt.failure.find("Stepps"), std::string::npos);
}

TEST_F(RecordedTests, AreSavedToTheFileThatWasOpened) {
    RegisterAllFeatures();
    Assets::Load<Template>("debug/HarnessCanvas")->Instantiate().SurviveSceneChanges();
    for (auto* name : {"first", "copy"}) {
        // Both files bear the name "first" inside, so the last check holds only if the name comes
        // from the file's path.
        ASSERT_TRUE(WriteFile(FileOf(name), AsBytes(R"({"Name": "first", "Steps": [{}]})")));
    }

    EditTest("copy");
    App::Step(Hand::FrameSeconds);
    Hand::Tap("Steps/Delete");
    Hand::Tap("Steps/Save");
    EXPECT_EQ(LoadTest("first")->Steps.size(), 1u);
    EXPECT_EQ(LoadTest("copy")->Steps.size(), 0u);
    EXPECT_EQ(LoadTest("copy")->Name, "copy");
}

TEST_F(RecordedTests, LeaveOutInputToTheDeveloperTools) {
    struct EachFrame : Component {
        // The recorder looks at input when OnUpdate is raised, which this component does in each
        // frame of the test.
        void OnTick() override { Harbix::Main::OnUpdate().RaiseGuarded("A frame"); }
    };
    canvas->Add<EachFrame>();
    rows[2]->node->name = "Last";
    const Recorder recorder;

    for (auto* name : {"ConsoleCanvas", "HarnessCanvas"}) {
        auto& tool = Node::New(name);
        tool.Add<Canvas>().sortingLayer = SortingLayer::Lasting;
        // The canvas must be in the lasting scene, as that is where the recorder looks for the
        // tools by name.
        tool.SurviveSceneChanges();
        auto& command = Node::New("Command", &tool);
        command.Rect()->SetSize({400, 100});
        command.Add<Image>();
        command.Add<InputField>().label = &Node::New("Text", &command).Add<Label>();
        Hand::Tap("Command");
        Hand::Type("harness-save rows");
        // Shows that the text has arrived; otherwise an empty recording would prove nothing.
        EXPECT_EQ(*command.Get<InputField>()->text, "harness-save rows");
        tool.DestroyNow();
    }

    Hand::Tap("Last");
    ASSERT_EQ(recorder.RecordedTest->Steps.size(), 1u);
    EXPECT_EQ(recorder.RecordedTest->Steps[0]->Target, "Canvas/Last");
    EXPECT_EQ(std::pair(recorder.RecordedTest->Width, recorder.RecordedTest->Height), std::pair(366, 650));
}

TEST_F(RecordedTests, FindNodesByTagTextOrPosition) {
    rows[1]->node->tag = "start";
    auto& label = Node::New("Text", rows[2]->node);
    label.Add<Label>().text = "Play";
    // Numbers in brackets count from 1, so "(3)" is Row[2]; 4 is beyond the three rows and 0 is
    // below the first.
    const std::pair<const char*, Node*> addresses[] = {
        {"#start", rows[1]->node},
        {"\"Play\"", &label},
        {"Canvas/(3)", rows[2]->node},
        {"Canvas/(3)/Text", &label},
        {"Canvas/(4)", nullptr},
        {"Canvas/(0)", nullptr},
    };
    for (auto& [address, node] : addresses) EXPECT_EQ(FindNode(address), node) << address;
}

TEST_F(RecordedTests, SummariseTheirResults) {
    // Created before the runs, since it counts the tests whose end it hears of.
    const Results results;
    std::string touched;
    const auto before = BeforeTouch().Connect([&](Node& node) { touched += AddressOf(node) + " "; });
    auto nothingToDo = NewStep(StepType::AwaitActive, "Nowhere");
    // The missing node ends the test as passed, so the click after it isn't tried and the drop is
    // the one touch.
    nothingToDo->SucceedOnFailure = true;
    const auto outcome =
        Play({NewStep(StepType::Drop, "Row", "Row[2]"), nothingToDo, NewStep(StepType::Click, "Nowhere")});
    EXPECT_EQ(outcome.failure, "");
    EXPECT_EQ(touched, "Canvas/Row ");
    EXPECT_NE(Play({NewStep(StepType::Click, "Nowhere")}).failure, "");
    EXPECT_EQ(
        results.Summary(), "rows 1/2 (50 %) passed\n\tStep 1 of rows, Click Nowhere: it is not there\n");

    // Behind the pixels that mark its place, the code shows the time in hundredths of a second.
    const auto code = TimeCode::Colors(12.34);
    uint32_t hundredths = 0;
    for (size_t bit = 0; bit < TimeCode::BitPixels; ++bit) {
        // The lowest bit comes first, and some blue marks a set one: 1234 = 1024 + 128 + 64 + 16 +
        // 2 sets bits 1, 4, 6, 7 and 10.
        if (code[TimeCode::MarkPixels + bit].b) hundredths |= uint32_t(1) << bit;
    }
    EXPECT_EQ(hundredths, 1234u);
}

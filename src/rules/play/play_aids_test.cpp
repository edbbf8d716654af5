// Tests the power meter, which rates a play, and the values of the letters that stay on a rack.
#include <gmock/gmock.h>

#include "platform/foundation/api/parallel_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/power_meter.h"
#include "rules/words/testing.h"

using namespace Lexaro;
using testing::ElementsAre;

namespace {

// Each row: for how many possible moves it applies, up to which share of their score range, and the level.
Ref<WordPowerMeterDataParcel> Levels(std::vector<std::tuple<int, float, int>> rows) {
    auto levels = Make<WordPowerMeterDataParcel>();
    for (auto [count, percent, value] : rows) {
        auto row = levels->Data.emplace_back(Make<WordPowerMeterData>());
        row->Count = count;
        row->Percent = percent;
        row->Value = value;
    }
    return levels;
}

// A reading as one number: its level, or one of these if there is none.
constexpr int InvalidWordReading = -PowerMeter::Reading::InvalidWord;
constexpr int NoMovesReading = -PowerMeter::Reading::NoAvailableMoves;
int ToNumber(const PowerMeter::Reading& reading) {
    return reading.kind == PowerMeter::Reading::Level ? reading.level : -int(reading.kind);
}

}

TEST(PowerMeter, RatesAScoreAgainstAllPossibleScores) {
    auto levels = Levels({{3, 1, 3}, {3, 0.25, 1}, {3, 0.5, 2}, {1, 1, 9}});
    struct {
        std::vector<float> scores;
        int score;
        int level;
    } cases[] = {
        {{4, 10, 24}, 4, 1},
        {{4, 10, 24}, 12, 2},
        {{4, 10, 24}, 24, 3},
        {{4, 5, 6, 24}, 24, 3},
        {{4, 10, 24}, 30, InvalidWordReading},
        {{4, 10}, 4, InvalidWordReading},
        {{7}, 7, 9},
        {{7, 7, 7}, 7, 3},  // each of these moves is the best one
        {{}, 7, NoMovesReading},
    };
    for (auto& [scores, score, level] : cases) {
        EXPECT_EQ(ToNumber(ReadPowerMeter(scores, score, *levels)), level);
    }
}

TEST(PowerMeter, AnswersWhenTheSearchIsDone) {
    // Runs a task only when the test says so.
    struct ManualWorker : IParallelService {
        std::vector<Ref<IParallelTask>> tasks;
        void QueueWork(Ref<IParallelTask> task) override { tasks.push_back(task); }
        void RunTask(size_t i) {
            tasks[i]->Work();
            tasks[i]->Complete();
        }
    };
    auto worker = Make<ManualWorker>();
    CommonServiceFactory::Register<IParallelService>(worker);
    auto layout = Make<BoardLayout>(TestLayout());
    BoardState board(*layout);
    PowerMeter meter(EnglishWords({"cat", "at"}), layout);
    std::vector<int> answers;
    auto analyze = [&](int score) {
        meter.AnalyzeWhenReady(score, Levels({{1, 0.9, 4}, {1, 1, 5}}),
            [&](PowerMeter::Reading reading) { answers.push_back(ToNumber(reading)); });
    };

    meter.PrepareCache(board, EnglishRack("xx"));
    analyze(4);  // dropped, because the rack changes
    meter.PrepareCache(board, EnglishRack("cat"));
    analyze(1000);  // replaced by the next question
    analyze(10);

    worker->RunTask(0);
    EXPECT_TRUE(answers.empty());

    worker->RunTask(1);
    analyze(1000);  // answered at once

    Lay(board, *layout, "AT", /*x=*/6, /*y=*/7, /*isVertical=*/false);
    meter.PrepareCache(board, EnglishRack("at"));
    worker->RunTask(2);
    analyze(3);  // the best score, because the blanks on the board are worth nothing

    EXPECT_THAT(answers, ElementsAre(5, InvalidWordReading, 5));
}

TEST(RackLeaves, KeepOneValueForEachLeave) {
    CalculatedRackLeaves leaves;
    leaves.AddLeaves({"e", "e", "a"}, {{{"e"}, 3}, {{"a", "e"}, -12}, {{"e", "a"}, 7}, {{"e", "e"}, 255}});
    // Seven bits for the slots of the rack, one for the sign, and eight for the value.
    EXPECT_THAT(leaves.Data, ElementsAre(0x8103, 0xA00C, 0xC1FF));
    EXPECT_EQ(leaves.GetLeaveValue(std::vector<Text>{"e", "a"}), -12);
    EXPECT_EQ(leaves.GetLeaveValue(std::vector<Text>{"e", "e"}), 255);
    EXPECT_EQ(leaves.GetLeaveValue({}), 0);
    EXPECT_THROW(leaves.GetLeaveValue(std::vector<Text>{"a"}), InvalidArgument);
    EXPECT_THROW(leaves.GetLeaveValue(std::vector<Text>{"x"}), InvalidArgument);
    EXPECT_THROW(leaves.AddLeaves({"a"}, {{{"a"}, 256}}), InvalidArgument);

    auto allLeaves = CalculatedRackLeaves::GetAllPossibleLeaves(std::vector<Text>{"a", "b", "c"});
    EXPECT_EQ(allLeaves.size(), 7u);
    EXPECT_THAT(allLeaves[0], ElementsAre("a", "b", "c"));
    EXPECT_EQ(allLeaves[1].size(), 2u);
}

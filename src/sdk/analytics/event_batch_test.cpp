#include <gtest/gtest.h>

#include "base/encoding.h"
#include "base/main_thread.h"
#include "base/message_pack.h"
#include "platform/foundation/testing.h"
#include "sdk/analytics/event_recorder.h"

using namespace Corvane;

namespace {

// An event about the user interface.
Event NewUiEvent(int index, const char* screen) {
    return {1'700'000'000'000, EventPriority::High, EventType::Game, "sys.ui", 0,
        {{"index", index}, {"screen", screen}}};
}

// An EventRecorder with a store of its own.
struct Recording : testing::Test {
    // Tests may run in several working copies at the same time, so each process has its own folder.
    std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / Concat("event-batches", getpid());
    Ref<BatchStore> store;
    Ref<BackgroundWork> worker = Make<BackgroundWork>();
    int reportedBatches = 0;  // how often the recorder has reported a full batch
    std::unique_ptr<EventRecorder> recorder;

    Recording() {
        std::filesystem::remove_all(folder);
        store = Make<BatchStore>(MountPoint(folder), 300);
        recorder = std::make_unique<EventRecorder>(
            store, worker, "install", /*buildType=*/0, [this] { ++reportedBatches; });
    }
    void Add(Value::Map parameters) {
        recorder->AddEvent(EventType::Game, "e", EventPriority::High, std::move(parameters));
    }

    // Stores the pending events. Then removes all batches from the store, the oldest first, and returns
    // "player: number of events" for each.
    std::vector<std::string> ConsumeBatches() {
        bool done = false;
        recorder->Flush();
        worker->ScheduleBackgroundWork([] {}, [&] { done = true; });
        while (!done) MainThread::RunPostedWork();
        std::vector<std::string> batches;
        while (auto id = store->OldestId()) {
            lastBatch = FromMessagePack(store->Get(*id)).As<Value::List>();
            batches.push_back(Concat(
                lastBatch[Source]["tenant"].ToText(), ": ", lastBatch[Events].As<Value::List>().size()));
            store->Delete(*id);
        }
        return batches;
    }
    Value::List lastBatch;  // the content of the last batch that ConsumeBatches() has removed
    enum { Number = 2, Events = 4, Source = 6 };  // the places of elements in this list
    using Batches = std::vector<std::string>;
};

}

TEST(EventBatch, RepeatedEventsContainOnlyTheDifferences) {
    EventBatch batch{
        .Session = "S",
        .Sequence = 0,
        .BuildType = 1,
        .Events = {NewUiEvent(1, "lobby"), {.Time = 1, .Name = "other", .Parameters = {{"index", 1}}},
            NewUiEvent(2, "lobby"), NewUiEvent(3, "game")},
        .Tenant = nullptr,
        .Install = "I",
    };
    // With another order of the parameters, an event is no repetition.
    batch.Events[3].Parameters = {{"screen", "game"}, {"index", 3}};

    batch.ReduceParamsOnDuplicateEvents();

    EXPECT_TRUE(batch.Events[2].Name.Null());
    EXPECT_EQ(batch.Events[2].DupeIndex, 0);
    EXPECT_EQ(batch.Events[2].Parameters, (Value::Map{{"index", 2}}));
    EXPECT_EQ(batch.Events[3].Name, "sys.ui");

    batch.Events = {{int64_t(1) << 40, EventPriority::High, EventType::Game, "sys.ui", 0, {}}};
    EXPECT_EQ(HexLower(batch.Serialize()),
        "97c0a15300019196cf00000100000000000200a67379732e75690080a6636c69656e7482a674656e616e74c0a7696e7374616c6ca149");

    auto sent = FromMessagePack(EventBatch::WithToken(batch.Serialize(), "token")).As<Value::List>();
    EXPECT_EQ(sent[0], Value("token"));
    EXPECT_EQ(sent.size(), 7u);
    EXPECT_TRUE(EventBatch::WithToken("nonsense", "token").empty());
}

TEST_F(Recording, ThirtyEventsMakeABatchAndAFlushTakesTheRest) {
    for (int i = 0; i < 65; ++i) Add({{"i", i}});
    EXPECT_EQ(ConsumeBatches(), (Batches{": 30", ": 30", ": 5"}));
    EXPECT_EQ(lastBatch[Number], Value(int8_t(2)));  // the batches are numbered from 0
    EXPECT_EQ(reportedBatches, 2);

    recorder->SetTenant("A");
    Add({});
    recorder->SetTenant("B");
    Add({});
    EXPECT_EQ(ConsumeBatches(), (Batches{"A: 1", "B: 1"}));
}

TEST_F(Recording, AFlushWaitsForAFullBatchThatIsBeingStored) {
    worker->ScheduleBackgroundWork([] { std::this_thread::sleep_for(std::chrono::milliseconds(50)); });
    for (int i = 0; i < 30; ++i) Add({});
    std::optional<bool> isStored;
    recorder->Flush([&] { isStored = store->OldestId().has_value(); });
    while (!isStored) MainThread::RunPostedWork();
    EXPECT_TRUE(*isStored);
}

TEST_F(Recording, ValuesAreConvertedForSending) {
    Add({{"Level", 3}, {"level", 1}, {"When", DateTime::FromUnixSeconds(2.5)},
        {"kind", Kindrel::LogLevel::Warn}, {"none", nullptr},
        {"time_override", int64_t(132'223'104'000'000'000)}});
    EXPECT_THROW(Add({{"list", Value::List{1}}}), InvalidArgument);
    EXPECT_EQ(ConsumeBatches(), Batches{": 1"});
    auto event = lastBatch[Events].As<Value::List>()[0].As<Value::List>();
    const auto& time = event[0];
    const auto& parameters = event[5];
    EXPECT_EQ(time.To<int64_t>(), 1'577'836'800'000);  // the beginning of 2020
    EXPECT_EQ(parameters,
        Value(
            Value::Map{{"level", int8_t(3)}, {"when", uint16_t(2500)}, {"kind", "Warn"}, {"none", nullptr}}));
}

TEST_F(Recording, LargeBatchesAreSplitAndHugeEventsDropped) {
    Kindrel::Testing::HeardLog log;
    for (int i = 0; i < 8; ++i) Add({{"data", Bytes(30'000, uint8_t(i))}});
    Add({{"data", Bytes(200'000)}});  // too large for any batch
    Add({});

    size_t events = 0;
    // Each batch has fewer than ten events here, so the last character is their number.
    for (auto& batch : ConsumeBatches()) events += size_t(batch.back() - '0');
    EXPECT_EQ(events, 9u);
    EXPECT_EQ(log.Messages(Kindrel::LogLevel::Error).size(), 1u);
}

TEST_F(Recording, NothingIsStoredWithoutConsent) {
    for (int i = 0; i < 30; ++i) Add({});
    Add({});

    store->SetOpen(false);
    EXPECT_EQ(ConsumeBatches(), Batches{});
    EXPECT_TRUE(MountPoint(folder).GetFiles().empty());

    store->SetOpen(true);
    Add({});
    recorder->Flush();
    EXPECT_EQ(ConsumeBatches(), Batches{": 1"});
}

// Tests of parts that the SDK offers, and that the game doesn't use.
#include <gtest/gtest.h>

#include "platform/foundation/testing.h"
#include "spare/mount_point_files.h"
#include "spare/native_report.h"
#include "spare/player_data.h"
#include "spare/retry_engine.h"
#include "spare/usage_events.h"

using namespace Corvane;

TEST(PlayerData, OnlyValidChangesAreReported) {
    Kindrel::Testing::HeardLog log;
    std::string reportedLocales;
    GameLocaleProvider locale;
    auto localeConnection =
        locale.OnGameLocaleChanged.Connect([&](const Text& text) { reportedLocales += text.Str() + " "; });
    // Only the first and the last text have the accepted form. The hyphen, the three-letter
    // language, the trailing space and the empty text each cost one logged error.
    for (auto text : {"en_US", "en-US", "eng_US", "en_US ", "", "pt_BR"}) locale.GameLocaleChanged(text);
    EXPECT_EQ(reportedLocales, "en_US pt_BR ");
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 4u);

    UserDataProvider user;
    EXPECT_FALSE(user.ExistsUserEmail());
    user.UserDataChanged({"ann", "ann@example.org", "Ann", ""});
    EXPECT_TRUE(user.ExistsUserEmail());

    TelephonyStatusProvider network;
    int changes = 0;
    auto networkConnection = network.OnTelephonyStatusChanged.Connect([&](const Text&) { ++changes; });
    // The repeated "wifi" is no change and the empty text is no valid status, which leaves "wifi"
    // and "none".
    for (auto status : {"wifi", "wifi", "", "none"}) network.TelephonyStatusChanged(status);
    EXPECT_EQ(changes, 2);
}

TEST(NativeReport, IsMadeOnce) {
    auto& facts = NativeReport::GetInfoDictionary(/*escapeUrl=*/true);
    EXPECT_EQ(facts.Count(), 17);
    // Compares addresses, not contents: the second call must return the same object although its
    // argument differs.
    EXPECT_EQ(&NativeReport::GetInfoDictionary(/*escapeUrl=*/false), &facts);
    const auto text = NativeReport::GetNativeInfoString();
    EXPECT_EQ(std::ranges::count(text, '\n'), 11);
}

TEST(MountPointFiles, CanBeCopiedMovedAndMeasured) {
    // The process id keeps test runs that happen at the same time out of each other's directories.
    const auto root =
        std::filesystem::temp_directory_path() / ("mount-point-files-" + std::to_string(getpid()));
    const MountPoint files(root);
    CreateDirectory(files, "old/deep");
    AppendAllText(files, "old/a.txt", "one");
    AppendAllText(files, "old/a.txt", "two");
    Copy(files, "old/a.txt", "b.txt");
    EXPECT_THROW(Copy(files, "old/a.txt", "b.txt"), IoError);
    Copy(files, "old/a.txt", "b.txt", /*overwrite=*/true);
    MoveDirectory(files, "old", "new");
    EXPECT_EQ(files.ReadAllText("new/a.txt"), "onetwo");
    // Only the top level is listed: "new/deep" moved along with its parent but doesn't appear.
    EXPECT_EQ(GetDirectories(files), std::vector<Text>{"new"});
    // "onetwo" has 6 bytes and exists twice, as new/a.txt and as b.txt.
    EXPECT_EQ(UsedStorage(files), 12);
    std::filesystem::remove_all(root);

    LegacyMountPoints legacy;
    legacy.AddLegacyPathForPersistentStorageIdentifier("events", "./");
    // The first path registered for an identifier wins, so this call must change nothing.
    // Otherwise the path of "events" would end in "elsewhere" below.
    legacy.AddLegacyPathForPersistentStorageIdentifier("events", "elsewhere");
    auto path = [&](const Text& identifier) {
        return legacy.GetMountPoint(identifier).ConvertRelativeMountPointPathToFullPath("");
    };
    // "events" maps to the base directory itself, while an identifier without a registered path
    // gets a directory of its own inside that base. The parent of the second is therefore the
    // first.
    EXPECT_EQ(path("events").filename(), path("others").parent_path().filename());
    EXPECT_THROW(legacy.AddLegacyPathForPersistentStorageIdentifier("x", "/etc"), IoError);
}

TEST(RetryEngine, RetriesOnlyTheGivenKindOfError) {
    // The base delay is zero so that the test doesn't sleep between attempts.
    const RetryPolicy twice{.maxRetries = 2, .baseDelay = {}};
    int tries = 0;
    auto throwRetryable = [&] {
        ++tries;
        throw IoError();
    };
    EXPECT_THROW(Retry<IoError>(twice, throwRetryable), IoError);
    // Two retries follow the first attempt. After the third failure ShouldRetry(2) refuses, and
    // Retry rethrows the IoError.
    EXPECT_EQ(tries, 3);

    tries = 0;
    auto throwOther = [&] {
        ++tries;
        throw InvalidCast();
    };
    EXPECT_THROW(Retry<IoError>(twice, throwOther), InvalidCast);
    // The cast of InvalidCast to IoError yields null, so the exception is rethrown before the
    // policy is even asked.
    EXPECT_EQ(tries, 1);

    tries = 0;
    Retry<IoError>(twice, [&] {
        ++tries;
        if (tries < 3) throw IoError();
    });
    // The third attempt is the last one allowed. As it succeeds, the two earlier errors never
    // reach the caller.
    EXPECT_EQ(tries, 3);
}

// Stands for an attempt that fails a frame later. `result` may be written after the suspension
// because it lives in the frame of RetryRoutine, which waits for this routine. The callback copies
// the pointer `outcome`, so it doesn't depend on this routine's parameters when it is called
// later.
static Routine FailToConnect(RetryResult* result, int* tries, std::string* outcome) {
    co_await NextFrame();
    ++*tries;
    result->routineResult = RetryResult::Kind::ERROR_RETRAYABLE;
    result->onFailure = [outcome] { *outcome = "given up"; };
}

TEST(RetryEngine, WaitsBetweenTheAttemptsOfARoutine) {
    Routines routines;
    int tries = 0;
    std::string outcome;
    routines.Start(RetryRoutine({.backOff = RetryPolicy::BackOff::Linear, .maxRetries = 1},
        [&](RetryResult& result) { return FailToConnect(&result, &tries, &outcome); }));
    Frame::Step(0.1);
    Frame::Step(0.5);
    EXPECT_EQ(tries, 1);
    // The first failure still has a retry left, so RetryRoutine drops that attempt's result
    // without calling its `onFailure`.
    EXPECT_EQ(outcome, "");

    // Two more seconds cover the delay and the second attempt. With `maxRetries` = 1 that attempt
    // is the last, so its `onFailure` runs.
    for (int i = 0; i < 4; ++i) Frame::Step(0.5);
    EXPECT_EQ(tries, 2);
    EXPECT_EQ(outcome, "given up");
}

TEST(FunnelTracking, CountsOnlyEventsOfItsOwnFlow) {
    struct Purchase : IFunnel {
        int steps = 0;
        Text FlowName() const override { return "purchase"; }
        void IncrementFunnelOrder() override { ++steps; }
    } purchase;
    FunnelTrackingService funnel(purchase);
    AnalyticsEventApi api;
    // Only the two events whose flow equals FlowName count. The one with an empty flow and the one
    // of another flow are passed over.
    for (auto* flow : {"purchase", "", "tutorial", "purchase"}) api.TrackUI({.FlowName = flow});
    EXPECT_EQ(purchase.steps, 2);
}

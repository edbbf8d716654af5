/*
 * Counts how tests end and measures the frame rate while they run. The constructor loads the
 * samples of earlier runs and connects two handlers: one adds samples in memory before touches,
 * the other counts each finished test and then writes both the summary and the samples to files.
 * Separately, a component turns the time since the start into a row of colored pixels at each
 * tick.
 */
#include "devtools/harness/results.h"

#include "base/files.h"
#include "base/json.h"
#include "engine/app.h"
#include "engine/image.h"
#include "framework/mvvm/main.h"
#include "platform/foundation/log.h"
#include "sdk/core/native_info.h"

namespace Lexaro::Harness {

using namespace Engine;

RECORD(MetricSet, runId = 1, metricName = 2, clientId = 3, sampleTimes = 4, sampleValues = 5);

// ---- Results of tests ----

static std::filesystem::path MetricsFile() {
    // The constructor reads this file and AddResult writes it, so both must take the path from
    // here. The content is JSON, despite the extension.
    return FileOf("metrics").replace_extension(".dat");
}

Results::Results() {
    if (const auto saved = ReadFile(MetricsFile())) _frameRate = FromJson<MetricSet>(AsChars(*saved));
    // Must come before new samples are added, since it looks for the latest saved time. If that is
    // 120, this gives 121, and a sample 5 seconds into this run is stored at 126.
    _earlierSeconds = _frameRate->TotalSeconds();
    _frameRate->runId = Guid::New().ToString();
    _frameRate->metricName = "fps";
    _frameRate->clientId = Corvane::NativeInfo::GetDeviceID();
    _connections += TestFinished().Connect(
        [this](const Test& test, const Outcome& outcome) { AddResult(test, outcome); });
    _connections += BeforeTouch().Connect([this](Node&) { SampleFrameRate(); });
}

// Called before each touch. Adds the average frame rate since the last sample, if that was at least a second
// ago.
void Results::SampleFrameRate() {
    const double now = Time::SinceStart();
    const double elapsed = now - _lastSampleTime;
    if (elapsed < 1) return;
    // The first call that gets here only sets the starting point. Later, 90 frames in 1.5 seconds
    // give a sample of 60.
    if (_lastSampleTime > 0) {
        _frameRate->sampleTimes.push_back(_earlierSeconds + float(now));
        _frameRate->sampleValues.push_back(float((Time::FrameCount() - _lastSampleFrame) / elapsed));
    }
    _lastSampleTime = now;
    _lastSampleFrame = Time::FrameCount();
}

void Results::AddResult(const Test& test, const Outcome& outcome) {
    auto result = std::ranges::find_if(
        _results, [&](auto& one) { return one.name == test.Name && one.parent == outcome.parentTest; });
    if (result == _results.end()) {
        // Inserting may move the elements, so the iterator is taken anew from insert. The
        // reference to a count below is only formed after that.
        result = _results.insert(result, {.name = test.Name, .parent = outcome.parentTest});
    }
    const bool hasPassed = outcome.failure.empty();
    int& count = hasPassed ? result->successes : result->failures;
    ++count;
    if (!hasPassed) {
        result->message = outcome.failure;
        Log::Error(Concat("Test ", test.Name, " has failed"), {{"why", outcome.failure}});
    } else {
        Log::Warn(Concat("Test ", test.Name, " has passed"),
            {{"seconds", outcome.seconds}, {"skipped", outcome.skippedSteps}});
    }
    WriteFile(FileOf("results").replace_extension(".txt"), Summary());
    // Without samples, the file stays as it is.
    if (!_frameRate->sampleTimes.empty()) WriteFile(MetricsFile(), ToJson(*_frameRate));
}

std::string Results::Summary() const {
    std::string text;
    for (auto& result : _results) {
        const int runCount = result.successes + result.failures;
        const std::string indent = result.parent.Empty() ? "" : "\t";
        // AddResult counts a run for every entry, so runCount is at least 1. Two passes in three
        // runs give 67.
        const long percent = result.failures ? std::lround(100.0 * result.successes / runCount) : 100;
        text +=
            Concat(indent, result.name, ' ', result.successes, '/', runCount, " (", percent, " %) passed\n");
        if (!result.message.empty()) text += Concat(indent, '\t', result.message, '\n');
    }
    return text;
}

// ---- The time code ----

std::array<Color32, TimeCode::MarkPixels + TimeCode::BitPixels> TimeCode::Colors(double seconds) {
    // Cuts off what is below a hundredth: 12.347 seconds give 1234.
    const auto code = uint32_t(seconds * 100);
    std::array<Color32, MarkPixels + BitPixels> colors;
    const Color32 black{0, 0, 0, 255};
    const Color32 white{255, 255, 255, 255};
    const Color32 red{255, 0, 0, 255};
    const Color32 green{0, 255, 0, 255};
    for (size_t i = 0; i < colors.size(); ++i) {
        if (i < MarkPixels) {
            colors[i] = i % 2 ? red : green;
        } else {
            // The lowest bit comes first, right after the marks.
            const bool isBitSet = code >> (i - MarkPixels) & 1;
            colors[i] = isBitSet ? white : black;
        }
    }
    return colors;
}

void TimeCode::OnTick() {
    const auto colors = Colors(Time::SinceStart());
    Bitmap row(int(colors.size()), 1);
    std::ranges::copy(colors, row.Row(0));
    if (!_texture) _texture = Make<Texture>();
    _texture->Upload(std::move(row));
    node->Get<RawImage>()->texture = _texture;
}

}

/*
 * Turns frame times into a line of text about once a second. Each tick feeds the unscaled frame
 * time to the model, and the label keeps its last text until the model completes a period.
 */
#include "devtools/fps_counter.h"

#include "engine/app.h"
#include "engine/parts.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"

namespace Harbix {

static constexpr const char* ShownKey = "fpsCounterOnOff";

std::optional<FPSInfo> FPSModel::Update(float frameSeconds) {
    if (frameSeconds <= 0) return std::nullopt;
    auto& [frames, seconds, low, high, mean, squares] = _period;
    const float rate = 1 / frameSeconds;
    const float meanBefore = mean;
    low = std::min(low, rate);
    high = std::max(high, rate);
    ++frames;
    // Updates mean and deviation without storing the rates; squares needs the mean from before and
    // after. For rates 60 and 30 the mean goes from 60 to 45 and squares becomes (30 - 60) * (30 -
    // 45) = 450.
    mean += (rate - mean) / float(frames);
    squares += (rate - meanBefore) * (rate - mean);
    // Its rate counts, its duration does not. Returning here also keeps frames - 1 above zero
    // below.
    if (frames == 1) return std::nullopt;  // the period begins at the end of its first frame
    seconds += frameSeconds;
    if (seconds <= periodSeconds) return std::nullopt;
    FPSInfo info{mean, low, high, float(frames), std::sqrt(squares / float(frames - 1))};
    _period = {};
    return info;
}

void FPSCounter::Describe(PartFields& f) {
    PART_FIELDS(f, FPSCounter, _fpsText);
}

void FPSCounter::OnStarted() {
    _commands += GameConsole::AddCallback("Fps-on", [this] { SetShown(true); }, "Fps on");
    _commands += GameConsole::AddCallback("Fps-off", [this] { SetShown(false); }, "Fps off");
    node->SetActive(PlayerPrefsProxy::GetBool(ShownKey));
}

void FPSCounter::SetShown(bool isShown) {
    PlayerPrefsProxy::PutBool(ShownKey, isShown);
    // Drops the unfinished period, so old frames don't mix with new ones.
    _model = {};
    node->SetActive(isShown);
}

void FPSCounter::OnTick() {
    auto info = _model.Update(Time::UnscaledDelta());
    if (!info) return;
    char text[64];
    std::snprintf(text, sizeof text, "FPS:%.2f (%.0f-%.0f)", info->average, info->low, info->high);
    _fpsText->text = text;
}

}

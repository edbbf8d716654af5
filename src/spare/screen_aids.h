// Aids for developers who make or check screens.
#pragma once
#include "engine/input.h"
#include "engine/painter.h"
#include "engine/parts.h"
#include "engine/pointer.h"
#include "framework/assets/localization_service.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/geometry.h"
#include "platform/foundation/log.h"

namespace Harbix {

// Shows the keys of texts instead of the texts, and logs a warning for each key that has no text.
class LocalizationRepositoryDebug final : public LocalizationService {
public:
    std::optional<Text> TryGetLocalizedValue(const Text& key) const override {
        if (LocalizationService::TryGetLocalizedValue(key)) return key;
        Log::Warn("Missing localization key", {{"key", key}});
        return std::nullopt;
    }
    Text GetLocalizedValue(const Text& key, const Text&) const override {
        TryGetLocalizedValue(key);
        return key;
    }
};

// Logs what a touch at a position of the screen would hit, the topmost node first.
class TouchDebugService final {
public:
    void ToggleTouchInputDebug() { _touchInputDebug = !_touchInputDebug; }
    void LogTouchInput(Vec2 screen) const {
        std::string list = "TouchInputResults:\n";
        int index = 0;
        for (auto& hit : EventSystem::RaycastAll(screen)) {
            list += Concat(index ? "\n" : "", "[", index, "] ", hit.component->node->name);
            ++index;
        }
        Log::Info(index ? list : list + "NONE");
    }

private:
    bool _touchInputDebug = false;
};

// Extends a node that fills the safe area to the upper and lower edge of the screen.
class SafeAreaResizeBinder final : public ScreenFollower {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, SafeAreaResizeBinder, _stretchTop, _stretchBottom); }

private:
    void OnResize(const IDisplayService& display) override {
        if (_stretchTop) SetAxis(Rect()->offsetMax, &Vec2::y, display.SafeArea().TopMargin);
        if (_stretchBottom) SetAxis(Rect()->offsetMin, &Vec2::y, -display.SafeArea().BottomMargin);
    }
    bool _stretchTop = true, _stretchBottom = true;
};

}

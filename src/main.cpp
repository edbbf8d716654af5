// The client. Without arguments it opens a window; with --screenshot it runs unseen, and saves what a player would see.
#include <iostream>

#include "base/numbers.h"
#include "engine/display.h"
#include "engine/scene.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/audio_service.h"
#include "framework/assets/localization_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rooms.h"

using namespace Engine;

namespace {

struct Arguments {
    std::string screenshot;
    int width = 366, height = 650;
    int frames = 120;
    std::string scene = "app/loading/Loading";
};

constexpr const char* usage =
    "lexaro [--scene gallery|ARCHIVE/NAME] [--screenshot FILE.png [--size WIDTHxHEIGHT] [--frames N]]\n";

std::optional<Arguments> Read(std::span<char*> said) {
    Arguments arguments;
    for (size_t i = 1; i < said.size(); i += 2) {
        std::string_view name = said[i], value = i + 1 < said.size() ? said[i + 1] : "";
        bool good = !value.empty();
        auto number = [&](std::string_view text, int& to) {
            auto parsed = ParseNumber<int>(text);
            good = good && parsed && *parsed > 0 && *parsed <= 8192;
            if (good) to = *parsed;
        };
        if (name == "--screenshot") {
            arguments.screenshot = value;
        } else if (name == "--scene") {
            arguments.scene = value == "gallery" ? "gallery/Gallery" : value;
        } else if (name == "--frames") {
            number(value, arguments.frames);
        } else if (size_t x = value.find('x'); name == "--size" && x != value.npos) {
            number(value.substr(0, x), arguments.width);
            number(value.substr(x + 1), arguments.height);
        } else {
            good = false;
        }
        if (!good) return std::nullopt;
    }
    return arguments;
}

void Run(const Arguments& arguments) {
    bool hidden = !arguments.screenshot.empty();
    if (hidden) {
        Display::OpenHidden(arguments.width, arguments.height);
    } else {
        Display::OpenWindow("Lexaro Live", 549, 975);
    }
    RegisterRooms();
    using Harbix::CommonServiceFactory;
    CommonServiceFactory::Register<Harbix::IClock, Harbix::Clock>();
    CommonServiceFactory::Register<Harbix::IAssetService, Harbix::AssetService>();
    CommonServiceFactory::Register<Harbix::IAudioService, Harbix::AudioService>();
    CommonServiceFactory::Register<Harbix::ILocalizationService, Harbix::LocalizationService>();
    CommonServiceFactory::GetService<Harbix::ILocalizationService>()->Initialize();
    Scene::SetActive(Scene::Load(arguments.scene));
    if (!hidden) return Display::Run();
    for (int i = 0; i < arguments.frames; ++i) App::Step(1 / 60.0);
    Display::SaveScreenshot(arguments.screenshot);
}

}

int main(int count, char** said) {
    auto arguments = Read({said, size_t(count)});
    if (!arguments) {
        std::cerr << usage;
        return 2;
    }
    int result = 0;
    try {
        Run(*arguments);
    } catch (const std::exception& e) {
        std::cerr << "lexaro: " << e.what() << "\n";
        result = 1;
    }
    App::End();
    Display::Close();
    return result;
}

/*
 * Measures how long a change of language takes, up to the new sizes of the labels, with services
 * and labels made before the timed loop.
 */
#include <benchmark/benchmark.h>

#include "engine/app.h"
#include "engine/label.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/localization_service.h"
#include "all_features.h"

using namespace Harbix;
using Lexaro::GameLocale;

// Switches to another language with 100 texts on the screen, and lays them out again.
static void SwitchLanguage(benchmark::State& state) {
    RegisterAllFeatures();
    CommonServiceFactory::Register<IAssetService, AssetService>();
    auto texts = Make<LocalizationService>();
    CommonServiceFactory::Register<ILocalizationService>(texts);
    texts->Initialize();
    auto textTemplate = Template::Parse(R"({
        "name": "Text", "Label": {}, "LocalizedText": {"_content": {"Key": "GENERIC_MESSAGE_ERROR"}}})");
    std::vector<Label*> labels;
    for (int i = 0; i < 100; ++i) labels.push_back(textTemplate->Instantiate().Get<Label>());
    // This step is taken before the loop, so that the first work on new nodes isn't measured.
    App::Step(0);
    for (bool french = false; auto _ : state) {
        // The language alternates, French first and then German, so each pass makes a real change.
        french = !french;
        texts->ChangeLocale(french ? GameLocale::French : GameLocale::German, nullptr);
        // Using the result keeps the compiler from dropping the layout.
        for (auto* label : labels) benchmark::DoNotOptimize(label->PreferredSize());
    }
    Scene::UnloadAll();
}
BENCHMARK(SwitchLanguage)->Unit(benchmark::kMillisecond);

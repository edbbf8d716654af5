/*
 * Measures the cost of one App::Step, first with many running tweens and then with a pooled list
 * that scrolls. Each benchmark builds its scene before the timed loop, so that only the frames
 * count, and unloads it afterwards, so that the next one starts with an empty scene.
 */
#include <benchmark/benchmark.h>

#include "engine/scene.h"
#include "engine/template.h"
#include "framework/binders/tweener.h"
#include "framework/mvvm/view_model.h"
#include "all_features.h"

using namespace Harbix;

// A frame in which N nodes move, grow and fade.
static void Tweens(benchmark::State& state) {
    // A tween of 1000 seconds lasts for 60000 of these frames, so the nodes go on moving while
    // frames are measured.
    for (int i = 0; i < state.range(0); ++i) {
        Node::New("node").Add<Tweener>().Tween(1000).MoveToX(100).ScaleTo(2).CanvasGroupAlpha(0).SetEquation(
            EquationEnum::BackEaseOut);
    }
    for (auto _ : state) App::Step(1 / 60.0);
    Scene::UnloadAll();
}
// With 0 nodes the bare frame is measured. Subtract it from the run with 500 to get the cost of
// the tweens.
BENCHMARK(Tweens)->Arg(0)->Arg(500)->Unit(benchmark::kMicrosecond);

// A frame in which a scroll view with a long list moves.
static void ScrollALongList(benchmark::State& state) {
    // The template names its parts by text, so they must be registered before it is parsed.
    RegisterAllFeatures();
    auto screen = Template::Parse(
        R"({"name": "Screen", "templates": {"Row": {
            "name": "Row", "rect": {"top": 0, "height": 64, "pivot": [0.5, 1]}, "SampleItemVM": {}}},
        "SampleListVM": {}, "rect": {"width": 300, "height": 640},
        "ScrollRect": {"content": "Rows", "horizontal": false},
        "children": [{"name": "Rows", "rect": {"top": 0, "height": 0, "pivot": [0.5, 1]},
            "PoolingListBinder": {"_dataSource": {"vm": "..:SampleListVM", "field": "_many"},
                "_templates": [{"viewObject": "Row"}], "_itemSpace": 64}}]})");
    auto& rows = *screen->Instantiate().Find("Rows")->Rect();
    // The list is set up in these untimed frames.
    for (int i = 0; i < 3; ++i) App::Step(1 / 60.0);
    for (float at = 0; auto _ : state) {
        // At 17 units a frame, rows 64 units apart enter the view about every fourth frame, so the
        // result mixes frames that need a new row with frames that don't.
        at = std::fmod(at + 17, 60000.f);
        rows.anchoredPosition = Vec2{0, at};
        App::Step(1 / 60.0);
    }
    Scene::UnloadAll();
}
BENCHMARK(ScrollALongList)->Unit(benchmark::kMicrosecond);

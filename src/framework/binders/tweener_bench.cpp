#include <benchmark/benchmark.h>

#include "engine/scene.h"
#include "framework/binders/tweener.h"

using namespace Harbix;

// A frame in which so many nodes move, grow and fade.
static void Tweens(benchmark::State& state) {
    for (int i = 0; i < state.range(0); ++i) {
        Node::New("node").Add<Tweener>().Tween(1e9f).MoveToX(100).ScaleTo(2).CanvasGroupAlpha(0).SetEquation(EquationEnum::BackEaseOut);
    }
    for (auto _ : state) App::Step(1 / 60.0);
    Scene::UnloadAll();
}
BENCHMARK(Tweens)->Arg(0)->Arg(500)->Unit(benchmark::kMicrosecond);

/*
 * Measures how long it takes to parse a screen from JSON, to build it, to copy a live one and to
 * scroll a long list. The first three work on the same text of cards, so their times can be
 * compared. The input is prepared before the timed loop, and the screens made inside a loop are
 * destroyed while the clock is paused.
 */
#include <benchmark/benchmark.h>

#include "base/strings.h"
#include "engine/app.h"
#include "engine/cell_scroller.h"
#include "engine/display.h"
#include "engine/register.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "engine/template.h"

using namespace Engine;

namespace {

// A screen that is full of cards: 60 of them, with five nodes each.
std::string ScreenWithCards() {
    // A card is a node with four children, so with the root the screen has 60 * 5 + 1 = 301 nodes.
    std::vector<std::string> cards(60,
        R"({"rect": {"height": 90}, "Image": {"sprite": "ui/common/panel", "type": "Sliced"}, "children": [
        {"name": "Icon", "rect": {"left": 12, "width": 64, "height": 64}, "Image": {"sprite": "ui/common/person", "color": "pine"}},
        {"name": "Name", "rect": {"left": 90, "right": 90, "top": 8, "height": 40}, "Label": {"text": "Somebody", "alignment": "MiddleLeft", "color": "ink"}},
        {"name": "Hint", "rect": {"left": 90, "right": 90, "bottom": 8, "height": 30}, "Label": {"text": "Your move", "fontSize": 22, "color": "inkSoft"}},
        {"name": "More", "rect": {"right": 12, "width": 64, "height": 64}, "Image": {"sprite": "ui/common/next"}}]})");
    return Concat(R"({"Canvas": {}, "LayoutGroup": {"spacing": 8, "padding": 16}, "children": [)",
        Join(cards, ","), "]}");
}

void ReadScreen(benchmark::State& state) {
    RegisterEngine();
    auto text = ScreenWithCards();
    for (auto _ : state) benchmark::DoNotOptimize(Template::Parse(text));
}
BENCHMARK(ReadScreen)->Unit(benchmark::kMicrosecond);

void MakeScreen(benchmark::State& state) {
    RegisterEngine();
    auto screen = Template::Parse(ScreenWithCards());
    // Loaded before the loop, so that the first timed pass doesn't pay for the picture that the
    // cards share.
    auto cachedSprite = Assets::Load<Sprite>("ui/common/panel");
    for (auto _ : state) {
        auto& made = screen->Instantiate();
        // The frame is timed too, so the result includes the work that a new screen causes in its
        // first step.
        App::Step(1 / 60.0);
        state.PauseTiming();
        made.DestroyNow();
        state.ResumeTiming();
    }
}
BENCHMARK(MakeScreen)->Unit(benchmark::kMicrosecond);

void CopyScreen(benchmark::State& state) {
    RegisterEngine();
    auto& live = Template::Parse(ScreenWithCards())->Instantiate();
    for (auto _ : state) {
        // No frame runs here, unlike in MakeScreen, so the time is that of the copying alone.
        auto& made = Instantiate(live);
        state.PauseTiming();
        made.DestroyNow();
        state.ResumeTiming();
    }
    live.DestroyNow();
}
BENCHMARK(CopyScreen)->Unit(benchmark::kMicrosecond);

struct Rows : CellScroller::ISource {
    CellScroller& scroller;
    Ref<Template> row = Template::Parse(R"({"Image": {}, "children": [{"Label": {"text": "Row"}}]})");
    explicit Rows(CellScroller& scroller) : scroller(scroller) {}
    int CellCount() override { return 10000; }
    float CellSize(int) override { return 80; }
    ScrollerCell& CellFor(int) override { return scroller.ProvideCell(*row, 0); }
};

void ScrollList(benchmark::State& state) {
    RegisterEngine();
    Display::OpenHidden(540, 960);
    auto& list = Template::Parse(R"({"Canvas": {}, "CellScroller": {"spacing": 8}})")->Instantiate();
    auto& scroller = *list.Get<CellScroller>();
    Rows rows(scroller);
    // The list gets a pointer to `rows`, which must therefore live until the list is destroyed
    // below.
    scroller.SetSource(&rows);
    scroller.Reload();
    float at = 0;
    for (auto _ : state) {
        // A pass moves by 60 units, less than the 88 of a row with its spacing, so some passes
        // bring in no new row. At the end of the list the position wraps to the start.
        at = std::fmod(at + 60, scroller.ScrollSize());
        scroller.SetPosition(at);
        App::Step(1 / 60.0);
    }
    // Shows whether cells are reused: the number should stay near what fits on the screen, far
    // below the 10000 rows.
    state.counters["cells"] = double(scroller.VisibleCells().size() + scroller.RecycledCells().size());
    list.DestroyNow();
}
BENCHMARK(ScrollList)->Unit(benchmark::kMicrosecond);

}

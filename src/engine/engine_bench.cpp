#include <benchmark/benchmark.h>

#include "engine/canvas.h"
#include "engine/display.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/register.h"
#include "engine/scene.h"

using namespace Engine;

namespace {

// A screen with a full board: 225 squares, a tile on each of them, and two labels on each tile.
struct BoardScreen {
    Node& canvas = Node::New("Canvas");
    Weak<Node> tile;  // the last one

    explicit BoardScreen(float turn, int width = 540, int height = 960) {
        RegisterEngine();
        Display::OpenHidden(width, height);
        canvas.Add<Canvas>();
        Node& back = Node::New("Back", &canvas);
        back.Rect()->FillParent();
        back.Add<Image>().color = Color{0.1f, 0.3f, 0.3f, 1};
        for (int i = 0; i < 225; ++i) {
            Vec2 at{float(i % 15 - 7) * 48, float(i / 15 - 7) * 48};
            AddPicture(canvas, "square", at, {48, 48}, 0);
            tile = &AddPicture(canvas, "tile", at, {46, 46}, turn);
            AddText(*tile, std::string(1, char('A' + i % 26)), {-2, 3}, 30);
            AddText(*tile, std::to_string(i % 9 + 1), {15, -10}, 11);
        }
        Display::Picture();
    }
    ~BoardScreen() { Scene::UnloadAll(); }

    static Node& AddPicture(Node& parent, const char* sprite, Vec2 at, Vec2 size, float turn) {
        Node& node = Node::New(sprite, &parent);
        node.Rect()->SetSize(size);
        node.Rect()->anchoredPosition = at;
        node.Rect()->rotation = Vec3(0, 0, turn);
        node.Add<Image>().sprite = Assets::Load<Sprite>(Concat("ui/common/", sprite));
        return node;
    }
    static void AddText(Node& parent, std::string letter, Vec2 at, float size) {
        Node& node = Node::New("Letter", &parent);
        node.Rect()->anchoredPosition = at;
        auto& label = node.Add<Label>();
        label.text = std::move(letter);
        label.fontSize = size;
        label.color = Color{0.3f, 0.15f, 0.05f, 1};
    }
};

void DrawBoard(benchmark::State& state) {
    BoardScreen screen(float(state.range(0)));
    for (auto _ : state) {
        App::RequestRedraw();
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture().pixels.data());
    }
}
BENCHMARK(DrawBoard)->ArgName("turned")->Arg(0)->Arg(10)->Unit(benchmark::kMillisecond);

// Dragging a tile in a window that fills a 4K display. Players do this all the time.
void DragTile(benchmark::State& state) {
    BoardScreen screen(/*turn=*/0, 3840, 2160);
    screen.tile->Rect()->SetSize({92, 92});
    float angle = 0;
    for (auto _ : state) {
        angle += 0.05f;
        screen.tile->Rect()->anchoredPosition = Vec2{std::cos(angle), std::sin(angle)} * 300;
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture().pixels.data());
    }
}
BENCHMARK(DragTile)->Unit(benchmark::kMillisecond);

// A ribbon grows and shrinks in front of a light that turns, and 80 pieces of confetti fall.
void Celebrate(benchmark::State& state) {
    BoardScreen screen(/*turn=*/0, 3840, 2160);
    Node& light = BoardScreen::AddPicture(screen.canvas, "glow", {}, {700, 700}, 0);
    Node& ribbon = BoardScreen::AddPicture(screen.canvas, "button", {}, {640, 210}, 0);
    BoardScreen::AddText(ribbon, "All seven tiles!", {}, 60);
    std::vector<Node*> scraps;
    for (int i = 0; i < 80; ++i) {
        scraps.push_back(&BoardScreen::AddPicture(
            screen.canvas, "square", {float(i * 97 % 700 - 350), 0}, {18, 12}, float(i)));
    }
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        light.Rect()->rotation = Vec3(0, 0, float(frame) * 0.5f);
        ribbon.Rect()->scale =
            Vec3(1 + 0.1f * std::sin(float(frame) * 0.1f), 1 + 0.1f * std::sin(float(frame) * 0.1f), 1);
        for (size_t i = 0; i < scraps.size(); ++i) {
            scraps[i]->Rect()->anchoredPosition =
                Vec2{float(i * 97 % 700) - 350, 600 - float((frame * 6 + int(i) * 53) % 1200)};
            scraps[i]->Rect()->rotation = Vec3(0, 0, float(frame * 5 + int(i) * 20));
        }
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture().pixels.data());
    }
}
BENCHMARK(Celebrate)->Unit(benchmark::kMillisecond);

// A popup opens in a window that fills a 4K display: a dark veil and a large picture come into view above the
// board, so that every frame changes the whole window. "CPU" is the time of all threads.
void OpenPopup(benchmark::State& state) {
    BoardScreen screen(/*turn=*/0, 3840, 2160);
    Node& veil = Node::New("Veil", &screen.canvas);
    veil.Rect()->FillParent();
    auto& dark = veil.Add<Image>();
    Node& light = BoardScreen::AddPicture(screen.canvas, "glow", {}, {1700, 960}, 0);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        dark.color = Color{0, 0, 0, 0.2f + 0.002f * float(frame % 200)};
        light.Rect()->anchoredPosition = Vec2{0, float(frame % 50)};
        App::Step(1 / 60.0);
        benchmark::DoNotOptimize(Display::Picture().pixels.data());
    }
}
BENCHMARK(OpenPopup)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

// Frames in which none of 10,000 nodes changes.
void StepUnchanged(benchmark::State& state) {
    Display::OpenHidden(540, 960);
    Node& canvas = Node::New("Canvas");
    canvas.Add<Canvas>();
    for (int i = 0; i < 100; ++i) {
        Node& row = Node::New("Row", &canvas);
        for (int j = 0; j < 99; ++j) Node::New("Cell", &row).Add<Image>();
    }
    Display::Picture();
    for (auto _ : state) {
        App::Step(1 / 60.0);
        Display::Picture();
    }
    Scene::UnloadAll();
}
BENCHMARK(StepUnchanged)->Unit(benchmark::kMillisecond);

}

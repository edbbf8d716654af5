#include <SDL.h>
#include <gtest/gtest.h>

#include <csignal>

#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/random.h"
#include "engine/renderer.h"
#include "engine/scene.h"
#include "engine/system_fonts.h"
#include "engine/template.h"

using namespace Engine;

namespace {

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

// A screen of 366 × 650 pixels: half a pixel for each unit of the canvas.
struct Drawing : testing::Test {
    Drawing() { Display::OpenHidden(366, 650); }
    ~Drawing() override { Scene::UnloadAll(); }

    Node& canvas = NewCanvas();

    static Node& NewCanvas(int order = 0) {
        Node& node = Node::New("Canvas");
        node.Add<Canvas>().sortingOrder = order;
        return node;
    }
    // `place` is in canvas units, from the lower left corner.
    static Image& AddBlock(Node& parent, Color color, Rect place) {
        Node& node = Node::New("Block", &parent);
        node.Rect()->anchorMin = node.Rect()->anchorMax = Vec2();
        node.Rect()->offsetMin = place.Min();
        node.Rect()->offsetMax = place.Max();
        auto& image = node.Add<Image>();
        image.color = color;
        return image;
    }
    // Returns the colour at a point, in canvas units from the lower left corner.
    static Color32 ColorAt(float x, float y) {
        auto& picture = Display::Picture();
        return picture.Row(picture.height - 1 - int(y / 2))[int(x / 2)];
    }
};

// Draws into a real window, but with SDL's dummy driver, so nobody sees it.
struct Windows : Drawing {
    Windows() {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        Display::OpenWindow("Test");
    }
    ~Windows() override {
        App::ShutDown();
        Display::Close();
        unsetenv("SDL_VIDEODRIVER");
        // A thread reads the list of fonts. If the tests end before it is used, its memory seems to be lost.
        for (int i = 0; i < 3000 && !SystemFonts::FindEmojis(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    // There is only one window. Its id is small, but depends on the version of SDL.
    static uint32_t WindowId() {
        uint32_t id = 1;
        while (id < 1000 && !SDL_GetWindowFromID(id)) ++id;
        return id;
    }
    static SDL_Window* Window() { return SDL_GetWindowFromID(WindowId()); }
    static void PushEvent(uint32_t type, SDL_WindowEventID change = SDL_WINDOWEVENT_NONE) {
        SDL_Event event;
        SDL_zero(event);
        event.type = type;
        if (type == SDL_WINDOWEVENT) {
            event.window.windowID = WindowId();
            event.window.event = uint8_t(change);
        }
        SDL_PushEvent(&event);
    }
    // Lets the program handle all events that were pushed.
    static void HandleEvents() {
        PushEvent(SDL_QUIT);
        Display::Run();
    }
};

}

TEST_F(Drawing, AHiddenNodeReappearsInItsNewSize) {
    Node& bar = *AddBlock(canvas, red, {0, 0, 100, 100}).node;
    EXPECT_NE(ColorAt(250, 50), Color32(red));

    bar.SetActive(false);
    bar.Rect()->offsetMax = Vec2(300, 100);
    bar.SetActive(true);

    EXPECT_EQ(ColorAt(250, 50), Color32(red));
}

TEST_F(Drawing, ChangingThePivotMovesTheDrawnNode) {
    Node& bar = *AddBlock(canvas, red, {100, 100, 200, 200}).node;
    EXPECT_EQ(ColorAt(150, 150), Color32(red));

    // The anchored position stays, and now the lower left corner is there instead of the middle.
    bar.Rect()->pivot = Vec2(0, 0);
    EXPECT_EQ(ColorAt(350, 350), Color32(red));
    EXPECT_NE(ColorAt(120, 120), Color32(red));
}

TEST_F(Drawing, LaterSiblingsAndHigherOrdersLieAbove) {
    Node& above = NewCanvas(1);
    Node& below = NewCanvas(0);
    AddBlock(above, blue, {0, 0, 100, 100});
    AddBlock(below, green, {0, 0, 300, 100});
    auto& first = AddBlock(canvas, red, {0, 0, 400, 100});
    EXPECT_EQ(ColorAt(50, 50), Color32(blue));
    EXPECT_EQ(ColorAt(200, 50), Color32(green));
    EXPECT_EQ(ColorAt(350, 50), Color32(red));

    first.node->GetOrAdd<Canvas>().overrideSorting = true;
    first.node->Get<Canvas>()->sortingOrder = 5;
    EXPECT_EQ(ColorAt(50, 50), Color32(red));
}

TEST_F(Drawing, GroupsFadeAndMasksClipTheirChildren) {
    auto& panel = AddBlock(canvas, {1, 1, 1, 1}, {0, 0, 200, 200});
    Node& inner = *AddBlock(*panel.node, red, {100, 100, 300, 300}).node;
    EXPECT_EQ(ColorAt(250, 250), Color32(red));

    panel.node->Add<RectMask>();
    EXPECT_EQ(ColorAt(150, 150), Color32(red));
    EXPECT_EQ(ColorAt(250, 250), (Color32{0, 0, 0, 255}));

    inner.Add<CanvasGroup>().alpha = 0.5f;
    EXPECT_EQ(ColorAt(150, 150), (Color32{255, 127, 127, 255}));
}

TEST_F(Drawing, HitsAreSortedTopFirstAndExcludeClippedParts) {
    // Returns the names of the blocks at a point, in canvas units, the topmost first.
    auto namesAt = [](Vec2 at) {
        std::string all;
        for (auto& hit : Painter::HitsAt(at / 2)) all += hit.component->node->name.Str() + " ";
        return all;
    };
    auto& a = AddBlock(canvas, red, {0, 0, 200, 200});
    auto& b = AddBlock(*a.node, red, {100, 100, 300, 300});
    auto& c = AddBlock(NewCanvas(-1), red, {0, 0, 732, 1300});
    a.node->name = "a";
    b.node->name = "b";
    c.node->name = "c";

    EXPECT_EQ(namesAt({150, 150}), "b a c ");
    EXPECT_EQ(namesAt({250, 250}), "b c ");

    a.node->Add<RectMask>();
    EXPECT_EQ(namesAt({250, 250}), "c ");

    b.raycastTarget = false;
    EXPECT_EQ(namesAt({150, 150}), "a c ");

    c.node->Add<CanvasGroup>().blocksRaycasts = false;
    EXPECT_EQ(namesAt({250, 250}), "");
}

TEST_F(Drawing, AnIdleScreenIsNotDrawnAgain) {
    auto& block = AddBlock(canvas, red, {0, 0, 100, 100});
    App::Step(0.1);
    Display::Picture();

    int before = Display::DrawnPictureCount();
    App::Step(0.1);
    Display::Picture();
    EXPECT_EQ(Display::DrawnPictureCount(), before);

    block.color = blue;
    App::Step(0.1);
    EXPECT_EQ(ColorAt(50, 50), Color32(blue));
    EXPECT_EQ(Display::DrawnPictureCount(), before + 1);
}

TEST_F(Drawing, CamerasSeeTheirLayersAndConvertPointsBothWays) {
    Node& node = Node::New("camera", nullptr, false);
    auto& camera = node.Add<Camera>();
    camera.size = 10;
    camera.mask = 2;
    node.Place().position = Vec3(5, 5);
    Node& thing = Node::New("thing", nullptr, false);
    thing.layer = 1;
    thing.Place().position = Vec3(5, 10);
    auto& sprite = thing.Add<SpriteRenderer>();
    sprite.sprite = Make<Sprite>(Texture::White(), 1);
    sprite.color = green;

    Vec3 at = camera.WorldToScreen({5, 10});
    EXPECT_EQ(at.Flat(), (Vec2{183, 487.5f}));
    EXPECT_EQ(camera.ScreenToWorld(at).Flat(), (Vec2{5, 10}));
    EXPECT_EQ(ColorAt(at.x * 2, at.y * 2), Color32(green));

    thing.layer = 0;
    App::RequestRedraw();
    EXPECT_EQ(ColorAt(at.x * 2, at.y * 2), (Color32{0, 0, 0, 255}));

    camera.mask = 1;
    auto picture = camera.Render(20, 20);
    EXPECT_EQ(Color32(picture->GetPixel(10, 15)), Color32(green));
    EXPECT_EQ(picture->GetPixel(10, 2).a, 0);
}

TEST_F(Drawing, ImagesAreSlicedTiledAndFilled) {
    // A blue square with a red frame. The frame is 2 pixels wide, and each pixel covers 5 units.
    Bitmap pixels(8, 8, red);
    for (int y = 2; y < 6; ++y) std::fill_n(pixels.Row(y) + 2, 4, blue);
    auto sprite = Make<Sprite>(Make<Texture>(pixels), 0.2f);
    sprite->border = {2, 2, 2, 2};
    auto& image = AddBlock(canvas, {}, {0, 0, 80, 80});
    image.sprite = sprite;
    EXPECT_EQ(ColorAt(8, 40), Color32(red));
    EXPECT_LT(ColorAt(18, 40).b, 128);

    image.type = Image::Type::Sliced;
    EXPECT_EQ(ColorAt(18, 40), Color32(blue));

    image.type = Image::Type::Tiled;
    EXPECT_EQ(image.Mesh().triangles.size(), 4 * 6);

    image.sprite = nullptr;
    image.color = green;
    image.type = Image::Type::Filled;
    image.fillAmount = 0.25f;
    EXPECT_EQ(ColorAt(15, 70), Color32(green));
    EXPECT_EQ(ColorAt(25, 70).g, 0);

    image.fillMethod = Image::FillMethod::Radial360;
    image.fillOrigin = 2;  // the top, so the filled quarter goes from 12 to 3 o'clock
    EXPECT_EQ(ColorAt(70, 70), Color32(green));
    EXPECT_EQ(ColorAt(70, 30).g, 0);
    EXPECT_EQ(ColorAt(10, 70).g, 0);
}

TEST_F(Drawing, APictureMaskShowsOnlyItsOpaquePart) {
    Bitmap half(2, 1, red);
    half.pixels[1] = {0, 0, 0, 0};
    auto& shape = AddBlock(canvas, {}, {0, 0, 400, 1300});
    shape.sprite = Make<Sprite>(Make<Texture>(half));
    shape.node->Add<Mask>().showMaskGraphic = false;
    AddBlock(*shape.node, green, {0, 0, 400, 1300});

    for (float y = 1; y < 1300; y += 30) {
        EXPECT_EQ(ColorAt(50, y), Color32(green)) << y;
        EXPECT_EQ(ColorAt(350, y), (Color32{0, 0, 0, 255})) << y;
    }

    // With the halves exchanged, the other half is shown.
    std::swap(half.pixels[0], half.pixels[1]);
    shape.sprite = Make<Sprite>(Make<Texture>(half));
    EXPECT_EQ(ColorAt(350, 1), Color32(green));
    EXPECT_EQ(ColorAt(50, 1), (Color32{0, 0, 0, 255}));
}

// The blocks move, fade, turn, change their order, come and go, and after each change only a part of the
// picture is drawn again. The result must be the same as if everything were drawn, to the pixel.
TEST_F(Drawing, PartialRedrawsMatchAFullRedraw) {
    Random::Seed(3);
    Bitmap pixels(40, 40);
    for (int y = 0; y < 40; ++y) {
        for (int x = 0; x < 40; ++x) {
            pixels.Row(y)[x] = {uint8_t(x * 6), uint8_t(y * 6), uint8_t((x ^ y) * 3), 255};
        }
    }
    auto sprite = Make<Sprite>(Make<Texture>(pixels));
    sprite->border = {8, 8, 8, 8};
    std::vector<Node*> nodes;
    for (int i = 0; i < 24; ++i) {
        auto& image = AddBlock(canvas, {1, 1, 1, i % 3 ? 1 : 0.5f},
            {Random::Range(0.f, 600.f), Random::Range(0.f, 1100.f), 40.f + 13 * i, 60.f + 7 * i});
        if (i % 4) image.sprite = sprite;
        if (i % 4 == 2) image.type = Image::Type::Sliced;
        if (i % 7 == 5) image.node->Add<RectMask>();
        nodes.push_back(image.node);
    }

    Display::Picture();
    for (int i = 0; i < 60; ++i) {
        Node& node = *nodes[size_t(i * 5 % 24)];
        switch (i % 6) {
            case 0:
                node.Rect()->anchoredPosition = *node.Rect()->anchoredPosition + Vec2{13.3f, -7.9f};
                break;
            case 1: node.Rect()->rotation = Vec3(0, 0, float(i * 11)); break;
            case 2: node.Get<Image>()->color = Color{1, 0.5f, 0.2f, 0.7f}; break;
            case 3: node.SetSiblingIndex(i % 24); break;
            case 4: node.SetActive(!node.ActiveSelf()); break;
            case 5: node.SetParent(i % 2 ? nodes[5] : &canvas); break;
        }
        App::Step(0.1);
        Bitmap partly = Display::Picture();

        // A new display draws the whole picture.
        Display::OpenHidden(366, 650);
        ASSERT_TRUE(partly.pixels == Display::Picture().pixels) << i;
    }
}

// A veil above everything changes in every frame, so that what lies below is only drawn when it changes itself.
TEST_F(Drawing, PicturesBelowAVeilAreUpToDate) {
    // A camera may leave the picture translucent. Nothing of the frame before may shine through.
    auto& camera = Node::New("Camera", nullptr, false).Add<Camera>();
    camera.mask = 0;
    camera.depth = -1;
    camera.clear = Camera::Clear::Color;
    camera.background = Color{0, 0, 1, 0.5f};
    auto& lower = AddBlock(canvas, red, {100, 100, 400, 400});
    auto& upper = AddBlock(canvas, green, {200, 200, 400, 400});
    auto& veil = AddBlock(canvas, {}, {0, 0, 732, 1300});
    auto play = [&](bool drawsAnew) {
        std::vector<Bitmap> pictures;
        for (int i = 0; i < 16; ++i) {
            veil.color = Color{0, 0, 0, 0.1f + 0.1f * float(i % 5)};
            lower.color = i / 3 % 2 ? red : blue;
            upper.node->SetActive(i / 5 % 2 == 0);
            App::Step(0.1);
            if (drawsAnew) Display::OpenHidden(366, 650);
            pictures.push_back(Display::Picture());
        }
        return pictures;
    };

    const auto pictures = play(/*drawsAnew=*/false);
    const auto expected = play(/*drawsAnew=*/true);

    for (size_t i = 0; i < expected.size(); ++i) ASSERT_TRUE(pictures[i].pixels == expected[i].pixels) << i;
}

// A red picture lies above a green one. Some of the green one must stay visible, unless the red one is opaque
// and covers all of it.
TEST_F(Drawing, OnlyAnOpaqueCoveringPictureHidesOthers) {
    Bitmap whole(8, 8, red);
    Bitmap holed = whole;
    holed.Row(3)[5] = {0, 0, 0, 0};
    struct {
        std::string_view name;
        Bitmap pixels;
        float alpha, degrees;
        Rect place;
        bool hides;
    } cases[] = {
        {"full", whole, 1, 0, {0, 0, 732, 1300}, true},
        {"holed", holed, 1, 0, {0, 0, 732, 1300}, false},
        {"faded", whole, 0.9f, 0, {0, 0, 732, 1300}, false},
        {"turned", whole, 1, 30, {0, 0, 732, 1300}, false},
        {"too small", whole, 1, 0, {0, 0, 732, 1200}, false},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto& below = AddBlock(canvas, green, {0, 0, 732, 1300});
        auto& above = AddBlock(canvas, {1, 1, 1, c.alpha}, c.place);
        above.sprite = Make<Sprite>(Make<Texture>(c.pixels));
        above.node->Rect()->rotation = Vec3(0, 0, c.degrees);

        int seen = 0;
        for (auto& pixel : Display::Picture().pixels) seen += pixel.g > 0;
        EXPECT_EQ(seen == 0, c.hides);

        below.node->Destroy();
        above.node->Destroy();
        App::Step(0);
    }
}

TEST_F(Windows, SideStripsContinueTheScreensColours) {
    AddBlock(canvas, {0.8f, 0.4f, 0, 1}, {-5000, -5000, 10000, 10000});
    // Something small at the edge doesn't change the colour beside it.
    AddBlock(canvas, {1, 1, 1, 1}, {0, 640, 20, 20});
    App::Step(0.1);

    // The window gets another size and has to be filled before the next frame is drawn.
    SDL_SetWindowSize(Window(), 1600, 500);
    PushEvent(SDL_WINDOWEVENT, SDL_WINDOWEVENT_EXPOSED);
    HandleEvents();
    SDL_Surface* shown = SDL_GetWindowSurface(Window());
    auto colorAt = [&](int x) {
        Color32 c;
        auto* pixel =
            static_cast<uint8_t*>(shown->pixels) + 250 * shown->pitch + x * shown->format->BytesPerPixel;
        SDL_GetRGB(*reinterpret_cast<uint32_t*>(pixel), shown->format, &c.r, &c.g, &c.b);
        return c;
    };

    EXPECT_EQ(colorAt(800), Color32(Color{0.8f, 0.4f, 0, 1}));
    // The screen is 1200 pixels wide. The strips beside it get darker towards the edges of the window.
    EXPECT_NEAR(colorAt(199).r, 204, 4);
    EXPECT_NEAR(colorAt(0).r, 204 * 0.6, 4);
    EXPECT_NEAR(colorAt(1599).g, 102 * 0.6, 4);
}

TEST_F(Windows, F11AndAltEnterToggleFullScreen) {
    std::string eventNames;
    auto events = Display::Events().Connect([&](auto& event) {
        const bool isFullScreen = SDL_GetWindowFlags(Window()) & SDL_WINDOW_FULLSCREEN;
        if (event.type == SDL_USEREVENT) eventNames += isFullScreen ? "whole " : "window ";
        if (event.type == SDL_KEYDOWN) eventNames += "key ";
    });
    auto press = [](SDL_Keycode key, uint16_t modifiers) {
        SDL_Event event;
        SDL_zero(event);
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = key;
        event.key.keysym.mod = modifiers;
        SDL_PushEvent(&event);
        PushEvent(SDL_USEREVENT);
    };

    press(SDLK_F11, 0);
    press(SDLK_RETURN, KMOD_LALT);
    press(SDLK_RETURN, 0);
    press(SDLK_RETURN, KMOD_RALT);
    press(SDLK_F11, KMOD_LSHIFT);  // a hotkey of another program
    HandleEvents();

    EXPECT_EQ(eventNames, "whole window key window key window key window ");
}

// These events arrive at a window that lies behind another one, when the player leaves its workspace and
// returns.
TEST_F(Windows, DoNotGetTheFocusWhenRestored) {
    struct Witness : Component {
        std::string events;
        void OnFocus(bool focused) override { events += focused ? "front " : "behind "; }
    };
    auto& witness = canvas.Add<Witness>();
    App::Step(0);

    for (auto change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED}) {
        PushEvent(SDL_WINDOWEVENT, change);
    }
    HandleEvents();

    // Newer versions of SDL give the focus to a restored window, even with the dummy driver.
    const bool hasKeys = SDL_GetWindowFlags(Window()) & SDL_WINDOW_INPUT_FOCUS;
    EXPECT_EQ(witness.events, hasKeys ? "behind front " : "behind ");
}

TEST_F(Windows, AreNotPaintedWhileHiddenButUpdatedOnReturn) {
    auto& block = AddBlock(canvas, red, {0, 0, 100, 100});
    auto cornerAfterFrame = [] {
        App::Step(0.1);
        const auto* window = SDL_GetWindowSurface(Window());
        Color32 pixel;
        SDL_GetRGB(*reinterpret_cast<uint32_t*>(
                       static_cast<char*>(window->pixels) + (window->h - 1) * window->pitch),
            window->format, &pixel.r, &pixel.g, &pixel.b);
        return pixel;
    };
    EXPECT_EQ(cornerAfterFrame(), Color32(red));

    App::SetPaused(true);
    block.color = green;
    EXPECT_EQ(cornerAfterFrame(), Color32(red));

    PushEvent(SDL_WINDOWEVENT, SDL_WINDOWEVENT_EXPOSED);  // some desktops send nothing else
    HandleEvents();
    EXPECT_EQ(cornerAfterFrame(), Color32(green));
}

TEST_F(Windows, PasteNoOldTextAfterAPictureWasCopied) {
    System::CopyText("secret");
    SDL_SetClipboardText("");  // SDL also returns an empty text if there is a picture
    EXPECT_EQ(System::Clipboard(), "");
}

TEST_F(Windows, CopyTheTextIfThePictureCannotBeCopied) {
    EXPECT_FALSE(System::CopyPicture("Look at my board", {})) << "There is no X server";
    EXPECT_EQ(System::Clipboard(), "Look at my board");
}

TEST_F(Windows, KeepTheScreenOnOnlyWhileThePlayerIsThere) {
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    std::string states;
    auto events = Display::Events().Connect([&](auto& event) {
        if (event.type == SDL_USEREVENT) states += SDL_IsScreenSaverEnabled() ? "free " : "on ";
    });

    Screen::KeepAwake(true);
    for (auto change : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_FOCUS_GAINED}) {
        PushEvent(SDL_WINDOWEVENT, change);
        PushEvent(SDL_USEREVENT);
    }
    HandleEvents();
    EXPECT_EQ(states, "free on ");

    App::Step(/*seconds=*/3600, /*waitedSeconds=*/3600);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled()) << "Nobody has touched the computer for an hour";
    Hand::Press(Key::Other);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());

    Screen::KeepAwake(false);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

TEST_F(Windows, CloseWhenTheTerminalCloses) {
    std::signal(SIGHUP, SIG_DFL);
    Display::OpenWindow("Test");
    std::raise(SIGHUP);
    Display::Run();  // returns because of the signal
    Display::Close();
    std::raise(SIGHUP);  // the signal may come from the shell and from the system
    std::signal(SIGHUP, SIG_DFL);
}

TEST_F(Drawing, TiltedPicturesHaveSmoothEdgesAndNoSeams) {
    auto sprite = Make<Sprite>(Make<Texture>(Bitmap(30, 30, {255, 255, 255, 255})));
    sprite->border = {10, 10, 10, 10};
    auto& image = AddBlock(canvas, {1, 1, 1, 1}, {200, 400, 600, 800});
    image.sprite = sprite;
    image.type = Image::Type::Sliced;
    image.node->Rect()->rotation = Vec3(0, 0, 10);

    auto& picture = Display::Picture();
    int partlyCovered = 0;
    for (int y = 0; y < picture.height; ++y) {
        const Color32* row = picture.Row(y);
        int first = 0, last = picture.width - 1;
        while (first < last && row[first].r == 0) ++first;
        while (last > first && row[last].r == 0) --last;
        for (int x = first; x < last; ++x) partlyCovered += row[x].r > 0 && row[x].r < 255;
        // These rows go through the whole picture, from its left edge to its right edge.
        const bool goesThrough = y > 270 && y < 380;
        if (goesThrough) {
            EXPECT_LE(std::count_if(row + first, row + last, [](auto& c) { return c.r < 255; }), 2) << y;
        }
    }
    EXPECT_GT(partlyCovered, 300);
}

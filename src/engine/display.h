// Where the picture goes: a window, or only memory. Both are drawn by the same code and look the same.
#pragma once
#include "engine/app.h"
#include "engine/texture.h"

union SDL_Event;

namespace Engine {

class Display {
public:
    static void OpenWindow(Text title, int width, int height);
    static void OpenHidden(int width, int height);  // what tests and screenshots draw on; also the state at the start
    static void Close();

    // Frames until the program quits. Events go to `Events`, in their order, before the frame's step.
    static void Run();
    static Signal<const SDL_Event&>& Events();
    static Vec2 ToScreen(Vec2 window);  // a place in the window as the screen counts

    static const Bitmap& Picture();  // as last drawn; an idle screen is not redrawn
    static int PicturesDrawn();
    static void Redraw();            // now, if anything has changed
    static void SaveScreenshot(const std::filesystem::path& png);
};

// The part of the window that the game fills, always of a phone's or tablet's shape. Pixels from its lower left corner.
class Screen {
public:
    static Vec2 Size();
    static float Dpi() { return Size().x / 2.7f; }  // of a phone of this width
    static Rect SafeArea() { return {0, 0, Size().x, Size().y}; }
};

}

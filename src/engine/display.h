// Where the picture goes: a window, or only memory. Both are drawn by the same code and look the same.
#pragma once
#include "engine/app.h"
#include "engine/texture.h"

union SDL_Event;

namespace Engine {

class Display {
public:
    // As the player has left it; before, in the shape of the display, or filling a small one. Throws when there is none.
    static void OpenWindow(const Text& title);
    static void OpenHidden(int width, int height);  // draws when somebody looks; so it is at the start, too
    static void Close();
    static void Minimize();  // out of the way; the program goes on
    static void BringToFront();
    // where no screen can: waits until it has been read
    static void ShowFailure(const char* title, const char* message);
    static void SetTitle(const Text& title);
    // without it the program ends as soon as the player closes the window
    static void AskBeforeClosing(Function<bool()> mayClose);
    static void CloseButton();  // he does

    // Frames until the program quits. Each event of the system is told before the frame's step, in order.
    static void Run();
    static Signal<const SDL_Event&>& Events();
    static Vec2 ToScreen(Vec2 window);  // a place in the window, as the screen counts

    // What the cameras show now; drawn only if something has changed since the last time.
    static const Bitmap& Picture();
    static int PicturesDrawn();
    static bool StandsStill();  // nothing has changed since this was asked last
    static void SaveScreenshot(const std::filesystem::path& png);
};

// The part of the window that the game fills: all of it, unless it is a mere strip. Pixels from its lower left corner.
class Screen {
public:
    static Vec2 Size();
    static float Dpi() { return std::min(Size().x, Size().y * 9 / 16) / 2.7f; }  // of a phone that is as high
    static void KeepAwake(bool awake);  // or else it sleeps when the system says
};

}

// The window with the game's picture, or only a picture in memory. Both are drawn by the same code and look
// the same.
#pragma once
#include "engine/app.h"
#include "engine/texture.h"

union SDL_Event;

namespace Engine {

class Display {
public:
    // Opens the window as the player left it the last time. The first time, its size suits the display, and
    // it fills a small one. Throws if there is no display.
    static void OpenWindow(const Text& title);
    // Draws into memory, and only when Picture() is called. This is also how the program starts.
    static void OpenHidden(int width, int height);
    static void Close();
    static void Minimize();
    static void BringToFront();
    static bool IsFullScreen();  // whether the window fills the whole screen, without a frame
    // Shows an error in a message box of the system, for when the game can't show a screen. Returns when
    // the player has closed the box.
    static void ShowFailure(const char* title, const char* message);
    static void SetTitle(const Text& title);
    // Has `mayClose` decide whether the program ends when the player closes the window. Without it, the
    // program always ends.
    static void AskBeforeClosing(Function<bool()> mayClose);
    static void HandleCloseButton();  // called when the player closes the window

    // Runs frames until the program quits. Before each frame, Events() reports the system's events in order.
    static void Run();
    static Signal<const SDL_Event&>& Events();
    // Converts a point of the window, as the system reports it, to a point of Screen.
    static Vec2 ToScreen(Vec2 window);
    // Tells input methods, which many languages need for typing, where the cursor is on Screen. There they
    // show what the player is composing.
    static void SetCursorArea(const Rect& area);

    // Returns what the cameras show. It is only drawn again if something has changed.
    static const Bitmap& Picture();
    static int DrawnPictureCount();
    static bool CheckStandstill();  // true if nothing has changed since the last call
    static void SaveScreenshot(const std::filesystem::path& png);
};

// The part of the window that the game fills: all of it, unless the window is extremely narrow or wide.
// Points on the screen count pixels from its lower left corner.
class Screen {
public:
    static Vec2 Size();
    // Assumes that the screen belongs to a phone: it is 2.7 inches wide, or a 9:16 part of it is.
    static float Dpi() { return std::min(Size().x, Size().y * 9 / 16) / 2.7f; }
    static void KeepAwake(bool awake);  // true: it stays on while the player is in the game
};

}

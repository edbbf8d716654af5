#include "engine/display.h"

#include <SDL.h>

#include "base/files.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/painter.h"

namespace Engine {

namespace {

constexpr float Narrowest = 9 / 21.f, Widest = 3 / 4.f;  // width to height of the screen
constexpr Color32 Beside{24, 20, 17, 255};                // a window's edges that the screen leaves free

SDL_Window* window = nullptr;
int outerWidth = 366, outerHeight = 650;  // in pixels, of the whole window
Bitmap picture;
int drawn = 0;

SDL_Rect Area() {
    int width = std::min(outerWidth, int(std::lround(outerHeight * Widest)));
    int height = std::min(outerHeight, int(std::lround(outerWidth / Narrowest)));
    return {(outerWidth - width) / 2, (outerHeight - height) / 2, std::max(1, width), std::max(1, height)};
}

void Resize(int width, int height) {
    outerWidth = std::max(1, width), outerHeight = std::max(1, height);
    App::PictureChanged();
    Canvas::FitAll();
}

// Straight into the window's own memory: what is drawn already needs no graphics driver.
void Show() {
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface) return;  // just being resized: the next event brings another
    SDL_FillRect(surface, nullptr, SDL_MapRGB(surface->format, Beside.r, Beside.g, Beside.b));
    auto* from = SDL_CreateRGBSurfaceWithFormatFrom(picture.pixels.data(), picture.width, picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetSurfaceBlendMode(from, SDL_BLENDMODE_NONE);
    SDL_Rect area = Area();
    SDL_BlitSurface(from, nullptr, surface, &area);
    SDL_FreeSurface(from);
    SDL_UpdateWindowSurface(window);
}

void DrawWindow() {
    if (!window) return;
    int before = drawn;
    Display::Picture();
    if (drawn != before) Show();
}

void FitWindow() {
    if (SDL_Surface* surface = SDL_GetWindowSurface(window)) Resize(surface->w, surface->h);
}

void Handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return App::Quit();
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: return FitWindow();
    case SDL_WINDOWEVENT_EXPOSED: return Show();
    case SDL_WINDOWEVENT_FOCUS_GAINED: return App::SetFocus(true);
    case SDL_WINDOWEVENT_FOCUS_LOST: return App::SetFocus(false);
    case SDL_WINDOWEVENT_MINIMIZED: return App::SetPaused(true);
    case SDL_WINDOWEVENT_RESTORED: return App::SetPaused(false);
    }
}

}

void Display::OpenWindow(const Text& title, int width, int height) {
    Close();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw InvalidOperation(Concat("No window can be opened: ", SDL_GetError()));
    std::string_view driver = SDL_GetCurrentVideoDriver();
    if ((driver == "offscreen" || driver == "dummy") && !getenv("SDL_VIDEODRIVER")) {  // what is left when nothing can be seen
        Close();
        throw InvalidOperation("No window can be opened: there is no display");
    }
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // X11 takes pixels as they are; a way round a graphics driver only costs time.
    if (driver == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0 && room.h < height * 10 / 9) {  // leaves room for the title bar
        width = width * (room.h * 9 / 10) / height, height = room.h * 9 / 10;
    }
    window = SDL_CreateWindow(title.CStr(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window || !SDL_GetWindowSurface(window)) {
        std::string why = SDL_GetError();
        Close();
        throw InvalidOperation(Concat("No window can be opened: ", why));
    }
    SDL_SetWindowMinimumSize(window, 240, 400);
    FitWindow();
    App::At(App::Point::Draw, &DrawWindow);
}

void Display::OpenHidden(int width, int height) {
    Close();
    Resize(width, height);
}

void Display::Close() {
    if (window) SDL_DestroyWindow(window);
    window = nullptr;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Display::Minimize() {
    if (window) SDL_MinimizeWindow(window);
}

Signal<const SDL_Event&>& Display::Events() {
    static auto& events = *new Signal<const SDL_Event&>;
    return events;
}

void Display::Run() {
    double last = Time::SinceStart();
    while (!App::Quitting()) {
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            Handle(event);
            try {
                Events().Raise(event);
            } catch (...) {
                MainThread::Report("Input");
            }
        }
        double now = Time::SinceStart();
        App::Step(std::min(now - std::exchange(last, now), 0.25));
        double rest = now + 1.0 / std::max(1, Time::targetFrameRate) - Time::SinceStart();
        if (rest > 0) SDL_Delay(uint32_t(rest * 1000));
    }
}

Vec2 Display::ToScreen(Vec2 at) {
    SDL_Rect area = Area();
    int width = outerWidth, height = outerHeight;
    if (window) SDL_GetWindowSize(window, &width, &height);  // in points, where pixels are finer
    Vec2 pixel{at.x * outerWidth / std::max(1, width), at.y * outerHeight / std::max(1, height)};
    return {pixel.x - area.x, area.h - (pixel.y - area.y)};
}

const Bitmap& Display::Picture() {
    SDL_Rect area = Area();
    if (!App::_pictureChanged && drawn > 0) return picture;
    if (picture.width != area.w || picture.height != area.h) picture = Bitmap(area.w, area.h);
    std::ranges::fill(picture.pixels, Color32{0, 0, 0, 255});
    Canvas::FitAll();
    for (Camera* camera : Camera::All()) {
        if (auto& target = *camera->target) {
            target->_levels.resize(1);
            Painter::Draw(*camera, target->_levels[0]);
        } else {
            Painter::Draw(*camera, picture);
        }
    }
    App::_pictureChanged = false;
    ++drawn;
    return picture;
}

int Display::PicturesDrawn() { return drawn; }

void Display::SaveScreenshot(const std::filesystem::path& png) {
    if (!WriteFile(png, Texture(Picture()).EncodePng())) throw IoError(Concat("Can't write the screenshot ", png.string()));
}

void Screen::KeepAwake(bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

Vec2 Screen::Size() {
    SDL_Rect area = Area();
    return {float(area.w), float(area.h)};
}

}

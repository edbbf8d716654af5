#include "engine/display.h"

#include <SDL.h>

#include <clocale>
#include <csignal>

#include "base/files.h"
#include "base/wake.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/painter.h"
#include "engine/preferences.h"

int HearStickyKeys(void*, SDL_Event* event);

namespace Engine {

namespace {

// width to height of the screen: a phone's, a cinema's
constexpr float Narrowest = 9 / 21.f, Widest = 12 / 5.f;
constexpr int smallestWidth = 240, smallestHeight = 400;  // of a window
SDL_Window* window = nullptr;
int outerWidth = 366, outerHeight = 650;  // in pixels, of the whole window
Bitmap picture;
std::vector<Piece> shown;           // in the picture; nothing after a change of size
std::vector<Raster::Area> waiting;   // what of it the window doesn't show yet
int drawn = 0;

SDL_Rect Area() {
    int width = std::min(outerWidth, int(std::lround(outerHeight * Widest)));
    int height = std::min(outerHeight, int(std::lround(outerWidth / Narrowest)));
    return {(outerWidth - width) / 2, (outerHeight - height) / 2, std::max(1, width), std::max(1, height)};
}

void Resize(int width, int height) {
    outerWidth = std::max(1, width), outerHeight = std::max(1, height);
    shown.clear();
    App::PictureChanged();
    Canvas::FitAll();
}

void Copy(Bitmap& from, SDL_Surface* to, int x, int y, const Raster::Area& part) {
    auto* pixels = SDL_CreateRGBSurfaceWithFormatFrom(
        from.pixels.data(), from.width, from.height, 32, from.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetSurfaceBlendMode(pixels, SDL_BLENDMODE_NONE);
    SDL_Rect source{part.left, part.top, part.right - part.left, part.bottom - part.top},
        target{x + part.left, y + part.top, 0, 0};
    SDL_BlitSurface(pixels, &source, to, &target);
    SDL_FreeSurface(pixels);
}

// The colours of the picture's edge. Of nine pixels around each the middle one counts: broad bands go on as they are, and
// a falling piece of confetti doesn't flash beside the screen.
std::vector<Color32> Edge(auto&& pixel, int length) {
    std::vector<Color32> colors;
    for (int i = 0; i < length; ++i) {
        std::array<Color32, 9> near;
        for (int n = 0; n < 9; ++n) {
            near[size_t(n)] = pixel(std::clamp(i + (n - 4) * length / 128, 0, length - 1));
        }
        auto middle = [&](uint8_t Color32::* channel) {
            return std::ranges::nth_element(near, near.begin() + 4, {}, channel), near[4].*channel;
        };
        colors.push_back({middle(&Color32::r), middle(&Color32::g), middle(&Color32::b), 255});
    }
    return colors;
}

// What a window has beside the screen: the picture's edge goes on outwards, ever darker.
void ShowBeside(SDL_Surface* surface, const SDL_Rect& area) {
    for (bool after : {false, true}) {
        bool upright = area.w < outerWidth;
        int depth = upright ? (after ? outerWidth - area.x - area.w : area.x)
            : after         ? outerHeight - area.y - area.h
                            : area.y;
        if (depth <= 0) continue;
        auto colors = Edge(
            [&](int i) {
                return upright ? picture.Row(i)[after ? area.w - 1 : 0]
                               : picture.Row(after ? area.h - 1 : 0)[i];
            },
            upright ? area.h : area.w);
        Bitmap bar(upright ? depth : area.w, upright ? area.h : depth);
        for (int y = 0; y < bar.height; ++y) {
            for (int x = 0; x < bar.width; ++x) {
                int out = upright ? x : y, rest = 256 - 100 * (after ? out : depth - 1 - out) / depth;
                Color32 c = colors[size_t(upright ? y : x)];
                bar.Row(y)[x] = {
                    uint8_t(c.r * rest >> 8), uint8_t(c.g * rest >> 8), uint8_t(c.b * rest >> 8), 255};
            }
        }
        Copy(bar, surface, after && upright ? area.x + area.w : 0, after && !upright ? area.y + area.h : 0,
            {0, 0, bar.width, bar.height});
    }
}

void FitWindow() {
    if (SDL_Surface* surface = SDL_GetWindowSurface(window)) Resize(surface->w, surface->h);
}

// Straight into the window's own memory: what is drawn already needs no graphics driver. Only what has changed goes there.
void Show() {
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface) return;  // just being resized: the next event brings another
    // its event is still to come: the next frame has all
    if (surface->w != outerWidth || surface->h != outerHeight) return FitWindow();
    SDL_Rect area = Area();
    std::vector<SDL_Rect> changed;
    bool edge = false;
    for (auto& part : std::exchange(waiting, {})) {
        Copy(picture, surface, area.x, area.y, part);
        const SDL_Rect place{
            area.x + part.left, area.y + part.top, part.right - part.left, part.bottom - part.top};
        // X11 ends the program for one beyond the edge
        if (SDL_Rect seen; SDL_IntersectRect(&place, &surface->clip_rect, &seen)) changed.push_back(seen);
        edge |= part.left == 0 || part.right == area.w || part.top == 0 || part.bottom == area.h;
    }
    if (edge && (area.w < outerWidth || area.h < outerHeight)) {
        ShowBeside(surface, area);
        changed = {{0, 0, outerWidth, outerHeight}};
    }
    SDL_UpdateWindowSurfaceRects(window, changed.data(), int(changed.size()));
}

void ShowAll() {
    Display::Picture();  // in the window's new size
    waiting = {{0, 0, picture.width, picture.height}};
    Show();
}

void DrawWindow() {
    if (!window || App::Paused()) return;
    Display::Picture();
    if (!waiting.empty()) Show();
}

constexpr const char *keptWidth = "window-width", *keptHeight = "window-height",
                     *keptMaximized = "window-maximized", *keptWhole = "window-whole-screen",
                     *keptDisplay = "window-display";

// Wide on a wide display, and always with room around it.
SDL_Point SizeFor(const SDL_Rect& room) {
    const int height =
        std::min(room.h * 6 / 7, room.w > room.h ? room.w * 6 / 7 * 9 / 16 : room.w * 6 / 7 * 16 / 9);
    return {room.w > room.h ? height * 16 / 9 : height * 9 / 16, height};
}

// For the next start.
void KeepSize() {
    auto& kept = Preferences::Shared();
    kept.Set(keptDisplay, SDL_GetWindowDisplayIndex(window));
    const bool whole = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    kept.Set(keptWhole, int(whole));
    if (whole) return;
    bool maximized = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
    kept.Set(keptMaximized, int(maximized));
    if (maximized) return;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    kept.Set(keptWidth, width), kept.Set(keptHeight, height);
}

void SetIcon() {
    const auto file = ReadFile(Device::ContentFolder() / "pictures/lexaro.png");
    if (!file) return;
    Bitmap icon = Bitmap::Decode(*file);
    auto* pixels = SDL_CreateRGBSurfaceWithFormatFrom(
        icon.pixels.data(), icon.width, icon.height, 32, icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, pixels);
    SDL_FreeSurface(pixels);
}

Function<bool()>& MayClose() {
    static auto& mayClose = *new Function<bool()>;
    return mayClose;
}

// F11 and Alt+Enter fill the whole screen, and give it back. True: the game need not hear of this key.
bool TogglesWholeScreen(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || !window) return false;
    auto& key = event.key.keysym;
    const bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
    // AltGr may still be held from writing "€"
    if (key.sym != SDLK_F11 && !(isEnter && (key.mod & KMOD_LALT))) return false;
    if (event.key.repeat) return true;
    const bool whole = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(window, whole ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // as it was before: SDL has forgotten it
    if (whole && Preferences::Shared().GetInt(keptMaximized)) SDL_MaximizeWindow(window);
    return true;
}

void Handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return App::Quit();  // a signal
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_CLOSE: return Display::CloseButton();
        case SDL_WINDOWEVENT_SIZE_CHANGED: return FitWindow(), KeepSize();
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: return KeepSize();
        // it is in sight again, even if the desktop tells of nothing else
        case SDL_WINDOWEVENT_EXPOSED: return App::SetPaused(false), ShowAll();
        case SDL_WINDOWEVENT_FOCUS_GAINED: return App::SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return App::SetFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED: return App::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
            App::SetPaused(false);
            // else it came back behind others, with its workspace
            if (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) App::SetFocus(true);
            return;
    }
}

}

void Display::OpenWindow(const Text& title) {
    Close();
    // else X11 keeps the old title when the new one has a dash or an umlaut
    std::setlocale(LC_CTYPE, "C.UTF-8");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // read only at the start
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw InvalidOperation(Concat("No window can be opened: ", SDL_GetError()));
    }
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    SDL_SetEventFilter(&HearStickyKeys, nullptr);
    std::string_view driver = SDL_GetCurrentVideoDriver();
    if ((driver == "offscreen" || driver == "dummy") &&
        !getenv("SDL_VIDEODRIVER")) {  // what is left when nothing can be seen
        Close();
        throw InvalidOperation("No window can be opened: there is no display");
    }
    // A closed terminal ends the game as SIGTERM does, unless nohup started it. The shell and the system may both tell of it.
    auto hangUp = [](int) { std::signal(SIGHUP, SIG_IGN), std::raise(SIGTERM); };
    if (std::signal(SIGHUP, hangUp) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may ask first
    // a click from another window counts, as it does everywhere
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // pixels; what lies beside it is clicked for itself
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "8");
    auto& kept = Preferences::Shared();
    SDL_Rect room{0, 0, 1280, 800};
    const int display = std::clamp(kept.GetInt(keptDisplay), 0, std::max(0, SDL_GetNumVideoDisplays() - 1));
    SDL_GetDisplayUsableBounds(display, &room);
    SDL_Point size{kept.GetInt(keptWidth), kept.GetInt(keptHeight)};
    // from a larger display
    if (size.x < smallestWidth || size.y < smallestHeight || size.x > room.w || size.y > room.h) {
        size = SizeFor(room);
    }
    // a small laptop has no room to spare
    const bool fills = kept.GetInt(keptMaximized) || (!kept.GetInt(keptWidth) && size.y < 720);
    uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | (fills ? SDL_WINDOW_MAXIMIZED : 0) |
        (kept.GetInt(keptWhole) ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
    const int middle = int(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
    window = SDL_CreateWindow(title.CStr(), middle, middle, std::max(size.x, smallestWidth),
        std::max(size.y, smallestHeight), flags);
    // X11 takes pixels as they are; a way round a graphics driver only costs time. Those of 30 bits must go that way.
    const bool isCommon = window && SDL_GetWindowPixelFormat(window) != SDL_PIXELFORMAT_UNKNOWN;
    if (driver == "x11" && isCommon) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (!window || !SDL_GetWindowSurface(window)) {
        std::string why = SDL_GetError();
        Close();
        throw InvalidOperation(Concat("No window can be opened: ", why));
    }
    SDL_SetWindowMinimumSize(window, smallestWidth, smallestHeight);
    SetIcon();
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

void Display::AskBeforeClosing(Function<bool()> mayClose) {
    MayClose() = std::move(mayClose);
}

void Display::CloseButton() {
    if (!MayClose() || MayClose()()) {
        App::Quit();
    } else {
        BringToFront();  // there is a question to answer
    }
}

void Display::SetTitle(const Text& title) {
    if (window) SDL_SetWindowTitle(window, title.CStr());
}

void Display::Minimize() {
    if (window) SDL_MinimizeWindow(window);
}

void Display::BringToFront() {
    if (!window) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

void Display::ShowFailure(const char* title, const char* message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, message, window);
}

Signal<const SDL_Event&>& Display::Events() {
    static auto& events = *new Signal<const SDL_Event&>;
    return events;
}

static std::atomic<bool> isWoken = false;

static void Wake() {
    if (isWoken.exchange(true)) return;
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

// Until the next frame is due, or something is there for it. Says whether it is something that the player does: that has to
// wait for a sixtieth of a second at most.
static bool Rest(double last, double longest) {
    constexpr double shortest = 1 / 60.0;
    auto left = [&](double span) { return int((last + span - Time::SinceStart()) * 1000); };
    if (isWoken) return false;
    const int whole = left(longest);
    if (whole <= 0 || !SDL_WaitEventTimeout(nullptr, whole) || isWoken) return false;
    if (const int rest = left(shortest); rest > 0) SDL_Delay(uint32_t(rest));
    return true;
}

void Display::Run() {
    constexpr double afterWork = 0.5;  // what it sets going may need many frames before it is seen
    double last = Time::SinceStart(), busyUntil = 0, rested = 0;
    auto step = [&] {
        const double longest = std::max(0.25, 2.0 / Time::targetFrameRate);  // of a frame; more was a halt
        const double now = Time::SinceStart(), passed = now - std::exchange(last, now),
                     left = std::max(0.0, passed - longest);
        App::Step(passed - left, std::exchange(rested, 0) - left);
    };
    MainThread::SetWaker(&Wake);
    while (!App::Quitting()) {
        if (isWoken.exchange(false)) busyUntil = last + afterWork;
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (TogglesWholeScreen(event)) continue;
            Handle(event);
            try {
                Events().Raise(event);
            } catch (...) {
                MainThread::Report("Input");
            }
        }
        step();
        const int rate = last < busyUntil ? 60 : std::max(1, Time::targetFrameRate);
        // A long rest is over before the player is heard: what he sets in motion begins at its beginning.
        const double before = Time::SinceStart();
        const bool isHeard = Rest(last, 1.0 / rate);
        rested = Time::SinceStart() - before;
        if (isHeard && Time::SinceStart() - last > 0.05) step();
    }
    MainThread::SetWaker(nullptr);
}

Vec2 Display::ToScreen(Vec2 at) {
    SDL_Rect area = Area();
    int width = outerWidth, height = outerHeight;
    if (window) SDL_GetWindowSize(window, &width, &height);  // in points, where pixels are finer
    Vec2 pixel{at.x * outerWidth / std::max(1, width), at.y * outerHeight / std::max(1, height)};
    return {pixel.x - area.x, area.h - (pixel.y - area.y)};
}

static bool pictureIsOld = false;

bool Display::StandsStill() {
    const bool changed = std::exchange(App::_pictureChanged, false);
    pictureIsOld |= changed;
    return !changed;
}

const Bitmap& Display::Picture() {
    SDL_Rect area = Area();
    if (!App::_pictureChanged && !pictureIsOld && drawn > 0) return picture;
    if (shown.empty()) picture = Bitmap(area.w, area.h), waiting.clear();
    Canvas::FitAll();
    std::vector<Camera*> cameras;
    for (Camera* camera : Camera::All()) {
        if (auto& target = *camera->target) {
            Bitmap pixels(target->Width(), target->Height());
            std::vector<Piece> nothing;
            Painter::Draw({&camera, 1}, {0, 0, 0, 0}, pixels, nothing);
            target->Upload(std::move(pixels));
        } else {
            cameras.push_back(camera);
        }
    }
    auto changed = Painter::Draw(cameras, {0, 0, 0, 255}, picture, shown);
    if (window) waiting.insert(waiting.end(), changed.begin(), changed.end());
    App::_pictureChanged = pictureIsOld = false;
    drawn += !changed.empty();
    return picture;
}

int Display::PicturesDrawn() {
    return drawn;
}

void Display::SaveScreenshot(const std::filesystem::path& png) {
    if (!WriteFile(png, Texture(Picture()).EncodePng())) {
        throw IoError(Concat("Can't write the screenshot ", png.string()));
    }
}

void Screen::KeepAwake(bool awake) {
    awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

Vec2 Screen::Size() {
    SDL_Rect area = Area();
    return {float(area.w), float(area.h)};
}

}

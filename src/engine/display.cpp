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

// The limits of the screen's width divided by its height, like those of a phone and of a cinema.
constexpr float Narrowest = 9 / 21.f, Widest = 12 / 5.f;
constexpr int smallestWidth = 240, smallestHeight = 400;
SDL_Window* window = nullptr;
int outerWidth = 366, outerHeight = 650;  // in pixels, of the whole window
Bitmap picture;
std::vector<Piece> shown;           // what `picture` consists of; empty after a change of size
std::vector<Raster::Area> waiting;  // parts of `picture` that the window doesn't show yet
int drawn = 0;

// The place of Screen in the window, from the upper left corner.
SDL_Rect Area() {
    int width = std::min(outerWidth, int(std::lround(outerHeight * Widest)));
    int height = std::min(outerHeight, int(std::lround(outerWidth / Narrowest)));
    return {(outerWidth - width) / 2, (outerHeight - height) / 2, std::max(1, width), std::max(1, height)};
}

void Resize(int width, int height) {
    outerWidth = std::max(1, width);
    outerHeight = std::max(1, height);
    shown.clear();
    App::PictureChanged();
    Canvas::FitAll();
}

void Copy(Bitmap& from, SDL_Surface* to, int x, int y, const Raster::Area& part) {
    auto* pixels = SDL_CreateRGBSurfaceWithFormatFrom(from.pixels.data(), from.width, from.height,
        /*depth=*/32, /*pitch=*/from.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetSurfaceBlendMode(pixels, SDL_BLENDMODE_NONE);
    SDL_Rect source{part.left, part.top, part.right - part.left, part.bottom - part.top};
    SDL_Rect target{x + part.left, y + part.top, 0, 0};
    SDL_BlitSurface(pixels, &source, to, &target);
    SDL_FreeSurface(pixels);
}

// The colours along an edge of the picture. Each is the median of nine pixels, so that broad areas keep
// their colour and a falling piece of confetti doesn't flash beside the screen.
std::vector<Color32> Edge(auto&& pixel, int length) {
    std::vector<Color32> colors;
    for (int i = 0; i < length; ++i) {
        std::array<Color32, 9> near;
        for (int n = 0; n < 9; ++n) {
            near[size_t(n)] = pixel(std::clamp(i + (n - 4) * length / 128, 0, length - 1));
        }
        auto median = [&](uint8_t Color32::* channel) {
            std::ranges::nth_element(near, near.begin() + 4, {}, channel);
            return near[4].*channel;
        };
        colors.push_back({median(&Color32::r), median(&Color32::g), median(&Color32::b), 255});
    }
    return colors;
}

// Fills the bars that a window has beside the screen: the colours of the picture's edge go on outwards and
// get darker.
void ShowBeside(SDL_Surface* surface, const SDL_Rect& area) {
    for (bool after : {false, true}) {  // the left and the right bar, or the upper and the lower one
        const bool isUpright = area.w < outerWidth;
        int depth;
        if (isUpright) {
            depth = after ? outerWidth - area.x - area.w : area.x;
        } else {
            depth = after ? outerHeight - area.y - area.h : area.y;
        }
        if (depth <= 0) continue;
        auto pixelAtEdge = [&](int i) {
            if (isUpright) return picture.Row(i)[after ? area.w - 1 : 0];
            return picture.Row(after ? area.h - 1 : 0)[i];
        };
        const int length = isUpright ? area.h : area.w;
        auto colors = Edge(pixelAtEdge, length);
        Bitmap bar = isUpright ? Bitmap(depth, length) : Bitmap(length, depth);
        for (int y = 0; y < bar.height; ++y) {
            for (int x = 0; x < bar.width; ++x) {
                const int across = isUpright ? x : y;
                const int distance = after ? across : depth - 1 - across;
                const int brightness = 256 - 100 * distance / depth;
                Color32 c = colors[size_t(isUpright ? y : x)];
                bar.Row(y)[x] = {uint8_t(c.r * brightness >> 8), uint8_t(c.g * brightness >> 8),
                    uint8_t(c.b * brightness >> 8), 255};
            }
        }
        const int left = after && isUpright ? area.x + area.w : 0;
        const int top = after && !isUpright ? area.y + area.h : 0;
        Copy(bar, surface, left, top, {0, 0, bar.width, bar.height});
    }
}

void FitWindow() {
    if (SDL_Surface* surface = SDL_GetWindowSurface(window)) Resize(surface->w, surface->h);
}

// Copies what has changed into the window's own memory. The picture is finished, so no graphics driver is
// needed.
void Show() {
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface) return;  // the window is being resized, and another event will follow
    // The event for the new size is still to come. The next frame draws everything.
    if (surface->w != outerWidth || surface->h != outerHeight) return FitWindow();
    SDL_Rect area = Area();
    std::vector<SDL_Rect> changed;
    bool hasEdgeChanged = false;
    for (auto& part : std::exchange(waiting, {})) {
        Copy(picture, surface, area.x, area.y, part);
        const SDL_Rect place{
            area.x + part.left, area.y + part.top, part.right - part.left, part.bottom - part.top};
        // X11 ends the program if a rectangle reaches beyond the window.
        if (SDL_Rect seen; SDL_IntersectRect(&place, &surface->clip_rect, &seen)) changed.push_back(seen);
        hasEdgeChanged |= part.left == 0 || part.right == area.w || part.top == 0 || part.bottom == area.h;
    }
    if (hasEdgeChanged && (area.w < outerWidth || area.h < outerHeight)) {
        ShowBeside(surface, area);
        changed = {{0, 0, outerWidth, outerHeight}};
    }
    SDL_UpdateWindowSurfaceRects(window, changed.data(), int(changed.size()));
}

void ShowAll() {
    Display::Picture();  // draws it in the window's new size
    waiting = {{0, 0, picture.width, picture.height}};
    Show();
}

void DrawWindow() {
    if (!window || App::Paused()) return;
    Display::Picture();  // draws it if something has changed
    if (!waiting.empty()) Show();
}

// The names under which the preferences keep the window's state.
constexpr const char* keptWidth = "window-width";
constexpr const char* keptHeight = "window-height";
constexpr const char* keptMaximized = "window-maximized";
constexpr const char* keptWhole = "window-whole-screen";
constexpr const char* keptDisplay = "window-display";

// The size of the first window: 16:9 on a wide display and 9:16 on a high one, with some space around it.
SDL_Point SizeFor(const SDL_Rect& room) {
    const bool isWide = room.w > room.h;
    const int heightForWidth = isWide ? room.w * 6 / 7 * 9 / 16 : room.w * 6 / 7 * 16 / 9;
    const int height = std::min(room.h * 6 / 7, heightForWidth);
    return {isWide ? height * 16 / 9 : height * 9 / 16, height};
}

// Saves the window's state for the next start.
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
    kept.Set(keptWidth, width);
    kept.Set(keptHeight, height);
}

void SetIcon() {
    const auto file = ReadFile(Device::ContentFolder() / "pictures/lexaro.png");
    if (!file) return;
    Bitmap icon = Bitmap::Decode(*file);
    auto* pixels = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height,
        /*depth=*/32, /*pitch=*/icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, pixels);
    SDL_FreeSurface(pixels);
}

Function<bool()>& MayClose() {
    static auto& mayClose = *new Function<bool()>;
    return mayClose;
}

// F11 and Alt+Enter switch to the whole screen and back. Returns true if the event was such a key, so that
// the game ignores it.
bool TogglesWholeScreen(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || !window) return false;
    auto& key = event.key.keysym;
    const bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
    // Only the left Alt key counts. The right one, AltGr, may still be held after writing a "€".
    if (key.sym != SDLK_F11 && !(isEnter && (key.mod & KMOD_LALT))) return false;
    if (event.key.repeat) return true;
    const bool whole = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    SDL_SetWindowFullscreen(window, whole ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // SDL has forgotten that the window was maximised before.
    if (whole && Preferences::Shared().GetInt(keptMaximized)) SDL_MaximizeWindow(window);
    return true;
}

void Handle(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return App::Quit();  // caused by a signal such as SIGTERM
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_CLOSE: return Display::CloseButton();
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            FitWindow();
            KeepSize();
            return;
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: return KeepSize();
        case SDL_WINDOWEVENT_EXPOSED:
            // The window can be seen again. Some desktops report this in no other way.
            App::SetPaused(false);
            ShowAll();
            return;
        case SDL_WINDOWEVENT_FOCUS_GAINED: return App::SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return App::SetFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED: return App::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
            App::SetPaused(false);
            // Without the input focus, the window has only come back with its workspace, behind others.
            if (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) App::SetFocus(true);
            return;
    }
}

// Closing the terminal ends the game like SIGTERM does, unless nohup has started it. SIGHUP may come twice,
// from the shell and from the system; the second one is ignored.
void EndWithTerminal() {
    const auto handlerBefore = std::signal(SIGHUP, [](int) {
        std::signal(SIGHUP, SIG_IGN);
        std::raise(SIGTERM);
    });
    if (handlerBefore == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

}

void Display::OpenWindow(const Text& title) {
    Close();
    // X11 needs a UTF-8 locale: otherwise it keeps the old title when the new one has a dash or an umlaut.
    std::setlocale(LC_CTYPE, "C.UTF-8");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // must be set before SDL_InitSubSystem
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw InvalidOperation(Concat("No window can be opened: ", SDL_GetError()));
    }
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    SDL_SetEventFilter(&HearStickyKeys, nullptr);
    std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL chooses these drivers when there is no display, but the environment may also ask for them.
    const bool isInvisible = driver == "offscreen" || driver == "dummy";
    if (isInvisible && !getenv("SDL_VIDEODRIVER")) {
        Close();
        throw InvalidOperation("No window can be opened: there is no display");
    }
    EndWithTerminal();
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may ask the player first
    // The click that activates the window counts as a click in the game, too.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // In pixels. A second click farther away doesn't make a double click.
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "8");
    auto& kept = Preferences::Shared();
    SDL_Rect room{0, 0, 1280, 800};
    const int display = std::clamp(kept.GetInt(keptDisplay), 0, std::max(0, SDL_GetNumVideoDisplays() - 1));
    SDL_GetDisplayUsableBounds(display, &room);
    SDL_Point size{kept.GetInt(keptWidth), kept.GetInt(keptHeight)};
    // No size has been saved yet, or the window was on a larger display.
    const bool isTooSmall = size.x < smallestWidth || size.y < smallestHeight;
    const bool isTooLarge = size.x > room.w || size.y > room.h;
    if (isTooSmall || isTooLarge) size = SizeFor(room);
    // The first window fills a small display, where there is no space to spare.
    const bool isMaximized = kept.GetInt(keptMaximized) || (!kept.GetInt(keptWidth) && size.y < 720);
    uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (isMaximized) flags |= SDL_WINDOW_MAXIMIZED;
    if (kept.GetInt(keptWhole)) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    const int middle = int(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
    window = SDL_CreateWindow(title.CStr(), middle, middle, std::max(size.x, smallestWidth),
        std::max(size.y, smallestHeight), flags);
    // X11 takes the pixels as they are, so going through a graphics driver would only cost time. Only
    // displays with 30 bits a pixel need that; SDL doesn't know their format.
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
    auto& mayClose = MayClose();
    if (!mayClose || mayClose()) {
        App::Quit();
    } else {
        BringToFront();  // the player has to answer a question first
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

static std::atomic<bool> isWoken = false;  // another thread has work for the next frame

static void Wake() {
    if (isWoken.exchange(true)) return;
    SDL_Event event{};
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

// Waits until the next frame is due or something happens, and returns true if the system has reported an
// event, such as the player's input. Even then, frames are at least 1/60 s apart.
static bool Rest(double last, double longest) {
    constexpr double shortest = 1 / 60.0;
    auto millisecondsLeft = [&](double span) { return int((last + span - Time::SinceStart()) * 1000); };
    if (isWoken) return false;
    const int whole = millisecondsLeft(longest);
    if (whole <= 0) return false;
    const bool hasEvent = SDL_WaitEventTimeout(nullptr, whole);
    if (!hasEvent || isWoken) return false;
    if (const int rest = millisecondsLeft(shortest); rest > 0) SDL_Delay(uint32_t(rest));
    return true;
}

void Display::Run() {
    // Frames come at the full rate for this many seconds after another thread has delivered work, since it
    // may take several frames until the result can be seen.
    constexpr double afterWork = 0.5;
    double last = Time::SinceStart();
    double busyUntil = 0;
    double rested = 0;
    auto step = [&] {
        // A longer frame means that the program was halted. The time beyond that doesn't count.
        const double longest = std::max(0.25, 2.0 / Time::targetFrameRate);
        const double now = Time::SinceStart();
        const double passed = now - std::exchange(last, now);
        const double halted = std::max(0.0, passed - longest);
        App::Step(passed - halted, std::exchange(rested, 0) - halted);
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
        const double before = Time::SinceStart();
        const bool hasEvent = Rest(last, 1.0 / rate);
        rested = Time::SinceStart() - before;
        // After a long rest, a frame passes before the event is handled. Otherwise an animation that the
        // event starts would skip as much time as the rest has taken.
        const bool wasLongRest = Time::SinceStart() - last > 0.05;
        if (hasEvent && wasLongRest) step();
    }
    MainThread::SetWaker(nullptr);
}

Vec2 Display::ToScreen(Vec2 at) {
    SDL_Rect area = Area();
    int width = outerWidth;
    int height = outerHeight;
    if (window) SDL_GetWindowSize(window, &width, &height);  // in points, which may be larger than pixels
    Vec2 pixel{at.x * outerWidth / std::max(1, width), at.y * outerHeight / std::max(1, height)};
    return {pixel.x - area.x, area.h - (pixel.y - area.y)};
}

static bool pictureIsOld = false;  // CheckStandstill has noticed a change that isn't drawn yet

bool Display::StandsStill() {
    const bool changed = std::exchange(App::_pictureChanged, false);
    pictureIsOld |= changed;
    return !changed;
}

const Bitmap& Display::Picture() {
    SDL_Rect area = Area();
    if (!App::_pictureChanged && !pictureIsOld && drawn > 0) return picture;
    if (shown.empty()) {
        picture = Bitmap(area.w, area.h);
        waiting.clear();
    }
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
    pictureIsOld = false;
    App::_pictureChanged = false;
    if (!changed.empty()) ++drawn;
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
    if (awake) {
        SDL_DisableScreenSaver();
    } else {
        SDL_EnableScreenSaver();
    }
}

Vec2 Screen::Size() {
    SDL_Rect area = Area();
    return {float(area.w), float(area.h)};
}

}

#include "engine/display.h"

#include <SDL.h>

#include <clocale>
#include <csignal>

#include "base/files.h"
#include "base/wake.h"
#include "engine/camera.h"
#include "engine/canvas.h"
#include "engine/device.h"
#include "engine/label.h"
#include "engine/painter.h"
#include "engine/player_attention.h"
#include "engine/preferences.h"
#include "engine/system_fonts.h"
#include "engine/x11.h"

namespace Engine {

namespace {

// The limits of the screen's width divided by its height, like those of a phone and of a cinema.
constexpr float MinAspectRatio = 9 / 21.f, MaxAspectRatio = 12 / 5.f;
constexpr int MinWindowWidth = 240, MinWindowHeight = 400;
SDL_Window* window = nullptr;
int windowWidth = 366, windowHeight = 650;  // in pixels, of the whole window
Bitmap picture;
Shown shown;  // describes `picture`; empty after a change of size
std::vector<Raster::Area> pendingAreas;  // parts of `picture` that the window doesn't show yet
int drawnPictureCount = 0;
bool isInFront = true;        // the window has the input focus
bool needsScreenOn = false;  // what Screen::KeepAwake was last told

// The place of Screen in the window, from the upper left corner.
SDL_Rect ScreenArea() {
    int width = std::min(windowWidth, int(std::lround(windowHeight * MaxAspectRatio)));
    int height = std::min(windowHeight, int(std::lround(windowWidth / MinAspectRatio)));
    return {(windowWidth - width) / 2, (windowHeight - height) / 2, std::max(1, width), std::max(1, height)};
}

void ResizePicture(int width, int height) {
    windowWidth = std::max(1, width);
    windowHeight = std::max(1, height);
    shown = {};
    App::RequestRedraw();
    Canvas::FitAll();
}

void CopyPixels(Bitmap& from, SDL_Surface* to, int x, int y, const Raster::Area& part) {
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
std::vector<Color32> EdgeColors(auto&& pixel, int length) {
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
void FillBars(SDL_Surface* surface, const SDL_Rect& area) {
    for (bool after : {false, true}) {  // the left and the right bar, or the upper and the lower one
        const bool isUpright = area.w < windowWidth;
        int depth;
        if (isUpright) {
            depth = after ? windowWidth - area.x - area.w : area.x;
        } else {
            depth = after ? windowHeight - area.y - area.h : area.y;
        }
        if (depth <= 0) continue;
        auto pixelAtEdge = [&](int i) {
            if (isUpright) return picture.Row(i)[after ? area.w - 1 : 0];
            return picture.Row(after ? area.h - 1 : 0)[i];
        };
        const int length = isUpright ? area.h : area.w;
        auto colors = EdgeColors(pixelAtEdge, length);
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
        CopyPixels(bar, surface, left, top, {0, 0, bar.width, bar.height});
    }
}

void FitPictureToWindow() {
    if (SDL_Surface* surface = SDL_GetWindowSurface(window)) ResizePicture(surface->w, surface->h);
}

// Copies what has changed into the window's own memory. The picture is finished, so no graphics driver is
// needed.
void ShowChanges() {
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    if (!surface) return;  // the window is being resized, and another event will follow
    // The event for the new size is still to come. The next frame draws everything.
    if (surface->w != windowWidth || surface->h != windowHeight) return FitPictureToWindow();
    SDL_Rect area = ScreenArea();
    std::vector<SDL_Rect> changed;
    bool hasEdgeChanged = false;
    for (auto& part : std::exchange(pendingAreas, {})) {
        CopyPixels(picture, surface, area.x, area.y, part);
        const SDL_Rect place{
            area.x + part.left, area.y + part.top, part.right - part.left, part.bottom - part.top};
        // X11 ends the program if a rectangle reaches beyond the window.
        if (SDL_Rect seen; SDL_IntersectRect(&place, &surface->clip_rect, &seen)) changed.push_back(seen);
        hasEdgeChanged |= part.left == 0 || part.right == area.w || part.top == 0 || part.bottom == area.h;
    }
    if (hasEdgeChanged && (area.w < windowWidth || area.h < windowHeight)) {
        FillBars(surface, area);
        changed = {{0, 0, windowWidth, windowHeight}};
    }
    SDL_UpdateWindowSurfaceRects(window, changed.data(), int(changed.size()));
}

void ShowWholePicture() {
    Display::Picture();  // draws it in the window's new size
    pendingAreas = {{0, 0, picture.width, picture.height}};
    ShowChanges();
}

// The screen stays on only while the player is in the game. Otherwise a match that was left open would keep
// the computer from locking itself, or awake until its battery is empty.
void UpdateScreenSaver() {
    constexpr double maxRest = 600;  // seconds; no round against the clock lasts as long
    if (needsScreenOn && isInFront && SecondsSinceInput() < maxRest) {
        SDL_DisableScreenSaver();
    } else {
        SDL_EnableScreenSaver();
    }
}

void DrawWindow() {
    if (!window || App::IsPaused()) return;
    UpdateScreenSaver();  // the player may have gone away, or come back
    Display::Picture();  // draws it if something has changed
    if (!pendingAreas.empty()) ShowChanges();
}

// The names under which the preferences keep the window's state.
constexpr const char* WindowWidthKey = "window-width";
constexpr const char* WindowHeightKey = "window-height";
constexpr const char* WindowMaximizedKey = "window-maximized";
constexpr const char* WholeScreenKey = "window-whole-screen";
constexpr const char* WindowDisplayKey = "window-display";

// The size of the first window: 16:9 on a wide display and 9:16 on a high one, with some space around it.
SDL_Point FirstWindowSize(const SDL_Rect& usableArea) {
    const bool isWide = usableArea.w > usableArea.h;
    const int heightForWidth = isWide ? usableArea.w * 6 / 7 * 9 / 16 : usableArea.w * 6 / 7 * 16 / 9;
    const int height = std::min(usableArea.h * 6 / 7, heightForWidth);
    return {isWide ? height * 16 / 9 : height * 9 / 16, height};
}

// Saves the window's state for the next start.
void SaveWindowState() {
    auto& preferences = Preferences::Shared();
    preferences.Set(WindowDisplayKey, SDL_GetWindowDisplayIndex(window));
    const bool isWholeScreen = Display::IsFullScreen();
    preferences.Set(WholeScreenKey, int(isWholeScreen));
    if (isWholeScreen) return;
    bool isMaximized = SDL_GetWindowFlags(window) & SDL_WINDOW_MAXIMIZED;
    preferences.Set(WindowMaximizedKey, int(isMaximized));
    if (isMaximized) return;
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    preferences.Set(WindowWidthKey, width);
    preferences.Set(WindowHeightKey, height);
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

Function<bool()>& CloseCheck() {
    static auto& mayClose = *new Function<bool()>;
    return mayClose;
}

// F11 and Alt+Enter switch to the whole screen and back. Returns true if the event was such a key, so that
// the game ignores it.
bool HandleWholeScreenKey(const SDL_Event& event) {
    if (event.type != SDL_KEYDOWN || !window) return false;
    auto& key = event.key.keysym;
    // Shift+F11 and the like may be hotkeys of other programs, which X11 also reports to the game.
    const bool isF11 = key.sym == SDLK_F11 && !(key.mod & (KMOD_SHIFT | KMOD_LALT | KMOD_GUI));
    const bool isEnter = key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER;
    // Only the left Alt key counts. The right one, AltGr, may still be held after writing a "€".
    if (!isF11 && !(isEnter && (key.mod & KMOD_LALT))) return false;
    if (event.key.repeat) return true;
    const bool isWholeScreen = Display::IsFullScreen();
    SDL_SetWindowFullscreen(window, isWholeScreen ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    // SDL has forgotten that the window was maximised before.
    if (isWholeScreen && Preferences::Shared().GetInt(WindowMaximizedKey)) SDL_MaximizeWindow(window);
    return true;
}

void SetFocus(bool hasFocus) {
    isInFront = hasFocus;
    UpdateScreenSaver();
    App::SetFocus(hasFocus);
}

void HandleWindowEvent(const SDL_Event& event) {
    if (event.type == SDL_QUIT) return App::Quit();  // caused by a signal such as SIGTERM
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_CLOSE: return Display::HandleCloseButton();
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            FitPictureToWindow();
            SaveWindowState();
            return;
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: return SaveWindowState();
        case SDL_WINDOWEVENT_EXPOSED:
            // The window can be seen again. Some desktops report this in no other way.
            App::SetPaused(false);
            ShowWholePicture();
            return;
        case SDL_WINDOWEVENT_FOCUS_GAINED: return SetFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST: return SetFocus(false);
        case SDL_WINDOWEVENT_MINIMIZED: return App::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
            App::SetPaused(false);
            // Without the input focus, the window has only come back with its workspace, behind others.
            if (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) SetFocus(true);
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
    // These must be set before SDL_InitSubSystem. Desktops list the name while the screen is kept awake.
    SDL_SetHint(SDL_HINT_APP_NAME, title.CStr());
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw InvalidOperation(Concat("No window can be opened: ", SDL_GetError()));
    }
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    SDL_SetEventFilter(&X11::FilterEvent, nullptr);
    std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL chooses these drivers when there is no display, but the environment may also ask for them.
    const bool isInvisible = driver == "offscreen" || driver == "dummy";
    if (isInvisible && !getenv("SDL_VIDEODRIVER")) {
        Close();
        throw InvalidOperation("No window can be opened: there is no display");
    }
    EndWithTerminal();
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // input methods show themselves what is being composed
    SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may ask the player first
    // The click that activates the window counts as a click in the game, too.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // In pixels. A second click farther away doesn't make a double click.
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "8");
    auto& preferences = Preferences::Shared();
    SDL_Rect usableArea{0, 0, 1280, 800};
    const int display =
        std::clamp(preferences.GetInt(WindowDisplayKey), 0, std::max(0, SDL_GetNumVideoDisplays() - 1));
    SDL_GetDisplayUsableBounds(display, &usableArea);
    SDL_Point size{preferences.GetInt(WindowWidthKey), preferences.GetInt(WindowHeightKey)};
    // No size has been saved yet, or the window was on a larger display.
    const bool isTooSmall = size.x < MinWindowWidth || size.y < MinWindowHeight;
    const bool isTooLarge = size.x > usableArea.w || size.y > usableArea.h;
    if (isTooSmall || isTooLarge) size = FirstWindowSize(usableArea);
    // The first window fills a small display, where there is no space to spare.
    const bool isMaximized =
        preferences.GetInt(WindowMaximizedKey) || (!preferences.GetInt(WindowWidthKey) && size.y < 720);
    uint32_t flags = SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (isMaximized) flags |= SDL_WINDOW_MAXIMIZED;
    if (preferences.GetInt(WholeScreenKey)) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    const int middle = int(SDL_WINDOWPOS_CENTERED_DISPLAY(display));
    window = SDL_CreateWindow(title.CStr(), middle, middle, std::max(size.x, MinWindowWidth),
        std::max(size.y, MinWindowHeight), flags);
    // X11 takes the pixels as they are, so going through a graphics driver would only cost time. Only
    // displays with 30 bits a pixel need that; SDL doesn't know their format.
    const bool isCommon = window && SDL_GetWindowPixelFormat(window) != SDL_PIXELFORMAT_UNKNOWN;
    if (driver == "x11" && isCommon) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    if (!window || !SDL_GetWindowSurface(window)) {
        std::string why = SDL_GetError();
        Close();
        throw InvalidOperation(Concat("No window can be opened: ", why));
    }
    SDL_SetWindowMinimumSize(window, MinWindowWidth, MinWindowHeight);
    SetIcon();
    FitPictureToWindow();
    App::CallInEachFrame(App::Point::Draw, &DrawWindow);
    // Not earlier: SDL changes the locale for a moment, which no other thread may use meanwhile.
    SystemFonts::BeginReading(&Label::RebuildAll);
}

void Display::OpenHidden(int width, int height) {
    Close();
    ResizePicture(width, height);
}

void Display::Close() {
    if (window) SDL_DestroyWindow(window);
    window = nullptr;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Display::AskBeforeClosing(Function<bool()> mayClose) {
    CloseCheck() = std::move(mayClose);
}

void Display::HandleCloseButton() {
    auto& mayClose = CloseCheck();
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
    if (!window || X11::BringToFront(window)) return;
    if (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

bool Display::IsFullScreen() {
    return window && SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
}

void Display::ShowFailure(const char* title, const char* message) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title, message, window);
}

Signal<const SDL_Event&>& Display::Events() {
    static auto& events = *new Signal<const SDL_Event&>;
    return events;
}

static std::atomic<bool> isWoken = false;  // another thread has work for the next frame

static void WakeMainLoop() {
    if (isWoken.exchange(true)) return;
    SDL_Event event;
    SDL_zero(event);
    event.type = SDL_USEREVENT;
    SDL_PushEvent(&event);
}

// Waits until the next frame is due or something happens, and returns true if the system has reported an
// event, such as the player's input. Even then, frames are at least 1/60 s apart.
static bool WaitForNextFrame(double lastFrame, double frameSeconds) {
    constexpr double minFrameSeconds = 1 / 60.0;
    auto millisecondsLeft = [&](double span) { return int((lastFrame + span - Time::SinceStart()) * 1000); };
    if (isWoken) return false;
    const int millisecondsToWait = millisecondsLeft(frameSeconds);
    if (millisecondsToWait <= 0) return false;
    const bool hasEvent = SDL_WaitEventTimeout(nullptr, millisecondsToWait);
    if (!hasEvent || isWoken) return false;
    if (const int rest = millisecondsLeft(minFrameSeconds); rest > 0) SDL_Delay(uint32_t(rest));
    return true;
}

void Display::Run() {
    // Frames come at the full rate for this many seconds after another thread has delivered work, since it
    // may take several frames until the result can be seen.
    constexpr double fullRateSeconds = 0.5;
    double lastFrame = Time::SinceStart();
    double busyUntil = 0;
    double waitedSeconds = 0;
    auto step = [&] {
        // A longer frame means that the program was halted. The time beyond that doesn't count.
        const double maxFrameSeconds = std::max(0.25, 2.0 / Time::targetFrameRate);
        const double now = Time::SinceStart();
        const double passed = now - std::exchange(lastFrame, now);
        const double halted = std::max(0.0, passed - maxFrameSeconds);
        App::Step(passed - halted, std::exchange(waitedSeconds, 0) - halted);
    };
    MainThread::SetWaker(&WakeMainLoop);
    while (!App::IsQuitting()) {
        if (isWoken.exchange(false)) busyUntil = lastFrame + fullRateSeconds;
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (HandleWholeScreenKey(event)) continue;
            HandleWindowEvent(event);
            try {
                Events().Raise(event);
            } catch (...) {
                MainThread::Report("Input");
            }
        }
        step();
        const int rate = lastFrame < busyUntil ? 60 : std::max(1, Time::targetFrameRate);
        const double before = Time::SinceStart();
        const bool hasEvent = WaitForNextFrame(lastFrame, 1.0 / rate);
        waitedSeconds = Time::SinceStart() - before;
        // After a long rest, a frame passes before the event is handled. Otherwise an animation that the
        // event starts would skip as much time as the rest has taken.
        const bool wasLongRest = Time::SinceStart() - lastFrame > 0.05;
        if (hasEvent && wasLongRest) step();
    }
    MainThread::SetWaker(nullptr);
}

Vec2 Display::ToScreen(Vec2 at) {
    SDL_Rect area = ScreenArea();
    int width = windowWidth;
    int height = windowHeight;
    if (window) SDL_GetWindowSize(window, &width, &height);  // in points, which may be larger than pixels
    Vec2 pixel{at.x * windowWidth / std::max(1, width), at.y * windowHeight / std::max(1, height)};
    return {pixel.x - area.x, area.h - (pixel.y - area.y)};
}

void Display::SetCursorArea(const Rect& area) {
    if (!window) return;
    const SDL_Rect screen = ScreenArea();
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    const Vec2 points{float(width) / float(windowWidth), float(height) / float(windowHeight)};  // of a pixel
    const Vec2 corner{float(screen.x) + area.x, float(screen.y + screen.h) - area.Max().y};
    const SDL_Rect place{int(corner.x * points.x), int(corner.y * points.y), int(area.width * points.x),
        int(area.height * points.y)};
    SDL_SetTextInputRect(&place);
}

static bool isPictureOld = false;  // CheckStandstill has noticed a change that isn't drawn yet

bool Display::CheckStandstill() {
    const bool changed = std::exchange(App::_isRedrawRequested, false);
    isPictureOld |= changed;
    return !changed;
}

const Bitmap& Display::Picture() {
    SDL_Rect area = ScreenArea();
    if (!App::_isRedrawRequested && !isPictureOld && drawnPictureCount > 0) return picture;
    if (shown.pieces.empty()) {
        picture = Bitmap(area.w, area.h);
        pendingAreas.clear();
    }
    Canvas::FitAll();
    std::vector<Camera*> cameras;
    for (Camera* camera : Camera::All()) {
        if (auto& target = *camera->target) {
            Bitmap pixels(target->Width(), target->Height());
            Shown nothingShown;
            Painter::Draw({&camera, 1}, {0, 0, 0, 0}, pixels, nothingShown);
            target->Upload(std::move(pixels));
        } else {
            cameras.push_back(camera);
        }
    }
    auto changed = Painter::Draw(cameras, {0, 0, 0, 255}, picture, shown);
    if (window) pendingAreas.insert(pendingAreas.end(), changed.begin(), changed.end());
    isPictureOld = false;
    App::_isRedrawRequested = false;
    if (!changed.empty()) ++drawnPictureCount;
    return picture;
}

int Display::DrawnPictureCount() {
    return drawnPictureCount;
}

void Display::SaveScreenshot(const std::filesystem::path& png) {
    if (!WriteFile(png, Texture(Picture()).EncodePng(), Readers::AsUsual)) {
        throw IoError(Concat("Can't write the screenshot ", png.string()));
    }
}

void Screen::KeepAwake(bool awake) {
    needsScreenOn = awake;
    UpdateScreenSaver();
}

Vec2 Screen::Size() {
    SDL_Rect area = ScreenArea();
    return {float(area.w), float(area.h)};
}

}

// Corrects two faults in how SDL reads X11's events. The window uses the last function as SDL's event filter.
#include <SDL.h>
#include <SDL_syswm.h>  // only this file includes it, because it defines macros of X11

// If the mouse button is released while the window is hidden, SDL believes that it is still held, and
// doesn't report the next press. This function does.
static void ReportMissedPress(const XButtonEvent& press) {
    const bool isHeldForSdl = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    if (press.button != Button1 || (press.state & Button1Mask) || !isHeldForSdl) return;
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = press.x;
    event.button.y = press.y;
    SDL_PushEvent(&event);
}

// With sticky keys, players press Ctrl, release it and then press V. SDL only tells which keys are held. But
// the X11 event that comes just before says that Ctrl counts for V, too.
int FilterSdlEvent(void*, SDL_Event* event) {
    static int stickyModifiers = 0;
    if (event->type == SDL_KEYDOWN) {
        event->key.keysym.mod = Uint16(event->key.keysym.mod | stickyModifiers);
        stickyModifiers = 0;
    }
    if (event->type != SDL_SYSWMEVENT) return 1;
    const auto& message = *event->syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& x11Event = message.msg.x11.event;
    if (x11Event.type == ButtonPress) ReportMissedPress(x11Event.xbutton);
    if (x11Event.type != KeyPress) return 0;
    const auto state = x11Event.xkey.state;
    const int control = state & ControlMask ? KMOD_LCTRL : 0;
    const int shift = state & ShiftMask ? KMOD_LSHIFT : 0;
    stickyModifiers = control | shift;
    return 0;  // drops the event, which nothing else uses
}

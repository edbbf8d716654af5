// Corrects two faults in how SDL reads X11's events. The window uses the last function as SDL's event filter.
#include <SDL.h>
#include <SDL_syswm.h>  // only this file includes it, because it defines macros of X11

// If the mouse button is released while the window is hidden, SDL believes that it is still held, and
// doesn't report the next press. This function does.
static void HearPress(const XButtonEvent& press) {
    const bool isTakenForHeld = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    if (press.button != Button1 || (press.state & Button1Mask) || !isTakenForHeld) return;
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = press.x;
    event.button.y = press.y;
    SDL_PushEvent(&event);
}

// With sticky keys, players press Ctrl, release it and then press V. SDL only tells which keys are held. But
// the X11 event that comes just before says that Ctrl counts for V, too.
int HearStickyKeys(void*, SDL_Event* event) {
    static int sticky = 0;
    if (event->type == SDL_KEYDOWN) {
        event->key.keysym.mod = Uint16(event->key.keysym.mod | sticky);
        sticky = 0;
    }
    if (event->type != SDL_SYSWMEVENT) return 1;
    const auto& message = *event->syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& told = message.msg.x11.event;
    if (told.type == ButtonPress) HearPress(told.xbutton);
    if (told.type != KeyPress) return 0;
    const auto state = told.xkey.state;
    const int control = state & ControlMask ? KMOD_LCTRL : 0;
    const int shift = state & ShiftMask ? KMOD_LSHIFT : 0;
    sticky = control | shift;
    return 0;  // drops the event, which nothing else uses
}

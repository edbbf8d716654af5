#include <SDL.h>
#include <SDL_syswm.h>  // brings macros of X11's, so it is alone here

// A button that was let go of while the window was hidden: SDL takes it for held, and would tell nobody of its next press.
static void HearPress(const XButtonEvent& press) {
    const bool isTakenForHeld = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    if (press.button != Button1 || (press.state & Button1Mask) || !isTakenForHeld) return;
    SDL_Event event{};
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = press.x, event.button.y = press.y;
    SDL_PushEvent(&event);
}

// Ctrl, let go of and then V: SDL counts only what is held, but X11 says just before that Ctrl counts for this key, too.
int HearStickyKeys(void*, SDL_Event* event) {
    static int sticky = 0;
    if (event->type == SDL_KEYDOWN) {
        event->key.keysym.mod = Uint16(event->key.keysym.mod | std::exchange(sticky, 0));
    }
    if (event->type != SDL_SYSWMEVENT) return 1;
    const auto& message = *event->syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& told = message.msg.x11.event;
    if (told.type == ButtonPress) HearPress(told.xbutton);
    if (told.type != KeyPress) return 0;
    const auto state = told.xkey.state;
    sticky = (state & ControlMask ? KMOD_LCTRL : 0) | (state & ShiftMask ? KMOD_LSHIFT : 0);
    return 0;  // nobody else wants those
}

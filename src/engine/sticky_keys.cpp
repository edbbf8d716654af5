#include <SDL.h>
#include <SDL_syswm.h>  // brings macros of X11's, so it is alone here

// Ctrl, let go of and then V: SDL counts only what is held, but X11 says just before that Ctrl counts for this key, too.
int HearStickyKeys(void*, SDL_Event* event) {
    static int sticky = 0;
    if (event->type == SDL_KEYDOWN) event->key.keysym.mod = Uint16(event->key.keysym.mod | std::exchange(sticky, 0));
    if (event->type != SDL_SYSWMEVENT) return 1;
    const auto& message = *event->syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11 || message.msg.x11.event.type != KeyPress) return 0;
    const auto state = message.msg.x11.event.xkey.state;
    sticky = (state & ControlMask ? KMOD_LCTRL : 0) | (state & ShiftMask ? KMOD_LSHIFT : 0);
    return 0;  // nobody else wants those
}

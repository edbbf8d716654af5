#include "engine/x11.h"

#include <SDL.h>
#include <SDL_syswm.h>  // only this file includes these two, because they define macros of X11
#include <X11/extensions/XInput2.h>

namespace Engine {

X11::Connection X11::Connect() {
    return {xcb_connect(nullptr, nullptr), xcb_disconnect};
}

xcb_atom_t X11::AtomNamed(const Connection& connection, std::string_view name) {
    const auto request =
        xcb_intern_atom(connection.get(), /*only_if_exists=*/false, uint16_t(name.size()), name.data());
    OwnedReply<xcb_intern_atom_reply_t> atom(
        xcb_intern_atom_reply(connection.get(), request, nullptr), std::free);
    return atom ? atom->atom : xcb_atom_t(XCB_ATOM_NONE);
}

// ---- Calling the window ----

static xcb_window_t RootOf(const X11::Connection& connection) {
    return xcb_setup_roots_iterator(xcb_get_setup(connection.get())).data->root;
}

// Returns nothing if the desktop has no workspaces.
static std::optional<uint32_t> WorkspaceOf(const X11::Connection& connection, xcb_window_t window) {
    const auto request = xcb_get_property(connection.get(), /*_delete=*/false, window,
        X11::AtomNamed(connection, "_NET_WM_DESKTOP"), XCB_ATOM_CARDINAL, /*long_offset=*/0,
        /*long_length=*/1);
    X11::OwnedReply<xcb_get_property_reply_t> property(
        xcb_get_property_reply(connection.get(), request, nullptr), std::free);
    if (!property || xcb_get_property_value_length(property.get()) != sizeof(uint32_t)) return std::nullopt;
    return *static_cast<const uint32_t*>(xcb_get_property_value(property.get()));
}

// Sends a request to the window manager, and waits until the X server has passed it on.
static void AskWindowManager(
    const X11::Connection& connection, std::string_view request, xcb_window_t window, uint32_t value) {
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = window;
    message.type = X11::AtomNamed(connection, request);
    message.data.data32[0] = value;
    const auto sending = xcb_send_event_checked(connection.get(), /*propagate=*/false, RootOf(connection),
        XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
        reinterpret_cast<const char*>(&message));
    std::free(xcb_request_check(connection.get(), sending));
}

// SDL_RestoreWindow would wait until the window is shown. Many desktops hide the windows of other workspaces,
// so the game would stand still until the player goes to its workspace. And SDL_RaiseWindow gives the time of
// the last input in the game. Desktops refuse that if the player has used another window since.
bool X11::BringToFront(SDL_Window* window) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return false;
    const auto id = xcb_window_t(info.info.x11.window);
    const auto connection = Connect();
    if (xcb_connection_has_error(connection.get())) return false;
    const auto workspace = WorkspaceOf(connection, id);
    if (!workspace) return false;
    // Not all desktops change the workspace when a window is activated.
    constexpr uint32_t allWorkspaces = 0xffffffff, askedByPlayer = 2;
    if (*workspace != allWorkspaces) {
        AskWindowManager(connection, "_NET_CURRENT_DESKTOP", RootOf(connection), *workspace);
    }
    AskWindowManager(connection, "_NET_ACTIVE_WINDOW", id, askedByPlayer);
    return true;
}

// ---- Events ----

// If the mouse button is released while the window is hidden, SDL believes that it is still held, and
// doesn't report the next press. This function does.
static void ReportMissedPress(int x, int y) {
    const bool isHeldForSdl = SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    if (!isHeldForSdl) return;
    SDL_Event event;
    SDL_zero(event);
    event.type = SDL_MOUSEBUTTONDOWN;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    SDL_PushEvent(&event);
}

static void HandlePress(const XButtonEvent& press) {
    if (press.button == Button1 && !(press.state & Button1Mask)) ReportMissedPress(press.x, press.y);
}

// Newer versions of SDL read the mouse through XInput. It reports each press twice at the same time: for the
// mouse and for the pointer. SDL may have handled the first one when the second one comes.
static void HandleXInputEvent(const XGenericEventCookie& event) {
    static ::Time lastPress = 0;
    if (event.evtype != XI_ButtonPress || !event.data) return;
    const auto& press = *static_cast<const XIDeviceEvent*>(event.data);
    if (press.detail != Button1 || std::exchange(lastPress, press.time) == press.time) return;
    ReportMissedPress(int(press.event_x), int(press.event_y));
}

// With sticky keys, players press Ctrl, release it and then press V. SDL only tells which keys are held. But
// the X11 event that comes just before says that Ctrl counts for V, too.
int X11::FilterEvent(void*, SDL_Event* event) {
    static int stickyModifiers = 0;
    if (event->type == SDL_KEYDOWN) {
        event->key.keysym.mod = Uint16(event->key.keysym.mod | stickyModifiers);
        stickyModifiers = 0;
    }
    if (event->type != SDL_SYSWMEVENT) return 1;
    const auto& message = *event->syswm.msg;
    if (message.subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& x11Event = message.msg.x11.event;
    if (x11Event.type == ButtonPress) HandlePress(x11Event.xbutton);
    if (x11Event.type == GenericEvent) HandleXInputEvent(x11Event.xcookie);
    if (x11Event.type != KeyPress) return 0;
    const auto state = x11Event.xkey.state;
    const int control = state & ControlMask ? KMOD_LCTRL : 0;
    const int shift = state & ShiftMask ? KMOD_LSHIFT : 0;
    stickyModifiers = control | shift;
    return 0;  // drops the event, which nothing else uses
}

}

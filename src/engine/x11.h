// What SDL does wrongly or not at all under X11.
#pragma once
#include <xcb/xcb.h>

struct SDL_Window;
union SDL_Event;

namespace Engine::X11 {

template <class T>
using OwnedReply = std::unique_ptr<T, void (*)(void*)>;
using Connection = std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)>;

Connection Connect();  // xcb_connection_has_error tells whether there is an X server
xcb_atom_t AtomNamed(const Connection& connection, std::string_view name);

// Takes the player to the window and its workspace, as if it had been chosen in the taskbar. Returns false if
// the window doesn't belong to X11, or if the desktop has no workspaces.
bool BringToFront(SDL_Window* window);

// SDL's event filter. It corrects two faults in how SDL reads X11's events.
int FilterEvent(void*, SDL_Event* event);

}

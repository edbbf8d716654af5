// The system's clipboard with a picture in it, which SDL does not know. Whoever pastes asks for the form that he can use:
// this answers until somebody else has copied something.
#include <SDL.h>
#include <xcb/xcb.h>

#include "engine/device.h"

namespace Engine {

namespace {

template <class T>
using Owned = std::unique_ptr<T, void (*)(void*)>;

class ClipboardOwner {
public:
    ClipboardOwner(Text text, Bytes png)
        : _text(std::move(text)), _png(std::move(png)), _x(xcb_connect(nullptr, nullptr), xcb_disconnect) {}

    // False when there is no desktop to tell, or the picture is too large for it.
    bool Announce() {
        if (xcb_connection_has_error(_x.get()) ||
            _png.size() + 64 > size_t(xcb_get_maximum_request_length(_x.get())) * 4) {
            return false;
        }
        _clipboard = Atom("CLIPBOARD"), _targets = Atom("TARGETS"), _picture = Atom("image/png");
        _texts = {Atom("UTF8_STRING"), Atom("text/plain;charset=utf-8"), Atom("text/plain")};
        const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(_x.get())).data;
        _window = xcb_generate_id(_x.get());
        xcb_create_window(_x.get(), XCB_COPY_FROM_PARENT, _window, screen.root, 0, 0, 1, 1, 0,
            XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT, 0, nullptr);
        xcb_set_selection_owner(_x.get(), _window, _clipboard, XCB_CURRENT_TIME);
        xcb_flush(_x.get());
        return true;
    }

    void Serve() {
        while (Owned<xcb_generic_event_t> event{xcb_wait_for_event(_x.get()), std::free}) {
            const int kind = event->response_type & 0x7f;
            if (kind == XCB_SELECTION_CLEAR) return;
            if (kind == XCB_SELECTION_REQUEST) {
                Answer(reinterpret_cast<const xcb_selection_request_event_t&>(*event));
            }
        }
    }

private:
    xcb_atom_t Atom(std::string_view name) {
        Owned<xcb_intern_atom_reply_t> atom(
            xcb_intern_atom_reply(
                _x.get(), xcb_intern_atom(_x.get(), false, uint16_t(name.size()), name.data()), nullptr),
            std::free);
        return atom ? atom->atom : xcb_atom_t(XCB_ATOM_NONE);
    }
    void Put(const xcb_selection_request_event_t& request, xcb_atom_t type, uint8_t bits, size_t count,
        const void* data) {
        xcb_change_property(_x.get(), XCB_PROP_MODE_REPLACE, request.requestor, request.property, type, bits,
            uint32_t(count), data);
    }
    void Answer(const xcb_selection_request_event_t& request) {
        xcb_selection_notify_event_t answer{};
        answer.response_type = XCB_SELECTION_NOTIFY;
        answer.time = request.time;
        answer.requestor = request.requestor;
        answer.selection = request.selection;
        answer.target = request.target;
        answer.property = request.property;
        if (request.target == _targets) {
            const xcb_atom_t offered[] = {_targets, _picture, _texts[0], _texts[1], _texts[2]};
            Put(request, XCB_ATOM_ATOM, 32, std::size(offered), offered);
        } else if (request.target == _picture) {
            Put(request, _picture, 8, _png.size(), _png.data());
        } else if (std::ranges::count(_texts, request.target)) {
            Put(request, request.target, 8, _text.View().size(), _text.View().data());
        } else {
            answer.property = XCB_ATOM_NONE;
        }
        xcb_send_event(_x.get(), false, request.requestor, XCB_EVENT_MASK_NO_EVENT,
            reinterpret_cast<const char*>(&answer));
        xcb_flush(_x.get());
    }

    const Text _text;
    const Bytes _png;
    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> _x;
    xcb_window_t _window = 0;
    xcb_atom_t _clipboard = 0, _targets = 0, _picture = 0;
    std::array<xcb_atom_t, 3> _texts{};
};

}

bool System::CopyPicture(std::string_view text, Bytes png) {
    Copy(text);
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::string_view(driver) != "x11") return false;
    auto owner = std::make_unique<ClipboardOwner>(text, std::move(png));
    if (!owner->Announce()) return false;
    std::thread([owner = std::move(owner)] { owner->Serve(); }).detach();
    return true;
}

}

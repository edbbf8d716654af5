// Puts a picture on the clipboard, which SDL can't do. Under X11, the program that has copied something
// keeps it and sends it to each program that pastes. ClipboardOwner does this on a thread of its own, until
// another program or this one copies something else.
#include <SDL.h>

#include "engine/device.h"
#include "engine/x11.h"

namespace Engine {

namespace {

using X11::OwnedReply;

class ClipboardOwner {
public:
    ClipboardOwner(Text text, Bytes png)
        : _text(std::move(text)), _png(std::move(png)), _connection(X11::Connect()) {}

    // Tells the desktop that this program has copied something. Returns false if there is no X server,
    // or if the picture is too large for one request.
    bool AnnounceCopy() {
        if (xcb_connection_has_error(_connection.get())) return false;
        constexpr size_t headerBytes = 64;  // more than enough
        // The limit is given in units of 4 bytes.
        const size_t maxRequestBytes = size_t(xcb_get_maximum_request_length(_connection.get())) * 4;
        if (_png.size() + headerBytes > maxRequestBytes) return false;
        _clipboard = AtomNamed("CLIPBOARD");
        _targets = AtomNamed("TARGETS");
        _picture = AtomNamed("image/png");
        _texts = {AtomNamed("UTF8_STRING"), AtomNamed("text/plain;charset=utf-8"), AtomNamed("text/plain")};
        const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(_connection.get())).data;
        _window = xcb_generate_id(_connection.get());
        xcb_create_window(_connection.get(), XCB_COPY_FROM_PARENT, _window, screen.root, /*x=*/0, /*y=*/0,
            /*width=*/1, /*height=*/1, /*border_width=*/0, XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT,
            /*value_mask=*/0, /*value_list=*/nullptr);
        xcb_set_selection_owner(_connection.get(), _window, _clipboard, XCB_CURRENT_TIME);
        xcb_flush(_connection.get());
        return true;
    }

    // Answers requests until something else is copied.
    void Serve() {
        while (OwnedReply<xcb_generic_event_t> event{xcb_wait_for_event(_connection.get()), std::free}) {
            // The highest bit only says that the event was sent by another program.
            const int kind = event->response_type & 0x7f;
            if (kind == XCB_SELECTION_CLEAR) return;
            if (kind == XCB_SELECTION_REQUEST) {
                AnswerRequest(reinterpret_cast<const xcb_selection_request_event_t&>(*event));
            }
        }
    }

private:
    xcb_atom_t AtomNamed(std::string_view name) { return X11::AtomNamed(_connection, name); }
    // Writes data into the property of the other program's window that its request names.
    void WriteProperty(const xcb_selection_request_event_t& request, xcb_atom_t type, uint8_t bits,
        size_t count, const void* data) {
        xcb_change_property(_connection.get(), XCB_PROP_MODE_REPLACE, request.requestor, request.property,
            type, bits, uint32_t(count), data);
    }
    void AnswerRequest(const xcb_selection_request_event_t& request) {
        xcb_selection_notify_event_t answer{};
        answer.response_type = XCB_SELECTION_NOTIFY;
        answer.time = request.time;
        answer.requestor = request.requestor;
        answer.selection = request.selection;
        answer.target = request.target;
        answer.property = request.property;
        if (request.target == _targets) {
            const xcb_atom_t offered[] = {_targets, _picture, _texts[0], _texts[1], _texts[2]};
            WriteProperty(request, XCB_ATOM_ATOM, /*bits=*/32, std::size(offered), offered);
        } else if (request.target == _picture) {
            WriteProperty(request, _picture, /*bits=*/8, _png.size(), _png.data());
        } else if (std::ranges::count(_texts, request.target)) {
            WriteProperty(request, request.target, /*bits=*/8, _text.View().size(), _text.View().data());
        } else {
            answer.property = XCB_ATOM_NONE;  // this format isn't offered
        }
        std::array<char, 32> event{};  // xcb sends 32 bytes for every event, and this one is shorter
        static_assert(sizeof(answer) <= event.size());
        std::memcpy(event.data(), &answer, sizeof(answer));
        xcb_send_event(_connection.get(), false, request.requestor, XCB_EVENT_MASK_NO_EVENT, event.data());
        xcb_flush(_connection.get());
    }

    const Text _text;
    const Bytes _png;
    X11::Connection _connection;
    xcb_window_t _window = 0;
    xcb_atom_t _clipboard = 0, _targets = 0, _picture = 0;
    std::array<xcb_atom_t, 3> _texts{};
};

}

bool System::CopyPicture(std::string_view text, Bytes png) {
    const char* driver = SDL_GetCurrentVideoDriver();
    if (driver && std::string_view(driver) == "x11") {
        auto owner = std::make_unique<ClipboardOwner>(text, std::move(png));
        if (owner->AnnounceCopy()) {
            std::thread([owner = std::move(owner)] { owner->Serve(); }).detach();
            return true;
        }
    }
    // Only now: SDL announces its copy in the next frame, and would replace the picture.
    CopyText(text);
    return false;
}

}

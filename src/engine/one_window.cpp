#include "engine/one_window.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include "base/main_thread.h"
#include "engine/app.h"

namespace Engine {

namespace fs = std::filesystem;

struct OneWindow::StartListener {
    Function<void(const Text&)> call;
    std::vector<Text> missedLinks;  // links that came before `call` was set
};

namespace {

constexpr size_t MaxLinkLength = 4096;
constexpr std::string_view Acknowledgement = "ok";

// The socket's address. Its path may only have about a hundred characters, so it leads through the opened
// folder, whose own path can be longer.
struct SocketAddress {
    int folder;
    sockaddr_un at{.sun_family = AF_UNIX, .sun_path = ""};

    explicit SocketAddress(const fs::path& path)
        : folder(open(path.c_str(), O_PATH | O_DIRECTORY | O_CLOEXEC)) {
        std::snprintf(at.sun_path, sizeof at.sun_path, "/proc/self/fd/%d/window", folder);
    }
    SocketAddress(const SocketAddress&) = delete;
    ~SocketAddress() { close(folder); }
    const sockaddr* Get() const { return reinterpret_cast<const sockaddr*>(&at); }
};

// A program that was started second. It waits to hear that the first one has taken its link.
struct SecondProgram {
    int socket;
    explicit SecondProgram(int socket) : socket(socket) {}
    SecondProgram(const SecondProgram&) = delete;
    ~SecondProgram() { close(socket); }
    bool Acknowledge() const {
        return send(socket, Acknowledgement.data(), Acknowledgement.size(), MSG_NOSIGNAL) ==
            ssize_t(Acknowledgement.size());
    }
};

int NewSocket() {
    int made = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    timeval timeout{.tv_sec = 3, .tv_usec = 0};
    setsockopt(made, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
    return made;
}

// Reads until the other side closes the connection, or until there is more than any link needs.
std::string ReadAll(int from) {
    std::string all;
    char part[512];
    while (all.size() < MaxLinkLength) {
        const ssize_t count = recv(from, part, sizeof part, 0);
        if (count <= 0) break;
        all.append(part, size_t(count));
    }
    return all;
}

bool SendLink(const fs::path& folder, std::string_view link) {
    SocketAddress address(folder);
    int call = NewSocket();
    const bool isTaken = connect(call, address.Get(), sizeof address.at) == 0 &&
        send(call, link.data(), link.size(), MSG_NOSIGNAL) == ssize_t(link.size()) &&
        shutdown(call, SHUT_WR) == 0 && ReadAll(call) == Acknowledgement;
    close(call);
    return isTaken;
}

}

OneWindow::OneWindow(const fs::path& folder, std::string_view link) {
    if (link.size() > MaxLinkLength) throw InvalidArgument("The link is too long");
    int lock = open((folder / "window.lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (lock < 0) {
        throw IoError(Concat("Nothing can be saved in ", folder.string(),
            ": is the disk full, or the folder somebody else's?"));
    }
    // The first program may only just be starting or ending, so this tries for ten seconds.
    for (const double end = Time::SinceStart() + 10; flock(lock, LOCK_EX | LOCK_NB) != 0; usleep(100'000)) {
        const bool handedOver = SendLink(folder, link);
        if (!handedOver && Time::SinceStart() < end) continue;
        close(lock);
        if (handedOver) return;
        // In a network folder, programs on other computers hold the lock, too, but can't be reached by the
        // socket.
        throw InvalidOperation(
            "The game is open already, but doesn't answer. End that one first. "
            "It may run on another computer with the same home folder");
    }
    _lock = lock;
    _startListener = std::make_shared<StartListener>();
    Listen(folder);
}

void OneWindow::Close() {
    if (_socket < 0) return;
    shutdown(_socket, SHUT_RDWR);  // ends accept4 in Serve
    _serverThread.join();
    close(std::exchange(_socket, -1));
    // File managers can't copy a folder that contains a socket.
    std::error_code failure;
    fs::remove(_socketFile, failure);
}

OneWindow::~OneWindow() {
    Close();
    if (_lock >= 0) close(_lock);
}

// Some network folders can't hold a socket. Then only the lock keeps a second program out, and its link is
// lost.
void OneWindow::Listen(const fs::path& folder) {
    SocketAddress address(folder);
    unlink(address.at.sun_path);  // may be left from a program that has crashed
    _socket = NewSocket();
    mode_t before = umask(0077);
    bool bound = bind(_socket, address.Get(), sizeof address.at) == 0;
    umask(before);
    if (bound && listen(_socket, 4) == 0) {
        _socketFile = folder / "window";
        _serverThread = std::thread([this] { Serve(); });
    } else {
        close(std::exchange(_socket, -1));
    }
}

void OneWindow::Serve() {
    for (;;) {
        int call = accept4(_socket, nullptr, nullptr, SOCK_CLOEXEC);
        if (call < 0 && (errno == EAGAIN || errno == EINTR || errno == ECONNABORTED)) continue;
        if (call < 0) return;
        timeval timeout{.tv_sec = 1, .tv_usec = 0};
        setsockopt(call, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
        Text link = ReadAll(call);
        // While this program ends, it gives no answer. The second one then tries again until it is the first.
        MainThread::Post([weakListener = std::weak_ptr(_startListener), link,
                             secondProgram = std::make_unique<SecondProgram>(call)] {
            auto listener = weakListener.lock();
            if (!listener || App::IsQuitting() || !secondProgram->Acknowledge()) return;
            if (listener->call) {
                listener->call(link);
            } else {
                listener->missedLinks.push_back(link);
            }
        });
    }
}

void OneWindow::OnStartedAgain(Function<void(const Text&)> call) {
    _startListener->call = std::move(call);
    for (auto& link : std::exchange(_startListener->missedLinks, {})) _startListener->call(link);
}

}

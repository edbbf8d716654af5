#include "engine/notice.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "base/routine.h"
#include "base/wake.h"
#include "engine/device.h"

extern char** environ;

namespace Engine {

namespace {

// A notification on the screen. notify-send runs until it has gone, and writes "default" if the player has
// clicked on it, because desktops give the main action this name.
struct ShownNotice {
    pid_t process;
    int outputPipe;  // the pipe from which the output of notify-send is read
    std::string output = "";

    ~ShownNotice() {
        close(outputPipe);
        kill(process, SIGINT);  // at any other signal, notify-send would leave the notification behind
        // notify-send needs a moment to end. Waiting for it here would stop the picture.
        std::thread([process = process] { waitpid(process, nullptr, 0); }).detach();
    }
    // Reads what notify-send has written so far. Returns true when it has ended.
    bool ReadOutput() {
        char text[64];
        for (;;) {
            const ssize_t count = read(outputPipe, text, sizeof text);
            if (count <= 0) return count == 0;
            output.append(text, size_t(count));
        }
    }
};

// One routine waits for a click on each notification that is shown. When it ends, the notification
// disappears.
Routines& ShownNotices() {
    static Routines waiting;
    return waiting;
}

// The output is read once a frame, but frames are rare while the player doesn't see the window. So this
// begins a frame when notify-send has ended.
void WakeWhenEnded(int outputPipe) {
    std::thread([outputPipe = fcntl(outputPipe, F_DUPFD_CLOEXEC, 0)] {
        pollfd end{outputPipe, 0, 0};
        poll(&end, /*nfds=*/1, /*timeout=*/-1);
        MainThread::Wake();
        close(outputPipe);
    }).detach();
}

Routine AwaitClick(std::shared_ptr<ShownNotice> shown, std::shared_ptr<Function<void()>> opened) {
    co_await Until([shown] { return shown->ReadOutput(); });
    if (shown->output.starts_with("default") && *opened) (*opened)();
}

}

void Notice::Show(const Text& title, const Text& message, Function<void()> opened) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) return;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
    // Otherwise notify-send would write to the terminal whenever a notification is removed.
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, /*mode=*/0);
    const std::string icon = "--icon=" + (Device::ContentFolder() / "pictures/lexaro.png").string();
    const char* command[] = {"notify-send", "--app-name=Lexaro Live", icon.c_str(), "--wait",
        "--action=default=Open", "--", title.CStr(), message.CStr(), nullptr};
    // Scripts that start the game in the background let it ignore SIGINT. notify-send mustn't inherit that.
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGDEF);
    pid_t process;
    // notify-send runs without a shell, so the texts need no quotes.
    int failed =
        posix_spawnp(&process, command[0], &files, &attributes, const_cast<char**>(command), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    close(ends[1]);
    if (failed == 0) {
        WakeWhenEnded(ends[0]);
        ShownNotices().Start(AwaitClick(std::make_shared<ShownNotice>(process, ends[0]),
            std::make_shared<Function<void()>>(std::move(opened))));
        return;
    }
    close(ends[0]);
    static bool isReported = false;
    if (!std::exchange(isReported, true)) {
        MainThread::Report("Reminders",
            std::make_exception_ptr(
                IoError("This desktop shows none: notify-send is missing (package libnotify-bin)")));
    }
}

void Notice::RemoveAll() {
    ShownNotices().StopAll();
}

}

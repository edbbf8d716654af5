#include "engine/notice.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "base/routine.h"
#include "engine/device.h"

extern char** environ;

namespace Engine {

namespace {

// notify-send stays until the message is gone, and says "default" if it was clicked on: so desktops call that.
struct Shown {
    pid_t process;
    int answer;
    std::string said = "";

    ~Shown() {
        close(answer);
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }
    bool IsGone() {
        char text[64];
        ssize_t count;
        while ((count = read(answer, text, sizeof text)) > 0) said.append(text, size_t(count));
        return count == 0;
    }
};

Routines& Waiting() {
    // its end, the program's, takes away all that is still shown: nobody would hear a click
    static Routines waiting;
    return waiting;
}

// Its end is looked for once a frame, and out of sight these are rare: so it begins one.
void WakeAtEnd(int answer) {
    std::thread([answer = fcntl(answer, F_DUPFD_CLOEXEC, 0)] {
        pollfd end{answer, 0, 0};
        poll(&end, 1, -1);
        MainThread::Wake();
        close(answer);
    }).detach();
}

Routine AwaitClick(std::shared_ptr<Shown> shown, std::shared_ptr<Function<void()>> opened) {
    co_await Until([shown] { return shown->IsGone(); });
    if (shown->said.starts_with("default") && *opened) (*opened)();
}

}

void Notice::Show(const Text& title, const Text& message, Function<void()> opened) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) return;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
    const std::string icon = "--icon=" + (Device::ContentFolder() / "pictures/lexaro.png").string();
    const char* command[] = {"notify-send", "--app-name=Lexaro Live", icon.c_str(), "--wait",
        "--action=default=Open", "--", title.CStr(), message.CStr(), nullptr};
    pid_t process;
    // no shell reads it
    int failed = posix_spawnp(&process, command[0], &files, nullptr, const_cast<char**>(command), environ);
    posix_spawn_file_actions_destroy(&files);
    close(ends[1]);
    if (failed == 0) {
        WakeAtEnd(ends[0]);
        Waiting().Start(AwaitClick(std::make_shared<Shown>(process, ends[0]),
            std::make_shared<Function<void()>>(std::move(opened))));
        return;
    }
    close(ends[0]);
    static bool told = false;
    if (!std::exchange(told, true)) {
        MainThread::Report("Reminders",
            std::make_exception_ptr(
                IoError("This desktop shows none: notify-send is missing (package libnotify-bin)")));
    }
}

}

/*
 * Runs a program as a child process whose standard streams are temporary files, so neither side
 * can block on a full pipe. CommittedVersion gets a file's committed content this way, from git.
 */
#include "base/programs.h"

#include <sys/wait.h>
#include <unistd.h>

#include "base/files.h"
#include "base/strings.h"

namespace Base {

std::optional<Bytes> OutputOf(const std::vector<std::string>& command, ByteView input) {
    using File = std::unique_ptr<FILE, int (*)(FILE*)>;
    const File in(tmpfile(), &fclose), out(tmpfile(), &fclose), messages(tmpfile(), &fclose);
    if (!in || !out || !messages) return std::nullopt;
    fwrite(input.data(), 1, input.size(), in.get());
    // Flushes the buffered input, too. The child shares this file offset and would otherwise start
    // reading at the end.
    rewind(in.get());
    std::vector<char*> arguments;
    for (auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    const pid_t process = fork();
    if (process == 0) {
        dup2(fileno(in.get()), STDIN_FILENO);
        dup2(fileno(out.get()), STDOUT_FILENO);
        dup2(fileno(messages.get()), STDERR_FILENO);
        execvp(arguments[0], arguments.data());
        _exit(1);
    }
    int status = 0;
    if (process < 0 || waitpid(process, &status, 0) != process || status != 0) return std::nullopt;
    // Opening it through /proc gives a new offset at 0; the shared one stands where the child
    // stopped writing.
    return ReadFile(Concat("/proc/self/fd/", fileno(out.get())));
}

std::optional<Bytes> CommittedVersion(const std::filesystem::path& file) {
    const std::string folder = file.parent_path();
    return OutputOf({"git", "-C", folder, "show", Concat("HEAD:./", file.filename().string())});
}

}

#include "spoilt_screens.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>

#include "all_features.h"
#include "base/files.h"
#include "base/json.h"
#include "base/json_lines.h"
#include "base/main_thread.h"
#include "base/strings.h"
#include "framework/shell/edited_screens.h"

using namespace Base;
namespace fs = std::filesystem;

// Runs git in the folder, and returns what it prints. Returns nothing if it fails, or if there is no git.
static std::optional<Bytes> OutputOfGit(const fs::path& folder, std::vector<std::string> arguments) {
    std::vector<char*> command{
        const_cast<char*>("git"), const_cast<char*>("-C"), const_cast<char*>(folder.c_str())};
    for (auto& argument : arguments) command.push_back(argument.data());
    command.push_back(nullptr);
    FILE* output = tmpfile();
    const pid_t git = fork();
    if (git == 0) {
        dup2(fileno(output), STDOUT_FILENO);
        dup2(open("/dev/null", O_WRONLY), STDERR_FILENO);
        execvp("git", command.data());
        _exit(1);
    }
    int status = 0;
    waitpid(git, &status, 0);
    auto printed = ReadFile(Concat("/proc/self/fd/", fileno(output)));
    fclose(output);
    return status == 0 ? printed : std::nullopt;
}

// Finds what an edit has spoilt. Each message begins with a place in the file.
static std::vector<std::string> MessagesAbout(
    const fs::path& content, const std::string& file, const Bytes& before, const Bytes& now) {
    const Value old = ParseJson(AsChars(before));
    const Value edited = ParseJson(AsChars(now));
    if (!edited["$type"].None()) return {};  // the file holds data, and no screen
    if (file.starts_with("texts/")) return Harbix::FindTooLongTexts(content / "archives", old, edited);
    const fs::path screen = fs::path(file).lexically_relative("archives").replace_extension();
    return Harbix::FindSpoiltParts(screen, old, edited);
}

void SpoiltScreens::AddEdit(const fs::path& file, const Bytes& before, const Bytes& now) {
    const std::string folder = *file.begin();
    // Whoever edits more files at once has replaced something in all of them.
    constexpr size_t mostEdits = 12;
    const bool isShown = folder == "archives" || folder == "texts";
    if (isShown && _edits.size() < mostEdits) _edits.push_back({file, before, now});
}

void SpoiltScreens::Mention() const {
    if (_edits.empty()) return;
    // In a process of its own, a failure harms nothing else.
    const pid_t mentioning = fork();
    if (mentioning == 0) {
        // Some layouts ask for services that only the game has.
        MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
        RegisterAllFeatures();
        const auto changed = OutputOfGit(_content, {"diff", "--name-only", "--relative", "HEAD", "--", "."});
        for (auto& edit : _edits) {
            // Other edits are part of an update.
            const bool isPlayers =
                !changed || AsChars(*changed).find(edit.file + '\n') != std::string_view::npos;
            if (isPlayers) MentionIn(edit);
        }
        _exit(0);
    }
    waitpid(mentioning, nullptr, 0);
}

void SpoiltScreens::MentionIn(const Edit& edit) const try {
    auto messages = MessagesAbout(_content, edit.file, edit.before, edit.now);
    if (messages.empty()) return;
    // If an edit is undone, the node is again as in the last commit.
    if (const auto committed = OutputOfGit(_content, {"show", Concat("HEAD:./", edit.file)})) {
        auto placeOf = [](const std::string& message) { return message.substr(0, message.find(": ")); };
        std::set<std::string> places;
        for (auto& message : MessagesAbout(_content, edit.file, *committed, edit.now)) {
            places.insert(placeOf(message));
        }
        std::erase_if(messages, [&](auto& message) { return !places.contains(placeOf(message)); });
    }
    for (auto& message : messages) {
        const auto located = WithLine(Concat("content/", edit.file, ": ", message), _content.parent_path());
        std::cerr << located << ". If this isn't meant, correct it\n";
    }
} catch (const std::exception&) {
    // The old version needs something that an update has removed.
}

#include "spoilt_screens.h"

#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "all_features.h"
#include "base/files.h"
#include "base/json.h"
#include "base/main_thread.h"
#include "base/programs.h"
#include "base/strings.h"
#include "framework/shell/edited_screens.h"

using namespace Base;
namespace fs = std::filesystem;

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

std::vector<std::string> SpoiltScreens::Find() const {
    if (_edits.empty()) return {};
    // In a process of its own, a failure harms nothing else.
    FILE* messages = tmpfile();
    const pid_t finding = fork();
    if (finding == 0) {
        // Some layouts ask for services that only the game has.
        MainThread::SetReporter([](std::string_view, const std::exception_ptr&) {});
        RegisterAllFeatures();
        for (auto& edit : _edits) {
            for (auto& message : FindIn(edit)) fputs(Concat(message, '\n').c_str(), messages);
            fflush(messages);
        }
        _exit(0);
    }
    waitpid(finding, nullptr, 0);
    std::vector<std::string> found;
    std::ifstream lines(Concat("/proc/self/fd/", fileno(messages)));
    for (std::string line; std::getline(lines, line);) found.push_back(line);
    fclose(messages);
    return found;
}

std::vector<std::string> SpoiltScreens::FindIn(const Edit& edit) const try {
    const auto committed = CommittedVersion(_content / edit.file);
    if (committed == edit.now) return {};  // an update has changed the file
    auto messages = MessagesAbout(_content, edit.file, edit.before, edit.now);
    if (committed && !messages.empty()) {
        // If an edit is undone, the node is again as in the last commit.
        auto placeOf = [](const std::string& message) { return message.substr(0, message.find(": ")); };
        std::set<std::string> places;
        for (auto& message : MessagesAbout(_content, edit.file, *committed, edit.now)) {
            places.insert(placeOf(message));
        }
        std::erase_if(messages, [&](auto& message) { return !places.contains(placeOf(message)); });
    }
    for (auto& message : messages) message = Concat("content/", edit.file, ": ", message);
    return messages;
} catch (const std::exception&) {
    return {};  // the old version needs something that an update has removed
}

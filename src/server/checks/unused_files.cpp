/*
 * Compares the files under content/archives with the list from the last build, and mentions new
 * ones whose name stands in no other .json, .cpp or .h file. The list is brought up to date before
 * the search can stop early, so a file doesn't count as new again at the next build. NamesInFiles
 * gathers the words of the content and source folders. AreNeighboursNamed then holds a message
 * back if an older neighbour is nameless too, or if there are too few of them to judge by.
 */
#include "server/checks/unused_files.h"

#include <unordered_set>

#include "base/files.h"
#include "base/strings.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

bool IsInName(char c) {
    // Without the cast, a byte of a UTF-8 letter could be negative, which std::isalnum doesn't
    // allow.
    return std::isalnum(uint8_t(c)) || c == '_' || c == '-';
}

// The words in all files that can name others.
class NamesInFiles {
public:
    // `content` must not end in a slash, or parent_path() returns the folder itself and src is
    // looked for inside it.
    explicit NamesInFiles(const fs::path& content) {
        for (const fs::path& folder : {content, content.parent_path() / "src"}) {
            for (auto& entry : fs::recursive_directory_iterator(folder)) Add(entry);
        }
    }

    // Whether another file has this name.
    bool Contains(const fs::path& file) const {
        const std::string name = file.stem();
        // The files were split at other characters, such as blanks.
        if (!std::ranges::all_of(name, IsInName)) return true;
        const auto found = _users.find(name);
        if (found == _users.end()) return false;
        // An empty string stands for several files, so at least one of them is another. Otherwise
        // paths are compared as strings, which works because both sides begin with the same
        // `content`.
        return found->second.empty() || found->second != file.string();
    }

private:
    void Add(const fs::directory_entry& entry) {
        const std::string ending = entry.path().extension();
        const bool hasNames = ending == ".json" || ending == ".cpp" || ending == ".h";
        if (!hasNames || IsHiddenOrBackup(entry)) return;
        const Bytes read = ReadFile(entry).value_or(Bytes());
        const std::string_view text = AsChars(read);
        const std::string file = entry.path();
        for (size_t start = 0; start < text.size();) {
            size_t end = start;
            while (end < text.size() && IsInName(text[end])) ++end;
            if (end > start) {
                const auto [user, isNew] =
                    _users.try_emplace(std::string(text.substr(start, end - start)), file);
                // If a.json has "sun", its path is stored, and b.cpp then clears it. A third file
                // differs from the empty string too, so the entry stays empty.
                if (!isNew && user->second != file) user->second.clear();
            }
            start = end + 1;
        }
    }

    // The only file that has this word. Empty if there are several.
    std::unordered_map<std::string, std::string> _users;
};

}

// Whether the game finds the files of this folder only by names that stand in other files. Some names are made
// from numbers while the game runs.
static bool AreNeighboursNamed(
    const fs::path& file, const std::set<std::string>& newFiles, const NamesInFiles& names) {
    constexpr int fewFiles = 3;
    int count = 0;
    for (auto& entry : fs::directory_iterator(file.parent_path())) {
        // Other new files don't count, or two nameless ones added together would silence each
        // other's messages.
        const bool isNeighbour = entry.is_regular_file() && !IsHiddenOrBackup(entry) &&
            entry.path().extension() == file.extension() && !newFiles.contains(entry.path());
        if (!isNeighbour) continue;
        if (!names.Contains(entry)) return false;
        ++count;
    }
    return count >= fewFiles;
}

std::vector<std::string> FindUnusedFiles(const fs::path& content, const fs::path& knownFiles) {
    const auto read = ReadFile(knownFiles);
    std::set<std::string> known, newFiles;
    if (read) {
        for (auto& file : SplitLines(AsChars(*read))) known.emplace(file);
    }
    std::vector<std::string> all;
    for (auto& entry : fs::recursive_directory_iterator(content / "archives")) {
        if (!entry.is_regular_file() || IsHiddenOrBackup(entry)) continue;
        all.push_back(fs::relative(entry, content));
        if (!known.contains(all.back())) newFiles.insert(entry.path());
    }
    // A removed file shows only in the sizes: with 5 known and 4 found, nothing is new, but the
    // list must be written again.
    const bool hasChanged = !newFiles.empty() || known.size() != all.size();
    if (hasChanged) {
        fs::create_directories(knownFiles.parent_path());
        WriteFile(knownFiles, Join(all, "\n"));
    }
    constexpr size_t manyFiles = 100;  // an update has brought them
    // Without an old list, every file would seem new. The words are gathered after this line,
    // because that means reading all the sources.
    if (!read || newFiles.empty() || newFiles.size() > manyFiles) return {};

    std::vector<std::string> messages;
    const NamesInFiles names(content);
    for (const fs::path file : newFiles) {
        if (names.Contains(file) || !AreNeighboursNamed(file, newFiles, names)) continue;
        messages.push_back(Concat("content/", fs::relative(file, content).string(),
            ": the game never uses it, because no other file has the name ", file.stem().string(),
            ". Add it where the names of its neighbours stand"));
    }
    return messages;
}

}

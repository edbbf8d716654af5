#include "mentions.h"

#include <iostream>

#include "base/files.h"
#include "base/json.h"
#include "base/json_lines.h"
#include "base/numbers.h"
#include "base/programs.h"
#include "base/strings.h"
#include "engine/device.h"
#include "engine/edited_pictures.h"
#include "framework/assets/api/localizable_string.h"
#include "server/checks/client_files_check.h"
#include "server/checks/unlikely_edits.h"
#include "server/checks/unused_files.h"
#include "spoilt_screens.h"

using namespace Engine;
namespace fs = std::filesystem;

// The folder "content" that people edit. Beside this program, there are only links to its files.
static fs::path SourceFolder() {
    return fs::canonical(Device::ContentFolder() / "server").parent_path();
}

std::string Located(const std::string& message) {
    return WithLine(message, SourceFolder().parent_path());
}

static bool HasPlaceOfAny(const std::string& message, const std::vector<std::string>& others) {
    return std::ranges::any_of(
        others, [&](auto& other) { return Lexaro::Server::HaveSamePlace(message, other); });
}

// Reads JSON, or a table of numbers such as content/rules/bags/en-us.txt, whose lines have a name and a number.
static Value ReadTree(const fs::path& file, const Bytes& content) {
    if (file.extension() == ".json") return ParseJson(AsChars(content));
    Value::Map numbers;
    for (auto line : SplitLines(AsChars(content))) {
        const auto parts = Split(line, "\t");
        const auto number = parts.size() == 2 ? ParseNumber<int64_t>(parts[1]) : std::nullopt;
        if (number) numbers.Set(parts[0], *number);
    }
    return Value(std::move(numbers));
}

// Finds unlikely edits since the build last accepted the file. Those of an update aren't the player's edits: the
// committed file has them, too.
static std::vector<std::string> UnlikelyEditsOf(
    const fs::path& file, const Bytes& accepted, const Bytes& edited) {
    using enum Lexaro::Server::EditedFile;
    auto isIn = [&](const char* folder) { return file.string().find(folder) != std::string::npos; };
    const auto kind = isIn("/content/archives/") ? ARCHIVES : isIn("/content/texts/") ? TEXTS : OTHER;
    const Value before = ReadTree(file, accepted), now = ReadTree(file, edited);
    auto edits = Lexaro::Server::FindUnlikelyEdits(before, now, kind);
    const auto committed = edits.empty() ? std::nullopt : CommittedVersion(file);
    if (committed) {
        const Value old = ReadTree(file, *committed);
        const auto own = Lexaro::Server::FindUnlikelyEdits(old, now, kind);
        std::erase_if(edits, [&](auto& edit) { return !HasPlaceOfAny(edit, own); });
    }
    return edits;
}

// Returns how messages about a node's own numbers begin. `spoilt` is a message about the node on the loaded screen,
// such as "content/archives/lobby/cards/GameCard.json: Game/Express: this picture now lies outside the screen".
static std::string StartOfEditsOf(const std::string& spoilt) {
    const size_t place = spoilt.find(": ") + 2;
    const std::string path = spoilt.substr(place, spoilt.find(": ", place) - place);
    // Places in a file leave out the name of its root.
    const size_t slash = path.find('/');
    const std::string members = slash == path.npos ? "rect." : Concat(path.substr(slash + 1), '.');
    return spoilt.substr(0, place) + members;
}

// Mentions such edits, except in places that the build has already mentioned as slips. For this, it keeps copies
// of the files. Nothing here may stop the build.
static void MentionUnlikelyEdits(const std::vector<std::string>& slips) {
    const fs::path source = SourceFolder();
    SpoiltScreens screens(source);
    std::vector<std::string> unlikely;
    for (auto& entry : fs::recursive_directory_iterator(source)) {
        const bool isTree =
            entry.path().extension() == ".json" || entry.path().parent_path().filename() == "bags";
        if (!isTree || IsHiddenOrBackup(entry)) continue;
        const fs::path name = fs::relative(entry, source);
        const fs::path copy = Device::ContentFolder() / "accepted" / name;
        const auto accepted = ReadFile(copy), edited = ReadFile(entry);
        if (!edited || accepted == edited) continue;
        if (accepted) screens.AddEdit(name, *accepted, *edited);
        std::error_code ignored;
        try {
            auto edits = accepted ? UnlikelyEditsOf(entry, *accepted, *edited) : std::vector<std::string>();
            const std::string start = Concat("content/", name.string(), ": ");
            std::vector<std::string> slipsOfFile;
            for (auto& slip : slips) {
                if (slip.starts_with(start)) slipsOfFile.push_back(slip.substr(start.size()));
            }
            std::erase_if(edits, [&](auto& edit) { return HasPlaceOfAny(edit, slipsOfFile); });
            for (auto& edit : Lexaro::Server::SumUp(edits)) unlikely.push_back(start + edit);
        } catch (const std::exception&) {
            // The copy is broken, for example after a power cut. A new one replaces it.
        }
        fs::create_directories(copy.parent_path(), ignored);
        fs::remove(copy, ignored);
        fs::copy_file(entry, copy, ignored);
    }
    const auto spoilt = screens.Find();
    for (auto& message : spoilt) {
        // It also tells what the unlikely number has done.
        const std::string start = StartOfEditsOf(message);
        std::erase_if(unlikely, [&](auto& edit) {
            return edit.starts_with(start) && edit.find(": this was ") != std::string::npos;
        });
    }
    unlikely.insert(unlikely.end(), spoilt.begin(), spoilt.end());
    for (auto& message : unlikely) std::cerr << Located(message) << MentionEnding << "\n";
}

// Mentions likely slips once: not again if the build has mentioned them before. Returns the new ones.
static std::vector<std::string> MentionNewSlips(const std::vector<std::string>& slips) {
    const fs::path file = Device::ContentFolder() / "accepted/slips.txt";
    const Bytes read = ReadFile(file).value_or(Bytes());
    const auto known = SplitLines(AsChars(read));
    std::vector<std::string> news;
    for (auto& slip : slips) {
        if (!std::ranges::count(known, slip)) news.push_back(slip);
    }
    for (auto& slip : news) std::cerr << Located(slip) << "\n";
    fs::create_directories(file.parent_path());
    WriteFile(file, Join(slips, "\n"));
    return news;
}

void MentionSlips(std::vector<std::string> slips) {
    const auto isText = [](const Text& key) { return !Harbix::EnglishText(key).Null(); };
    for (auto& text : Lexaro::Server::FindTextsBeyondSeries(isText))
        slips.push_back(Concat(text, MentionEnding));
    MentionUnlikelyEdits(MentionNewSlips(slips));
    for (auto& edit : FindUnlikelyPictures(SourceFolder(), Device::ContentFolder() / "accepted_pictures")) {
        std::cerr << edit << MentionEnding << "\n";
    }
    for (auto& file :
        Lexaro::Server::FindUnusedFiles(SourceFolder(), Device::ContentFolder() / "accepted/files.txt")) {
        std::cerr << file << "\n";
    }
}

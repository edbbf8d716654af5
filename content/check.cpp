// Checks the content before anybody uses it. Loads the archives beside this program as the game does, and
// reads the server's files and the rules as the server does. Also checks the names of triggers, facts and
// popups. The build fails if there is any fault. Of each broken file, it reports the first one.
#include <sys/wait.h>

#include <cstring>
#include <iostream>
#include <thread>

#include "app/lobby/deep_links.h"
#include "app/startup/service_registration.h"
#include "base/json.h"
#include "base/json_lines.h"
#include "base/unicode.h"
#include "education/api/enums/ftue_sequences.h"
#include "engine/device.h"
#include "engine/font.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/theme.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/asset_variants.h"
#include "framework/shell/api/triggers.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/liveops/rule_service.h"
#include "metagame/progression/feature_module.h"
#include "modes/ladders/duels/duels_styles.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "all_features.h"
#include "rules/board/board_design.h"
#include "rules/board/character_mappings.h"
#include "rules/board/letter_sets.h"
#include "rules/modes/coach.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/ai_config.h"
#include "rules/words/bots/win_prob.h"
#include "sdk/ads/auction.h"
#include "sdk/config/config_check.h"
#include "sdk/core/common_config.h"
#include "server/core/content.h"
#include "server/checks/content_check.h"

using namespace Engine;
using namespace std::string_view_literals;
namespace fs = std::filesystem;

// Runs the checks in forked processes: main deals the .ab archives into shares, one process loads
// each share through CheckAll, and one more runs CheckNames, CheckSdkContent and CheckRules. Each
// process opens the served archives for itself, writes its faults to a temporary file in place of
// stderr, and tells by its exit status only whether there were any. The parent waits for all of
// them, then reads the files, drops repeated faults and prints the rest with their lines. The
// parts are tied together by the form of a message, which begins with a path and ": ".
static void Check(Archive& archive, const std::string& file) {
    fs::path path = file;
    // Assets are loaded by their bare name: "cards/GameCard.json" gives the name "GameCard" and
    // the ending ".json".
    std::string name = path.stem(), ending = path.extension();
    auto load = [&](std::string_view type) {
        if (!archive.Load(*Archive::TypeNamed(type), name)) {
            throw FormatError(Concat(archive.PathOf(file), ": it can't be loaded"));
        }
    };
    if (ending == ".json") {
        Value kind;
        try {
            // The text of "$type" decides how the rest of the file is judged, so the file is
            // parsed here before anything is loaded from it.
            kind = ParseJson(AsChars(*archive.Read(file)), true)["$type"];
        } catch (const FormatError& e) {
            throw FormatError(Concat(archive.PathOf(file), ": ", e.what()));
        }
        // A file without "$type" is taken for a template. Loading it isn't the whole test, so its
        // own Check runs as well.
        if (kind.None()) return archive.Load<Template>(name)->Check();
        // This must come before load(), which dereferences the result of TypeNamed.
        if (!Archive::TypeNamed(kind.ToText())) {
            throw FormatError(
                Concat(archive.PathOf(file), ": there is no type of asset called ", kind.ToText()));
        }
        return load(kind.ToText());
    }
    if (ending == ".atlas") return load("Atlas");
    if (ending == ".png" || ending == ".jpg") return load("Texture");
    if (ending == ".ogg" || ending == ".wav") return load("AudioClip");
    if (ending == ".txt" || ending == ".csv" || ending == ".tsv" || ending == ".bytes") {
        return load("TextAsset");
    }
    // Endings are compared exactly, so "Icon.PNG" matches none of the cases above and ends up
    // here.
    throw FormatError(Concat(archive.PathOf(file),
        ": the game only reads files that end in .json .svg .png .jpg .ogg .wav .txt .csv .tsv or .bytes, "
        "in small letters"));
}

// Without a name, only the archive must exist.
static bool IsAsset(const Text& bundle, const Text& name) {
    auto archive = Archive::Named(ToLower(bundle));  // as the game asks for it
    if (!archive) {
        // The second attempt takes the name for that of a sprite atlas. It converts the bundle as
        // it was written, not in small letters.
        archive = Archive::Named(Concat(
            "atlases/default/", Harbix::SpriteAtlasService::ConvertBundleNameToAtlasTag(bundle), ".ab"));
    }
    if (!archive || name.Empty()) return bool(archive);
    // If there is no such sprite, any file with this stem will do, whatever its folder or ending:
    // "GameCard" is found as "cards/GameCard.json". Here capitals matter, unlike in the name of
    // the bundle.
    return archive->Load<Sprite>(name) || std::ranges::any_of(archive->Files(), [&](auto& file) {
        return fs::path(file).stem() == name.View();
    });
}

// The triggers that screens fire, and what the files name, with these files.
struct NamesInArchives {
    std::set<Text> fired;
    // Each name is stored with the path of the file that uses it, because the message has to begin
    // with that path. A wrong name in two files is therefore reported for both.
    std::vector<std::pair<Text, std::string>> triggers, popups, links;
    std::vector<std::pair<Harbix::AssetConfig, std::string>> assets;

    // The ending tells an asset from any other list of two texts, such as ["Yes", "No"].
    static bool IsArchive(const Value& value) {
        return value.Is<Text>() && value.As<Text>().View().ends_with(".ab");
    }

    // Walks the whole tree. `member` is the key under which the value stands. Maps replace it with
    // their own keys, while lists hand it on, so that each text in "TriggersToContinue": ["A",
    // "B"] is still treated as a trigger.
    void Add(const Value& value, const std::string& file, const Text& member = nullptr) {
        // Assets are written as ["Banner", "lobby/events.ab"], or with the names of these members.
        const bool isPair = value.Is<Value::List>() && value.As<Value::List>().size() == 2;
        const Value asset = isPair ? value.As<Value::List>()[0] : value["assetName"];
        const Value archive = isPair ? value.As<Value::List>()[1] : value["assetBundleName"];
        // The walk goes on after an asset is found, since a map that names one can hold other
        // names further down.
        if (asset.Is<Text>() && IsArchive(archive)) {
            assets.push_back({{asset.ToText(), archive.ToText()}, file});
        }
        if (value.Is<Value::List>()) {
            if (member == "_trigger" || member == "_gameTrigger") {
                return;  // bound to a field of the code
            }
            for (auto& element : value.As<Value::List>()) Add(element, file, member);
        } else if (value.Is<Value::Map>()) {
            // An empty text names nothing. It is skipped here, so it is never reported as unknown.
            for (auto& [key, inner] : value.As<Value::Map>()) Add(inner, file, key);
        } else if (value.Is<Text>() && !value.As<Text>().Empty()) {
            const Text name = value.As<Text>();
            // These texts define triggers, while the members below refer to them. That is why they
            // go into a set of valid names and carry no file.
            if (member == "_trigger" || member == "_gameTrigger") fired.insert(name);
            if (member == "EnterTrigger" || member == "DynamicTrigger" || member == "TriggerToContinue" ||
                member == "TriggersToContinue") {
                triggers.emplace_back(name, file);
            }
            if (member == "Popup") popups.emplace_back(name, file);
            if (member == "Link") links.emplace_back(name, file);
        }
    }
};

// Takes all archives and not just a share, because a trigger that is fired in one archive can be
// named in another. The set of fired triggers must be complete before any name is judged.
static NamesInArchives FindNames(const std::vector<std::string>& archives) {
    NamesInArchives names;
    for (auto& name : archives) {
        // Names of served archives work here too, since Start has opened those archives before the
        // check runs.
        auto archive = Archive::Named(name);
        for (auto& file : archive->Files()) {
            if (!file.ends_with(".json")) continue;
            // `text` only points into these bytes, so they need a variable that lives as long as
            // it does.
            const Bytes read = *archive->Read(file);
            const std::string_view text = AsChars(read);
            // Parsing all files would take seconds.
            const bool hasNames =
                std::ranges::any_of(std::array{"rigger"sv, "\"Popup\""sv, "\"Link\""sv, ".ab\""sv},
                    [&](auto part) { return text.find(part) != text.npos; });
            // "rigger" lacks its first letter so that it fits both "_trigger" and "EnterTrigger".
            // A needless match only costs time, but a missed one hides faults: if Add learns to
            // look at another member, a part of its name has to be in this list.
            if (!hasNames) continue;
            try {
                names.Add(ParseJson(text, true), archive->PathOf(file));
            } catch (const FormatError&) {
                // CheckAll reports it.
            }
        }
    }
    return names;
}

static int CheckNames(const std::vector<std::string>& archives) {
    using namespace Kindrel;
    using namespace Lexaro;
    // CheckAll registers the features as well, but in other processes, which doesn't help this
    // one.
    RegisterAllFeatures();
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    // Kept in a variable because isPopup asks this same object later, after NameAllPopups has run
    // with it as the registered service.
    const auto popups = Make<DynamicContentRuleService>();
    CommonServiceFactory::Register<IDynamicContentRuleService>(popups);
    NameAllPopups();

    const auto archived = FindNames(archives);
    // A trigger is known if the code declares it, if a file in any archive fires it, or if it is a
    // value of FtueSequences.
    auto isTrigger = [&](const Text& name) {
        return Trigger::IsDeclared(name) || archived.fired.contains(name) || ParseEnum<FtueSequences>(name);
    };
    auto isPopup = [&](const Text& name) { return popups->IsPopup(name); };
    auto checkComponent = [](const Text& type, const Text& data) {
        ComponentKindBase::CheckData(FromJson<DynamicComponentType>(Value(type)), data);
    };
    // The server's check gets the knowledge of the game as functions. isTrigger, isPopup and
    // LeadsToPlace are used again below, so the server's files and the archives are judged alike.
    auto faults = Server::FindContentFaults({
        .isText = [](const Text& key) { return !EnglishText(key).Null(); },
        .isAsset = IsAsset,
        .isTrigger = isTrigger,
        .isFact = [](const Text& name) { return FindFact(name) != nullptr; },
        .isPopup = isPopup,
        .isLink = LeadsToPlace,
        .isLock =
            [](const Text& key) {
                // NONE is the answer for a key without a lock, so such a key counts as unknown.
                return FeatureModule::GetLockFromMetagameObject(key) != FeatureLocks::NONE;
            },
        .isDuelsStyle = [](const Text& style) { return IsAsset(DuelsStylePath(style), ""); },
        .checkComponent = checkComponent,
    });
    auto check = [&](auto& names, const char* kind, auto isName) {
        for (auto& [name, file] : names) {
            if (!isName(name)) {
                faults.push_back(Concat("content/archives/", file, ": there is no ", kind, " called ", name));
            }
        }
    };
    check(archived.triggers, "trigger", isTrigger);
    check(archived.popups, "popup", isPopup);
    check(archived.links, "place in the game", LeadsToPlace);
    // For the asset "Banner" of "lobby/events.ab", the message says that there is no
    // content/archives/lobby/events/Banner, which is a path as people see it in the source folder.
    for (auto& [asset, file] : archived.assets) {
        if (IsAsset(asset.assetBundleName, asset.assetName)) continue;
        faults.push_back(Concat("content/archives/", file, ": there is no content/archives/",
            Replace(asset.assetBundleName, ".ab", ""), '/', asset.assetName));
    }
    for (auto& fault : faults) std::cerr << fault << "\n";
    return int(faults.size());
}

// Checks the settings of the SDK's packages.
static int CheckSdkContent() {
    int faults = 0;
    // `faultsOf` is a plain function pointer, so the lambdas passed below can't capture anything.
    // A check can report faults in two ways: by returning several, or by throwing, which counts as
    // one.
    auto check = [&](const char* file, std::vector<std::string> (*faultsOf)(const Value&)) {
        const std::string path = Concat("content/", file);
        try {
            const auto text = ReadFile(Device::ContentFolder() / file);
            // Turned into an exception so that a missing file is reported and counted like a
            // broken one.
            if (!text) throw IoError("it can't be read");
            for (auto& fault : faultsOf(ParseJson(AsChars(*text), true))) {
                std::cerr << path << ": " << fault << "\n";
                ++faults;
            }
        } catch (const Exception& failure) {
            std::cerr << path << ": " << failure.what() << "\n";
            ++faults;
        }
    };
    check("server/sdk/config.json", Corvane::FaultsOfConfig);
    check("server/sdk/dynamic_config.json", Corvane::FaultsOfDynamicConfig);
    // Reading the settings into their type is the whole check. Whatever doesn't fit has to be
    // thrown, as the returned list is always empty.
    check("settings/CommonConfig.json", [](const Value& config) {
        FromJson<Corvane::CommonConfig>(config, true);
        return std::vector<std::string>();
    });
    check("server/sdk/ad_forecast.json", [](const Value& units) {
        FromJson<std::vector<Ref<Harbix::AdUnitForecast>>>(units, true);
        return std::vector<std::string>();
    });
    return faults;
}

static void CheckRule(const fs::path& file) {
    using namespace Lexaro;
    // If the file can't be read, value() throws, and CheckRules reports that under the file's
    // name.
    const Bytes read = ReadFile(file).value();
    const std::string_view text = AsChars(read);
    const std::string folder = file.parent_path().filename(), name = file.stem();
    // The results of these readers are dropped, since only their exceptions matter.
    // "bags/en-us.txt" has the folder "bags" and the name "en-us", so it is read as the letter set
    // of that locale. A file that fits none of these conditions only has to be readable.
    if (folder == "bags") ReadLetterSet(ToGameLocale(name), text);
    if (folder == "boards") ReadBoardDesign(text);
    if (name == "ai_tunings") AiTunings{file};
    if (name == "win_chances") WinProb{text};
    if (name.starts_with("coach")) FromJson<CoachTexts>(text, true);
}

static int CheckRules() {
    const fs::path folder = Lexaro::Server::ContentFolder() / "rules";
    int faults = 0;
    // The walk over the folder below sees only files that exist, so missing bags have to be looked
    // for by locale.
    for (auto locale : Lexaro::LocalesInUse()) {
        const std::string bag = Concat("bags/", Lexaro::ToIsoString(locale), ".txt");
        if (fs::exists(folder / bag)) continue;
        std::cerr << "content/rules/" << bag
                  << " is missing. No game can start without it. tools/tilebag.cpp can create one\n";
        ++faults;
    }
    try {
        Lexaro::UnplayedWords{folder / "unplayed_words"};  // needs a file for each language, too
    } catch (const std::exception& failure) {
        std::cerr << failure.what() << "\n";
        ++faults;
    }
    // The content folder beside the program consists of links. Without this option, the iterator
    // wouldn't enter linked folders, and their rules would go unchecked without a word.
    for (auto& entry :
        fs::recursive_directory_iterator(folder, fs::directory_options::follow_directory_symlink)) {
        if (!entry.is_regular_file() || IsHiddenOrBackup(entry)) continue;
        try {
            CheckRule(entry);
        } catch (const std::exception& failure) {
            std::cerr << "content/rules/" << fs::relative(entry, folder).string() << ": " << failure.what()
                      << "\n";
            ++faults;
        }
    }
    return faults;
}

static int CheckAll(const std::vector<std::string>& archives) {
    RegisterAllFeatures();
    // These two settings are global and must be made before the first asset is loaded. They affect
    // only this process.
    Harbix::isTextKey = [](const Text& key) { return !Harbix::EnglishText(key).Null(); };
    Engine::Font::mustBeInstalled = true;
    int faults = 0;
    for (auto& name : archives) {
        auto archive = Archive::Named(name);
        for (auto& file : archive->Files()) {
            // The try block is inside the loop so that a broken file doesn't keep the following
            // ones from being checked.
            try {
                Check(*archive, file);
            } catch (const std::exception& e) {
                std::cerr << "content/archives/" << e.what() << "\n";
                ++faults;
            }
        }
    }
    return faults;
}

// Opens the archives that clients download. While they are open, they are found by name like the program's own.
static std::vector<Ref<Archive>> OpenServedArchives() {
    std::vector<Ref<Archive>> served;
    const auto root = Device::ContentFolder() / "served";
    for (auto& entry : fs::recursive_directory_iterator(root)) {
        if (entry.path().extension() != ".ab") continue;
        // The name is relative to "served", exactly as main builds it: "served/events/spring.ab"
        // becomes "events/spring.ab". If the two differed, Archive::Named wouldn't find the
        // archive in FindNames and CheckAll.
        served.push_back(Archive::Open(fs::relative(entry, root).string(), entry.path()));
    }
    return served;
}

// Runs a check in a process of its own. Returns the file that gets its messages.
static FILE* Start(const Function<int()>& countFaults) {
    // Created before the fork, so that parent and child hold the same file.
    FILE* messages = tmpfile();
    if (fork() == 0) {
        dup2(fileno(messages), STDERR_FILENO);
        // If the processes shared these files, one would move the position at which another one reads.
        const auto served = OpenServedArchives();
        // An exit status has only eight bits, so 256 faults would look like none. Hence it is just
        // 0 or 1. _exit also keeps the child from returning into main and starting processes
        // itself.
        _exit(countFaults() > 0);
    }
    return messages;
}

// A fault in a template is reported again for each screen that uses this template. Returns the faults without
// these repetitions.
static std::vector<std::string> WithoutRepetitions(const std::vector<std::string>& faults) {
    constexpr std::string_view ending = ".json: ";
    // Gives the text before the first ": ", or the whole line if there is none.
    auto fileOf = [](std::string_view fault) { return std::string(fault.substr(0, fault.find(": "))); };
    std::set<std::string> faultyFiles;
    for (auto& fault : faults) faultyFiles.insert(fileOf(fault));
    std::vector<std::string> causes;
    for (auto& fault : faults) {
        // The file that is named last has the fault. If it has templates of its own, it may be named twice.
        const size_t end = fault.rfind(ending);
        // If no space comes before the path, rfind returns npos, and adding 1 makes it 0, the
        // start of the message.
        const size_t start = end == fault.npos ? 0 : fault.rfind(' ', end) + 1;
        const auto inner = Concat("content/archives/", fileOf(fault.substr(start)));
        // "content/archives/lobby/Home.json: cards/GameCard.json: bad color" blames
        // content/archives/cards/GameCard.json. It is dropped if that file has a fault of its own
        // in the list, and kept otherwise, as nothing else would tell of the fault.
        if (inner == fileOf(fault) || !faultyFiles.contains(inner)) causes.push_back(fault);
    }
    // If two faulty files blame only each other, both messages are dropped above. Then all are
    // returned, so that a failed check doesn't end without an explanation.
    return causes.empty() ? faults : causes;
}

int main() try {
    ParseColor("ink");  // reads theme.json. If that fails, no screen can be loaded
    // Set before the forks, so that every child inherits it.
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // sounds are loaded, but not played
    std::vector<std::vector<std::string>> shares(std::thread::hardware_concurrency());
    size_t next = 0;
    std::vector<std::string> all;
    for (auto* folder : {"archives", "served"}) {
        const auto root = Device::ContentFolder() / folder;
        for (auto& entry : fs::recursive_directory_iterator(root)) {
            if (entry.path().extension() != ".ab") continue;
            const std::string name = fs::relative(entry.path(), root);
            all.push_back(name);
            // Deals the archives out in turn: with 4 shares, the first one gets archives 0, 4, 8
            // and so on. `next` runs on from one folder to the other, which keeps the shares equal
            // to within one archive.
            shares[next++ % shares.size()].push_back(name);
        }
    }
    std::vector<FILE*> messages;
    messages.push_back(Start([&] { return CheckNames(all) + CheckSdkContent() + CheckRules(); }));
    for (auto& share : shares) {
        messages.push_back(Start([&] { return CheckAll(share); }));
    }
    int failed = 0;
    // wait() fails once no child is left. Only then are the files of messages complete.
    for (int status; wait(&status) > 0;) {
        // The status is nonzero both after an exit with 1 and after a signal, so a crash fails the
        // build too, even if no fault was printed.
        failed |= status;
        if (WIFSIGNALED(status)) {
            std::cerr << "The check of content/ was ended: " << strsignal(WTERMSIG(status)) << "\n";
        }
    }

    std::vector<std::string> faults;
    for (FILE* file : messages) {
        // Opening the file anew through /proc gives a position of its own at the start. `file`
        // shares its position with the child, whose writing has moved it to the end.
        std::ifstream lines(Concat("/proc/self/fd/", fileno(file)));
        for (std::string line; std::getline(lines, line);) faults.push_back(line);
    }
    // "server" is a link, and resolving it leads to the real content folder. The faults begin with
    // "content/", so WithLine needs the folder above that one.
    const fs::path source = fs::canonical(Device::ContentFolder() / "server").parent_path().parent_path();
    for (auto& fault : WithoutRepetitions(faults)) std::cerr << WithLine(fault, source) << "\n";
    return failed != 0;
} catch (const std::exception& failure) {
    // An exception that escapes from a check in a child ends up here as well. Its message then
    // goes to the child's file, and the 1 becomes the child's status.
    std::cerr << failure.what() << "\n";
    return 1;
}

// Checks the content before anybody uses it. Loads the archives beside this program as the game does, and
// reads the server's files and the rules as the server does. Also checks the names of triggers, facts and
// popups. The build fails if there is any fault. Of each broken file, it reports the first one.
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <iostream>
#include <regex>
#include <thread>

#include "app/games/api/card_kinds.h"
#include "app/lobby/deep_links.h"
#include "app/startup/service_registration.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "education/api/enums/ftue_sequences.h"
#include "engine/clip.h"
#include "engine/device.h"
#include "engine/font.h"
#include "engine/part_reader.h"
#include "engine/register.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "engine/theme.h"
#include "engine/wanted_nodes.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/asset_variants.h"
#include "framework/shell/api/triggers.h"
#include "framework/shell/screen_check.h"
#include "metagame/api/dynamic_configs.h"
#include "metagame/liveops/rule_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "all_features.h"
#include "sdk/ads/api/placement.h"
#include "sdk/ads/auction.h"
#include "sdk/config/config_check.h"
#include "sdk/core/common_config.h"
#include "server/core/content.h"
#include "server/core/content_faults.h"
#include "server/checks/client_files_check.h"
#include "server/checks/content_check.h"
#include "server/checks/likely_slips.h"
#include "server/checks/live_ops_check.h"
#include "server/checks/rules_check.h"
#include "mentions.h"

using namespace Engine;
using namespace std::string_view_literals;
namespace fs = std::filesystem;

static std::string checkedFile;  // below content/archives

static void Check(Archive& archive, const std::string& file) {
    checkedFile = archive.PathOf(file);
    fs::path path = file;
    std::string name = path.stem(), ending = path.extension();
    auto load = [&](std::string_view type) {
        if (!archive.Load(*Archive::TypeNamed(type), name)) {
            throw FormatError(Concat(archive.PathOf(file), ": it can't be loaded"));
        }
    };
    if (ending == ".json") {
        Value kind;
        try {
            kind = ParseJson(AsChars(*archive.Read(file)), true)["$type"];
        } catch (const FormatError& e) {
            throw FormatError(Concat(archive.PathOf(file), ": ", e.what()));
        }
        if (kind.None()) return archive.Load<Template>(name)->Check();
        if (!Archive::TypeNamed(kind.ToText())) {
            throw FormatError(
                Concat(archive.PathOf(file), ": there is no type of asset called ", kind.ToText()));
        }
        load(kind.ToText());
        if (kind.ToText() != "Clip") return;
        for (auto& slip : archive.Load<Clip>(name)->FindInvisibleNodes()) {
            std::cerr << "content/archives/" << checkedFile << ": " << slip << MentionEnding << "\n";
        }
        return;
    }
    if (ending == ".atlas") return load("Atlas");
    if (ending == ".png" || ending == ".jpg") return load("Texture");
    if (ending == ".ogg" || ending == ".wav") return load("AudioClip");
    if (ending == ".txt" || ending == ".csv" || ending == ".tsv" || ending == ".bytes") {
        return load("TextAsset");
    }
    throw FormatError(Concat(archive.PathOf(file),
        ": the game only reads files that end in .json .svg .png .jpg .ogg .wav .txt .csv .tsv or .bytes, "
        "in small letters"));
}

// Returns null if there is no such archive.
static Ref<Archive> FindArchive(const Text& bundle) {
    auto archive = Archive::Named(ToLower(bundle));  // the game asks for it in small letters, too
    if (archive) return archive;
    return Archive::Named(
        Concat("atlases/default/", Harbix::SpriteAtlasService::ConvertBundleNameToAtlasTag(bundle), ".ab"));
}

// Returns the names of all assets in an archive.
static const std::vector<Text>& AssetsOf(Archive& archive) {
    static std::map<Text, std::vector<Text>> assetsOfArchives;
    const auto [entry, isNew] = assetsOfArchives.try_emplace(archive.name);
    auto& names = entry->second;
    if (!isNew) return names;
    for (const fs::path file : archive.Files()) {
        names.emplace_back(file.stem().string());
        if (file.extension() != ".atlas") continue;
        // The build draws all pictures of a folder into a large one.
        const auto atlas = archive.Load<Atlas>(file.stem().string());
        if (!atlas) continue;
        for (auto& picture : atlas->sprites.Keys()) names.push_back(picture);
    }
    return names;
}

static bool IsAsset(const Text& bundle, const Text& name) {
    const auto archive = FindArchive(bundle);
    return archive && (std::ranges::count(AssetsOf(*archive), name) > 0 || archive->Load<Sprite>(name));
}

// Without a name, only the archive must exist.
static bool Exists(const Text& bundle, const Text& name) {
    return name.Empty() ? bool(FindArchive(bundle)) : IsAsset(bundle, name);
}

static std::string FolderOf(const Text& bundle) {
    return Concat("content/archives/", Replace(bundle, ".ab", ""));
}

// The triggers that screens fire, and the triggers, popups, links and assets that files name, with these files.
struct NamesInArchives {
    struct NamedAsset {
        Text archive, name;
        std::string file;
        Text member;  // that names it, such as "Icon"
    };
    std::set<Text> fired;
    std::vector<std::pair<Text, std::string>> triggers, popups, links;
    std::vector<NamedAsset> assets;
    std::set<Text> files;  // the names of all files, without their endings
    std::vector<std::string> faults;

    static bool IsArchive(const Value& value) {
        return value.Is<Text>() && value.As<Text>().View().ends_with(".ab");
    }

    static bool IsArchiveWithoutEnding(const Value& value) {
        return value.Is<Text>() && value.As<Text>().View().find('/') != std::string_view::npos &&
            Archive::Named(Concat(value.As<Text>(), ".ab"));
    }

    // Of two entries with the same name, the game finds only one.
    void FindDoubledNames(const Value::List& list, const std::string& file) {
        for (const char* member :
            {"Id", "SequenceType", "CommodityKey", "StyleId", "state", "view", "viewOption"}) {
            std::set<Text> names;
            for (auto& entry : list) {
                const Text name = entry[member].ToText();
                if (name.Empty() || names.insert(name).second) continue;
                faults.push_back(
                    Concat("content/archives/", file, ": two entries have the ", member, ' ', name));
            }
        }
    }

    void Add(const Value& value, const std::string& file, const Text& member = nullptr) {
        if (value.Is<Value::List>()) {
            if (member == "_trigger" || member == "_gameTrigger") {
                return;  // bound to a field of the code
            }
            auto& list = value.As<Value::List>();
            // An AssetConfig, such as ["Banner", "lobby/events.ab"].
            const bool isAsset = list.size() == 2 && list[0].Is<Text>() &&
                (IsArchive(list[1]) || IsArchiveWithoutEnding(list[1]));
            if (isAsset) {
                assets.push_back({list[1].As<Text>(), list[0].As<Text>(), file, member});
                return;
            }
            FindDoubledNames(list, file);
            for (auto& element : list) Add(element, file, member);
        } else if (value.Is<Value::Map>()) {
            static constexpr int LongestDelay = 60;  // in a step of a tutorial
            const bool isStep = !value["StepType"].None() && !value["Delay"].None();
            if (isStep && value["Delay"].To<double>() > LongestDelay) {
                faults.push_back(Concat("content/archives/", file, ": a Delay of ", value["Delay"].ToText(),
                    " is too long. It is in seconds"));
            }
            if (IsArchive(value["assetBundleName"])) {
                assets.push_back(
                    {value["assetBundleName"].As<Text>(), value["assetName"].ToText(), file, member});
            }
            for (auto& [key, inner] : value.As<Value::Map>()) Add(inner, file, key);
        } else if (value.Is<Text>() && !value.As<Text>().Empty()) {
            const Text name = value.As<Text>();
            if (IsArchive(value) && member != "assetBundleName")
                assets.push_back({name, nullptr, file, nullptr});
            if (member == "_trigger" || member == "_gameTrigger") fired.insert(name);
            if (member == "EnterTrigger" || member == "DynamicTrigger" || member == "TriggerToContinue" ||
                member == "TriggersToContinue") {
                triggers.emplace_back(name, file);
            }
            if (member == "Popup") popups.emplace_back(name, file);
            if (member == "Link") links.emplace_back(name, file);
            const bool opensPopup = member == "_view" && name.View().starts_with("POPUP_");
            if (opensPopup) links.emplace_back("POPUP/" + name, file);
        }
    }
};

static NamesInArchives FindNames(const std::vector<std::string>& archives) {
    NamesInArchives names;
    for (auto& name : archives) {
        auto archive = Archive::Named(name);
        for (auto& file : archive->Files()) {
            names.files.emplace(fs::path(file).stem().string());
            if (!file.ends_with(".json")) continue;
            const Bytes read = *archive->Read(file);
            const std::string_view text = AsChars(read);
            // Parsing all files would take seconds.
            const bool hasNames = std::ranges::any_of(std::array{"rigger"sv, "\"Popup\""sv, "\"Link\""sv,
                                                          "\"_view\""sv, "\"StepType\""sv, ".ab\""sv},
                [&](auto part) { return text.find(part) != text.npos; });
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

// A name by which the code refers to something in content/archives. tools/asset_names lists and explains them.
struct NameInCode {
    Text kind;
    std::string source;
    Text name, asset;
};

static std::vector<NameInCode> ReadNamesInCode() {
    std::vector<NameInCode> names;
    std::ifstream lines(Device::ContentFolder() / "asset_names");
    for (std::string line; std::getline(lines, line);) {
        auto parts = Split(line, "\t");
        parts.resize(4);
        names.push_back({parts[0], parts[1].Str(), parts[2], parts[3]});
    }
    return names;
}

// Finds files that the code needs, but that were renamed or removed.
static std::vector<std::string> FindMissingFiles(const NamesInArchives& archived) {
    std::vector<std::string> faults;
    for (auto& [kind, source, name, asset] : ReadNamesInCode()) {
        std::string missing;
        if (kind == "asset" && !Exists(name, asset)) {
            const bool isSound = name.View().starts_with("sounds/");
            missing = isSound
                ? Concat("the sound ", fs::path(name.Str()).stem().string(), " of content/sounds.json")
                : Concat(FolderOf(name), asset.Empty() ? "" : "/", asset);
        } else if (kind == "popup") {
            const bool isThere = std::ranges::any_of(
                archived.files, [&](auto& file) { return file.View().ends_with(name.View()); });
            if (!isThere) missing = Concat("a file called ", name, ".json in content/archives");
        }
        if (missing.empty()) continue;
        faults.push_back(Concat(missing, " is missing. The program needs it (", source, ")"));
    }
    return faults;
}

// Whether the name is that of a JSON file, and no picture has the same name.
static bool IsOnlyScreen(Archive& archive, const Text& name) {
    const auto files = archive.Files();
    const bool hasScreen = std::ranges::count(files, Concat(name, ".json")) > 0;
    return hasScreen && std::ranges::count(AssetsOf(archive), name) == 1;
}

// Finds pictures, screens and archives that files in content/archives name, but that don't exist.
static std::vector<std::string> FindMissingAssets(const NamesInArchives& archived) {
    std::vector<std::string> faults;
    for (auto& [bundle, name, file, member] : archived.assets) {
        if (!bundle.View().ends_with(".ab")) {
            faults.push_back(Concat("content/archives/", file, ": ", bundle, " needs .ab at the end"));
            continue;
        }
        if (Exists(bundle, name)) {
            const bool needsPicture =
                std::ranges::any_of(std::array{"Icon"sv, "Sprite"sv, "Emblem"sv, "Picture"sv},
                    [&](auto ending) { return member.OrIfEmpty("").View().ends_with(ending); });
            if (needsPicture && IsOnlyScreen(*FindArchive(bundle), name)) {
                faults.push_back(
                    Concat("content/archives/", file, ": ", member, ": ", name, " is no picture"));
            }
            continue;
        }
        const auto archive = FindArchive(bundle);
        const auto fault = archive
            ? Concat(FolderOf(bundle), " has no ", name, Lexaro::Server::HintFor(name, AssetsOf(*archive)))
            : Concat("there is no folder ", FolderOf(bundle));
        faults.push_back(Concat("content/archives/", file, ": ", fault));
    }
    return faults;
}

// Throws if the client can't use a component of the rules in content/server/features.
static void CheckComponent(const Text& typeName, const Text& data) {
    const auto type = ParseEnum<Harbix::DynamicComponentType>(typeName).value();
    Harbix::ComponentKindBase::CheckData(type, data);
    auto checkPlace = [&](const char* kind, std::span<const char* const> places) {
        const Text place = ParseJson(data)["LoadPlacementId"].ToText();
        const std::vector<Text> names(places.begin(), places.end());
        if (std::ranges::count(names, place)) return;
        throw FormatError(
            Concat("there is no place for ", kind, " called ", place, Lexaro::Server::HintFor(place, names)));
    };
    using enum Harbix::DynamicComponentType;
    if (type == ADS_REWARDEDVIDEOS_CONFIG) checkPlace("videos", Harbix::AdsPlacement::REWARDED_VIDEOS);
    if (type == ADS_INTERSTITIALS_CONFIG) checkPlace("such adverts", Harbix::AdsPlacement::INTERSTITIALS);
    if (type == GAME_TYPE_ENTRY) {
        const Value id = ParseJson(data)["ID"];
        const bool isArena = !id.None() && id.To<int>() >= 1 && id.To<int>() <= 3;
        if (!isArena) throw FormatError("the ID must be 1 for reels, 2 for the grid or 3 for rush");
    }
}

// Returns the content of a file below content/archives, which is named without its ending.
static Value ReadArchived(const std::string& file) {
    const size_t slash = file.rfind('/');
    const auto archive = Archive::Named(file.substr(0, slash) + ".ab");
    const auto text = archive ? archive->Read(file.substr(slash + 1) + ".json") : std::nullopt;
    return text ? ParseJson(AsChars(*text)) : Value();  // FindMissingFiles reports a missing file
}

// Finds cards of the lobby that never appear, because no game has their number.
static void FindUnknownCards(const Value& value, std::vector<std::string>& faults) {
    if (value.Is<Value::List>()) {
        for (auto& element : value.As<Value::List>()) FindUnknownCards(element, faults);
    } else if (value.Is<Value::Map>()) {
        const Value& number = value["viewOption"];
        if (!number.None() && !EnumDefined(Lexaro::HomeLobbyCards(number.To<int>()))) {
            faults.push_back(
                Concat("content/archives/lobby/cards/Section.json: ", value["viewObject"].ToText(),
                    " never appears, because no card has the viewOption ", number.To<int>()));
        }
        for (auto& [key, inner] : value.As<Value::Map>()) FindUnknownCards(inner, faults);
    }
}

static int CheckNames(const std::vector<std::string>& archives) {
    using namespace Kindrel;
    using namespace Lexaro;
    RegisterAllFeatures();
    CommonServiceFactory::Register<IClock, Clock>();
    CommonServiceFactory::Register<ISettings, Server::ServerSettings>();
    const auto popups = Make<DynamicContentRuleService>();
    CommonServiceFactory::Register<IDynamicContentRuleService>(popups);
    NameAllPopups();

    const auto archived = FindNames(archives);
    auto isTrigger = [&](const Text& name) {
        return Trigger::IsDeclared(name) || archived.fired.contains(name) || ParseEnum<FtueSequences>(name);
    };
    auto isPopup = [&](const Text& name) { return popups->IsPopup(name); };
    auto hasPlaceholder = [](const Text& key) {
        return EnglishText(key).View().find("{0}") != std::string::npos;
    };
    const Server::ClientNames client{[](const Text& key) { return !EnglishText(key).Null(); }, IsAsset,
        isTrigger, [](const Text& name) { return FindFact(name) != nullptr; }, isPopup, LeadsToPlace,
        CheckComponent, Device::AppVersion, hasPlaceholder};
    auto faults = Server::FindContentFaults(client);
    for (auto& [name, file] : archived.triggers) {
        if (!isTrigger(name)) {
            faults.push_back(Concat("content/archives/", file, ": nothing fires the trigger ", name));
        }
    }
    for (auto& [name, file] : archived.popups) {
        if (!isPopup(name)) {
            faults.push_back(Concat("content/archives/", file, ": no feature's .popups has ", name));
        }
    }
    faults.insert(faults.end(), archived.faults.begin(), archived.faults.end());
    for (auto& fault : FindMissingAssets(archived)) faults.push_back(fault);
    for (auto& fault : FindMissingFiles(archived)) faults.push_back(fault);
    for (auto& [link, file] : archived.links) {
        if (!LeadsToPlace(link)) {
            faults.push_back(
                Concat("content/archives/", file, ": no place is called ", link, Server::HintForLink(link)));
        }
    }
    for (auto& fault : Server::FindRuleFaults()) faults.push_back(fault);
    if (faults.empty()) {
        // These checks compare the client's files with the server's, which must be readable for this.
        faults = Server::FindClientFileFaults(ReadArchived);
        try {
            FindUnknownCards(ReadArchived("lobby/cards/Section"), faults);
        } catch (const Exception&) {
            // CheckAll reports it.
        }
    }
    for (auto& fault : faults) std::cerr << fault << "\n";
    if (!faults.empty()) return int(faults.size());
    try {
        for (auto& slip : Server::FindLikelySlips(client)) std::cerr << slip << MentionEnding << "\n";
    } catch (const std::exception&) {
        // The content is fine, so the game can start.
    }
    return 0;
}

// The SDK's key is a part of addresses. With another character in it, the server wouldn't find the settings.
static std::vector<std::string> FaultsOfCommonConfig(const Value& file) {
    const auto config = FromJson<Corvane::CommonConfig>(file, true);
    auto mayStandInAddress = [](char c) { return std::isalnum(uint8_t(c)) || c == '-' || c == '_'; };
    if (!config->ApiKey.Empty() && std::ranges::all_of(config->ApiKey.View(), mayStandInAddress)) return {};
    return {"ApiKey: it must consist of letters, digits and hyphens, such as lexaro-desktop"};
}

// Finds texts that can't be seen, because their colour is that of the paper.
static std::vector<std::string> FaultsOfTheme(const Value& theme) {
    constexpr float leastContrast = 1.2f;  // even pale texts have 2
    std::vector<std::string> faults;
    const std::pair<const char*, const char*> textsOnPaper[] = {{"ink", "paper"}, {"inkSoft", "paper"},
        {"ink", "field"}, {"tileRefusedInk", "tileRefused"}, {"tileInk", "tilePlayed"},
        {"tileInk", "tileUsed"}, {"tileInk", "tileFound"}};
    for (auto& [text, paper] : textsOnPaper) {
        const auto textColor = ParseColor(text), paperColor = ParseColor(paper);
        if (!textColor || !paperColor) continue;  // reported where they are used
        const bool isVisible = textColor->a > 0.1f && ContrastOf(*textColor, *paperColor) >= leastContrast;
        if (isVisible) continue;
        faults.push_back(Concat(text, ": nobody can read texts with this colour, ", theme[text].ToText(),
            ", on ", paper, ", which is ", theme[paper].ToText()));
    }
    return faults;
}

// Mentions squares of the board that players can't tell apart.
static void MentionSimilarSquares() {
    constexpr float leastDifference = 0.04f;  // of the channels' sum
    const std::array squares{"board", "square", "letter2", "letter3", "word2", "word3"};
    for (size_t i = 0; i < squares.size(); ++i) {
        for (size_t other = 0; other < i; ++other) {
            const auto one = ParseColor(squares[i]), two = ParseColor(squares[other]);
            if (!one || !two) continue;  // reported where they are used
            const float difference =
                std::abs(one->r - two->r) + std::abs(one->g - two->g) + std::abs(one->b - two->b);
            if (difference >= leastDifference) continue;
            std::cerr << "content/theme.json: " << squares[i] << ": players can't tell this colour from "
                      << squares[other] << MentionEnding << "\n";
        }
    }
}

// Checks the settings of the SDK's packages, and the files beside the folders.
static int CheckSingleFiles() {
    int faults = 0;
    auto check = [&](const char* file, std::vector<std::string> (*faultsOf)(const Value&)) {
        const std::string path = Concat("content/", file);
        try {
            const auto text = ReadFile(Device::ContentFolder() / file);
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
    check("settings/CommonConfig.json", FaultsOfCommonConfig);
    check("theme.json", FaultsOfTheme);
    MentionSimilarSquares();
    // tools/sounds.cpp checks the sounds. This only finds two with the same name.
    check("sounds.json", [](const Value&) { return std::vector<std::string>(); });
    check("server/sdk/ad_forecast.json", [](const Value& units) {
        FromJson<std::vector<Ref<Harbix::AdUnitForecast>>>(units, true);
        return std::vector<std::string>();
    });
    return faults;
}

static int CheckAll(const std::vector<std::string>& archives) {
    RegisterAllFeatures();
    Harbix::isTextKey = [](const Text& key) { return !Harbix::EnglishText(key).Null(); };
    Engine::Font::mustBeInstalled = true;
    int faults = 0;
    for (auto& name : archives) {
        auto archive = Archive::Named(name);
        for (auto& file : archive->Files()) {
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

// ---- Nodes that are found by their names ----

// The nodes that the code and the tutorials look for.
class NodesOfOthers {
public:
    explicit NodesOfOthers(const std::vector<std::string>& archives) {
        std::vector<Text> given;
        for (auto& name : ReadNamesInCode()) {
            if (name.kind == "given") given.push_back(name.name);
            if (name.kind == "node") Add(name.name, "/", name.source);
        }
        for (auto& name : archives) {
            if (!name.starts_with("ftue/")) continue;
            // The processes that are started later must not share the open file.
            const auto archive = Archive::OpenUnlisted(name, Device::ContentFolder() / "archives" / name);
            for (auto& file : archive->Files()) {
                if (file.ends_with(".json")) AddTutorial(*archive, file);
            }
        }
        // Buttons and offers have the names that these files give them.
        std::string namesOfServer;
        for (auto* file : {"server/settings.json", "server/store.json"}) {
            const auto read = ReadFile(Device::ContentFolder() / file);
            if (read) namesOfServer += AsChars(*read);
        }
        _wanted.emplace(_paths, [&](const Text& name) {
            return namesOfServer.find(Concat('"', name, '"')) != std::string::npos ||
                std::ranges::any_of(given, [&](auto& start) { return name.View().starts_with(start); });
        });
        onRootChecked = [this](const Node& root, const Text& file) {
            _wanted->LookIn(root, file);
            WithErrorContext(checkedFile, [&] { Harbix::CheckScreen(root); });
        };
    }

    // To be called when all screens have been checked.
    std::vector<std::string> Missing() const {
        std::vector<std::string> faults;
        for (size_t i = 0; i < _paths.size(); ++i) {
            // Buttons that settings.json names can be removed. A tutorial about them then ends at once.
            const bool isButton = _paths[i].size() == 1 && _paths[i][0].View().ends_with("Tab");
            if (_wanted->IsFound(i) || isButton) continue;
            const std::string hint = HintForNode(_paths[i]);
            faults.push_back(Concat(_users[i], ": no screen has the node ", Join(_paths[i], "/"),
                hint.empty() ? ". If you have renamed it, also change its name here" : hint));
        }
        return faults;
    }

private:
    void Add(const Text& path, std::string_view separator, const std::string& user) {
        _paths.push_back(Split(path, separator));
        _users.push_back(user);
    }
    // Returns a hint if one of the names is misspelt.
    static std::string HintForNode(const WantedNodes::Path& path) {
        static const auto names = NamesInScreens();
        const auto misspelt = std::ranges::find_if(path, [](auto& name) { return !names.contains(name); });
        return misspelt == path.end()
            ? ""
            : Lexaro::Server::HintFor(*misspelt, std::vector<Text>(names.begin(), names.end()));
    }
    // Returns the names of all nodes that have one of their own.
    static std::set<Text> NamesInScreens() {
        constexpr std::string_view member = "\"name\": \"";
        const fs::path source = fs::canonical(Device::ContentFolder() / "server").parent_path();
        std::set<Text> names;
        for (auto& entry : fs::recursive_directory_iterator(source / "archives")) {
            if (entry.path().extension() != ".json" || IsHiddenOrBackup(entry)) continue;
            const Bytes read = ReadFile(entry).value_or(Bytes());
            const std::string_view text = AsChars(read);
            for (size_t at = 0; (at = text.find(member, at)) != text.npos;) {
                at += member.size();
                names.insert(text.substr(at, text.find('"', at) - at));
            }
        }
        return names;
    }
    void AddTutorial(const Archive& archive, const std::string& file) {
        const auto start = Concat("content/archives/", archive.PathOf(file), ": ");
        try {
            AddObjects(ParseJson(AsChars(*archive.Read(file)), true), start);
        } catch (const FormatError&) {
            // CheckAll reports it.
        }
    }
    // `place` is the file and the place of the value in it.
    void AddObjects(const Value& value, const std::string& place) {
        if (value.Is<Value::List>()) {
            for (size_t i = 0; auto& element : value.As<Value::List>()) {
                AddObjects(element, Concat(place, '[', i++, ']'));
            }
        } else if (value.Is<Value::Map>()) {
            const std::string start = Concat(place, place.ends_with(' ') ? "" : ".");
            for (auto* member : {"Object", "LookupObject", "Beside"}) {
                const Value& path = value[member];
                if (path.Is<Text>() && !path.As<Text>().Empty()) Add(path.As<Text>(), "|", start + member);
            }
            for (auto& [key, inner] : value.As<Value::Map>()) AddObjects(inner, Concat(start, key));
        }
    }

    std::vector<WantedNodes::Path> _paths;
    std::vector<std::string> _users;  // the files that contain the paths, and the places there
    std::optional<WantedNodes> _wanted;
};

// Opens the archives that clients download. While they are open, they are found by name like the program's own.
static std::vector<Ref<Archive>> OpenServedArchives() {
    std::vector<Ref<Archive>> served;
    const auto root = Device::ContentFolder() / "served";
    for (auto& entry : fs::recursive_directory_iterator(root)) {
        if (entry.path().extension() != ".ab") continue;
        served.push_back(Archive::Open(fs::relative(entry, root).string(), entry.path()));
    }
    return served;
}

// Runs a check in a process of its own. Returns the file that gets its messages.
static FILE* Start(const Function<int()>& countFaults) {
    FILE* messages = tmpfile();
    if (fork() == 0) {
        dup2(fileno(messages), STDERR_FILENO);
        // Each process opens them itself. If they shared the open files, one would move the position at which
        // another one reads.
        const auto served = OpenServedArchives();
        _exit(countFaults() > 0);
    }
    return messages;
}

// A fault in a template is reported again for each screen that uses this template. Returns the faults without
// these repetitions.
static std::vector<std::string> WithoutRepetitions(const std::vector<std::string>& faults) {
    constexpr std::string_view ending = ".json: ";
    auto fileOf = [](std::string_view fault) { return std::string(fault.substr(0, fault.find(": "))); };
    std::set<std::string> faultyFiles;
    for (auto& fault : faults) faultyFiles.insert(fileOf(fault));
    std::vector<std::string> causes;
    for (auto& fault : faults) {
        // The file that is named last has the fault. If it has templates of its own, it may be named twice.
        const size_t end = fault.rfind(ending);
        const size_t start = end == fault.npos ? 0 : fault.rfind(' ', end) + 1;
        const auto inner = Concat("content/archives/", fileOf(fault.substr(start)));
        if (inner == fileOf(fault) || !faultyFiles.contains(inner)) causes.push_back(fault);
    }
    return causes.empty() ? faults : causes;
}

// Many screens use the same colours. If one is missing, returns a single fault in place of theirs.
static std::vector<std::string> WithMissingColors(const std::vector<std::string>& faults) {
    constexpr std::string_view reason = "\" is no colour: neither #rrggbb nor in theme.json";
    std::map<std::string, std::vector<std::string>> faultsByColor;
    std::vector<std::string> joined;
    for (auto& fault : faults) {
        if (!fault.ends_with(reason)) {
            joined.push_back(fault);
            continue;
        }
        const std::string start = fault.substr(0, fault.size() - reason.size());
        const std::string color = start.substr(start.rfind('"') + 1);
        // Behind a blank is the opacity, as in "paper 65%".
        faultsByColor[color.substr(0, color.find(' '))].push_back(fault);
    }
    for (auto& [color, users] : faultsByColor) {
        if (users.size() == 1) {
            joined.push_back(users[0]);  // this screen may have misspelt it
        } else {
            joined.push_back(Concat("content/theme.json has no colour called ", color, ", but ", users.size(),
                " places use it, such as ", users[0].substr(0, users[0].find(": "))));
        }
    }
    return joined;
}

// If an asset is missing, adds the name of a similar one, for example with other capitals.
static std::string WithSimilarAsset(const std::string& fault) {
    static const std::regex missing("there is no \\w+ \"([^\"]+)\"(?: in ([\\w/]+\\.ab))?$");
    std::smatch parts;
    if (!std::regex_search(fault, parts, missing)) return fault;
    RegisterEngine();  // until now, only the processes that check the files have done so
    const std::string address = parts[1];
    const size_t slash = address.rfind('/');
    const bool hasFolder = slash != address.npos;
    const std::string folder = hasFolder ? address.substr(0, slash + 1) : "";
    const std::string bundle = hasFolder ? address.substr(0, slash) + ".ab" : parts[2].str();
    const auto archive = FindArchive(bundle);
    if (!archive) return fault;
    std::vector<Text> names;
    for (auto& name : AssetsOf(*archive)) names.push_back(folder + name);
    return Concat(fault, Lexaro::Server::HintFor(address, names));
}

int main() try {
    ParseColor("ink");  // reads theme.json. If that fails, no screen can be loaded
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
            shares[next++ % shares.size()].push_back(name);
        }
    }
    const NodesOfOthers nodes(all);
    std::vector<FILE*> messages;
    messages.push_back(Start([&] { return CheckNames(all) + CheckSingleFiles(); }));
    for (auto& share : shares) {
        messages.push_back(Start([&] { return CheckAll(share); }));
    }
    int failed = 0;
    for (int status; wait(&status) > 0;) {
        failed |= status;
        if (WIFSIGNALED(status)) {
            std::cerr << "The check of content/ was ended: " << strsignal(WTERMSIG(status)) << "\n";
        }
    }

    std::vector<std::string> faults;
    for (FILE* file : messages) {
        std::ifstream lines(Concat("/proc/self/fd/", fileno(file)));
        for (std::string line; std::getline(lines, line);) faults.push_back(line);
    }
    const auto slips =
        std::ranges::stable_partition(faults, [](auto& fault) { return !fault.ends_with(MentionEnding); });
    std::vector<std::string> mentions(slips.begin(), slips.end());
    faults.erase(slips.begin(), slips.end());
    // If a screen is broken, its nodes were not found.
    if (!failed) faults = nodes.Missing();
    for (auto& fault : WithMissingColors(WithoutRepetitions(faults))) {
        std::cerr << Located(WithSimilarAsset(fault)) << "\n";
    }
    if (failed || !faults.empty()) return 1;
    try {
        MentionSlips(mentions);
    } catch (const std::exception&) {
        // The content is fine, so the game can start.
    }
    return 0;
} catch (const std::exception& failure) {
    std::cerr << Located(failure.what()) << "\n";
    return 1;
}

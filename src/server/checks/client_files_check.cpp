/*
 * Compares files that the client loads with the server's content and describes each mismatch in a
 * sentence. FindClientFileFaults hands its reader to a ClientFiles, which runs a table of checks
 * one after the other. They take lists from the client's files, compare them with the commodities,
 * an enum, other client files or JSON below content/server, and append what doesn't fit to the
 * shared _faults. FindTextsBeyondSeries works without that class: it gathers quoted names ending
 * in a digit from the server's files, and asks the caller's isText about the name that would
 * follow.
 */
#include "server/checks/client_files_check.h"

#include "base/files.h"
#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/enums/metagame.h"
#include "server/core/content.h"
#include "server/core/content_faults.h"
#include "server/economy/commodities.h"

namespace Lexaro::Server {

namespace {

// `file` is relative to content/server and includes its ending, unlike the paths given to _read.
// An exception from here ends the check that called it, but faults found before stay in the list.
Value ReadContent(const std::string& file) {
    const auto text = ReadFile(ContentFolder() / "server" / file);
    if (!text) throw IoError(Concat("content/server/", file, " can't be read"));
    return ParseJson(AsChars(*text));
}

class ClientFiles {
public:
    explicit ClientFiles(const Function<Value(const std::string&)>& read) : _read(read) {}

    std::vector<std::string> FindFaults() {
        // Pairs each check with the file that it is about. The check gets this path as its
        // argument, both to read the file and to name it in the faults.
        const struct {
            std::string file;
            void (ClientFiles::*check)(const std::string& file);
        } checks[] = {
            {CommodityThemes, &ClientFiles::CheckCommodities},
            {"globals/prefabs/RewardRepository", &ClientFiles::CheckRewards},
            {"lobby/store/prefabs/PrePurchaseThemeAssetRepository", &ClientFiles::CheckChests},
            {"dlc/leaguetiersr15/shared/LeagueTiersRepositoryR15", &ClientFiles::CheckLeagues},
            {"hints/HintVM", &ClientFiles::CheckHints},
            {"dlc/gauntlet/stages/GauntletStageMapper", &ClientFiles::CheckStages},
            {"lobby/scenes2/Lobby2", &ClientFiles::CheckTabs},
        };
        for (auto& [file, check] : checks) {
            try {
                (this->*check)(file);
            } catch (const std::exception&) {
                // The game can't load this file either. So the check of all archives reports it, with the place.
            }
        }
        // Moving leaves the member without its faults, so an object is good for one call.
        return std::move(_faults);
    }

private:
    void Add(const std::string& file, const std::string& fault) {
        _faults.push_back(Concat("content/archives/", file, ".json: ", fault));
    }

    // A member that isn't a list counts as an empty one, so loops over it do nothing and its size
    // is 0.
    static Value::List ListIn(const Value& file, const char* member) {
        const Value& list = file[member];
        return list.Is<Value::List>() ? list.As<Value::List>() : Value::List();
    }

    // Reports entries whose `member` is none of the names.
    void CheckNames(const std::string& file, const char* list, const char* member, const std::string& kind,
        const std::vector<Text>& names) {
        for (auto& entry : ListIn(_read(file), list)) {
            const Text name = entry[member].ToText();
            // Upper and lower case don't matter here, so "gems" would match a known "Gems".
            const bool isKnown =
                std::ranges::any_of(names, [&](auto& known) { return EqualIgnoreCase(known, name); });
            if (isKnown) continue;
            Add(file, Concat(list, ": there is no ", kind, " called ", name, HintFor(name, names)));
        }
    }

    void CheckCommodities(const std::string& file) {
        CheckNames(file, "Commodities", "Id", "commodity", AllCommodities()->AllCommodities.Keys());
    }
    void CheckRewards(const std::string& file) {
        CheckNames(file, "Commodities", "CommodityKey", "commodity", AllCommodities()->AllCommodities.Keys());
    }

    // The store shows what a chest contains. It finds the chest's picture by a part of its style.
    void CheckChests(const std::string& file) {
        std::vector<Text> rarities;
        for (auto rarity : EnumValues<MetagameRarity>()) rarities.push_back(EnumName(rarity));
        CheckNames(file, "Cards", "Id", "rarity", rarities);

        std::vector<Text> styles;
        // The styles come from the commodity themes, not from the file being checked, so this
        // check depends on two client files.
        for (auto& chest : ListIn(_read(CommodityThemes), "Chests")) styles.push_back(chest["Id"].ToText());
        for (auto& chest : ListIn(_read(file), "Chests")) {
            const Text id = chest["Id"].ToText();
            // The Id may stand anywhere in a style: "Gold" would be found in "BigGoldChest".
            // Unlike in CheckNames, case matters.
            const bool isKnown = std::ranges::any_of(
                styles, [&](auto& style) { return style.View().find(id.View()) != std::string_view::npos; });
            if (!isKnown)
                Add(file,
                    Concat("Chests: no chest is called ", id, " or begins like this. There are ",
                        Join(styles, " ")));
        }
    }

    void CheckLeagues(const std::string& file) {
        const auto themes = ListIn(_read(file), "_config");
        const size_t count = ListIn(ReadContent("leagues.json"), "Tiers").size();
        // A league's Id is its position in Tiers. With 3 leagues, the themes must include 0, 1 and
        // 2; further themes aren't reported. With no leagues the loop doesn't run, so `count - 1`
        // below can't wrap around.
        for (size_t id = 0; id < count; ++id) {
            const bool hasTheme = std::ranges::any_of(
                themes, [&](auto& theme) { return theme["Id"].template To<int>() == int(id); });
            if (hasTheme) continue;
            Add(file,
                Concat("_config: the Id ", id, " is missing. The ", count,
                    " leagues in content/server/leagues.json have the Ids from 0 to ", count - 1));
        }
    }

    // A stage of the gauntlet's map has a place for each of its levels.
    void CheckStages(const std::string& file) {
        // Keeps the path up to and including the last slash, here "dlc/gauntlet/stages/". The
        // stage's name is appended to it, so stages are looked up next to the map.
        const std::string folder = file.substr(0, file.rfind('/') + 1);
        for (auto& row : ListIn(_read(file), "Map")) {
            const auto& parts = row.As<Value::List>();
            if (parts.size() < 2) {
                Add(file,
                    "Map: each row needs the number of levels and their stage, such as [3, \"Stage3\"]");
                continue;
            }
            const int levels = parts[0].To<int>();
            const Text stage = parts[1].ToText();
            const size_t places =
                ListIn(_read(folder + stage.Str())["GauntletStageVM"], "_levelTransforms").size();
            // A negative number of levels becomes a huge size_t, so it never equals the number of
            // places and is reported.
            if (places == size_t(levels)) continue;
            Add(file, Concat("Map: ", stage, " has places for ", places, " levels, not for ", levels));
        }
    }

    // A button in the lobby's footer needs the tab to which it leads.
    void CheckTabs(const std::string& file) {
        // Pairs the route of a button with the view that its tab must have. Buttons with other
        // routes aren't checked.
        static constexpr std::pair<const char*, const char*> viewsOfRoutes[] = {{"GEM_STORE", "LOBBY_STORE"},
            {"EVENTS_LOBBY", "LOBBY_EVENTS"}, {"GAME_TYPES_LOBBY", "LOBBY_ARENA"},
            {"CHALLENGES", "LOBBY_CHALLENGES"}};
        const auto tabs = ListIn(_read(file)["LobbyScene"], "_tabs");
        const Value settings = ReadContent("settings.json");
        for (auto& button : ListIn(settings["home-lobby-footer-buttons"], "HomeLobbyButtons")) {
            for (auto& [route, view] : viewsOfRoutes) {
                const bool hasTab =
                    std::ranges::any_of(tabs, [&](auto& tab) { return tab["view"].ToText() == view; });
                if (button["TopLevelRoute"].ToText() != route || hasTab) continue;
                Add(file,
                    Concat("_tabs: the view ", view,
                        " is missing, but a button leads there. It is among the "
                        "home-lobby-footer-buttons in content/server/settings.json"));
            }
        }
    }

    // Hints choose their look by its number in the list.
    void CheckHints(const std::string& file) {
        const size_t count = ListIn(_read(file)["HintVM"], "_styles").size();
        for (auto& rules : std::filesystem::directory_iterator(ContentFolder() / "server/features")) {
            if (rules.path().extension() != ".json" || IsHiddenOrBackup(rules)) continue;
            const std::string name = Concat("features/", rules.path().filename().string());
            // Only the highest number matters, so a file gets one fault at most. With 4 styles, 3
            // is still fine and 4 is reported.
            int highest = 0;
            FindHighestStyle(ReadContent(name), highest);
            if (size_t(highest) < count) continue;
            Add(file,
                Concat("_styles: there are ", count, " styles, but a hint in content/server/", name,
                    " has the StyleID ", highest, ". They are counted from 0"));
        }
    }
    // Walks through nested lists and maps, since a StyleID may be at any depth. `highest` is
    // shared by all levels of the recursion and only grows. Other values end it.
    static void FindHighestStyle(const Value& value, int& highest) {
        if (value.Is<Value::List>()) {
            for (auto& element : value.As<Value::List>()) FindHighestStyle(element, highest);
        } else if (value.Is<Value::Map>()) {
            const Value& style = value["StyleID"];
            if (!style.None()) highest = std::max(highest, style.To<int>());
            for (auto& [key, inner] : value.As<Value::Map>()) FindHighestStyle(inner, highest);
        }
    }

    static constexpr const char* CommodityThemes = "globals/data/commodities/CommodityThemeRepository";
    // Only a reference, so the caller's function must outlive this object.
    const Function<Value(const std::string&)>& _read;
    std::vector<std::string> _faults;
};

}

// Returns the name with the next number: "QuickPhrase.009" after "QuickPhrase.008". If it has no number, the
// result is empty.
static std::string NextInSeries(std::string_view name) {
    std::string next(name);
    // Carries like written addition: in "A.099" both nines become zeros, then the 0 before them
    // becomes 1, which gives "A.100". The number never gets longer: after "A.99" the loop stops at
    // the dot, and the result is empty.
    size_t digit = next.size();
    while (digit > 0 && next[digit - 1] == '9') next[--digit] = '0';
    // The cast is needed because isdigit is undefined for negative values, which a char of a
    // non-ASCII letter can have.
    const bool hasNumber = digit > 0 && std::isdigit(uint8_t(next[digit - 1]));
    if (!hasNumber) return "";
    ++next[digit - 1];
    return next;
}

std::vector<std::string> FindTextsBeyondSeries(const Function<bool(const Text& key)>& isText) {
    // Sorted by name, so the faults come out in that order. If several files have a name, the
    // first one visited is kept.
    std::map<std::string, std::string> files;  // by the names in them
    for (auto& entry : std::filesystem::recursive_directory_iterator(ContentFolder() / "server")) {
        const bool hasNames = entry.path().extension() == ".json" && !IsHiddenOrBackup(entry) &&
            entry.path().parent_path().filename() != "definitions";
        const auto bytes = hasNames ? ReadFile(entry) : std::nullopt;
        if (!bytes) continue;
        const std::string_view text = AsChars(*bytes);
        // Looks for the end of each quoted name, such as 8" in "QuickPhrase.008".
        for (size_t end = 1; (end = text.find('"', end + 1)) != text.npos;) {
            // The text is searched without parsing it, so keys and values both count. `end` is at
            // least 2 here, so the character before it exists.
            if (!std::isdigit(uint8_t(text[end - 1]))) continue;
            // With quotes at 10 and 26, `start` is 11 and the name has 15 characters, as
            // "QuickPhrase.008" does.
            const size_t start = text.rfind('"', end - 1) + 1;
            files.try_emplace(std::string(text.substr(start, end - start)), entry.path().filename().string());
        }
    }
    std::vector<std::string> unused;
    for (auto& [name, file] : files) {
        const auto next = NextInSeries(name);
        // Only the end of a series or the edge of a gap gets past this. The name itself must be a
        // text too, which leaves out other names that happen to end in a number. If the texts go
        // on to 010 but the server stops at 008, only 009 is reported.
        if (next.empty() || files.contains(next) || !isText(name) || !isText(next)) continue;
        unused.push_back(Concat("content/texts/en_us has the text ", next,
            ", but it never appears, because content/server/", file, " only has ", name));
    }
    return unused;
}

std::vector<std::string> FindClientFileFaults(const Function<Value(const std::string& file)>& read) {
    return ClientFiles(read).FindFaults();
}

}

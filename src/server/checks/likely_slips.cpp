/*
 * Reads the content files and lists values that the game accepts but that look like mistakes, such
 * as a top prize worth less than a lower one. Run calls the Find methods one after the other. They
 * read the JSON trees, boards or word lists they need, compare the values and pass what they find
 * to Add, which collects the texts in _slips. The rules share only _client, the tree of store.json
 * in _store and this list, and none uses the results of another. They count on files that have
 * already passed the checks for faults.
 */
#include "server/checks/likely_slips.h"

#include "app/lobby/api/enums/lobby.h"
#include "base/files.h"
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/clock.h"
#include "rules/board/board_design.h"
#include "rules/board/character_mappings.h"
#include "rules/board/letter_sets.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/dawg.h"
#include "server/checks/content_check.h"
#include "server/checks/prize_worth.h"
#include "server/checks/rules_check.h"
#include "server/core/content.h"
#include "server/core/content_faults.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

// `file` is relative to the content folder. A file that can't be read throws here, which ends the
// rule that asked for it.
Value ReadTree(const std::string& file) {
    return ParseJson(AsChars(ReadFile(ContentFolder() / file).value()), true);
}

// Returns the texts of all JSON files in a folder, except for one.
std::string ReadFolder(const std::string& folder, std::string_view exception = "") {
    // The texts are joined without being parsed. So the result isn't valid JSON as a whole and is
    // only good for searching for a text in it.
    std::string texts;
    // Folders inside this one are not searched, so server/features needs a call of its own.
    for (auto& file : fs::directory_iterator(ContentFolder() / folder)) {
        const bool isRead = file.path().extension() == ".json" && !IsHiddenOrBackup(file);
        if (isRead && file.path().filename() != exception) texts += AsChars(ReadFile(file).value());
    }
    return texts;
}

// Clients remember tiles and locks. So nobody removes an old one, but it gets a DateEnd.
bool IsOver(const Value& object) {
    // Without a DateEnd that can be read, the object never ends. The time is that of the server
    // clock, so the same content can give other slips on another day.
    const auto end = DateTime::Parse(object["DateEnd"].ToText());
    return end && *end < Clock::Instance()->ServerTime();
}

class SlipFinder {
public:
    explicit SlipFinder(const ClientNames& client) : _client(client) {}

    // Moves the slips out at the end, so a SlipFinder is good for one run. They come in the order
    // of the table below.
    std::vector<std::string> Run() {
        using Search = void (SlipFinder::*)();
        for (Search find :
            {&SlipFinder::FindOddValues, &SlipFinder::FindGroups, &SlipFinder::FindTilesOfTwoAlbums,
                &SlipFinder::FindPacksOfOtherModes, &SlipFinder::FindLowPlaces, &SlipFinder::FindCheapArenas,
                &SlipFinder::FindLowTopPrizes, &SlipFinder::FindLowRounds, &SlipFinder::FindLongCooldowns,
                &SlipFinder::FindCosmetics, &SlipFinder::FindLocks, &SlipFinder::FindOffersWithoutVideos,
                &SlipFinder::FindMaintenance, &SlipFinder::FindSamePrices,
                &SlipFinder::FindRoomsOfOtherLanguages, &SlipFinder::FindMissingTiles,
                &SlipFinder::FindBoardSlips, &SlipFinder::FindShortBeginnings}) {
            // The try is inside the loop, so a rule that throws doesn't stop those after it. The
            // slips it has added before stay in the list.
            try {
                (this->*find)();
            } catch (const std::exception&) {
                // Somebody has left out a part that this rule looks at. The game does without it, because the file
                // has no faults.
            }
        }
        return std::move(_slips);
    }

private:
    void Add(const std::string& file, const std::string& place, const std::string& slip) {
        _slips.push_back(Concat("content/", file, ": ", place, place.empty() ? "" : ": ", slip));
    }

    // ---- All files ----

    void FindOddValues() {
        for (auto& file : fs::recursive_directory_iterator(ContentFolder() / "server")) {
            const std::string name = file.path().lexically_relative(ContentFolder());
            const bool isRead = file.path().extension() == ".json" && !IsHiddenOrBackup(file);
            if (isRead && !name.starts_with("server/definitions")) FindOddValues(name, ReadTree(name), "");
        }
        FindOddValues("rules/daily_puzzle.json", ReadTree("rules/daily_puzzle.json"), "");
    }

    // Goes through the tree from the top and builds the place on the way, such as Levels[3].Turns.
    // Numbers and dates are checked from the map around them, because only there is their name
    // known.
    void FindOddValues(const std::string& file, const Value& value, const std::string& place) {
        if (value.Is<Value::Map>()) {
            for (auto& [name, inner] : value.As<Value::Map>()) {
                const std::string innerPlace = Concat(place, place.empty() ? "" : ".", name);
                FindOddValues(file, inner, innerPlace);
                // A uint64_t can't be less than 0, so it needs no check.
                const bool isNumber = inner.Is<int64_t>() || inner.Is<double>();
                if (isNumber && inner.To<double>() < 0 && !MayBeNegative(name)) {
                    Add(file, innerPlace, Concat(inner.ToText(), " is less than 0"));
                }
                if (name == "DateStart" || name == "StartDate")
                    FindLateStart(file, inner.ToText(), innerPlace);
            }
        } else if (value.Is<Value::List>()) {
            const auto& list = value.As<Value::List>();
            for (size_t i = 0; i < list.size(); ++i) FindOddValues(file, list[i], Concat(place, '[', i, ']'));
            FindEmptyMembers(file, list, place);
            FindGaps(file, list, place);
            if (file == "server/settings.json") {
                for (auto& name : DoubledNames(list))
                    Add(file, place, Concat(name, " is in this list twice"));
            }
        }
    }

    void FindLateStart(const std::string& file, const Text& date, const std::string& place) {
        static constexpr int MostDays = 3 * 365;
        const auto start = DateTime::Parse(date);
        // Dates less than 1095 days ahead pass, and so does a text that isn't a date.
        if (!start || *start < Clock::Instance()->ServerTime().AddDays(MostDays)) return;
        Add(file, place, Concat("this only begins on ", date));
    }

    // Players whose score is between two ranges get no praise.
    void FindGaps(const std::string& file, const Value::List& list, const std::string& place) {
        for (size_t i = 1; i < list.size(); ++i) {
            const Value &end = list[i - 1]["ScoreRangeMax"], &start = list[i]["ScoreRangeMin"];
            // The ranges may touch: after a maximum of 99, a minimum of 100 is fine, while 102
            // leaves 100 and 101 without praise. Pairs that lack one of the two members are passed
            // over, so lists of other things give nothing.
            if (end.None() || start.None() || start.To<double>() <= end.To<double>() + 1) continue;
            Add(file, Concat(place, '[', i, "].ScoreRangeMin"),
                Concat("the range before ends with ", end.ToText(), ", so the scores up to ", start.ToText(),
                    " have none"));
        }
    }

    // In these members, -1 means that there is no limit. Those in capitals are the priorities of cards.
    static bool MayBeNegative(const Text& name) {
        return name == "MaxUsages" || name == "Timeout" || name.Str() == ToUpper(name);
    }

    // A missing member is not empty, and neither is an empty text. Only a list or map that is
    // there but has nothing in it counts.
    static bool IsEmpty(const Value& value) {
        return (value.Is<Value::List>() && value.As<Value::List>().empty()) ||
            (value.Is<Value::Map>() && value.As<Value::Map>().Count() == 0);
    }

    // Finds an entry with empty Rewards, for example, if all others in its list have some.
    void FindEmptyMembers(const std::string& file, const Value::List& list, const std::string& place) {
        // With two entries, one empty and one filled say nothing about which of them is the
        // exception.
        static constexpr size_t FewestEntries = 3;
        if (list.size() < FewestEntries) return;
        for (size_t i = 0; i < list.size(); ++i) {
            if (!list[i].Is<Value::Map>()) continue;
            for (auto& [name, value] : list[i].As<Value::Map>()) {
                // Empty EligibilityRules let everybody in, so they are a normal value.
                const bool isForEverybody = name == "EligibilityRules";
                if (!IsEmpty(value) || isForEverybody) continue;
                const auto filled = std::ranges::count_if(
                    list, [&](auto& entry) { return !entry[name].None() && !IsEmpty(entry[name]); });
                // All entries but this one must be filled. Of 4 entries, 3 filled ones give 3 + 1
                // = 4 and a slip, while 2 filled ones give 3 and none. An entry that lacks the
                // member doesn't count as filled.
                if (size_t(filled) + 1 < list.size()) continue;
                Add(file, Concat(place, '[', i, "].", name),
                    "this is empty, but in no other entry of the list");
            }
        }
    }

    void FindGroups() {
        static constexpr const char *segmentFile = "server/segments.json",
                                    *storeFile = "server/storefront_mappings.json";
        const Value segments = ReadTree(segmentFile), mappings = ReadTree(storeFile);
        for (const char* name : {"Classic", "Modern"}) {
            if (!segments[name].None()) continue;
            Add(segmentFile, "",
                Concat("the group ", name,
                    " is missing. Together, Classic and Modern contain all players, because "
                    "each must belong to a group"));
        }
        for (auto& group : mappings["EligibilityManifest"].As<Value::List>()) {
            // Missing Rules and an empty list mean the same: nobody is kept out.
            if (!group["Rules"].None() && !IsEmpty(group["Rules"])) continue;
            Add(storeFile, group["Mapping"].ToText().Str(),
                "without Rules, all players see the offers of this group");
        }
    }

    void FindTilesOfTwoAlbums() {
        static constexpr const char* file = "server/collections.json";
        const Value collections = ReadTree(file);
        std::map<Text, Text> albums;  // by tile
        for (int index = 0; auto& album : collections["Albums"].As<Value::List>()) {
            // The index rises before any continue, so the place stays right when an album is
            // passed over. The other loops with index++ rely on the same order.
            const std::string place = Concat("Albums[", index++, "].Tiles");
            if (!album["Tiles"].Is<Value::List>()) continue;
            for (auto& tile : album["Tiles"].As<Value::List>()) {
                const auto [first, isNew] = albums.try_emplace(tile.ToText(), album["Id"].ToText());
                if (isNew) continue;
                Add(file, place,
                    Concat(tile.ToText(), " is also a prize of the album ", first->second,
                        ", so players may already have it"));
            }
        }
    }

    // The button of a pack mania leads to a mode, and this mode should have the packs.
    void FindPacksOfOtherModes() {
        static constexpr const char* file = "server/collections.json";
        const Value collections = ReadTree(file);
        const Value& events = collections["PackMania"]["Events"];
        if (!events.Is<Value::List>()) return;
        for (int index = 0; auto& event : events.As<Value::List>()) {
            const std::string place = Concat("PackMania.Events[", index++, ']');
            std::string link = event["CtaDeepLink"].ToText().Str();
            // The link can be the number of a route. Its name replaces it here, because the search
            // below looks for the name of a mode.
            if (const auto route = ParseNumber<int>(link)) link = EnumName(TopLevelRoute(*route));
            link += Concat(' ', event["CtaDeepLinkParams"].ToText());
            for (const char* mode : {"ADVENTURE", "GAUNTLET"}) {
                // In Targets, the mode must be a whole text, hence the quotes. In the link, it may
                // be part of a longer name.
                const bool hasPacks =
                    ToJson(event["Targets"]).find(Concat('"', mode, '"')) != std::string::npos;
                if (hasPacks || link.find(mode) == link.npos) continue;
                Add(file, place,
                    Concat("its button leads to the mode ", mode, ", but its Targets have no packs there"));
            }
        }
    }

    // ---- Prizes ----

    void FindLowPlaces() {
        for (const std::string file : {"server/arenas.json", "server/leagues.json"}) {
            FindLowPlaces(file, ReadTree(file), "");
        }
    }

    // Finds lists of prizes for ranks, wherever they are in the file.
    void FindLowPlaces(const std::string& file, const Value& value, const std::string& place) {
        if (value.Is<Value::Map>()) {
            for (auto& [name, inner] : value.As<Value::Map>()) {
                FindLowPlaces(file, inner, Concat(place, place.empty() ? "" : ".", name));
            }
        } else if (value.Is<Value::List>()) {
            auto& list = value.As<Value::List>();
            for (size_t i = 0; i < list.size(); ++i) FindLowPlaces(file, list[i], Concat(place, '[', i, ']'));
            // Each list is tried, at any depth, and CompareRanks itself rejects those without
            // ranks. Inner lists come first.
            CompareRanks(file, list, place);
        }
    }

    void CompareRanks(const std::string& file, const Value::List& ranks, const std::string& place) {
        // A rank can also be a percentage of the players.
        const bool areRanks = std::ranges::all_of(
            ranks, [](auto& rank) { return !rank["RankThreshold"].None() && rank["RankType"].None(); });
        if (!areRanks) return;
        auto prizesOf = [](const Value& rank) {
            return ReadQuantities(rank["Prizes"].None() ? rank["Rewards"] : rank["Prizes"]);
        };
        double shares = 0, lastPlace = 0;
        for (size_t i = 0; i < ranks.size(); ++i) {
            const double threshold = ranks[i]["RankThreshold"].To<double>();
            if (!ranks[i]["JackpotShare"].None()) {
                // A threshold is the last place of its group, so the difference is the number of
                // places that get the share. With 0.5 up to place 1 and 0.25 up to place 3, the
                // sum is 0.5 × 1 + 0.25 × 2 = 1, the whole jackpot.
                shares += ranks[i]["JackpotShare"].To<double>() * (threshold - lastPlace);
            }
            // Must be set before the continue below, or the next group would count the places of
            // this one again.
            lastPlace = threshold;
            // The slip is placed at the better rank, i - 1, since its prizes are the ones that
            // look too low.
            if (i == 0 || !AreWorthLess(prizesOf(ranks[i - 1]), prizesOf(ranks[i]))) continue;
            Add(file, Concat(place, '[', i - 1, ']'),
                Concat(
                    "these prizes are worth less than those of the places below, up to place ", threshold));
        }
        // A little over 1, so that tiny errors in the sum of the shares don't cause a slip.
        static constexpr double Whole = 1.001;
        if (shares > Whole) {
            Add(file, place,
                Concat("the JackpotShare of all places together is ", std::round(shares * 100),
                    " % of the jackpot. Each player of a place gets its share"));
        }
    }

    // If the first star pays more than the entry costs, players get as many coins as they like.
    void FindCheapArenas() {
        static constexpr const char* file = "server/arenas.json";
        const Value arenas = ReadTree(file);
        if (!arenas["FurtherRewardThresholds"].Is<Value::List>()) return;
        Quantities firstStar;
        for (auto& star : arenas["FurtherRewardThresholds"].As<Value::List>()) {
            if (star["RewardLevel"] == Value(int64_t(1))) firstStar = ReadQuantities(star["Rewards"]);
        }
        for (int index = 0; auto& arena : arenas["Arenas"].As<Value::List>()) {
            const std::string place = Concat("Arenas[", index++, "].Tier.EntryCommodityQuantity");
            const Value& tier = arena["Tier"];
            const Value& price = tier["EntryCommodityQuantity"];
            const bool isFree = price.None() || price.To<double>() <= 0;
            if (isFree) continue;
            const Quantities entry{{tier["EntryCommodityKey"].ToText(), price.To<double>()}};
            const auto cost = WorthOf(entry), gain = WorthOf(firstStar);
            // If either worth is unknown, there is nothing to compare and no slip. With an equal
            // worth, players gain nothing from the first star, so that is fine.
            if (!cost || !gain || *cost >= *gain) continue;
            Add(file, place,
                Concat(price.ToText(),
                    " is less than the first star pays each time (FurtherRewardThresholds). So "
                    "players can earn as much as they like"));
        }
    }

    void FindLowTopPrizes() {
        for (const std::string file : {"server/duels.json", "server/gauntlet.json"}) FindLowTopPrize(file);
    }

    void FindLowTopPrize(const std::string& file) {
        const Value ladder = ReadTree(file);
        for (int index = 0; auto& event : ladder["Events"].As<Value::List>()) {
            const std::string place = Concat("Events[", index++, "].Steps");
            const auto& steps = event["Steps"].As<Value::List>();
            // Written as i + 1 < size, not as i < size - 1: with no steps, the unsigned difference
            // would be huge, and steps.back() would read from an empty list.
            for (size_t i = 0; i + 1 < steps.size(); ++i) {
                const auto last = ReadQuantities(steps.back()["Rewards"]);
                if (!AreWorthLess(last, ReadQuantities(steps[i]["Rewards"]))) continue;
                Add(file, Concat(place, '[', steps.size() - 1, ']'),
                    Concat("the last step has the top prize, but it is worth less than the prize of Steps[",
                        i, ']'));
                break;
            }
        }
    }

    void FindLowRounds() {
        static constexpr const char* file = "server/showdown.json";
        const Value showdown = ReadTree(file);
        const auto& rounds = showdown["Terms"]["Rounds"].As<Value::List>();
        for (size_t i = 1; i < rounds.size(); ++i) {
            const auto before = ReadQuantities(rounds[i - 1]["Rewards"]);
            if (!AreWorthLess(ReadQuantities(rounds[i]["Rewards"]), before)) continue;
            Add(file, Concat("Terms.Rounds[", i, "].Rewards"),
                "they are worth less than those of the round before");
        }
    }

    // ---- Boosts ----

    // A boost that isn't ready again before the end of a round can only be used once.
    void FindLongCooldowns() {
        const Value showdown = ReadTree("server/showdown.json"), arenas = ReadTree("server/arenas.json");
        // The showdown counts in seconds and the arenas in milliseconds, so each has its own
        // maximum. The longest round decides: a boost that is ready again in at least one level
        // gives no slip.
        double mostSeconds = 0, mostMilliseconds = 0;
        for (auto& event : showdown["Events"].As<Value::List>()) {
            for (auto& level : event["Levels"].As<Value::List>()) {
                mostSeconds = std::max(mostSeconds, level["TimeLimit"].To<double>());
            }
        }
        for (auto& arena : arenas["Arenas"].As<Value::List>()) {
            mostMilliseconds =
                std::max(mostMilliseconds, arena["Tier"]["RoundTimeMilliseconds"].To<double>());
        }
        static constexpr const char* slip =
            "this is longer than a round, so players can use the boost only once";
        for (auto& [boost, seconds] : showdown["BoostCooldowns"].As<Value::Map>()) {
            // A boost that is ready exactly at the end comes too late as well. If the longest
            // round has 120 seconds, 120 is a slip and 119 is not.
            if (seconds.To<double>() >= mostSeconds)
                Add("server/showdown.json", Concat("BoostCooldowns.", boost), slip);
        }
        for (auto& [storefront, listings] : _store.As<Value::Map>()) {
            for (auto& [name, listing] : listings.As<Value::Map>()) {
                const Value& milliseconds = listing["DisplayDetails"]["CooldownMS"];
                if (milliseconds.None() || milliseconds.To<double>() < mostMilliseconds) continue;
                Add("server/store.json", Concat(storefront, '.', name, ".DisplayDetails.CooldownMS"), slip);
            }
        }
    }

    // ---- Tiles and frames ----

    void FindCosmetics() {
        static constexpr const char* file = "server/cosmetics.json";
        // These can give the player a tile.
        const std::string otherFiles = ReadFolder("server", "cosmetics.json") + ReadFolder("server/features");
        const Value cosmetics = ReadTree(file);
        std::map<Text, Text> framesByPicture;
        for (int index = 0; auto& object : cosmetics["Objects"].As<Value::List>()) {
            const std::string place = Concat("Objects[", index++, ']');
            // Objects that have ended are left out before their picture is noted, so a new frame
            // may use the picture of an old one.
            if (IsOver(object)) continue;
            const Text key = object["Key"].ToText(), picture = object["AssetName"].ToText();
            const bool isTile = object["MetagameObjectType"].ToText() == "Tile" && key != "Tile.Global";
            // The quotes make sure that the whole key is found: a search for Tile.Cat must not
            // stop at Tile.Cat2.
            const bool isPrize = otherFiles.find(Concat('"', key, '"')) != std::string::npos;
            if (isTile && !isPrize && object["CompletionTasks"].None()) {
                Add(file, place,
                    Concat("nobody gets ", key, ", because it has no CompletionTasks and is no prize"));
            }
            if (object["MetagameObjectType"].ToText() != "AvatarFrame") continue;
            const auto [first, isNew] = framesByPicture.try_emplace(picture, key);
            if (!isNew) {
                Add(file, place,
                    Concat(
                        key, " looks like ", first->second, ", because both have the AssetName ", picture));
            }
            if (!object["Costs"].Is<Value::List>()) continue;
            Quantities costs;
            for (auto& cost : object["Costs"].As<Value::List>()) {
                // Several costs in the same good are added up, so they can equal the single price
                // in the store.
                costs[cost["Key"].ToText()] += cost["Amount"].To<double>();
            }
            const Value& price = _store["AvatarFrames"][key]["Debit"];
            if (!price.Is<Value::Map>() || ReadQuantities(price) == costs) continue;
            Add(file, place,
                Concat(key,
                    " has other Costs than in content/server/store.json. Players pay the price there, ",
                    ToJson(price)));
        }
    }

    // ---- Locks ----

    void FindLocks() {
        static constexpr const char *file = "server/metagame.json", *levelFile = "server/levels.json";
        const Value locks = ReadTree(file), levels = ReadTree(levelFile);
        const std::string rules = ReadFolder("server/features");
        for (int index = 0; auto& lock : locks["Objects"].As<Value::List>()) {
            const std::string place = Concat("Objects[", index++, ']');
            static constexpr std::string_view start = "Lock.";
            const Text key = lock["Key"].ToText();
            if (!key.View().starts_with(start) || IsOver(lock)) continue;
            // Lock.Gauntlet, for example, gives the feature Gauntlet and the trigger
            // CLICK_LOCKED_GAUNTLET.
            const std::string feature(key.View().substr(start.size()));
            // Some locked features have a button. The game fires this trigger when the player taps it.
            const std::string trigger = Concat("CLICK_LOCKED_", ToUpper(feature));
            // If the client doesn't know the trigger, the feature has no such button and needs no
            // rule.
            if (_client.isTrigger(trigger) && rules.find(Concat('"', trigger, '"')) == std::string::npos) {
                Add(file, place,
                    Concat(
                        "a tap on the locked button does nothing, because no rule in content/server/features has "
                        "the trigger ",
                        trigger));
            }
            FindEarlyCharms(levelFile, levels, key, ToLower(feature), LevelOf(lock));
        }
    }

    // The first rule of the type LEVEL counts. 0 means that the lock has none, and as no level is
    // below 0, FindEarlyCharms then finds nothing.
    static int LevelOf(const Value& lock) {
        if (!lock["EligibilityRules"].Is<Value::List>()) return 0;
        for (auto& rule : lock["EligibilityRules"].As<Value::List>()) {
            if (rule["Params"]["Type"].ToText() == "LEVEL") return rule["Params"]["Value"].To<int>();
        }
        return 0;
    }

    // The time of a charm begins at once. So players can't use one for a mode that is still locked.
    void FindEarlyCharms(
        const char* file, const Value& levels, const Text& lock, std::string feature, int levelOfLock) {
        // `feature` is in small letters, like the key it is searched in. So adventures becomes
        // adventure, which is part of charm.unlimitedadventurehearts.
        if (feature.ends_with('s'))
            feature.pop_back();  // the charm for adventures is "UnlimitedAdventureHearts"
        for (int index = 0; auto& level : levels["Levels"].As<Value::List>()) {
            const int number = index + 2;  // the first one in the file is level 2
            const std::string place = Concat("Levels[", index++, "].Rewards");
            // Rewards at the level that opens the lock are in time. For a lock that opens at level
            // 5, Levels[2] is level 4 and gets checked, while Levels[3] is level 5 and doesn't.
            if (number >= levelOfLock || !level["Rewards"].Is<Value::Map>()) continue;
            for (auto& reward : level["Rewards"].As<Value::Map>().Keys()) {
                const bool isForFeature =
                    reward.View().starts_with("Charm.") && ToLower(reward).find(feature) != std::string::npos;
                if (!isForFeature) continue;
                Add(file, place,
                    Concat("players get ", reward, " at level ", number, ", but ", lock,
                        " (content/server/metagame.json) only opens at level ", levelOfLock));
            }
        }
    }

    // ---- Videos ----

    // Nobody buys five tickets if twenty cost as much.
    void FindSamePrices() {
        if (!_store.Is<Value::Map>()) return;
        for (auto& [section, offers] : _store.As<Value::Map>()) {
            if (!offers.Is<Value::Map>()) continue;
            // Starts anew for each section, so offers are only compared within their own section.
            std::map<std::string, std::pair<Text, double>>
                amounts;  // with the offer's name, by good and price
            for (auto& [name, offer] : offers.As<Value::Map>()) {
                const Value &credit = offer["Credit"], &debit = offer["Debit"];
                // Comes before the continue, as the name must also be right for offers with
                // several goods.
                CheckNameOfOffer(Concat(section, '.', name), offer);
                const bool isOneGood = credit.Is<Value::Map>() && credit.As<Value::Map>().Count() == 1;
                if (!isOneGood || debit.None()) continue;
                const auto& [good, amount] = *credit.As<Value::Map>().begin();
                // The limits are part of the key, since an offer that can only be bought rarely
                // may give more for the same price.
                const std::string limits = ToJson(offer["Limit"]) + ToJson(offer["LimitReset"]);
                // The key holds the good, the price as JSON and the limits. The first offer with a
                // key stays, and later ones are compared with its amount: if the first gives 5
                // tickets and the next one 20 at the same price, the next one gets the slip.
                const auto [other, isNew] =
                    amounts.try_emplace(Concat(good, ToJson(debit), limits), name, amount.To<double>());
                if (isNew || other->second.second == amount.To<double>()) continue;
                Add("server/store.json", Concat(section, '.', name, ".Debit"),
                    Concat("the price is the same as for ", other->second.first));
            }
        }
    }

    // A copied offer may have the name of another good, but not the good itself.
    void CheckNameOfOffer(const std::string& place, const Value& offer) {
        static constexpr std::string_view start = "COMMODITY_NAME:";
        const Text name = offer["DisplayDetails"]["CustomDisplayName"].ToText();
        const Value& credit = offer["Credit"];
        if (!name.View().starts_with(start) || !credit.Is<Value::Map>()) return;
        const std::string_view good = name.View().substr(start.size());
        // COMMODITY_NAME:Ticket as the name needs a member Ticket in Credit. Offers with another
        // kind of name have been left out above.
        if (!credit[good].None()) return;
        Add("server/store.json", place + ".Credit",
            Concat("players don't get ", good, ", although the offer is called so"));
    }

    // Only players of the room's language see it.
    void FindRoomsOfOtherLanguages() {
        // Shares of very short texts say little: with 2 words, a single known word changes the
        // share by half.
        static constexpr size_t fewestWords = 5;
        static constexpr double leastShare = 0.6, clearDifference = 0.3;
        static constexpr const char* file = "server/game_rooms.json";
        const Value rooms = ReadTree(file);
        for (int index = 0; auto& room : rooms["Rooms"].As<Value::List>()) {
            const std::string place = Concat("Rooms[", index++, "].Locale");
            const auto locale = ParseEnum<GameLocale>(room["Locale"].ToText());
            if (!locale) continue;
            const auto words = WordsOf(room["Description"].ToText());
            if (words.size() < fewestWords) continue;
            // Two letters stand for the language, so the word lists of all its regions count as
            // its own.
            const std::string own = ToIsoString(*locale).Str().substr(0, 2);
            double ownShare = 0, bestShare = 0;
            std::string best;
            for (auto& [language, everyday] : EverydayWords()) {
                const auto known =
                    std::ranges::count_if(words, [&](auto& word) { return everyday.contains(word); });
                const double share = double(known) / double(words.size());
                if (language.starts_with(own)) ownShare = std::max(ownShare, share);
                // Must come before bestShare is raised, or the comparison would never be true.
                if (share > bestShare) best = language;
                bestShare = std::max(bestShare, share);
            }
            // The best language must know at least 60 % of the words and 30 points more than the
            // room's own. Of 10 words, 8 known there and 4 in the own language give a slip, as 0.8
            // is more than 0.4 + 0.3. If the own language is the best, the difference is 0 and
            // there is none.
            if (bestShare < leastShare || bestShare < ownShare + clearDifference) continue;
            Add(file, place,
                Concat("only players with ", room["Locale"].ToText(),
                    " see this room, but the words of its "
                    "Description are those of content/texts/",
                    best));
        }
    }

    // A bag may lack a letter on purpose.
    void FindMissingTiles() {
        for (GameLocale locale : LocalesInUse()) {
            const std::string file = Concat("rules/bags/", ToIsoString(locale), ".txt");
            const Bytes read = ReadFile(ContentFolder() / file).value();
            const LetterSet bag = ReadLetterSet(locale, AsChars(read));
            const auto letters = CharacterMappings::CharacterMap(locale);
            for (uint8_t id = 0; id < letters.size(); ++id) {
                // The id of a letter is its index in `letters`. A letter without an entry in the
                // bag and one with a count of 0 are the same here: no tile.
                const auto entry = std::ranges::find(bag, id, &TileBagEntity::letterId);
                const bool hasTiles = entry != bag.end() && entry->count > 0;
                if (hasTiles) continue;
                // Id 0 is the blank, which has no letter to show as a place.
                const bool isBlank = id == 0;
                if (isBlank) {
                    Add(file, "", "the bag has no blanks. Their line begins with a space");
                } else {
                    Add(file, std::string(letters[id]), "the bag has no tile with this letter");
                }
            }
        }
    }

    void FindMaintenance() {
        const Value notices = ReadTree("server/version_status.json");
        auto& list = notices.As<Value::List>();
        for (size_t i = 0; i < list.size(); ++i) {
            // Without Below, an entry applies to all versions of the game, so any status but Ok
            // locks everybody out.
            const bool isForEverybody = list[i]["Below"].ToText().Empty();
            if (!isForEverybody || list[i]["Status"].ToText() == "Ok") continue;
            Add("server/version_status.json", Concat('[', i, ']'),
                "nobody can start the game as long as this is here");
        }
    }

    void FindOffersWithoutVideos() {
        const Value rules = ReadTree("server/features/ads.json");
        static constexpr std::string_view place = "\"store\"";  // AdsPlacement::STORE_REWARDED of the client
        // The whole tree is searched as text, so it doesn't matter where in the rules the place
        // is.
        if (ToJson(rules).find(place) != std::string::npos) return;
        std::vector<Text> offers;
        const Value& free = _store["FreeOffers"];
        if (!free.Is<Value::Map>()) return;
        for (auto& [name, offer] : free.As<Value::Map>()) {
            if (!offer["Debit"]["VideoAd"].None()) offers.push_back(name);
        }
        if (offers.empty()) return;
        Add("server/features/ads.json", "",
            Concat("without the place ", place,
                ", the store hides the offers that cost a video: ", Join(offers, ", ")));
    }

    // ---- Boards ----

    // If the left half of a board is nearly the mirror of the right half, the other squares are slips.
    void FindAsymmetry(const std::string& file, const BoardLayout& board) {
        static constexpr int MostSlips = 3;
        int rows = 0, firstRow = 0;
        // Rows count from 1. The loop goes from the last row to the first, so firstRow ends as the
        // lowest number of an uneven row.
        for (int row = board.Height; row > 0; --row) {
            // The squares of all rows lie one after the other. On a board 15 wide, row 2 covers
            // the squares 15 to 29.
            const auto squares =
                std::span(board.Squares).subspan(size_t(board.Width * (row - 1)), size_t(board.Width));
            const bool isSymmetric = std::ranges::equal(squares, squares | std::views::reverse,
                [](auto& a, auto& b) { return a.Flags() == b.Flags(); });
            if (isSymmetric) continue;
            firstRow = row;
            ++rows;
        }
        // On small boards, the half decides sooner: with 5 rows, 3 uneven ones are still within
        // MostSlips, but 3 × 2 > 5 makes it a design.
        const bool isDesign = rows > MostSlips || rows * 2 > board.Height;
        if (rows == 0 || isDesign) return;
        Add(file, "",
            Concat("row ", firstRow, " isn't the same from left and from right, but most others are"));
    }

    void FindBoardSlips() {
        static constexpr std::string_view start = "express_";
        for (auto& file : fs::directory_iterator(ContentFolder() / "rules/boards")) {
            const std::string name = file.path().stem();
            if (!file.is_regular_file() || IsHiddenOrBackup(file)) continue;
            const auto design = ReadBoardDesign(AsChars(ReadFile(file).value()));
            FindAsymmetry(Concat("rules/boards/", file.path().filename().string()), *design);
            // express_11 must have 11 × 11 squares. If no number follows the start, there is no
            // size to compare with.
            const auto size =
                name.starts_with(start) ? ParseNumber<int>(name.substr(start.size())) : std::nullopt;
            if (!size || (design->Width == *size && design->Height == *size)) continue;
            Add(Concat("rules/boards/", file.path().filename().string()), "",
                Concat("by its name, it has ", *size, " × ", *size, " squares, but it has ", design->Width,
                    " × ", design->Height));
        }
    }

    // ---- Words ----

    // An entry such as "ass*" also takes "assist" away from computer players.
    void FindShortBeginnings() {
        std::set<std::string> files;
        for (GameLocale locale : LocalesInUse()) {
            const std::string name = Concat("rules/unplayed_words/", UnplayedWords::FileName(locale));
            // If locales share a file, it is read once, and its entries are checked with the words
            // of the first locale that uses it.
            if (!files.insert(name).second) continue;
            const Bytes read = ReadFile(ContentFolder() / name).value();
            for (auto line : SplitLines(AsChars(read))) {
                if (line.starts_with('#')) continue;
                for (auto& entry : Split(line, " ", /*skipEmpty=*/true)) {
                    if (entry.View().ends_with('*')) CheckBeginning(name, locale, entry);
                }
            }
        }
    }

    void CheckBeginning(const std::string& file, GameLocale locale, const Text& entry) {
        const std::string beginning(entry.View().substr(0, entry.Size() - 1));
        const auto dawg = Dawg::GetOrCreateCache(DawgFile{locale, DawgType::Common}, ReadDawgFile);
        static constexpr size_t MostOnPurpose = 10;  // today's longest entry has 8
        static constexpr size_t Shown = 5;
        std::vector<std::string> words;
        // Collects the words instead of stopping after a few, because their number is part of the
        // slip.
        dawg->FindWordsPrefixedBy(beginning, [&](const std::string& word) {
            words.push_back(word);
            return true;
        });
        if (words.size() <= MostOnPurpose) return;
        // The examples come from the middle of the list: of 40 words, the 21st to the 25th. There
        // are at least 11 words here, of which 5 are dropped, so 6 are left for the 5 shown.
        Add(file, "",
            Concat(entry, " also stands for ", words.size(), " usual words, such as ",
                Join(words | std::views::drop(words.size() / 2) | std::views::take(Shown), ", "),
                ". Without the star, it is a single word"));
    }

    const ClientNames& _client;
    // Read once, when the finder is made, since several rules use it. That is outside the try of
    // Run, so an error here ends the whole search instead of one rule.
    const Value _store = ReadTree("server/store.json");
    std::vector<std::string> _slips;
};

}

// Makes a new finder for each call, because Run gives its slips away.
std::vector<std::string> FindLikelySlips(const ClientNames& client) {
    return SlipFinder(client).Run();
}

}

/*
 * Checks the files in content/server for names that lead nowhere, such as a misspelt commodity, a
 * missing picture or a link that the client doesn't know. ContentChecker first loads the files and
 * stops there if one fails, then collects the names that exist, and then walks through the tree of
 * each file. On the way, CheckByKind recognises objects by their members or place, and
 * CheckReference judges single values by the name of their member. AddFault takes the file from
 * _file, which has to be set before a check. _uniqueNames and _mastersCurrencies last for the
 * whole run, since they connect several files.
 */
#include "server/checks/content_check.h"

#include "app/lobby/api/enums/lobby.h"
#include "base/encoding.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/enums/feature_locks.h"
#include "metagame/api/records/commodities.h"
#include "modes/api/enums/events_lobby.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "server/core/content.h"
#include "server/economy/charms.h"
#include "server/economy/collections.h"
#include "server/economy/commodities.h"
#include "server/economy/inventory.h"
#include "server/economy/metagame.h"
#include "server/games/opponents.h"
#include "server/players/player_facts.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

namespace {

// The things of one kind to which files refer.
struct Kind {
    // Completes the sentence "there is no ... called ...", so it has no article.
    const char* description;
    std::set<Text> names = {};
    // If this is set, it decides alone. The names stay empty then, so a fault of this kind has no
    // hint.
    Function<bool(const Text& name)> isName = {};  // set if there is no list of names
};

// Members whose values are maps from commodities to quantities.
const std::set<std::string_view> QuantityMembers = {"Credit", "Credits", "Debit", "FriendRewards", "Rewards"};

// The members that name an archive, and those beside them that name assets in it.
const std::pair<const char*, std::vector<const char*>> AssetMembers[] = {
    {"AssetBundle", {"AssetName", "Image", "Prefab"}}, {"BundleName", {"AssetName"}},
    {"DLCDataAssetBundleName", {"DLCDataAssetName"}}, {"PopupAssetBundle", {"PopupAssetName"}},
    {"SKU_AssetBundle", {"SKU_AssetName"}}, {"StyleId", {"AssetName"}}};

// The members that name a place in the game, and those beside them that say what to open there.
constexpr std::pair<const char*, const char*> LinkMembers[] = {{"ActionDeepLink", ""}, {"DeepLink", ""},
    {"DeepLinkPath", ""}, {"CTADeeplinkPath", "CTADeeplinkParams"},
    {"CTA2DeeplinkPath", "CTA2DeeplinkParams"}, {"CtaDeepLink", "CtaDeepLinkParams"},
    {"TopLevelRoute", "TopLevelRouteData"}};

// How many letters must be typed, deleted or replaced to make one text from the other.
size_t EditDistance(std::string_view from, std::string_view to) {
    // row[j] is the distance between the letters of `from` that were read so far and the first j
    // letters of `to`. At the start none are read and j letters must be typed, which gives 0, 1, 2
    // and so on. One row is enough, because each value depends only on those to the left, above
    // and diagonally above.
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), size_t(0));
    for (size_t i = 0; i < from.size(); ++i) {
        // After i + 1 letters, an empty text is reached by deleting them all. The old value is the
        // diagonal one for the first column.
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < to.size(); ++j) {
            const size_t replaced = diagonal + (from[i] == to[j] ? 0 : 1);
            // Keeps the value above before the next line overwrites it: there it stands for
            // deleting a letter, and in the next column it is the diagonal one. For "ab" and "b"
            // the row goes from 0 1 to 1 1 to 2 1, so the distance is 1.
            diagonal = row[j + 1];
            row[j + 1] = std::min({replaced, row[j] + 1, diagonal + 1});
        }
    }
    return row.back();
}

// Returns a hint with the most similar name, such as ". Did you mean Gems?", or nothing if none is similar.
std::string HintFor(const Text& wrongName, const std::set<Text>& names) {
    // Ignores the case, so "gems" has the distance 0 from "Gems" and still gets it as a hint.
    auto distance = [&](const Text& name) { return EditDistance(ToLower(wrongName), ToLower(name)); };
    const auto closest = std::ranges::min_element(names, {}, distance);
    // About a third of the name may differ, but at least one letter: "Gem" allows 3 / 3 = 1, which
    // is enough for "Gems", and a name of nine letters allows 3. If there are no names, `closest`
    // is the end and must not be read, so that is tested first.
    const bool isSimilar =
        closest != names.end() && distance(*closest) <= std::max<size_t>(wrongName.Size() / 3, 1);
    return isSimilar ? Concat(". Did you mean ", *closest, "?") : "";
}

// Made for a single run: a second one would find the unique names of the first and report them as
// duplicates. It must not be copied or moved, because some kinds hold `this` and _references
// refers to members.
class ContentChecker {
public:
    explicit ContentChecker(ClientNames client) : _client(std::move(client)) {}

    std::vector<std::string> Run() {
        for (auto* file : ContentFile::All()) {
            // Goes on after a failure, so that one run shows all files that can't be loaded.
            try {
                file->Load();
            } catch (const std::exception& failure) {
                _faults.push_back(failure.what());
            }
        }
        // Further faults may only be consequences of these.
        if (!_faults.empty()) return _faults;
        CollectNames();
        for (auto* file : ContentFile::All()) {
            if (file->Name.starts_with("definitions/")) continue;  // the words in it aren't names of members
            for (auto& path : file->Files()) {
                // The checks compare this with names such as "store.json", so it must be relative
                // to content/server.
                _file = fs::relative(path, _folder);
                CheckFile(Read(path));
            }
        }
        // This has to wait until all files were checked. Then it doesn't matter whether the
        // currency or its entry was read first.
        for (auto& [key, isDescribed] : _mastersCurrencies) {
            if (isDescribed) continue;
            _file = "features/masters.json";
            AddFault("", Concat("no entry has the CurrentyCommodityKey ", key));
        }
        return _faults;
    }

private:
    void AddFault(const std::string& place, const std::string& fault) {
        // A relative path can lead out of the folder. Then the dots are resolved:
        // "content/server/../rules/a.json" becomes "content/rules/a.json".
        const auto file = (fs::path("content/server") / _file).lexically_normal();
        _faults.push_back(Concat(file.string(), ": ", place, place.empty() ? "" : ": ", fault));
    }
    // An absolute path replaces _folder in this expression, so callers can pass one as well as a
    // name such as "store.json".
    Value Read(const fs::path& file) const { return ParseJson(AsChars(*ReadFile(_folder / file)), true); }

    // ---- Names ----

    void CollectNames() {
        CollectCommodityKeys();
        const auto manifest = AllMetagameObjects();
        for (auto& object : manifest->Objects) {
            _objects.names.insert(object->Key);
            _objectKinds.insert(FirstWord(object->Key));
        }
        // Objects without a dot in their key have added an empty word. If it stayed,
        // CheckReference would take any single word without a dot for the name of an object.
        _objectKinds.erase("");
        const Value store = Read("store.json");
        for (auto& [storefront, entries] : store.As<Value::Map>()) {
            _storefronts.names.insert(storefront);
            for (auto& listing : entries.As<Value::Map>().Keys()) _listings.names.insert(listing);
        }
        for (auto& box : Read("prize_boxes.json")["Boxes"].As<Value::Map>().Keys()) _boxes.names.insert(box);
        for (auto& group : Read("segments.json").As<Value::Map>().Keys()) _groups.names.insert(group);
        for (auto* file : ContentFile::All()) {
            // Only these files are lists of rules with a FeatureId, to which links and members
            // such as DynamicContentId refer.
            if (file->Name != "features") continue;
            for (auto& path : file->Files()) {
                const Value rules = Read(path);
                for (auto& rule : rules.As<Value::List>()) _rules.names.insert(rule["FeatureId"].ToText());
            }
        }
        for (auto& file : fs::recursive_directory_iterator(_folder / "pictures")) {
            // Pictures are known by their file name without folder and ending, so
            // "cards/card_sun.svg" counts as "card_sun".
            if (file.path().extension() == ".svg") _pictures.names.insert(file.path().stem().string());
        }
        for (auto event : EnumValues<LobbyEventId>()) _events.names.insert(EnumName(event));
        for (auto section : EnumValues<EventsLobbyContainerId>()) {
            _eventSections.names.insert(EnumName(section));
        }
        for (auto feature : EnumValues<FeatureLocks>()) _features.names.insert(EnumName(feature));
    }

    void CollectCommodityKeys() {
        // The additions below are only for this check, so they go into a copy.
        auto manifest = commodities.Copy();
        for (auto& additions : {CosmeticCommodities(), CharmCommodities()}) {
            for (auto& commodity : additions) manifest->AllCommodities.Set(commodity->Key, commodity);
        }
        AddCollectionCommodities(manifest->AllCommodities);
        for (auto& key : manifest->AllCommodities.Keys()) _commodities.names.insert(key);
        using namespace CommodityKeys;
        // Players never own these commodities: prices, and boosts and steps that are used as
        // soon as they are bought.
        for (std::string_view key : {VideoAd, XP, std::string_view("USP"), std::string_view("Exercise.Step"),
                 GL_SWAP_BOARD, EXCHANGE_TILE_BOOST, SWAP_ALL_TILES_BOOST, WORD_RADAR_BOOST, WORD_HINT_BOOST,
                 QUICK_WORD_BOOST, QUICK_WORD_V2_BOOST, SCHOLAR_BOOST, WORD_FINDER_BOOST, BLANK_TILE_BOOST,
                 WORD_SPY_BOOST, EDUCATION_WORD_SPY_BOOST, EDUCATION_QUICK_WORD_BOOST, EDUCATION_UNDO_BOOST,
                 RESPIN_BOOST, UPGRADE_BOOST, HINT_BOOST, WF_VORTEX_BOOST, WF_UPGRADE_BOOST, WF_HINT_BOOST,
                 SHOWDOWN_QUICKWORD_BOOST, SHOWDOWN_GILDER_BOOST, SHOWDOWN_VORTEX_BOOST}) {
            _commodities.names.insert(key);
        }
    }

    // Returns "Tile" for "Tile.Woods.Birch", and an empty text for names without a dot.
    static std::string FirstWord(const Text& name) {
        const size_t dot = name.View().find('.');
        return std::string(dot == std::string_view::npos ? "" : name.View().substr(0, dot));
    }

    void CheckName(const Kind& kind, const Text& name, const std::string& place) {
        const bool isName = kind.isName ? kind.isName(name) : kind.names.contains(name);
        // An empty name passes, because a member that isn't there gives an empty text too. So
        // callers needn't ask first whether the member exists.
        if (isName || name.Empty()) return;
        AddFault(
            place, Concat("there is no ", kind.description, " called ", name, HintFor(name, kind.names)));
    }
    void CheckTexts(
        const Value& object, std::initializer_list<const char*> members, const std::string& place) {
        for (const char* member : members) {
            CheckName(_texts, object[member].ToText(), Concat(place, '.', member));
        }
    }
    // Without a name, only the archive must exist.
    void CheckAsset(const Text& archive, const Text& name, const std::string& place) {
        if (_client.isAsset(archive, name)) return;
        AddFault(place,
            Concat(
                "there is no content/archives/", Replace(archive, ".ab", ""), name.Empty() ? "" : "/", name));
    }
    // Of two things with the same name, the game finds only one. An entry that was copied may still have its old
    // name.
    void CheckIsUnique(const char* kind, const Text& name, const std::string& place) {
        if (name.Empty()) return;
        // The kind is part of the key, so an Id may be equal to a Key, but not to another Id. The
        // map keeps the file of the first one, which the fault then names.
        const auto [first, isNew] = _uniqueNames.try_emplace(Concat(kind, ' ', name), _file);
        if (isNew) return;
        AddFault(place, Concat("another one in content/server/", first->second, " has the ", first->first));
    }

    // ---- Values ----

    void CheckFile(const Value& tree) {
        if (_file == "settings.json") CheckSettings();
        if (_file == "segments.json") CheckSegments(tree.As<Value::Map>());
        // Here the whole file is evaluated by the server. In other files, CheckValue switches this
        // on for the contents of single objects.
        _isEvaluatedByServer = _file == "segments.json";
        // The root of new_player.json is itself a map from commodities to quantities, so it is
        // treated like the value of a member "Credits".
        CheckValue(tree, "", _file == "new_player.json" ? "Credits" : "");
    }

    void CheckSettings() {
        for (auto& [key, text] : ServerSettings().All()) {
            CheckName(_settings, key, "");
            // Each setting that covers the key must accept the text, and one that refuses it
            // doesn't keep the others from being asked. If none covers the key, the fault from
            // CheckName is the only one.
            for (auto* setting : SettingBase::All()) {
                if (!setting->Covers(key)) continue;
                try {
                    setting->CheckText(text);
                } catch (const std::exception& failure) {
                    AddFault(key.Str(), Concat("this value isn't possible here: ", failure.what()));
                }
            }
        }
    }

    // `member` is the name of the member that contains the value, even if there are lists in between.
    void CheckValue(const Value& value, const std::string& place, const std::string& member) {
        if (value.Is<Value::List>()) {
            for (int index = 0; auto& element : value.As<Value::List>()) {
                // Hands on the name of the member, so in "Tiles": ["A"] the element is checked as
                // a value of Tiles, with the place Tiles[0]. CheckByKind relies on this too when
                // it recognises the elements of lists such as Rooms.
                CheckValue(element, Concat(place, '[', index++, ']'), member);
            }
        } else if (value.Is<Value::Map>()) {
            CheckByKind(value, place, member);
            // Applies to everything inside an object with Credits. The old value comes back after
            // the loop, so that objects beside this one aren't affected. CheckByKind has already
            // run for the object itself, with the old value.
            const bool wasEvaluatedByServer =
                std::exchange(_isEvaluatedByServer, _isEvaluatedByServer || !value["Credits"].None());
            // Such an object names its commodity in a member. In others, the names of the
            // members are commodities.
            const bool namesCommodity =
                !value["CommodityKey"].None() || !value["Commodities"].None() || !value["Type"].None();
            // In "Rewards": {"Coins": 5}, Coins is checked as a commodity and 5 as its quantity.
            // In "Rewards": {"CommodityKey": "Coins"}, the key is an ordinary member, and
            // CheckReference looks up its value instead.
            const bool mayHoldQuantities = QuantityMembers.contains(member) && !namesCommodity;
            for (auto& [key, inner] : value.As<Value::Map>()) {
                const std::string innerPlace = Concat(place, place.empty() ? "" : ".", key);
                if (mayHoldQuantities && !inner.Is<Value::Map>()) CheckQuantity(key, inner, innerPlace);
                CheckValue(inner, innerPlace, key.Str());
            }
            _isEvaluatedByServer = wasEvaluatedByServer;
        } else {
            CheckReference(value.ToText(), place, member);
        }
    }

    void CheckQuantity(const Text& commodity, const Value& quantity, const std::string& place) {
        CheckName(_commodities, commodity, place);
        // The limit is only for boxes and card packs. Other commodities may come in larger
        // quantities.
        const bool isPack = _boxes.names.contains(commodity) || IsCardPack(commodity);
        if (isPack && quantity.To<int>() > Inventory::MaxPacksAtOnce) {
            AddFault(place, Concat("players can get ", Inventory::MaxPacksAtOnce, " of them at once"));
        }
    }

    // Checks whether the thing exists that `member` refers to.
    void CheckReference(const Text& name, const std::string& place, const std::string& member) {
        // The notices about versions contain the words themselves, and a text can be the address of a picture.
        if (_file == "version_status.json" || name.View().starts_with('/')) return;
        // The first kind that lists the member decides, and the rest of this method is then
        // skipped. The pairs refer to the kinds instead of copying them, because CollectNames
        // fills in the names only after _references was made.
        for (auto& [kind, members] : _references) {
            if (members.contains(member)) return CheckName(kind, name, place);
        }
        // Names such as "Tile.Woods.Birch" and "QuickPhrase.001" are recognised wherever they are.
        const bool isObject =
            _objectKinds.contains(FirstWord(name)) && name.View().find(' ') == std::string_view::npos;
        // A commodity's key can begin with the same word as an object's, so names of commodities
        // are accepted first. A misspelt "Tile.Woods.Brich" is in neither list and is reported.
        if (isObject && !_commodities.names.contains(name)) CheckName(_objects, name, place);
    }

    // ---- Objects ----

    // Recognises an object by its members or by its place, and checks it.
    void CheckByKind(const Value& object, const std::string& place, const std::string& member) {
        // These checks don't exclude one another: an object goes through each one whose condition
        // it meets.
        CheckAssets(object, place);
        CheckLinks(object, place);
        CheckIsUnique("TierId", object["TierId"].ToText(), place);
        CheckIsUnique("RewardId", object["RewardId"].ToText(), place);
        // CheckMetagameObject uses the same kind "Id", so a room and such an object can't share
        // one.
        if (member == "Rooms") CheckIsUnique("Id", object["Id"].ToText(), place);
        if (member == "Topics") {
            CheckIsUnique("topic", object["Key"].ToText(), place);
            // A topic with the key "words" needs the picture glossary-words.svg.
            CheckName(_pictures, "glossary-" + object["Key"].ToText(), place);
        }
        if (!object["ChallengeId"].None()) CheckChallenge(object, place);
        if (!object["MetagameObjectType"].None()) CheckMetagameObject(object, place);
        if (!object["CommodityCategory"].None() || !object["CategoryKey"].None()) {
            CheckCommodityName(object, object["Key"].ToText(), place);
        }
        if (member == "Buff") CheckCommodityName(object, object["Type"].ToText(), place);
        // These objects have their commodity in Key, which means something else in topics or
        // facts. That is why Key can't simply be listed in _references.
        const bool isPrice = !object["Amount"].None() || object["$type"].ToText() == "CommodityRuleParams";
        if (isPrice) CheckName(_commodities, object["Key"].ToText(), place);
        if (_file == "masters.json" && place.empty()) CheckMasters(object);
        if (_file == "store.json" && place.empty()) CheckStore(object);
        if (!object["CurrentyCommodityKey"].None()) {
            CheckTexts(object, {"Description"}, place);
            // Sets the mark even if CheckMasters hasn't come across the currency yet.
            _mastersCurrencies[object["CurrentyCommodityKey"].ToText()] = true;
        }
        if (!object["Steps"].None()) CheckLadder(object, place);
        if (_file == "leagues.json" && member == "Tiers") {
            // Cuts the number out of the place. "Tiers[12]" has 9 characters: the first 6 are
            // skipped and 9 - 7 = 2 are kept, which leads to dlc/frames/leagues/12.ab. This works
            // only as long as Tiers is at the root of the file.
            const auto number = place.substr(6, place.size() - 7);  // clients find the frame by it
            CheckAsset(Concat("dlc/frames/leagues/", number, ".ab"), "Frame", place);
        }
        if (_file == "adventures.json" && !object["AssetName"].None()) {
            CheckTexts(object, {"Name"}, place);
            CheckAsset("globals/adventures/data.ab", object["AssetName"].ToText(), place);
        }
        if (member == "Albums") CheckAlbum(object, place);
        if (_file == "collections.json" && place.starts_with("PackMania.")) {
            CheckTexts(object, {"Name", "Description"}, place);
        }
        // After an edit, the server recognises events by these members.
        const char* eventName = _file == "express.json" ? "Key" : "Name";
        if (place.starts_with("Events[") && member == "Events" && !object[eventName].None()) {
            // The file becomes part of the name, so events in different files may have the same
            // one.
            CheckIsUnique(eventName, Concat(object[eventName].ToText(), " (", _file, ')'), place);
        }
        if (member == "ServerComponents") CheckComponent(object, place);
        // A rule about a segment names it in StrValue, but a rule about a fact uses Key. Only the
        // Type tells which member counts.
        if (object["Type"].ToText() == "SEGMENT") CheckName(_groups, object["StrValue"].ToText(), place);
        if (object["Type"].ToText() == "USER_ATTRIBUTE") CheckFact(object["Key"].ToText(), place);
    }

    void CheckAssets(const Value& object, const std::string& place) {
        for (auto& [archiveMember, assetMembers] : AssetMembers) {
            const Text archive = object[archiveMember].ToText();
            // StyleId can also be the bare name of a style, which CheckChallenge and CheckLadder
            // look up in their own way.
            if (!archive.View().ends_with(".ab")) continue;
            for (const char* member : assetMembers) {
                const Text asset = object[member].ToText();
                if (!asset.Empty()) CheckAsset(archive, asset, place);
            }
        }
    }

    void CheckLinks(const Value& object, const std::string& place) {
        for (auto& [linkMember, argumentMember] : LinkMembers) {
            Text link = object[linkMember].ToText();
            if (link.Empty()) continue;
            // Some files have the number of a place instead of its name.
            if (const auto number = ParseNumber<int>(link)) link = EnumName(TopLevelRoute(*number));
            Text argument = object[argumentMember].ToText();
            // The argument is the FeatureId of a rule, so it is looked up by itself, in addition
            // to the whole link below.
            if (link == "DYNAMIC_CONTENT_DEEPLINKID") CheckName(_rules, argument, place);
            // An address has slashes of its own, so it is escaped before it is put behind the
            // slash of the link.
            if (link == "ABSOLUTE_URL") argument = UrlEscape(argument.View());
            // The client is asked about both parts as one text: the link A with the argument B
            // becomes "A/B".
            if (!argument.Empty()) link = Concat(link, '/', argument);
            CheckName(_links, link, Concat(place, '.', linkMember));
        }
    }

    // The name of a commodity must be among the texts, because the one in the file is always English.
    void CheckCommodityName(const Value& object, const Text& key, const std::string& place) {
        CheckName(_texts, "COMMODITY_NAME:" + key, place);
        if (!object["PluralName"].None()) CheckName(_texts, "COMMODITY_PLURAL:" + key, place);
        // A prize box needs more than a text: its key must also be among the Boxes in
        // prize_boxes.json.
        if (key.View().starts_with("PrizeBox.")) CheckName(_boxes, key, place);
    }

    // The masters' page stays closed if the current currency has no steps, or no entry
    // in features/masters.json.
    void CheckMasters(const Value& masters) {
        // Objects is a flat list in which ParentId refers to the Id of the parent. So one call
        // leads from a currency to its collections, and another from a collection to its steps.
        auto childrenOf = [&](const Value& parent) {
            return masters["Objects"].As<Value::List>() |
                std::views::filter([&](auto& object) { return object["ParentId"] == parent["Id"]; });
        };
        for (auto& currency : masters["Currencies"].As<Value::List>()) {
            const Text key = currency["Key"].ToText();
            bool hasSteps = false;
            for (auto& collection : childrenOf(currency)) {
                for (auto& step : childrenOf(collection)) {
                    hasSteps = true;
                    // Searches the tasks as JSON text, so it doesn't matter how deep the key is in
                    // them. The quotes keep "A1" from being found in "A10".
                    if (ToJson(step["CompletionTasks"]).find(Concat('"', key, '"')) == std::string::npos) {
                        AddFault("Objects", Concat(step["Key"].ToText(), " doesn't ask for ", key));
                    }
                }
            }
            if (!hasSteps) AddFault("Objects", Concat("no collection with steps belongs to ", key));
            // Doesn't overwrite the true of a currency whose entry was read earlier.
            _mastersCurrencies.try_emplace(key, false);
        }
    }

    // A purchase names only the listing. So if two storefronts offer the same, one of them names the other.
    void CheckStore(const Value& store) {
        for (auto& [storefront, entries] : store.As<Value::Map>()) {
            for (auto& [listing, entry] : entries.As<Value::Map>()) {
                // Entries that aren't maps are left out, so many storefronts may mention a
                // listing, but only one may define it.
                const bool isListing = listing != "DisplayDetails" && entry.Is<Value::Map>();
                if (isListing) CheckIsUnique("listing", listing, Concat(storefront, '.', listing));
            }
        }
    }

    // The pictures of a tile are in a folder of the same name:
    // dlc/tiles/woods/elm for "Tile.Woods.Elm".
    void CheckMetagameObject(const Value& object, const std::string& place) {
        CheckTexts(object, {"Description"}, place);
        const Text key = object["Key"].ToText();
        const Text type = object["MetagameObjectType"].ToText();
        CheckIsUnique("Id", object["Id"].ToText(), place);
        CheckIsUnique("Key", key, place);
        if (type == "Lock") CheckName(_locks, key, place);
        // The asset has the name without dots: "QuickEmote.Smile" needs "QuickEmoteSmile".
        if (type == "QuickEmote") CheckAsset("quickreactions/emoticons.ab", Replace(key, ".", ""), place);
        if (type == "QuickPhrase") CheckName(_texts, key, place);
        const std::string frame = ToLower(object["AssetName"].ToText());
        const bool isForLeagues = frame.find("leagues") != frame.npos;  // each league has its own
        // CheckByKind looks for the frames of leagues, by the number of the tier.
        if (type == "AvatarFrame" && !isForLeagues) {
            CheckAsset(Concat("dlc/frames/", frame, ".ab"), "Frame", place);
        }
        if (object["CommodityCategory"].ToText() != "Tiles" || key == "Tile.Global") return;
        // Takes what follows the first dot, so "Tile.Woods.Elm" becomes "Woods/Elm" and then
        // "woods/elm". If there is no dot, npos + 1 is 0 and the whole key is used.
        const auto folder = ToLower(Replace(key.View().substr(key.View().find('.') + 1), ".", "/"));
        for (const char* size : {"lobby", "small", "board"}) {
            CheckAsset(Concat("dlc/tiles/", folder, '/', size, ".ab"), "Tile", place);
        }
    }

    // Checks whether the client has the art of an event of duels, and a map for each stage of a gauntlet.
    void CheckLadder(const Value& event, const std::string& place) {
        if (_file == "duels.json") CheckName(_duelsStyles, event["StyleId"].ToText(), place);
        if (_file != "gauntlet.json") return;
        std::vector<int> levelsOfStages;
        for (auto& level : event["Steps"].As<Value::List>()) {
            // A step with a SafeZone begins a new stage, and each step adds a level to the latest
            // one. With true, false, false, true, false there are stages of 3 and 2 levels, which
            // need the assets Stage3 and Stage2.
            if (level["SafeZone"] == Value(true)) levelsOfStages.push_back(0);
            ++levelsOfStages.back();
        }
        for (int levels : levelsOfStages) {
            CheckAsset("dlc/gauntlet/stages.ab", Concat("Stage", levels), place);
        }
    }

    void CheckAlbum(const Value& album, const std::string& place) {
        // The prefix serves for the text and as the kind for CheckIsUnique. So a book and a card
        // may share an id, but two cards may not, even in different albums. Pictures have names in
        // lower case: the card "Sun" needs the text "CARD:Sun" and the picture "card_sun".
        auto checkPart = [&](const char* textPrefix, const Text& id,
                             std::initializer_list<const char*> picturePrefixes) {
            CheckName(_texts, Concat(textPrefix, id), place);
            CheckIsUnique(textPrefix, id, place);
            for (const char* prefix : picturePrefixes) {
                CheckName(_pictures, Concat(prefix, ToLower(id)), place);
            }
        };
        checkPart("ALBUM:", album["Id"].ToText(), {"logo_", "cover_", "coin_"});
        for (auto& [book, cards] : album["Books"].As<Value::Map>()) {
            checkPart("BOOK:", book, {});
            for (auto& card : cards.As<Value::Map>().Keys()) checkPart("CARD:", card, {"card_"});
        }
    }

    // Checks the texts and the picture of a quest or of one of its tasks.
    void CheckChallenge(const Value& challenge, const std::string& place) {
        CheckTexts(challenge, {"Label", "Description"}, place);
        const Text style = challenge["StyleId"].ToText();
        // Only the place tells the two apart. "Quests[0].Tasks[2]" is a task and needs an Icon
        // from dlc/icons, while "Quests[0]" needs a Logo_Static from dlc/events.
        const bool isTask = place.find("Tasks[") != place.npos;
        const Text archive = Concat(isTask ? "dlc/icons/" : "dlc/events/", style, ".ab");
        if (!style.Empty()) CheckAsset(archive, isTask ? "Icon" : "Logo_Static", place);
    }

    // ---- Rules ----

    void CheckComponent(const Value& component, const std::string& place) {
        const Value& data = component["Data"];
        try {
            // The client's check throws if it rejects the component, and its message becomes the
            // fault. It takes JSON, so the data is turned back into text.
            _client.checkComponent(component["Type"].ToText(), ToJson(data));
        } catch (const Exception& failure) {
            AddFault(place + ".Data", failure.what());
        }
        const Text event = data["AssetId"].ToText();
        if (!event.Empty()) CheckAsset(ToLower(Concat("dlc/events/", event, ".ab")), "", place);
        // The archive of a promotion is written with "dynamic" instead of "dlc".
        const Text promotion = Replace(data["AssetRepositoryPath"].ToText(), "dynamic", "dlc");
        if (!promotion.Empty()) CheckAsset(promotion, "DynamicEventAssetRepository", place);
    }

    // Finds the segments that these rules refer to.
    static void CollectSegments(const Value& rules, std::set<Text>& segments) {
        if (rules.Is<Value::List>()) {
            for (auto& rule : rules.As<Value::List>()) CollectSegments(rule, segments);
        } else if (rules.Is<Value::Map>()) {
            // The search continues inside such a rule as well, because it can contain others.
            if (rules["Type"].ToText() == "SEGMENT") segments.insert(rules["StrValue"].ToText());
            for (auto& [key, inner] : rules.As<Value::Map>()) CollectSegments(inner, segments);
        }
    }

    // The rules of a segment must not refer to the segment itself, not even through other segments.
    void CheckSegments(const Value::Map& segments) {
        for (auto& [name, rules] : segments) {
            std::set<Text> usedSegments;
            CollectSegments(rules, usedSegments);
            size_t oldCount = 0;
            // Adds the segments that the used ones refer to, until none are new. If A uses B and B
            // uses A, the set for A grows from B to A and B, and so contains A itself. The loop
            // ends because the set only grows and the files have a limited number of names. A
            // segment that merely leads to such a circle isn't reported, only those within it.
            while (oldCount != usedSegments.size()) {
                oldCount = usedSegments.size();
                // Goes through a copy, because CollectSegments adds to the set during the loop.
                for (auto& other : std::set(usedSegments)) CollectSegments(segments.Get(other), usedSegments);
            }
            if (usedSegments.contains(name)) {
                AddFault(name.Str(), "who belongs to it depends on who belongs to it");
            }
        }
    }

    // The server evaluates the rules of segments and gifts itself, and knows
    // fewer facts than the client.
    void CheckFact(const Text& name, const std::string& place) {
        CheckName(_facts, name, place);
        // A name that isn't a fact at all was already reported by CheckName, so it doesn't get a
        // second fault.
        if (_isEvaluatedByServer && _facts.isName(name) && !PlayerFacts::HasAttribute(name)) {
            AddFault(place, Concat("the server doesn't know the ", name, " of a player"));
        }
    }

    // Has to be declared before the kinds: members are initialised in the order of their
    // declaration, and some kinds move their functions out of this one. Those functions, such as
    // isLink and isFact, can then be called only through their kinds. isText, isAsset and
    // checkComponent stay here and are still used directly.
    ClientNames _client;
    const fs::path _folder = ContentFolder() / "server";
    // The file being checked, relative to content/server. Besides AddFault, CheckIsUnique and the
    // conditions for single files depend on it.
    std::string _file;
    bool _isEvaluatedByServer = false;  // whether the server evaluates the rules in the current object
    std::map<std::string, std::string> _uniqueNames;  // the names that have to be unique, with their files
    std::map<Text, bool> _mastersCurrencies;  // whether features/masters.json has an entry for them
    std::set<std::string> _objectKinds;  // the first words of the objects' names, such as "Tile"
    std::vector<std::string> _faults;

    // CollectNames fills the lists of the kinds that have no function. Before that, their names
    // would all be reported as unknown.
    Kind _commodities{"commodity"}, _objects{"tile, frame or reaction"},
        _storefronts{"storefront in store.json"}, _listings{"listing in store.json"},
        _boxes{"box in prize_boxes.json"}, _groups{"group in segments.json"},
        _rules{"FeatureId in content/server/features"}, _pictures{"picture in content/server/pictures"},
        _events{"event"}, _eventSections{"section of the events"}, _features{"feature"},
        _texts{"text in content/texts/en_us", {},
            [this](const Text& key) {
                // A key has no space, so "Play now" passes as ordinary words, while "Play" has to
                // be the key of a text.
                const bool isName = key.View().find(' ') == std::string_view::npos;
                return !isName || _client.isText(key);  // other words are shown as they are
            }},
        _links{"place in the game", {}, std::move(_client.isLink)},
        _triggers{"trigger", {}, std::move(_client.isTrigger)},
        _popups{"popup", {}, std::move(_client.isPopup)},
        _facts{"fact about players", {}, std::move(_client.isFact)},
        _locks{"feature with the lock", {}, std::move(_client.isLock)},
        _duelsStyles{"art of duels", {}, std::move(_client.isDuelsStyle)},
        _players{"UserId in opponents.json", {},
            [](const Text& id) { return id == "0" || FindOpponent(ParseNumber<int>(id).value_or(0)); }},
        _arenaStyles{"art of arenas", {},
            [this](const Text& style) {
                // There is no list of these styles. One counts as known if its archive contains
                // the logo.
                return _client.isAsset(Concat("dlc/events/", style, "/logo.ab"), "Logo_Static");
            }},
        _settings{"setting", {}, [](const Text& key) {
                      return std::ranges::any_of(
                          SettingBase::All(), [&](auto* setting) { return setting->Covers(key); });
                  }};

    // The members whose values are such names.
    const std::vector<std::pair<const Kind&, std::set<std::string_view>>> _references = {
        {_texts,
            {"ActionText", "BodyCopy", "BurstTag", "CTAButtonLabel", "Content", "CtaText",
                "CustomDisplayName", "Disclaimer", "FlavorCopy", "HeaderCopy", "HeaderText", "Message",
                "OfferDisplay", "Phrases", "Text", "TierName", "TimeLimitedText", "Title"}},
        {_commodities,
            {"CardPackId", "CommodityKey", "EntryCommodityKey", "ExtraTiles", "Gift",
                "OverrideEntryCommodityKey", "TileCollectionCommodityKey", "Tiles", "VanityFrame"}},
        {_storefronts,
            {"BoostStorefrontOverride", "OvertimeStorefrontOverride", "StoreFrontContext", "StoreFrontId",
                "StorefrontContext", "store-lobby-sections"}},
        {_listings, {"HardCurrencyListingId", "VideoAdListingId", "collections-free-pack-store-listing-id"}},
        {_boxes, {"Box", "ForAVideo", "LeagueCardChest"}},
        {_rules, {"DynamicContentId", "RelatedFeatureIds"}},
        {_pictures, {"Picture"}},
        {_players, {"FirstChallengerBotId", "TeacherId", "multiplayer-preselection-bots-ids"}},
        {_arenaStyles, {"Styles"}},
        {_triggers, {"GameTriggers"}},
        {_popups, {"PopupConfig", "PopupName"}},
        {_settings, {"ConfigKey"}},
        {_features, {"FeatureLock"}},
        {_objects, {"Greeting"}},
        {_eventSections,
            {"events-lobby-containers-configuration", "events-lobby-containers-v2-configuration"}},
        {_events,
            {"events-lobby-all-games-configuration", "events-lobby-game-modes-configuration",
                "events-lobby-promoted-event-configuration", "events-lobby-recommended-events-configuration",
                "events-lobby-special-events-configuration"}},
    };
};

}

// Returns nothing if no fault was found. If files can't be loaded, the result has only their
// faults, so more may appear once those are mended.
std::vector<std::string> FindContentFaults(ClientNames client) {
    return ContentChecker(std::move(client)).Run();
}

}

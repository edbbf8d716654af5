#include "base/json.h"
#include "base/strings.h"
#include "server/checks/edit_rules.h"

namespace Lexaro::Server {

namespace {

using Row = ChangedRows::Row;

// ---- Lists that belong together ----

size_t LengthOf(const Value* value) {
    return value && value->Is<Value::List>() ? value->As<Value::List>().size() : 0;
}

// Finds lists that were as long as another list of the same object, and no longer are. Mostly, each row had a
// partner in the other list.
void FindLostPartners(const ChangedRows& members, EditedFile kind, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    // Most of the server's files contain several subjects. Their lists are equally long by chance.
    const bool areUnrelated = kind == EditedFile::OTHER && members.place.empty();
    if (members.isList || areUnrelated || IsInAnimation(members.place)) return;
    for (auto& list : members.now) {
        const size_t before = LengthOf(list.before), now = LengthOf(list.now);
        // The nodes of a screen have no partners.
        if (before < fewest || now == 0 || now == before || list.name == "children") continue;
        const Row* partner = nullptr;
        bool haveOthersFollowed = false;
        for (auto& other : members.now) {
            if (&other == &list || other.name == "children" || LengthOf(other.before) != before) continue;
            if (LengthOf(other.now) == before) partner = &other;
            if (LengthOf(other.now) == now) haveOthersFollowed = true;
        }
        if (!partner || haveOthersFollowed) continue;
        edits.Add(list.place,
            Concat("this list has ", now, " entries now, but ", partner->name, " has ", before,
                ". Until now, both were equally long"));
    }
}

// Finds lists that were sorted in another way, although another list of the same object has the partner of each row.
void FindSortedPartners(const ChangedRows& members, EditedFile kind, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    if (members.isList || kind != EditedFile::ARCHIVES || IsInAnimation(members.place)) return;
    for (auto& list : members.now) {
        const bool isEditedList = LengthOf(list.before) >= fewest && list.now->Is<Value::List>() &&
            *list.before != *list.now && list.name != "children";
        if (!isEditedList) continue;
        const auto &before = list.before->As<Value::List>(), &now = list.now->As<Value::List>();
        if (!std::ranges::is_permutation(before, now)) continue;
        for (auto& other : members.now) {
            const bool isPartner = LengthOf(other.before) == before.size() && other.name != "children" &&
                other.now->Is<Value::List>() && *other.before == *other.now;
            if (!isPartner) continue;
            // Objects have their own names, and two such lists can be equally long by chance.
            const bool areObjects =
                before[0].Is<Value::Map>() && other.before->As<Value::List>()[0].Is<Value::Map>();
            if (areObjects) continue;
            edits.Add(list.place,
                Concat("this has another order, but ", other.name,
                    " still has the old one. Both belong together, row by row"));
            break;
        }
    }
}

// Returns the beginning of an entry, for messages.
std::string ShortForm(const Value& entry) {
    constexpr size_t most = 40;
    const std::string text = ToJson(entry);
    return text.size() <= most ? text : Concat(std::string_view(text).substr(0, most), "…");
}

// Finds entries that were removed from the data of screens, such as one of the lobby's tabs. The code and other
// files refer to many of them, by their names or positions.
void FindRemovedEntries(const ChangedRows& rows, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    const bool isShorter = rows.before.size() >= fewest && rows.now.size() < rows.before.size();
    const bool isNothingElseEdited =
        std::ranges::all_of(rows.now, [](const Row& row) { return row.before && *row.before == *row.now; });
    if (!isShorter || !isNothingElseEdited) return;
    // Nodes and binders are only used by their own screen, and nobody refers to an advert, which has a link.
    const bool isIndependent = rows.place.ends_with("children") || IsInAnimation(rows.place) ||
        std::ranges::any_of(
            rows.before, [](auto* row) { return !(*row)["_dataSource"].None() || !(*row)["Link"].None(); });
    if (isIndependent) return;
    const auto lost = std::ranges::find_if(rows.before, [&](const Value* row) {
        return std::ranges::none_of(rows.now, [&](const Row& other) { return other.before == row; });
    });
    edits.Add(rows.place,
        Concat("this list had ", rows.before.size(), " entries and now has ", rows.now.size(), ". ",
            ShortForm(**lost),
            " is missing. The game may still need it, or the old positions of the others"));
}

// Finds lists of names that were sorted in another way, whereby a name got lost.
void FindLostNames(const ChangedRows& rows, UnlikelyEdits& edits) {
    auto isName = [](const Value& value) { return value.Is<Text>(); };
    const bool areNames = std::ranges::all_of(rows.before, [&](auto* row) { return isName(*row); }) &&
        std::ranges::all_of(rows.now, [&](auto& row) { return row.before && isName(*row.now); });
    const bool isShorter = rows.now.size() < rows.before.size();
    if (!areNames || !isShorter) return;
    std::vector<Text> stayed, now, lost;
    for (auto& row : rows.now) now.push_back(row.now->As<Text>());
    for (auto* row : rows.before) {
        const Text& name = row->As<Text>();
        (std::ranges::count(now, name) ? stayed : lost).push_back(name);
    }
    const bool isSorted = stayed != now && !lost.empty();
    if (!isSorted) return;
    edits.Add(rows.place, Concat("this has another order, but ", Join(lost, " and "), " got lost"));
}

// ---- Missing members ----

// Collects the objects of each name, such as all that are called "TextBinder". Those in a list have its name.
void CollectObjects(const Value& value, const Text& name, std::multimap<Text, const Value*>& objects) {
    if (value.Is<Value::Map>()) {
        objects.emplace(name, &value);
        for (auto& [member, inner] : value.As<Value::Map>()) CollectObjects(inner, member, objects);
    } else if (value.Is<Value::List>()) {
        for (auto& inner : value.As<Value::List>()) CollectObjects(inner, name, objects);
    }
}

// Finds objects that have lost a member, although all similar ones have it.
class LostMembers {
public:
    LostMembers(const Value& file, EditedFile kind) : _kind(kind) { CollectObjects(file, nullptr, _objects); }

    void Find(const ChangedRows& rows, UnlikelyEdits& edits) const {
        constexpr size_t fewest = 2;
        for (auto& row : rows.now) {
            if (!row.before || !row.before->Is<Value::Map>() || !row.now->Is<Value::Map>()) continue;
            std::vector<Text> lost;
            for (auto& [name, value] : row.before->As<Value::Map>()) {
                if (!Has(*row.now, name)) lost.push_back(name);
            }
            if (lost.empty()) continue;
            if (_kind == EditedFile::OTHER) FindOtherGood(row, lost, edits);
            const bool isOnlyEdit = lost.size() == 1 && HaveSameMembers(*row.now, *row.before);
            if (_kind == EditedFile::ARCHIVES && isOnlyEdit && IsSwitch((*row.before)[lost[0]])) {
                edits.Add(row.place, Concat("this no longer has ", lost[0], ", which switches something on"));
            } else if (_kind == EditedFile::ARCHIVES && isOnlyEdit && lost[0].View().ends_with("Color")) {
                edits.Add(PlaceOfMember(row.place, lost[0]), "this is gone, so the usual colour is used");
            }
            const auto similar = SimilarTo(row, rows);
            for (auto& name : lost) {
                const bool haveOthers =
                    std::ranges::all_of(similar, [&](auto* other) { return Has(*other, name); });
                if (similar.size() < fewest || !haveOthers) continue;
                edits.Add(
                    row.place, Concat("this no longer has ", name, ", but all similar entries have it"));
            }
        }
    }

private:
    // Finds prices in another currency.
    static void FindOtherGood(const Row& row, const std::vector<Text>& lost, UnlikelyEdits& edits) {
        const auto &before = row.before->As<Value::Map>(), &now = row.now->As<Value::Map>();
        const bool isPrice = row.name == "Debit" && before.Count() == 1 && now.Count() == 1;
        if (!isPrice) return;
        const auto& [good, amount] = *now.begin();
        edits.Add(row.place,
            Concat("this was ", (*row.before)[lost[0]].ToText(), ' ', lost[0], " and is now ",
                amount.ToText(), ' ', good));
    }
    static bool Has(const Value& object, const Text& member) {
        return object.Is<Value::Map>() && object.As<Value::Map>().Contains(member);
    }
    // Whether the value only switches something on: "TouchManager": {} makes a node a button.
    static bool IsSwitch(const Value& value) { return value == Value(true) || value == Value(Value::Map()); }
    static bool HaveSameMembers(const Value& object, const Value& other) {
        return std::ranges::all_of(
            object.As<Value::Map>(), [&](auto& member) { return other[member.first] == member.second; });
    }
    // Returns the objects of the same list or name that have all members that are left in this one.
    std::set<const Value*> SimilarTo(const Row& row, const ChangedRows& rows) const {
        std::set<const Value*> similar;
        for (auto& other : rows.now) similar.insert(other.now);
        const auto [first, last] = _objects.equal_range(row.name);
        for (auto object = first; object != last; ++object) similar.insert(object->second);
        std::erase_if(similar, [&](const Value* other) {
            const bool hasAll = std::ranges::all_of(
                row.now->As<Value::Map>(), [&](auto& member) { return Has(*other, member.first); });
            return other == row.now || !hasAll;
        });
        return similar;
    }

    const EditedFile _kind;
    std::multimap<Text, const Value*> _objects;
};

// ---- Clicks ----

// Collects the triggers that buttons fire, such as CLICK_INFO_LEAGUES. FindLikelySlips looks at those of locked
// buttons.
void CollectClicks(const Value& value, std::set<Text>& clicks) {
    if (value.Is<Value::Map>()) {
        for (auto& [name, inner] : value.As<Value::Map>()) CollectClicks(inner, clicks);
    } else if (value.Is<Value::List>()) {
        for (auto& inner : value.As<Value::List>()) CollectClicks(inner, clicks);
    } else if (value.Is<Text>()) {
        const std::string_view text = value.As<Text>();
        if (text.starts_with("CLICK_") && !text.starts_with("CLICK_LOCKED_")) clicks.insert(text);
    }
}

// Finds buttons that no longer do anything, because what they open was removed.
void FindLostClicks(const FileChanges& changes, UnlikelyEdits& edits) {
    std::set<Text> before, now;
    CollectClicks(*changes.before, before);
    CollectClicks(*changes.now, now);
    for (auto& click : before) {
        if (now.contains(click)) continue;
        edits.Add(
            click.Str(), "players can still click there, but nothing in this file reacts to it any more");
    }
}

// ---- Hidden nodes ----

// The nodes of a screen that are hidden at first, and the names in paths that lead to a node.
class HiddenNodes {
public:
    explicit HiddenNodes(const Value& screen) { Add(screen, ""); }

    // Finds nodes that only the old version of the screen could show.
    void FindForgotten(const HiddenNodes& before, UnlikelyEdits& edits) const {
        for (auto& [name, place] : _places) {
            if (_named.contains(name)) continue;
            if (before._named.contains(name)) {
                edits.Add(place, "this is hidden, and nothing names it any more to show it");
            } else if (!before._places.contains(name)) {
                edits.Add(place, "this is now hidden, and nothing in this file shows it");
            }
        }
    }

private:
    void Add(const Value& value, const std::string& place) {
        if (value.Is<Value::Map>()) {
            const bool isHidden = value["active"].Is<bool>() && !value["active"].As<bool>();
            if (isHidden) _places[value["name"].ToText()] = place;
            for (auto& [name, inner] : value.As<Value::Map>()) {
                if (name != "name") Add(inner, PlaceOfMember(place, name));
            }
        } else if (value.Is<Value::List>()) {
            auto& list = value.As<Value::List>();
            for (size_t i = 0; i < list.size(); ++i) Add(list[i], PlaceOfRow(place, list, i));
        } else if (value.Is<Text>()) {
            const std::string_view path = value.As<Text>();
            const std::string_view name = path.substr(path.rfind('/') + 1);
            _named.insert(name.starts_with('#') ? name.substr(1) : name);
        }
    }

    std::map<Text, std::string> _places;  // by name
    std::set<Text> _named;
};

}

void FindUnlikelyRemovals(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    if (kind == EditedFile::TEXTS) return;  // other checks find missing texts
    const bool isScreen = kind == EditedFile::ARCHIVES;
    if (isScreen) HiddenNodes(*changes.now).FindForgotten(HiddenNodes(*changes.before), edits);
    if (!isScreen) FindLostClicks(changes, edits);
    // This explains a missing entry best, so it comes first.
    for (auto& rows : changes.rows) {
        FindLostPartners(rows, kind, edits);
        FindSortedPartners(rows, kind, edits);
    }
    const LostMembers lostMembers(*changes.now, kind);
    lostMembers.Find({false, "", {changes.before}, {{"", nullptr, changes.before, changes.now}}}, edits);
    for (auto& rows : changes.rows) {
        if (rows.isList) FindLostNames(rows, edits);
        if (rows.isList && isScreen) FindRemovedEntries(rows, edits);
        lostMembers.Find(rows, edits);
    }
}

}

#include "base/json.h"
#include "base/strings.h"
#include "server/checks/edit_rules.h"

namespace Lexaro::Server {

namespace {

using Row = ChangedRows::Row;

// The values in a row, by their places in it. For a row that is a single value, this place is empty.
using Contents = std::map<std::string, const Value*>;

bool ConsistsOfNumbers(const Value& value) {
    if (value.Is<Value::List>()) return std::ranges::all_of(value.As<Value::List>(), ConsistsOfNumbers);
    if (!value.Is<Value::Map>()) return IsNumber(value);
    return std::ranges::all_of(
        value.As<Value::Map>(), [](auto& member) { return ConsistsOfNumbers(member.second); });
}

// ---- Copied values ----

void CollectValues(
    const Value& value, EditedFile kind, const Text& member, const std::string& place, Contents& contents) {
    // Positions count as one value, because only as a whole do they differ from row to row.
    if (value.Is<Value::Map>() && !ConsistsOfNumbers(value)) {
        for (auto& [name, inner] : value.As<Value::Map>()) {
            CollectValues(inner, kind, name, PlaceOfMember(place, name), contents);
        }
        return;
    }
    const bool isText = value.Is<Text>() && !value.As<Text>().Empty();
    const bool isPosition = value.Is<Value::Map>() && value.As<Value::Map>().Count() > 0;
    // The server's files have lists of rules and members, which may be the same.
    const bool isList =
        kind == EditedFile::ARCHIVES && value.Is<Value::List>() && !value.As<Value::List>().empty();
    if ((isText || isPosition || isList) && !MayRepeat(member)) contents[place] = &value;
}
Contents ValuesOf(const Value* row, EditedFile kind) {
    Contents contents;
    if (row) CollectValues(*row, kind, nullptr, "", contents);
    return contents;
}

// Where rows differ from each other.
struct Differences {
    std::set<std::string> fromAll;        // no two rows have the same value here
    std::set<std::string> fromNeighbours;  // no row has the same value as the row before
};

Differences DifferencesOf(const std::vector<const Value*>& rows, EditedFile kind) {
    constexpr size_t fewest = 4;  // fewer rows can differ by chance
    std::map<std::string, std::vector<std::string>> values;
    for (auto* row : rows) {
        for (auto& [place, value] : ValuesOf(row, kind)) values[place].push_back(ToJson(*value));
    }
    Differences differences;
    for (auto& [place, ofRows] : values) {
        const bool haveMostRows = ofRows.size() >= fewest && ofRows.size() * 3 >= rows.size() * 2;
        if (!haveMostRows) continue;
        const std::set<std::string> different(ofRows.begin(), ofRows.end());
        if (different.size() == ofRows.size()) differences.fromAll.insert(place);
        if (std::ranges::adjacent_find(ofRows) == ofRows.end()) differences.fromNeighbours.insert(place);
    }
    return differences;
}

// Returns the place of a value in a row, such as Levels[3].Turns.
std::string PlaceInRow(const Row& row, const std::string& place) {
    const bool isMember = !place.empty() && place[0] != '[';
    return Concat(row.place, isMember ? "." : "", place);
}

// Finds rows that have the same picture, link or name as another row since the edit. Mostly, somebody has copied
// a row and forgotten to change it.
class CopySearch {
public:
    CopySearch(const ChangedRows& rows, EditedFile kind)
        : _rows(rows.now), _differences(DifferencesOf(rows.before, kind)) {
        for (auto& row : _rows) {
            _before.push_back(ValuesOf(row.before, kind));
            _now.push_back(ValuesOf(row.now, kind));
        }
    }

    void Find(UnlikelyEdits& edits) const {
        for (size_t row = 0; row < _rows.size(); ++row) {
            const bool isUnchanged = _rows[row].before && *_rows[row].before == *_rows[row].now;
            if (isUnchanged) continue;
            bool isFound = false;
            for (size_t model = 0; model < _rows.size() && !isFound; ++model) {
                const auto copied = row == model ? std::vector<std::string>() : CopiedPlaces(row, model);
                isFound = !copied.empty();
                if (isFound) Report(_rows[row], _rows[model], copied, edits);
            }
        }
    }

private:
    // Returns the places at which the row has got the values of the other one.
    std::vector<std::string> CopiedPlaces(size_t row, size_t model) const {
        // Copies are mostly beside their model.
        const bool isNewNeighbour = !_rows[row].before && (row == model + 1 || model == row + 1);
        std::vector<std::string> copied;
        for (auto& place : isNewNeighbour ? _differences.fromNeighbours : _differences.fromAll) {
            const Value* value = At(_now[row], place);
            const Value* valueOfModel = At(_now[model], place);
            const Value* old = At(_before[row], place);
            const bool isEdited = value && (!old || *old != *value);
            if (isEdited && valueOfModel && *value == *valueOfModel) copied.push_back(place);
        }
        return copied;
    }
    static const Value* At(const Contents& contents, const std::string& place) {
        const auto found = contents.find(place);
        return found == contents.end() ? nullptr : found->second;
    }
    static void Report(
        const Row& row, const Row& model, const std::vector<std::string>& copied, UnlikelyEdits& edits) {
        if (row.before || copied[0].empty()) {
            edits.Add(PlaceInRow(row, copied[0]), Concat("this is the same as in ", model.place));
        } else {
            const char* verb = copied.size() == 1 ? " is" : " are";
            edits.Add(row.place, Concat(Join(copied, ", "), verb, " the same as in ", model.place));
        }
    }

    const std::vector<Row>& _rows;
    const Differences _differences;
    std::vector<Contents> _before, _now;  // of each row
};

// Finds lines of content/texts that were copied, and got a new key but no new text.
void FindCopiedTexts(const ChangedRows& texts, UnlikelyEdits& edits) {
    for (size_t i = 1; i < texts.now.size(); ++i) {
        const Row &first = texts.now[i - 1], &second = texts.now[i];
        const bool isOneNew = !first.before != !second.before;
        // Short texts, such as names, often have two uses.
        const bool isSentence = std::ranges::count(second.now->ToText().View(), ' ') >= 2;
        if (!isOneNew || !isSentence || *first.now != *second.now) continue;
        const bool isSecondNew = !second.before;
        edits.Add((isSecondNew ? second : first).place,
            Concat("this is the text of ", (isSecondNew ? first : second).place));
    }
}

// ---- Order ----

void CollectNumbers(const Value& value, const std::string& place, std::map<std::string, double>& numbers) {
    if (IsNumber(value)) {
        numbers[place] = value.To<double>();
    } else if (value.Is<Value::Map>()) {
        for (auto& [name, inner] : value.As<Value::Map>()) {
            CollectNumbers(inner, PlaceOfMember(place, name), numbers);
        }
    } else if (value.Is<Value::List>()) {
        // In a list of prizes, coins are compared with coins, wherever they are.
        for (auto& inner : value.As<Value::List>()) {
            const Text commodity = inner["CommodityKey"].ToText();
            if (!commodity.Empty()) CollectNumbers(inner, Concat(place, "[\"", commodity, "\"]"), numbers);
        }
    }
}
std::map<std::string, double> NumbersOf(const Value* row) {
    std::map<std::string, double> numbers;
    if (row) CollectNumbers(*row, "", numbers);
    return numbers;
}

bool Ascends(const std::vector<double>& numbers) {
    return std::ranges::is_sorted(numbers);
}
bool Descends(const std::vector<double>& numbers) {
    return std::ranges::is_sorted(numbers, std::greater<>());
}

// The numbers that the rows of a list have at the same place.
struct Series {
    std::vector<const Row*> rows;
    std::vector<double> numbers;
};

// Returns the edited number without which the others are in order, or −1.
ptrdiff_t FindIntruder(
    const Series& series, const std::string& place, bool (&hasOrder)(const std::vector<double>&)) {
    for (size_t i = 0; i < series.numbers.size(); ++i) {
        const auto before = NumbersOf(series.rows[i]->before);
        const bool isEdited = !before.contains(place) || before.at(place) != series.numbers[i];
        if (!isEdited) continue;
        auto others = series.numbers;
        others.erase(others.begin() + ptrdiff_t(i));
        if (hasOrder(others)) return ptrdiff_t(i);
    }
    return -1;
}

// Finds a number that breaks the order of a list, such as a prize that is lower than that of the place below.
void FindBrokenOrder(const ChangedRows& rows, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    std::map<std::string, std::vector<double>> before;
    for (auto* row : rows.before) {
        for (auto& [place, number] : NumbersOf(row)) before[place].push_back(number);
    }
    std::map<std::string, Series> now;
    for (auto& row : rows.now) {
        for (auto& [place, number] : NumbersOf(row.now)) {
            now[place].rows.push_back(&row);
            now[place].numbers.push_back(number);
        }
    }
    for (auto& [place, series] : now) {
        const auto& old = before[place];
        const bool isLong = std::set(old.begin(), old.end()).size() >= fewest;
        const bool haveManyRows = old.size() * 3 >= rows.before.size();
        const bool isOrdered = Ascends(old) || Descends(old);
        // The elements of a list have the name of the list.
        const std::string member = place.empty() ? series.rows[0]->name.Str() : place;
        if (!isLong || !haveManyRows || !isOrdered || HasNames(member)) continue;

        auto& hasOrder = Ascends(old) ? Ascends : Descends;
        const ptrdiff_t intruder = hasOrder(series.numbers) ? -1 : FindIntruder(series, place, hasOrder);
        if (intruder < 0) continue;
        edits.Add(PlaceInRow(*series.rows[size_t(intruder)], place),
            Concat(series.numbers[size_t(intruder)], " breaks the order. From entry to entry, these numbers ",
                Ascends(old) ? "became higher" : "became lower"));
    }
}

// ---- Lists that belong together ----

size_t LengthOf(const Value* value) {
    return value && value->Is<Value::List>() ? value->As<Value::List>().size() : 0;
}

// Finds lists that were as long as another list of the same object, and no longer are. Mostly, each row had a
// partner in the other list.
void FindLostPartners(const ChangedRows& members, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    if (members.isList) return;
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

// Finds entries that were removed from the data of screens, such as one of the lobby's tabs. The code and other
// files refer to many of them, by their names or positions.
void FindRemovedEntries(const ChangedRows& rows, UnlikelyEdits& edits) {
    constexpr size_t fewest = 3;
    const bool isShorter = rows.before.size() >= fewest && rows.now.size() < rows.before.size();
    const bool isNothingElseEdited =
        std::ranges::all_of(rows.now, [](const Row& row) { return row.before && *row.before == *row.now; });
    if (!isShorter || !isNothingElseEdited) return;
    // Nodes and binders are only used by their own screen.
    const bool belongsToScreen = rows.place.ends_with("children") ||
        std::ranges::any_of(rows.before, [](auto* row) { return !(*row)["_dataSource"].None(); });
    if (belongsToScreen) return;
    edits.Add(rows.place,
        Concat("this list had ", rows.before.size(), " entries and now has ", rows.now.size(),
            ". The game may still need what is missing, or the old positions of the others"));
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
    explicit LostMembers(const Value& file) { CollectObjects(file, nullptr, _objects); }

    void Find(const ChangedRows& rows, UnlikelyEdits& edits) const {
        constexpr size_t fewest = 2;
        for (auto& row : rows.now) {
            if (!row.before || !row.before->Is<Value::Map>() || !row.now->Is<Value::Map>()) continue;
            std::vector<Text> lost;
            for (auto& [name, value] : row.before->As<Value::Map>()) {
                if (!Has(*row.now, name)) lost.push_back(name);
            }
            if (lost.empty()) continue;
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
    static bool Has(const Value& object, const Text& member) {
        return object.Is<Value::Map>() && object.As<Value::Map>().Contains(member);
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

    std::multimap<Text, const Value*> _objects;
};

// ---- Hidden nodes ----

// The nodes of a screen that are hidden at first, and the names in paths that lead to a node.
class HiddenNodes {
public:
    explicit HiddenNodes(const Value& screen) { Add(screen, ""); }

    // Finds nodes that only the old version of the screen could show.
    void FindForgotten(const HiddenNodes& before, UnlikelyEdits& edits) const {
        for (auto& [name, place] : _places) {
            const bool isForgotten = before._named.contains(name) && !_named.contains(name);
            if (isForgotten) edits.Add(place, "this is hidden, and nothing names it any more to show it");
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
            _named.insert(path.substr(path.rfind('/') + 1));
        }
    }

    std::map<Text, std::string> _places;  // by name
    std::set<Text> _named;
};

}

void FindUnlikelyRows(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    if (kind == EditedFile::TEXTS) {
        for (auto& texts : changes.rows) FindCopiedTexts(texts, edits);
        return;
    }
    if (kind == EditedFile::ARCHIVES)
        HiddenNodes(*changes.now).FindForgotten(HiddenNodes(*changes.before), edits);
    // This explains a missing entry best, so it comes first.
    for (auto& rows : changes.rows) FindLostPartners(rows, edits);
    const LostMembers lostMembers(*changes.now);
    for (auto& rows : changes.rows) {
        // The members of an object can only be compared if they are objects, too.
        const bool areRows = rows.isList ||
            std::ranges::all_of(rows.now, [](auto& row) { return row.now->template Is<Value::Map>(); });
        if (areRows) CopySearch(rows, kind).Find(edits);
        // On a screen, the order of the nodes says nothing about their positions.
        if (rows.isList && kind != EditedFile::ARCHIVES) FindBrokenOrder(rows, edits);
        if (rows.isList && kind == EditedFile::ARCHIVES) FindRemovedEntries(rows, edits);
        lostMembers.Find(rows, edits);
    }
}

}

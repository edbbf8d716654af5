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
    // The server's files have prizes, and lists of rules and members. These may be the same.
    const bool isScreen = kind == EditedFile::ARCHIVES;
    const bool isPosition = isScreen && value.Is<Value::Map>() && value.As<Value::Map>().Count() > 0;
    const bool isList = isScreen && value.Is<Value::List>() && !value.As<Value::List>().empty();
    if ((isText || isPosition || isList) && !MayRepeat(member)) contents[place] = &value;
}
Contents ValuesOf(const Value* row, EditedFile kind) {
    Contents contents;
    if (row) CollectValues(*row, kind, nullptr, "", contents);
    return contents;
}

// What happens after a click on a node.
constexpr std::string_view ClickMember = "_onClickObserver";

// Where rows differ from each other.
struct Differences {
    std::set<std::string> fromAll;        // no two rows have the same value here
    std::set<std::string> fromNeighbours;  // no row has the same value as the row before
    std::set<std::string> clicks;          // what only one row does after a click
};

Differences DifferencesOf(const std::vector<const Value*>& rows, EditedFile kind) {
    constexpr size_t fewest = 4;  // fewer rows can differ by chance
    std::map<std::string, std::vector<std::string>> values;
    for (auto* row : rows) {
        for (auto& [place, value] : ValuesOf(row, kind)) values[place].push_back(ToJson(*value));
    }
    Differences differences;
    for (auto& [place, ofRows] : values) {
        if (ofRows.size() < fewest) continue;
        const bool haveMostRows = ofRows.size() * 3 >= rows.size() * 2;
        const std::set<std::string> different(ofRows.begin(), ofRows.end());
        const bool areAllDifferent = different.size() == ofRows.size();
        if (place.ends_with(ClickMember)) {
            for (auto& action : ofRows) {
                if (std::ranges::count(ofRows, action) == 1) differences.clicks.insert(action);
            }
        }
        if (areAllDifferent) differences.fromNeighbours.insert(place);
        if (!haveMostRows) continue;
        if (areAllDifferent) differences.fromAll.insert(place);
        // With a few options, such as rarities, neighbours only differ by chance.
        const bool areOptions = different.size() * 2 <= ofRows.size();
        const bool haveOthersBeside = std::ranges::adjacent_find(ofRows) == ofRows.end();
        if (!areOptions && haveOthersBeside) differences.fromNeighbours.insert(place);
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
        if (_rows[row].before || !copied.empty()) return copied;
        for (auto& [place, action] : _now[row]) {
            const Value* actionOfModel = At(_now[model], place);
            const bool isSame = place.ends_with(ClickMember) && actionOfModel && *action == *actionOfModel;
            if (isSame && _differences.clicks.contains(ToJson(*action))) copied.push_back(place);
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

// ---- Copied numbers ----

// Collects the texts and numbers in a row, also those in lists.
void CollectLeaves(const Value& value, const std::string& place, std::map<std::string, std::string>& leaves) {
    if (value.Is<Value::Map>()) {
        for (auto& [name, inner] : value.As<Value::Map>())
            CollectLeaves(inner, PlaceOfMember(place, name), leaves);
    } else if (value.Is<Value::List>()) {
        const auto& list = value.As<Value::List>();
        for (size_t i = 0; i < list.size(); ++i) CollectLeaves(list[i], Concat(place, '[', i, ']'), leaves);
    } else if (!value.None()) {
        leaves[place] = value.ToText().Str();
    }
}

// Returns the number in a name such as "level-20-gift", and replaces it by a sign.
std::string TakeNumber(std::string& name) {
    const size_t start = name.find_first_of("0123456789");
    if (start == name.npos) return "";
    const size_t end = std::min(name.find_first_not_of("0123456789", start), name.size());
    const std::string number = name.substr(start, end - start);
    name.replace(start, end - start, "#");
    return number;
}

// Finds a copy of "level-10-gift" that is now called "level-20-gift", but still has a 10 where the other row has it.
void FindCopiedNumbers(const Row& row, const Row& model, UnlikelyEdits& edits) {
    constexpr size_t fewestLetters = 4;  // of the name without its number
    std::map<std::string, std::string> values, valuesOfModel;
    CollectLeaves(*row.now, "", values);
    CollectLeaves(*model.now, "", valuesOfModel);
    for (auto& [place, name] : values) {
        if (!place.ends_with("Id") && !place.ends_with("Key")) continue;
        std::string start = name, startOfModel = valuesOfModel[place];
        const std::string number = TakeNumber(start), old = TakeNumber(startOfModel);
        const bool isNumbered =
            start == startOfModel && start.size() > fewestLetters && !old.empty() && number != old;
        const bool isUsed = std::ranges::any_of(values, [&](auto& value) { return value.second == number; });
        if (!isNumbered || isUsed) continue;
        for (auto& [other, value] : values) {
            if (value != old || valuesOfModel[other] != old) continue;
            edits.Add(PlaceInRow(row, other),
                Concat("this is still ", old, ", as in ", valuesOfModel[place],
                    ". But the new entry is called ", name));
            return;
        }
    }
}

void FindCopiedNumbers(const ChangedRows& rows, UnlikelyEdits& edits) {
    for (size_t i = 0; i < rows.now.size(); ++i) {
        const bool isNew = !rows.now[i].before && rows.now[i].now->Is<Value::Map>();
        if (!isNew) continue;
        if (i > 0) FindCopiedNumbers(rows.now[i], rows.now[i - 1], edits);
        if (i + 1 < rows.now.size()) FindCopiedNumbers(rows.now[i], rows.now[i + 1], edits);
    }
}

// ---- Texts that players don't see ----

// Finds edits of a node's own text, although a binder replaces it.
void FindReplacedText(const Row& node, UnlikelyEdits& edits) {
    // Without these members, a binder shows the node's own text.
    const Value& binder = (*node.now)["TextBinder"];
    const bool isReplaced = !binder["_text"].None() || !binder["LocalizationKey"].None();
    if (!node.before || !isReplaced) return;
    const Value &before = (*node.before)["Label"]["text"], &now = (*node.now)["Label"]["text"];
    if (now.None() || before == now) return;
    edits.Add(PlaceInRow(node, "Label.text"),
        "players don't see this, because the TextBinder of this node sets another text");
}

// Finds buttons that lead to another place, but still have the name of the old one.
void FindOldNames(const Row& row, UnlikelyEdits& edits) {
    if (!row.before || !row.before->Is<Value::Map>()) return;
    for (const char* link : {"TopLevelRoute", "Link"}) {
        const Value &before = (*row.before)[link], &now = (*row.now)[link];
        if (!before.Is<Text>() || !now.Is<Text>() || before == now) continue;
        for (const char* text : {"Text", "Title"}) {
            const Value& name = (*row.now)[text];
            if (!name.Is<Text>() || name != (*row.before)[text]) continue;
            edits.Add(PlaceInRow(row, link),
                Concat("this now leads to ", now.ToText(), " and not to ", before.ToText(), ", but the ",
                    text, " is still ", name.ToText()));
            return;
        }
    }
}

// ---- Copied texts ----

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
    struct Intruder {
        const Row* row;
        std::string place, message;
    };
    std::vector<Intruder> intruders;
    for (auto& [place, series] : now) {
        const auto& old = before[place];
        const bool isLong = std::set(old.begin(), old.end()).size() >= fewest;
        const bool haveManyRows = old.size() * 3 >= rows.before.size();
        const bool isOrdered = Ascends(old) || Descends(old);
        // The elements of a list have the name of the list.
        const std::string member = place.empty() ? series.rows[0]->name.Str() : place;
        const bool areNotes = rows.place.ends_with("Voices");
        if (!isLong || !haveManyRows || !isOrdered || HasNames(member) || areNotes) continue;

        auto& hasOrder = Ascends(old) ? Ascends : Descends;
        const ptrdiff_t intruder = hasOrder(series.numbers) ? -1 : FindIntruder(series, place, hasOrder);
        if (intruder < 0) continue;
        // Rewards["Coins"] is no place in the file, but Rewards is.
        const std::string placeInFile = place.substr(0, place.find("[\""));
        const Row& row = *series.rows[size_t(intruder)];
        intruders.push_back({&row, PlaceInRow(row, placeInFile),
            Concat(series.numbers[size_t(intruder)], " breaks the order. From entry to entry, these numbers ",
                Ascends(old) ? "became higher" : "became lower")});
    }
    for (auto& [row, place, message] : intruders) {
        // A new row with several such numbers shows that the list needs no order.
        const bool isMeant = !row->before && std::ranges::count(intruders, row, &Intruder::row) > 1;
        if (!isMeant) edits.Add(place, message);
    }
}

}

void FindUnlikelyRows(const FileChanges& changes, EditedFile kind, UnlikelyEdits& edits) {
    for (auto& rows : changes.rows) {
        if (kind == EditedFile::TEXTS) {
            FindCopiedTexts(rows, edits);
            continue;
        }
        // The members of an object can only be compared if they are objects, too.
        const bool areRows = rows.isList ||
            std::ranges::all_of(rows.now, [](auto& row) { return row.now->template Is<Value::Map>(); });
        if (areRows) CopySearch(rows, kind).Find(edits);
        if (areRows && kind == EditedFile::OTHER) FindCopiedNumbers(rows, edits);
        for (auto& row : rows.now) {
            FindOldNames(row, edits);
            if (kind == EditedFile::ARCHIVES) FindReplacedText(row, edits);
        }
        // On a screen, the order of the nodes says nothing about their positions.
        if (rows.isList && kind != EditedFile::ARCHIVES) FindBrokenOrder(rows, edits);
    }
}

}

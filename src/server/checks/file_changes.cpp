/*
 * Walks two JSON trees side by side and descends only where they differ. Comparison runs the whole
 * walk in its constructor: Compare hands two maps or two lists on to be split into rows, which
 * come back to Compare pair by pair, and notes any other difference as a single changed value. For
 * lists, RowPairs first decides which old row belongs to which new one. The results point into the
 * given trees, and the functions at the end build the readable places in them.
 */
#include "server/checks/file_changes.h"

namespace Lexaro::Server {

namespace {

// These members tell the rows of a list apart.
constexpr const char* RowNames[] = {"Id", "Key", "ChallengeId", "FeatureId", "UserId", "Name", "name"};

// Returns a member that is a text or a number. Otherwise, the text is empty.
Text TextOf(const Value& object, const char* member) {
    const Value& value = object[member];
    return value.Is<Text>() || IsNumber(value) ? value.ToText() : "";
}

// The order of RowNames decides: a row with both an Id and a Name is known by its Id. Challenge is
// only searched if the row itself has no name.
Text NameOf(const Value& row) {
    // The number of a quest is in its member Challenge.
    for (auto* object : {&row, &row["Challenge"]}) {
        for (const char* member : RowNames) {
            const Text name = TextOf(*object, member);
            if (!name.Empty()) return name;
        }
    }
    return "";
}

// Finds the old version of each row of a list.
class RowPairs {
public:
    RowPairs(const Value::List& before, const Value::List& now)
        : _before(before), _now(now), _isPaired(before.size()), _partners(now.size()) {}

    // Each step only takes rows that the steps before have left, so the surest matches must come
    // first. From A, B, C to A, C, the loop pairs A with A, PairRest finds C at its old index 2,
    // and B stays without a partner, which means that it was removed.
    std::vector<const Value*> Find() {
        // In most edits, nearly all rows are where they were. This also holds for all numbers of a range.
        auto isSingle = [](const Value& row) { return !row.Is<Value::Map>() && !row.Is<Value::List>(); };
        // A range changed from 1, 5 to 2, 5 keeps its pairs by index, so it shows as 1 turning
        // into 2, not as one row removed and another added.
        const bool isRange = _before.size() == _now.size() && std::ranges::all_of(_now, isSingle);
        const size_t common = std::min(_before.size(), _now.size());
        for (size_t i = 0; i < common; ++i) {
            if (isRange || _before[i] == _now[i]) Pair(i, i);
        }
        // Equal rows go before equal names. Otherwise, a changed row could take the old version of
        // an unchanged one with the same name.
        PairRest([](const Value& a, const Value& b) { return a == b; });
        PairRest([](const Value& a, const Value& b) {
            const Text name = NameOf(a);
            return !name.Empty() && name == NameOf(b);
        });
        PairRenamed();
        PairUnnamed();
        return _partners;
    }

private:
    void Pair(size_t before, size_t now) {
        _isPaired[before] = true;
        _partners[now] = &_before[before];
    }
    template <class Same>
    void PairRest(const Same& same) {
        for (size_t now = 0; now < _now.size(); ++now) {
            for (size_t before = 0; before < _before.size() && !_partners[now]; ++before) {
                if (!_isPaired[before] && same(_before[before], _now[now])) Pair(before, now);
            }
        }
    }
    // A row has only got another name if most of its other members are the same.
    void PairRenamed() {
        for (size_t i = 0; i < std::min(_before.size(), _now.size()); ++i) {
            const bool areObjects = _before[i].Is<Value::Map>() && _now[i].Is<Value::Map>();
            if (_isPaired[i] || _partners[i] || !areObjects) continue;
            const auto& members = _now[i].As<Value::Map>();
            // Counts the members of the new row only, and half of them are enough: with 4 members,
            // 2 must be the same, and with 3 also 2.
            const auto same = size_t(std::ranges::count_if(
                members, [&](auto& member) { return _before[i][member.first] == member.second; }));
            if (same * 2 >= members.Count()) Pair(i, i);
        }
    }
    // Rows without names keep their order, unless some were added or removed.
    void PairUnnamed() {
        std::vector<size_t> before, now;
        for (size_t i = 0; i < _before.size(); ++i) {
            if (!_isPaired[i] && NameOf(_before[i]).Empty()) before.push_back(i);
        }
        for (size_t i = 0; i < _now.size(); ++i) {
            if (!_partners[i] && NameOf(_now[i]).Empty()) now.push_back(i);
        }
        // With different counts, it is unclear which row is new, so they all stay without a
        // partner.
        if (before.size() != now.size()) return;
        for (size_t i = 0; i < now.size(); ++i) Pair(before[i], now[i]);
    }

    const Value::List& _before;
    const Value::List& _now;
    std::vector<bool> _isPaired;  // of the old rows
    std::vector<const Value*> _partners;
};

class Comparison {
public:
    Comparison(const Value& before, const Value& now) : changes{&before, &now, {}, {}} {
        Compare(before, now, {"", nullptr, &before, &now}, "");
    }

    FileChanges changes;

private:
    void Compare(
        const Value& before, const Value& now, const ChangedRows::Row& row, const std::string& owner) {
        if (before == now) return;
        if (before.Is<Value::Map>() && now.Is<Value::Map>()) {
            CompareObjects(before.As<Value::Map>(), now.As<Value::Map>(), row.place);
        } else if (before.Is<Value::List>() && now.Is<Value::List>()) {
            CompareLists(before.As<Value::List>(), now.As<Value::List>(), row);
        } else {
            // A value that changes its kind, such as a list that becomes a text, also ends here as
            // a whole.
            changes.values.push_back({row.place, owner, row.name, &before, &now});
        }
    }
    void CompareObjects(const Value::Map& before, const Value::Map& now, const std::string& place) {
        ChangedRows rows{/*isList=*/false, place, {}, {}};
        for (auto& [name, value] : before) rows.before.push_back(&value);
        // A removed member gets no Row. It only shows as a pointer in rows.before that no Row
        // refers to.
        for (auto& [name, value] : now) {
            rows.now.push_back({PlaceOfMember(place, name), name, before.Find(name), &value});
        }
        CompareRows(std::move(rows));
    }
    void CompareLists(const Value::List& before, const Value::List& now, const ChangedRows::Row& list) {
        ChangedRows rows{/*isList=*/true, list.place, {}, {}};
        for (auto& row : before) rows.before.push_back(&row);
        const auto partners = RowPairs(before, now).Find();
        for (size_t i = 0; i < now.size(); ++i) {
            rows.now.push_back({PlaceOfRow(list.place, now, i), list.name, partners[i], &now[i]});
        }
        CompareRows(std::move(rows));
    }
    void CompareRows(ChangedRows rows) {
        for (auto& row : rows.now) {
            if (row.before) Compare(*row.before, *row.now, row, rows.place);
        }
        // Added after the rows inside it, so inner lists stand before outer ones in changes.rows.
        // Until then, Compare uses references into `rows`, which must not move.
        changes.rows.push_back(std::move(rows));
    }
};

}

FileChanges FindChanges(const Value& before, const Value& now) {
    return Comparison(before, now).changes;
}

bool IsNumber(const Value& value) {
    return value.Is<int64_t>() || value.Is<uint64_t>() || value.Is<double>();
}

std::string PlaceOfMember(const std::string& object, const Text& member) {
    const bool isPlain = member.View().find_first_of(".[/: ") == std::string_view::npos;
    if (!isPlain) return Concat(object, "[\"", member, "\"]");
    return Concat(object, object.empty() ? "" : ".", member);
}

std::string PlaceOfRow(const std::string& place, const Value::List& list, size_t index) {
    constexpr std::string_view nodes = "children";
    const std::string inBrackets = Concat(place, '[', index, ']');
    if (!place.ends_with(nodes)) return inBrackets;
    const Text name = TextOf(list[index], "name");
    const bool isPlain = !name.Empty() && name.View().find_first_of(".[/:") == std::string_view::npos;
    const auto sameNames =
        std::ranges::count(list, name, [](const Value& node) { return TextOf(node, "name"); });
    if (!isPlain || sameNames > 1) return inBrackets;
    // For Header.children, the parent is Header with a dot, which gives way to a slash: the node
    // Title becomes Header/Title. At the root, it is just Title.
    const std::string_view parent = std::string_view(place).substr(0, place.size() - nodes.size());
    return parent.empty() ? name.Str() : Concat(parent.substr(0, parent.size() - 1), '/', name);
}

}

// Compares two versions of a JSON file: which values have changed, and which rows belong together, even if
// some were added, removed or moved.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// A text, a number or another single value that differs between the versions.
struct ChangedValue {
    std::string place;  // such as Levels[3].Turns
    std::string owner;  // the place of the object or list that contains it
    Text member;        // its name. Values in a list have the name of the list
    const Value* before;
    const Value* now;
};

// The rows of a list, or the members of an object, of which at least one differs between the versions.
struct ChangedRows {
    struct Row {
        std::string place;
        Text name;            // of a member. Rows of a list have the name of the list
        const Value* before;  // null if the row is new
        const Value* now;
    };
    bool isList;
    std::string place;
    std::vector<const Value*> before;
    std::vector<Row> now;
};

struct FileChanges {
    const Value* before;
    const Value* now;
    std::vector<ChangedValue> values;
    std::vector<ChangedRows> rows;
};

// The result points into both versions, which must outlive it.
FileChanges FindChanges(const Value& before, const Value& now);

bool IsNumber(const Value& value);

// Returns the place of a member, such as Levels.Turns or Boxes["PrizeBox.Wood"].
std::string PlaceOfMember(const std::string& object, const Text& member);

// Returns the place of a row, such as Levels[3]. The nodes of a screen have names, as in Header/Title.
std::string PlaceOfRow(const std::string& place, const Value::List& list, size_t index);

}

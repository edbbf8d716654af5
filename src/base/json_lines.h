// Finds the lines of JSON files that messages are about, because people who edit a long file can't count to
// its 47th entry.
//
//   LineOfPlace(json, "Levels[3].Turns: a level needs at least one turn")     // 47
//   WithLine("content/server/adventures.json: Levels[3].Turns: a level …", folder)
//       // "content/server/adventures.json, line 47: Levels[3].Turns: a level …"
#pragma once
#include "base/text.h"

namespace Base {

// Returns the line, counted from 1, of the place with which the message begins. A place consists of names and
// indices, such as Levels[3].Turns, Boxes["PrizeBox.Wood"] or network/timeout. If its end isn't in the file,
// because a member is missing, this is the line of what should contain it. Returns nullopt if the message
// begins with no place, or if the file isn't JSON.
//
// In the files of screens, nodes are found by their names: "Lobby/Tabs/Home: Label: …". If the root has no
// name, it is called `rootName`.
std::optional<size_t> LineOfPlace(
    std::string_view json, std::string_view message, std::string_view rootName = {});

// Adds the line to a message that begins with a JSON file, whose path is relative to `folder`. Returns the
// message as it is if there is no such file, or if the line can't be found.
std::string WithLine(const std::string& message, const std::filesystem::path& folder);

}

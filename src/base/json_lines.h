// Finds the lines of JSON files that messages are about, because people who edit a long file can't count to
// its 47th entry.
#pragma once
#include "base/text.h"

namespace Base {

// Adds the line to a message that begins with a JSON file and a place in it:
//
//   WithLine("content/server/adventures.json: Levels[3].Turns: it is no number", folder)
//       // "content/server/adventures.json, line 47: Levels[3].Turns: it is no number"
//
// The path of the file is relative to `folder`. In the files of screens, nodes are found by their names, as in
// "Lobby/Tabs/Home: Label: …". Returns the message as it is if there is no such file or place.
std::string WithLine(const std::string& message, const std::filesystem::path& folder);

}

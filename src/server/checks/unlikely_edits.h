// Finds edits that are mostly slips: a number that becomes many times larger, two texts that change places, a
// copied row that keeps its old picture. All of them can be meant. So the build only mentions them, and goes on.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// The folder of content/ that contains the edited file.
enum class EditedFile { ARCHIVES, TEXTS, OTHER };

// `before` and `now` are two versions of a file. Each message begins with the place of the edit.
std::vector<std::string> FindUnlikelyEdits(
    const Value& before, const Value& now, EditedFile kind = EditedFile::OTHER);

// Whether two messages are about the same place, or the place of one contains the other, as Levels[3] contains
// Levels[3].Turns.
bool HaveSamePlace(std::string_view message, std::string_view other);

// Returns the messages that the build shows. If there are many, somebody has changed the file on purpose. Then a
// single line is enough.
std::vector<std::string> SumUp(const std::vector<std::string>& edits);

}

// Finds words that somebody has added to content/words or explained in content/server/definitions, but that players
// can't lay. The lists of everyday words only choose from the full list, and short Turkish words need a second line.
// So the build mentions them. It also finds new lines that take away everyday words: from players, or from chats.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns the words in a file's new lines, except those that are left out, as in "- word". `file` is the path
// below content, such as "words/familiar/english.txt". If it is a list, lines such as "+ word" are wrong there, and
// are returned as they are.
std::vector<std::string> WordsAdded(const std::string& file, std::string_view before, std::string_view now);

// Looks for both in the files that were edited since the last call. The word lists must have been made.
// For this, it keeps copies of the files.
std::vector<std::string> FindUnlikelyWords();

}

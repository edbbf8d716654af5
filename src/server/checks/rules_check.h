// Checks all files in content/rules, which people edit. Each file is read as the game reads it.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// Returns the faults, each with its file.
std::vector<std::string> FindRuleFaults();

// The words of each language, and how often they are used. The languages are named like their folders in
// content/texts.
using WordsByLanguage = std::map<std::string, std::map<std::string, int>>;
// Returns the words in the game's own texts, in small letters. Everybody uses them, and none is offensive.
const WordsByLanguage& EverydayWords();
std::vector<std::string> WordsOf(std::string_view text);  // in small letters

}

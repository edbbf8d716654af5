// The word finder: which words can be spelled from some letters.
#pragma once
#include "rules/words/dawg.h"

namespace Lexaro {

struct AnagramQuery {
    GameLocale Locale{};
    Text Input;  // lower case, each letter one character; "_" stands for any
    Text Starts{}, Contains{}, Ends{};
    int Length = 0;  // 0: any
    int MostLetters = 21;

    // What is wrong with it, to be shown; nothing for a valid one.
    std::vector<Text> Errors() const;
};

struct AnagramResult {
    int Score = 0;
    Text Word;
};

using WordsBySize = std::map<int, std::vector<AnagramResult>, std::greater<>>;  // the longest first
WordsBySize FindAnagrams(const Dawg& dawg, const AnagramQuery& query);

}

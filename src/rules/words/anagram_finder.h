// The word finder: finds the words that can be spelled with given letters.
#pragma once
#include "rules/words/dawg.h"

namespace Lexaro {

struct AnagramQuery {
    GameLocale Locale{};
    // Lower case, one character for each letter. "_" stands for any letter.
    Text Input;
    Text Starts{}, Contains{}, Ends{};  // what the words must start with, contain and end with
    int Length = 0;  // the length of the words; 0 means any
    int MaxLetters = 21;  // the limit for Input

    // What is wrong with this query, as messages for its sender. Empty if the query is valid.
    std::vector<Text> Errors() const;
};

struct AnagramResult {
    int Score = 0;
    Text Word;
};

using WordsBySize = std::map<int, std::vector<AnagramResult>, std::greater<>>;  // by length, longest first
WordsBySize FindAnagrams(const Dawg& dawg, const AnagramQuery& query);

}

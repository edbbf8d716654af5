// What people have corrected by hand in content/words. Each line begins with its kind:
//
//   + word...             words that the sources lack, or that the tool leaves out
//   - word...             entries of the sources that aren't words
//   -s name...            names that are left out, with their genitives and plurals
//   -* beginning...       all words that begin with these are left out
//   -common word...       words that only the full list has. People can lay them, but needn't know them
//   -familiar word...     words that the familiar list lacks, but not the common one
//   = LOCALE... word...   all words of this length in these languages. For short words, which decide games.
//                         Lines with + and - can still add some and leave some out
//   * word...             hints for the grammar. If it uses any, its file in languages/ tells how
//   # ...                 a comment
//
// "surf chatt : a ano" stands for each beginning with each ending. Before the words there can be locales, as
// in "-common en-us lorry". Then the line is only for these. If one line adds a word and another one leaves
// it out, only the full list has it.
#pragma once
#include "rules/words/dawg_file.h"
#include "wordgraph/speller.h"

namespace Lexaro {

class Corrections {
public:
    // Reads what matters for `list`.
    Corrections(const std::string& path, const DawgFile& list);

    // All words are in the spelling of tiles, except for the hints.
    const std::unordered_set<std::string>& Missing() const { return _missing; }
    bool Allow(const std::string& word) const;
    // Each word with its ending, which is mostly empty.
    const std::vector<std::pair<std::u32string, std::u32string>>& Hints() const { return _hints; }

private:
    bool BeginsWrong(const std::string& word) const;

    std::unordered_set<std::string> _missing, _wrong;
    std::set<std::string> _wrongBeginnings;  // none of these begins with another one
    std::unordered_set<std::string> _unknown;  // words that are only in a longer list
    std::set<size_t> _completeLengths;  // _missing has all words of these lengths
    std::vector<std::pair<std::u32string, std::u32string>> _hints;
};

}

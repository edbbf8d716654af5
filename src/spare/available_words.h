// A fixed list of words that takes the dictionary's place: those of a puzzle. Any thread.
#pragma once
#include "rules/play/dictionary_manager.h"
#include "spare/obfuscated_trie.h"

namespace Lexaro {

class AvailableWords {
public:
    void AssignAvailableWords(std::span<const Text> words) {
        std::lock_guard hold(_lock);
        for (auto& word : words) _words.Insert(word);
        _isAssigned = true;
    }
    // Those that are right, in their order: by the list, or by the dictionary as long as nothing is assigned.
    std::vector<Text> ValidateWords(std::span<const Text> words, const DictionaryManager& dictionary) const {
        std::lock_guard hold(_lock);
        std::vector<Text> valid;
        std::ranges::copy_if(words, std::back_inserter(valid),
            [&](auto& word) { return _isAssigned ? _words.Search(word) : dictionary.IsWordValid(word); });
        return valid;
    }

private:
    mutable std::mutex _lock;
    ObfuscatedTrie _words;
    bool _isAssigned = false;
};

}

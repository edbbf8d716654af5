// A list of words that replaces the dictionary, such as the words of a puzzle. Any thread can use it.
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
    // Returns the valid words in their order. The dictionary decides until a list has been assigned.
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

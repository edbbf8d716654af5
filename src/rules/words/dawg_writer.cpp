// Builds the smallest possible graph for a word list. The words are added in order. So the list of the
// letters that may follow some beginning is complete as soon as a word begins differently. If a complete list
// equals an earlier one, the earlier one is used for both.
#include "rules/words/dawg_file.h"

namespace Lexaro {

namespace {

class Writer {
public:
    explicit Writer(int charsetSize) : _charsetSize(charsetSize), _letterBits(DawgLetterBits(charsetSize)) {}

    void Add(std::string_view word) {
        size_t sharedLength = std::ranges::mismatch(word, _lastWord).in1 - word.begin();
        CloseLists(sharedLength);
        _openLists.resize(std::max(_openLists.size(), word.size() + 1));
        for (size_t i = sharedLength; i < word.size(); ++i) _openLists[i] += char32_t(word[i]);
        _openLists[word.size() - 1].back() |= WordEnd();
        _lastWord = word;
    }

    Bytes Finish() {
        CloseLists(0);
        // The list of the first letters goes to the front of the file, which moves all other lists back.
        std::u32string edges = _openLists[0];
        edges.back() |= ListEnd();
        uint32_t shift = edges.size() - 1;
        edges += std::u32string_view(_edges).substr(1);
        if (edges.size() >= 1u << (32 - NextListBit())) throw InvalidArgument("Too many words for one file");
        for (char32_t& edge : edges) {
            if (edge >> NextListBit()) edge += shift << NextListBit();
        }
        Bytes file;
        Append(file, DawgMarker);
        Append(file, uint32_t(_charsetSize));
        Append(file, uint32_t(edges.size()));
        for (char32_t edge : edges) Append(file, uint32_t(edge));
        return file;
    }

private:
    // The bits of an edge that follow its letter.
    uint32_t ListEnd() const { return 1u << _letterBits; }
    uint32_t WordEnd() const { return 4u << _letterBits; }
    // The position of the bits that tell where the next list begins.
    int NextListBit() const { return _letterBits + 3; }

    // Completes the open lists that follow more than `length` letters of the last word.
    void CloseLists(size_t length) {
        for (size_t i = _lastWord.size(); i > length; --i) {
            std::u32string& list = _openLists[i];
            if (list.empty()) continue;
            list.back() |= ListEnd();
            auto [known, isNew] = _listStarts.try_emplace(list, uint32_t(_edges.size()));
            if (isNew) _edges += list;
            _openLists[i - 1].back() |= known->second << NextListBit();
            list.clear();
        }
    }

    template <class N>
    static void Append(Bytes& file, N number) {
        for (size_t i = 0; i < sizeof number; ++i) file.push_back(uint8_t(number >> 8 * i));
    }

    int _charsetSize, _letterBits;
    std::string _lastWord;
    std::vector<std::u32string>
        _openLists;  // [i]: the letters that may follow the first i letters of _lastWord
    std::u32string _edges{U'\0'};  // the edges of all complete lists; index 0 means "no list"
    std::unordered_map<std::u32string, uint32_t> _listStarts;  // where each complete list begins in _edges
};

}

Bytes WriteDawg(std::vector<std::string> words, int charsetSize) {
    std::ranges::sort(words);
    words.erase(std::ranges::unique(words).begin(), words.end());
    if (words.empty() || words[0].empty()) {
        throw InvalidArgument("A word list needs words, and each word a letter");
    }
    Writer writer(charsetSize);
    for (auto& word : words) writer.Add(word);
    return writer.Finish();
}

}

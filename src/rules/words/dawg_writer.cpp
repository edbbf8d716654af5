// Builds the smallest graph, list by list: words come in order, so a list is complete as soon as a word leaves it, and
// one that equals a former list is replaced by that.
#include "rules/words/dawg_file.h"

namespace Lexaro {

namespace {

class Writer {
public:
    explicit Writer(int charsetSize) : _charsetSize(charsetSize), _letterBits(DawgLetterBits(charsetSize)) {}

    void Add(std::string_view word) {
        size_t shared = std::ranges::mismatch(word, _last).in1 - word.begin();
        Close(shared);
        _open.resize(std::max(_open.size(), word.size() + 1));
        for (size_t i = shared; i < word.size(); ++i) _open[i] += char32_t(word[i]);
        _open[word.size() - 1].back() |= 4u << _letterBits;
        _last = word;
    }

    Bytes Finish() {
        Close(0);
        // The first letters go to the front, which moves all others back.
        std::u32string edges = _open[0];
        edges.back() |= 1u << _letterBits;
        uint32_t shift = edges.size() - 1;
        edges += std::u32string_view(_edges).substr(1);
        if (edges.size() >= 1u << (29 - _letterBits)) throw InvalidArgument("Too many words for one file");
        for (char32_t& edge : edges) {
            if (edge >> ChildBit()) edge += shift << ChildBit();
        }
        Bytes file;
        Append(file, DawgMarker);
        Append(file, uint32_t(_charsetSize));
        Append(file, uint32_t(edges.size()));
        for (char32_t edge : edges) Append(file, uint32_t(edge));
        return file;
    }

private:
    int ChildBit() const { return _letterBits + 3; }

    // Ends the lists that the last word opened behind its first `length` letters.
    void Close(size_t length) {
        for (size_t i = _last.size(); i > length; --i) {
            std::u32string& list = _open[i];
            if (list.empty()) continue;
            list.back() |= 1u << _letterBits;
            auto [known, isNew] = _lists.try_emplace(list, uint32_t(_edges.size()));
            if (isNew) _edges += list;
            _open[i - 1].back() |= known->second << ChildBit();
            list.clear();
        }
    }

    template <class N>
    static void Append(Bytes& file, N number) {
        for (size_t i = 0; i < sizeof number; ++i) file.push_back(uint8_t(number >> 8 * i));
    }

    int _charsetSize, _letterBits;
    std::string _last;
    std::vector<std::u32string> _open;  // the lists along the last word
    std::u32string _edges{U'\0'};  // complete lists; number 0 means none
    std::unordered_map<std::u32string, uint32_t> _lists;  // where each of them begins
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

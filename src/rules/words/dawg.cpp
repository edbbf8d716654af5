#include "rules/words/dawg.h"

#include "base/unicode.h"

namespace Lexaro {

// ---- Loading ----

namespace {

constexpr size_t HeaderSize = 10;
constexpr int LongestWord = 64;

uint32_t Number(std::span<const uint8_t> bytes) {
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24;
}

[[noreturn]] void Refuse(const char* why) {
    throw FormatError(Concat("Not a sound word graph: ", why));
}

}

Dawg::Dawg(std::span<const uint8_t> file, GameLocale locale)
    : _locale(locale), _charsetSize(CharacterMappings::LetterCount(locale) - 1) {
    if (file.size() < HeaderSize || (file[0] | file[1] << 8) != DawgMarker) {
        Refuse("it does not begin like one");
    }
    if (Number(file.subspan(2)) != uint32_t(_charsetSize)) {
        Refuse("it has another language's number of letters");
    }
    uint32_t count = Number(file.subspan(6));
    if (count == 0 || count > (file.size() - HeaderSize) / 4) Refuse("it is cut short");

    std::vector<uint32_t> edges(count);
    size_t lists = 0;
    for (uint32_t i = 0; i < count; ++i) {
        edges[i] = Number(file.subspan(HeaderSize + 4 * i, 4));
        lists += edges[i] >> DawgLetterBits(_charsetSize) & 1;
    }
    std::vector<List> loaded(count);
    // Enough for all lists, so that the vector is never copied while it grows.
    _lists.reserve(1 + lists + 2 * size_t(count));
    _root = Load(edges, 0, loaded, 0);
    _lists.shrink_to_fit();

    _numbers.fill(Foreign);
    auto characters = CharacterMappings::CharacterMapChar(locale);
    for (int i = 0; i < _charsetSize; ++i) {
        _numbers[characters[i + 1]] = int16_t(i);
        _letters.push_back(IndexToLetter(i, locale));
    }
}

// Copies the list that begins with the edge `firstEdge`, and all lists that it leads to, to _lists.
Dawg::List Dawg::Load(std::span<const uint32_t> edges, uint32_t first, std::vector<List>& loaded, int depth) {
    const int bits = DawgLetterBits(_charsetSize);
    constexpr uint32_t Begun = ~0u;  // marks a list that is still being copied
    if (first >= edges.size()) Refuse("an edge leads out of it");
    if (loaded[first].at == Begun || depth > LongestWord) Refuse("its words do not end");
    if (loaded[first].at) return loaded[first];
    loaded[first].at = Begun;

    uint32_t letters = 0, ends = 0;
    uint32_t last = first;
    for (;; ++last) {
        if (last == edges.size()) Refuse("a list does not end");
        uint32_t letter = edges[last] & ((1u << bits) - 1);
        if (letter >= uint32_t(_charsetSize) || letters >> letter & 1) {
            Refuse("a list has a foreign letter, or one letter twice");
        }
        const bool endsWord = edges[last] >> bits & 4;
        const bool endsList = edges[last] >> bits & 1;
        letters |= 1u << letter;
        if (endsWord) ends |= 1u << letter;
        if (endsList) break;
    }

    List list{letters, uint32_t(_lists.size())};
    _lists.push_back(ends);
    _lists.resize(_lists.size() + 2 * std::popcount(letters));
    for (uint32_t i = first; i <= last; ++i) {
        uint32_t letter = edges[i] & ((1u << bits) - 1);
        uint32_t child = edges[i] >> (bits + 3);
        if (!child) continue;
        List next = Load(edges, child, loaded, depth + 1);
        size_t at = list.at + 1 + 2 * std::popcount(letters & ((1u << letter) - 1));
        _lists[at] = next.letters;
        _lists[at + 1] = next.at;
    }
    loaded[first] = list;
    return list;
}

namespace {

struct Cache {
    std::mutex lock;
    std::map<Text, Ref<Dawg>> graphs;
};

Cache& Loaded() {
    static Cache cache;
    return cache;
}

}

Ref<Dawg> Dawg::GetOrCreateCache(const DawgFile& file, const Loader& load) {
    std::lock_guard guard(Loaded().lock);
    auto known = Loaded().graphs.find(file.FileName());
    if (known != Loaded().graphs.end()) return known->second;
    if (!load) return nullptr;
    return Loaded().graphs[file.FileName()] = Make<Dawg>(load(file), file.Locale);
}

void Dawg::ClearCache() {
    std::lock_guard guard(Loaded().lock);
    Loaded().graphs.clear();
}

// ---- Looking up ----

int Dawg::TakeLetter(std::string_view& rest) const {
    char32_t character = uint8_t(rest[0]);
    if (character < 0x80) {
        rest.remove_prefix(1);
    } else {
        character = TakeCodePoint(rest);
    }
    return character < _numbers.size() ? _numbers[character] : Foreign;
}

std::optional<Dawg::List> Dawg::Follow(std::string_view prefix) const {
    List list = _root;
    while (!prefix.empty()) {
        int letter = TakeLetter(prefix);
        if (letter < 0 || !list.Has(letter)) return std::nullopt;
        list = Next(list, letter);
    }
    return list;
}

bool Dawg::HasPrefix(std::string_view prefix) const {
    return Follow(prefix).has_value();
}

bool Dawg::HasWord(std::string_view word) const {
    List list = _root;
    while (!word.empty()) {
        int letter = TakeLetter(word);
        if (letter < 0) return false;
        if (word.empty()) return CompletesWord(list, letter);
        if (!list.Has(letter)) return false;
        list = Next(list, letter);
    }
    return false;
}

std::vector<std::string> Dawg::GetAllOneTileSuffixesFor(std::string_view prefix) const {
    std::vector<std::string> suffixes;
    uint32_t ends = Ends(Follow(prefix).value_or(List()));
    for (; ends; ends &= ends - 1) suffixes.push_back(_letters[std::countr_zero(ends)]);
    return suffixes;
}

void Dawg::GetAllWords(const std::function<bool(const std::string&)>& take) const {
    std::string word;
    Visit(_root, word, take);
}

bool Dawg::Visit(List list, std::string& word, const std::function<bool(const std::string&)>& take) const {
    for (uint32_t letters = list.letters; letters; letters &= letters - 1) {
        int letter = std::countr_zero(letters);
        size_t length = word.size();
        word += _letters[letter];
        if (CompletesWord(list, letter) && !take(word)) return false;
        if (!Visit(Next(list, letter), word, take)) return false;
        word.resize(length);
    }
    return true;
}

// ---- Letters ----

int Dawg::LetterToIndex(std::string_view letter, GameLocale locale) {
    if (letter == " " || letter == "?") return Blank;
    auto ids = CharacterMappings::GetLetterIndices(locale, letter);
    return ids && ids->size() == 1 ? ids->front() - 1 : Foreign;
}

std::string Dawg::IndexToLetter(int index, GameLocale locale) {
    if (index == Blank) return "?";
    if (index < 0 || index >= CharacterMappings::LetterCount(locale) - 1) return "!";
    return FromUtf16({&CharacterMappings::CharacterMapChar(locale)[index + 1], 1});
}

std::string Dawg::ToText(std::span<const uint8_t> letters) const {
    std::string text;
    for (uint8_t letter : letters) {
        const std::string& character = _letters[letter];
        if (character.size() == 1) {
            text.push_back(character[0]);
        } else {
            text += character;
        }
    }
    return text;
}

void Dawg::FindWordsPrefixedBy(
    std::string_view prefix, const std::function<bool(const std::string&)>& take) const {
    auto start = prefix.empty() ? std::nullopt : Follow(prefix);
    if (!start) return;
    if (HasWord(prefix) && !take(std::string(prefix))) return;
    std::deque<std::pair<List, std::string>> queue{{*start, std::string(prefix)}};
    for (; !queue.empty(); queue.pop_front()) {
        auto& [list, begun] = queue.front();
        for (uint32_t rest = list.letters; rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            auto& word = queue.emplace_back(Next(list, letter), begun + _letters[size_t(letter)]).second;
            if (CompletesWord(list, letter) && !take(word)) return;
        }
    }
}

}

/*
 * Turns the bytes of a word list file into the flat array _lists and answers lookups by walking it
 * from _root. The constructor checks the header, and Load checks and copies the edges recursively,
 * because the lookups later follow positions without testing them. Text is read letter by letter
 * through ReadLetter, while VisitWords goes through the words depth first and FindWordsPrefixedBy
 * breadth first. Finished graphs are kept in one map by file name, behind a lock.
 */
#include "rules/words/dawg.h"

#include "base/unicode.h"

namespace Lexaro {

// ---- Loading ----

namespace {

constexpr size_t HeaderSize = 10;
constexpr int LongestWord = 64;

// The lowest byte comes first. The last one is made unsigned before the shift, since as an int it
// could reach the sign bit. The span must hold at least four bytes.
uint32_t ReadNumber(std::span<const uint8_t> bytes) {
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t(bytes[3]) << 24;
}

[[noreturn]] void ThrowInvalid(const char* reason) {
    throw FormatError(Concat("Not a sound word graph: ", reason));
}

}

Dawg::Dawg(std::span<const uint8_t> file, GameLocale locale)
    : _locale(locale), _charsetSize(CharacterMappings::LetterCount(locale) - 1) {
    if (file.size() < HeaderSize || (file[0] | file[1] << 8) != DawgMarker) {
        ThrowInvalid("it does not begin like one");
    }
    if (ReadNumber(file.subspan(2)) != uint32_t(_charsetSize)) {
        ThrowInvalid("it has another language's number of letters");
    }
    uint32_t count = ReadNumber(file.subspan(6));
    // Dividing the size, instead of multiplying the count, cannot overflow. A file of 30 bytes has
    // room for (30 - 10) / 4 = 5 edges.
    if (count == 0 || count > (file.size() - HeaderSize) / 4) ThrowInvalid("it is cut short");

    std::vector<uint32_t> edges(count);
    size_t listCount = 0;
    for (uint32_t i = 0; i < count; ++i) {
        edges[i] = ReadNumber(file.subspan(HeaderSize + 4 * i, 4));
        listCount += edges[i] >> DawgLetterBits(_charsetSize) & 1;
    }
    // Indexed by the first edge of a list. Position 0 means not loaded yet, which is unambiguous
    // because _lists already holds the empty list there.
    std::vector<List> loadedLists(count);
    // Enough for all lists, so that the vector is never copied while it grows.
    _lists.reserve(1 + listCount + 2 * size_t(count));
    _root = Load(edges, 0, loadedLists, 0);
    _lists.shrink_to_fit();

    _letterNumbers.fill(Foreign);
    auto characters = CharacterMappings::CharacterMapChar(locale);
    for (int i = 0; i < _charsetSize; ++i) {
        _letterNumbers[characters[i + 1]] = int16_t(i);
        _characters.push_back(IndexToLetter(i, locale));
    }
}

// Copies the list that begins with the edge `firstEdge`, and all lists that it leads to, to _lists.
Dawg::List Dawg::Load(
    std::span<const uint32_t> edges, uint32_t firstEdge, std::vector<List>& loadedLists, int depth) {
    // The low bits of an edge are its letter. Above them, bit 0 marks the end of the list and bit
    // 2 the end of a word, and from bit 3 on comes the index of the first edge of the next list.
    const int bits = DawgLetterBits(_charsetSize);
    constexpr uint32_t InProgress = ~0u;  // marks a list that is still being copied
    if (firstEdge >= edges.size()) ThrowInvalid("an edge leads out of it");
    // Meeting a list that is still in progress means that the edges form a circle. The limit on
    // the depth also bounds the recursion.
    if (loadedLists[firstEdge].position == InProgress || depth > LongestWord) {
        ThrowInvalid("its words do not end");
    }
    // Several edges may lead to the same list. It is copied once, which keeps shared word endings
    // shared.
    if (loadedLists[firstEdge].position) return loadedLists[firstEdge];
    loadedLists[firstEdge].position = InProgress;

    uint32_t letters = 0, ends = 0;
    uint32_t lastEdge = firstEdge;
    for (;; ++lastEdge) {
        if (lastEdge == edges.size()) ThrowInvalid("a list does not end");
        uint32_t letter = edges[lastEdge] & ((1u << bits) - 1);
        if (letter >= uint32_t(_charsetSize) || letters >> letter & 1) {
            ThrowInvalid("a list has a foreign letter, or one letter twice");
        }
        const bool endsWord = edges[lastEdge] >> bits & 4;
        const bool endsList = edges[lastEdge] >> bits & 1;
        letters |= 1u << letter;
        if (endsWord) ends |= 1u << letter;
        if (endsList) break;
    }

    List list{letters, uint32_t(_lists.size())};
    _lists.push_back(ends);
    // The room for all letters is taken before the recursion, because the lists loaded below are
    // appended behind it. Entries that stay zero refer to the empty list.
    _lists.resize(_lists.size() + 2 * std::popcount(letters));
    for (uint32_t i = firstEdge; i <= lastEdge; ++i) {
        uint32_t letter = edges[i] & ((1u << bits) - 1);
        uint32_t child = edges[i] >> (bits + 3);
        // Index 0 is where the root begins, so as a child it can stand for "no letter follows".
        if (!child) continue;
        List next = Load(edges, child, loadedLists, depth + 1);
        // The slot depends on how many lower letters the list has. With letters 0, 2 and 4, letter
        // 4 has two below it, so its pair begins at position + 1 + 2 * 2. Next() computes the same
        // place.
        size_t at = list.position + 1 + 2 * std::popcount(letters & ((1u << letter) - 1));
        _lists[at] = next.letters;
        _lists[at + 1] = next.position;
    }
    loadedLists[firstEdge] = list;
    return list;
}

namespace {

struct Cache {
    std::mutex lock;
    std::map<Text, Ref<Dawg>> graphs;
};

Cache& LoadedGraphs() {
    static Cache cache;
    return cache;
}

}

// The lock is held while loading, so threads that want the same graph wait instead of loading it
// twice. `load` must therefore not call back into this cache: the mutex is not recursive.
Ref<Dawg> Dawg::GetOrCreateCache(const DawgFile& file, const Loader& load) {
    std::lock_guard guard(LoadedGraphs().lock);
    auto entry = LoadedGraphs().graphs.find(file.FileName());
    if (entry != LoadedGraphs().graphs.end()) return entry->second;
    if (!load) return nullptr;
    // The right side is evaluated before the map is touched, so a loader that throws leaves no
    // null entry behind.
    return LoadedGraphs().graphs[file.FileName()] = Make<Dawg>(load(file), file.Locale);
}

void Dawg::ClearCache() {
    std::lock_guard guard(LoadedGraphs().lock);
    LoadedGraphs().graphs.clear();
}

// ---- Looking up ----

int Dawg::ReadLetter(std::string_view& rest) const {
    // `rest` must not be empty. ASCII characters skip the decoding.
    char32_t character = uint8_t(rest[0]);
    if (character < 0x80) {
        rest.remove_prefix(1);
    } else {
        character = TakeCodePoint(rest);
    }
    return character < _letterNumbers.size() ? _letterNumbers[character] : Foreign;
}

std::optional<Dawg::List> Dawg::FindList(std::string_view prefix) const {
    List list = _root;
    while (!prefix.empty()) {
        int letter = ReadLetter(prefix);
        if (letter < 0 || !list.Has(letter)) return std::nullopt;
        list = Next(list, letter);
    }
    return list;
}

bool Dawg::HasPrefix(std::string_view prefix) const {
    return FindList(prefix).has_value();
}

bool Dawg::HasWord(std::string_view word) const {
    List list = _root;
    while (!word.empty()) {
        int letter = ReadLetter(word);
        if (letter < 0) return false;
        // The last letter is decided by the list that contains it, without a step to the next one.
        // The empty word never gets here and is not a word.
        if (word.empty()) return CompletesWord(list, letter);
        if (!list.Has(letter)) return false;
        list = Next(list, letter);
    }
    return false;
}

std::vector<std::string> Dawg::GetAllOneTileSuffixesFor(std::string_view prefix) const {
    std::vector<std::string> suffixes;
    // For an unknown prefix, the default List points to index 0, whose word ends are 0, so the
    // result is empty.
    uint32_t ends = WordEnds(FindList(prefix).value_or(List()));
    // Each step clears the lowest set bit: 10100 in binary gives letter 2, then letter 4.
    for (; ends; ends &= ends - 1) suffixes.push_back(_characters[std::countr_zero(ends)]);
    return suffixes;
}

void Dawg::GetAllWords(const std::function<bool(const std::string&)>& visit) const {
    std::string word;
    VisitWords(_root, word, visit);
}

// `word` is one buffer for the whole walk, cut back to its old length after each letter. A word
// comes before its continuations. The result false means that `visit` wants no more, and it ends
// all outer calls too.
bool Dawg::VisitWords(
    List list, std::string& word, const std::function<bool(const std::string&)>& visit) const {
    for (uint32_t letters = list.letters; letters; letters &= letters - 1) {
        int letter = std::countr_zero(letters);
        size_t length = word.size();
        word += _characters[letter];
        if (CompletesWord(list, letter) && !visit(word)) return false;
        if (!VisitWords(Next(list, letter), word, visit)) return false;
        word.resize(length);
    }
    return true;
}

// ---- Letters ----

int Dawg::LetterToIndex(std::string_view letter, GameLocale locale) {
    if (letter == " " || letter == "?") return Blank;
    auto ids = CharacterMappings::ToLetterIds(locale, letter);
    return ids && ids->size() == 1 ? ids->front() - 1 : Foreign;
}

std::string Dawg::IndexToLetter(int index, GameLocale locale) {
    if (index == Blank) return "?";
    if (index < 0 || index >= CharacterMappings::LetterCount(locale) - 1) return "!";
    return FromUtf16({&CharacterMappings::CharacterMapChar(locale)[index + 1], 1});
}

std::string Dawg::ToText(std::span<const uint8_t> letters) const {
    std::string text;
    // The numbers index _characters directly, so each must be below CharsetSize(); a blank has no
    // place here.
    for (uint8_t letter : letters) {
        const std::string& character = _characters[letter];
        if (character.size() == 1) {
            text.push_back(character[0]);
        } else {
            text += character;
        }
    }
    return text;
}

void Dawg::FindWordsPrefixedBy(
    std::string_view prefix, const std::function<bool(const std::string&)>& visit) const {
    auto start = prefix.empty() ? std::nullopt : FindList(prefix);
    if (!start) return;
    if (HasWord(prefix) && !visit(std::string(prefix))) return;
    std::deque<std::pair<List, std::string>> queue{{*start, std::string(prefix)}};
    for (; !queue.empty(); queue.pop_front()) {
        // These references survive the emplace_back below, because a deque doesn't move its
        // elements when it grows at the end. With a vector they would dangle.
        auto& [list, begun] = queue.front();
        for (uint32_t rest = list.letters; rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            auto& word = queue.emplace_back(Next(list, letter), begun + _characters[size_t(letter)]).second;
            if (CompletesWord(list, letter) && !visit(word)) return;
        }
    }
}

}

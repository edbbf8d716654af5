/*
 * Checks the word graph from writing to lookup. Most tests write a small list in memory with
 * WriteDawg, load the bytes as a Dawg and compare what its lookups and walks return. One test
 * instead reads the real lists through ReadDawgFile, so it needs those files on disk. The cache
 * behind GetOrCreateCache outlives a single test, so the test that fills it also empties it.
 */
#include "rules/words/dawg.h"

#include <gmock/gmock.h>

#include "rules/words/testing.h"

namespace Lexaro {

using testing::ElementsAre;

// Returns a word as WriteDawg takes it.
static std::string LetterNumbers(std::string_view word) {
    std::string numbers;
    // Works only for "a" to "z": "at" becomes the bytes 0 and 19. The 0 is an ordinary letter here
    // and doesn't end the string.
    for (char c : word) numbers += char(c - 'a');
    return numbers;
}

static std::vector<std::string> AllWords(const Dawg& dawg) {
    std::vector<std::string> words;
    dawg.GetAllWords([&](auto& word) {
        words.push_back(word);
        // True asks for the next word, so the walk covers the whole graph.
        return true;
    });
    return words;
}

TEST(Dawg, AListOfTwoWordsHasTheExpectedBytes) {
    Bytes file = WriteDawg({LetterNumbers("at"), LetterNumbers("a")}, 26);
    // After the marker 42, the 26 letters and the 2 edges come the edges, with 5 bits for the
    // letter. 0x1A0 is letter 0 with the list end (0x20), the word end (0x80) and the next list at
    // index 1 (0x100). 0xB3 is letter 19, "t", with both ends and no next list.
    EXPECT_EQ(file, Bytes({0x2A, 0, 0x1A, 0, 0, 0, 2, 0, 0, 0, 0xA0, 1, 0, 0, 0xB3, 0, 0, 0}));
    EXPECT_THAT(AllWords(Dawg(file, GameLocale::English_US)), ElementsAre("a", "at"));
    EXPECT_THROW(WriteDawg({}, 26), InvalidArgument);
}

TEST(Dawg, FindsWordsPrefixesAndSuffixes) {
    auto words = EnglishWords({"at", "ate", "eat", "eats", "tea", "teas"});
    const Dawg& dawg = *words;
    for (auto word : {"at", "ate", "eats"}) EXPECT_TRUE(dawg.HasWord(word)) << word;
    // "a" and "ea" only begin words, and "atea" runs on past one. Upper case, blanks and
    // characters outside the alphabet must not match either.
    for (auto word : {"", "a", "ea", "atea", "AT", "a?", "at ", "é"}) {
        EXPECT_FALSE(dawg.HasWord(word)) << word;
    }
    // The empty text and a whole word count as prefixes too.
    for (auto prefix : {"", "t", "te", "teas"}) EXPECT_TRUE(dawg.HasPrefix(prefix)) << prefix;
    for (auto prefix : {"s", "teass", "t?"}) EXPECT_FALSE(dawg.HasPrefix(prefix)) << prefix;
    EXPECT_THAT(dawg.GetAllOneTileSuffixesFor("at"), ElementsAre("e"));
    EXPECT_THAT(dawg.GetAllOneTileSuffixesFor("x"), ElementsAre());
}

TEST(Dawg, HoldsExactlyItsWords) {
    // The fixed seed gives the same words on every run. With only five letters, many words share
    // beginnings and endings, so the writer often reuses a list. The set drops duplicates and has
    // the order in which the graph must return the words.
    std::mt19937 random(7);
    std::set<std::string> words;
    while (words.size() < 3000) {
        std::string word;
        for (int length = 1 + random() % 7; length; --length) word += char('a' + random() % 5);
        words.insert(word);
    }
    std::vector<std::string> numbers;
    for (auto& word : words) numbers.push_back(LetterNumbers(word));
    EXPECT_THAT(
        AllWords(Dawg(WriteDawg(numbers, 26), GameLocale::English_US)), testing::ElementsAreArray(words));
}

// With one wrong bit, a file is either refused or yields a graph that can still be walked to its end.
TEST(Dawg, DamagedFilesAreRefusedOrHarmless) {
    const Bytes intact = WriteDawg({LetterNumbers("at"), LetterNumbers("ate"), LetterNumbers("tea")}, 26);
    // The file says 26 letters, which doesn't fit the German alphabet.
    EXPECT_THROW(Dawg(intact, GameLocale::German), FormatError);
    // Every shorter beginning of the file must be refused, from no bytes at all to all but the
    // last.
    for (size_t size = 0; size < intact.size(); ++size) {
        EXPECT_THROW(Dawg(std::span(intact).first(size), GameLocale::English_US), FormatError);
    }

    int refusedCount = 0;
    for (size_t bit = 0; bit < intact.size() * 8; ++bit) {
        Bytes damaged = intact;
        // Bit 10, for example, is bit 2 of byte 1.
        damaged[bit / 8] ^= 1 << bit % 8;
        try {
            // A wrong bit may add or remove words, but the walk must still end. A list that led
            // back to itself would keep it going forever.
            EXPECT_LT(AllWords(Dawg(damaged, GameLocale::English_US)).size(), 20u);
        } catch (const FormatError&) {
            ++refusedCount;
        }
    }
    // The file has 10 bytes of header and 6 edges, so 272 bits are tried.
    EXPECT_GT(refusedCount, 150);
}

TEST(Dawg, LoadsAFileOnce) {
    Dawg::ClearCache();
    const DawgFile common{GameLocale::English_US, DawgType::Common};
    int loads = 0;
    auto load = [&](const DawgFile& file) {
        EXPECT_EQ(file, common);
        ++loads;
        if (loads == 1) throw IoError("no such file");
        return WriteDawg({LetterNumbers("at")}, 26);
    };
    // After a failure, nothing is in the cache.
    EXPECT_THROW(Dawg::GetOrCreateCache(common, load), IoError);
    // Without a load function, a list that isn't in the cache gives an empty result.
    EXPECT_FALSE(Dawg::GetOrCreateCache(common, nullptr));

    Ref<Dawg> first = Dawg::GetOrCreateCache(common, load);
    EXPECT_EQ(Dawg::GetOrCreateCache(common, load), first);

    Dawg::ClearCache();
    EXPECT_NE(Dawg::GetOrCreateCache(common, load), first);
    // The failed load, the first success and the one after ClearCache() count; the repeated
    // request doesn't.
    EXPECT_EQ(loads, 3);
    // Otherwise the one-word list would stay in the cache as the common English list.
    Dawg::ClearCache();
}

TEST(Dawg, ConvertsBetweenLettersAndIndices) {
    EXPECT_EQ(Dawg::LetterToIndex("a", GameLocale::English_US), 0);
    EXPECT_EQ(Dawg::LetterToIndex("?", GameLocale::Italian), Dawg::Blank);
    EXPECT_EQ(Dawg::LetterToIndex("ch", GameLocale::Spanish), 3);
    // Spanish has "ch" as one letter after "c", and "ä" is its single character in words.
    // Converting back gives "ä", not "ch".
    EXPECT_EQ(Dawg::LetterToIndex("ä", GameLocale::Spanish), 3);
    EXPECT_EQ(Dawg::LetterToIndex("7", GameLocale::English_US), Dawg::Foreign);
    EXPECT_EQ(Dawg::IndexToLetter(3, GameLocale::Spanish), "ä");
    EXPECT_EQ(Dawg::IndexToLetter(-1, GameLocale::Spanish), "?");
    // "z" is 25, so 26 is the first index past the alphabet.
    EXPECT_EQ(Dawg::IndexToLetter(26, GameLocale::English_US), "!");
}

TEST(DawgFile, IsNamedAfterLanguageAndType) {
    // Without a type, the value is 0, which is Full and has no suffix.
    EXPECT_EQ((DawgFile{GameLocale::Spanish}.FileName()), "dawg_es-es.bin");
    EXPECT_EQ((DawgFile{GameLocale::English_US, FromSuffix("common")}.FileName()), "dawg_en-us-common.bin");
    EXPECT_THROW(FromSuffix("-common"), InvalidOperation);
}

// Checks the word lists with which the game is played.
TEST(DawgFile, HoldsTheWordsOfItsLanguage) {
    struct Case {
        DawgFile file;
        std::vector<const char*> words;
        // Words that the list must not have, such as names, abbreviations, numerals and foreign spellings.
        std::vector<const char*> wrongWords;
    };
    // The spellings follow the tiles: French has no accents, German has "ss" for "ß", and Spanish
    // has "äico" for "chico".
    const std::vector<Case> cases{
        {{GameLocale::English_US}, {"qi", "color", "quizzes", "mix", "hmm"},
            {"london", "etc", "xvii", "usa", "don't"}},
        {{GameLocale::English_US, DawgType::Common}, {"house", "color"}, {"qi", "quokka"}},
        {{GameLocale::English_US, DawgType::Familiar}, {"house", "pea", "ape"}, {"sop"}},
        {{GameLocale::English_GB}, {"colour", "realise"}, {"london"}},
        {{GameLocale::English_NORVEX}, {"color", "colour"}, {"london"}},
        {{GameLocale::French}, {"ete", "coeur", "mangerions", "dix"}, {"été", "env", "bd"}},
        {{GameLocale::French, DawgType::Common}, {"toi", "nid"}, {"mangerions"}},
        {{GameLocale::German}, {"haus", "häuser", "strasse", "märz", "keller"},
            {"straße", "london", "berlins", "usw"}},
        {{GameLocale::Italian}, {"citta", "mangiammo"}, {"jeans", "dell"}},
        {{GameLocale::Italian_Radarevedo}, {"citta", "vedro"}, {"dell", "vedero"}},
        {{GameLocale::Portuguese}, {"coraçao", "açao"}, {"xviii"}},
        {{GameLocale::Spanish}, {"casas", "comemos", "äico", "caüe", "peöo", "pinguino"},
            {"chico", "madrid"}},
        {{GameLocale::Turkish}, {"ev", "evler", "ağaç", "ışık"}, {"ankara", "istanbul"}},
        {{GameLocale::Italian, DawgType::Familiar}, {"mangiare"}, {"mangiammo"}},
    };
    for (auto& [file, words, wrongWords] : cases) {
        // Adds the file name to failure messages, which otherwise name only the word.
        SCOPED_TRACE(file.FileName().Str());
        Dawg dawg(ReadDawgFile(file), file.Locale);
        for (auto word : words) EXPECT_TRUE(dawg.HasWord(word)) << word;
        for (auto word : wrongWords) EXPECT_FALSE(dawg.HasWord(word)) << word;
    }
    EXPECT_THROW(ReadDawgFile({GameLocale::Unknown}), IoError);
}

TEST(Dawg, ListsWordsByPrefixShortestFirst) {
    auto words = EnglishWords({"a", "ant", "at", "ate", "an", "be"});
    // Words of equal length come in alphabetical order, and the prefix itself is included if it is
    // a word. An empty prefix finds nothing, although HasPrefix accepts it.
    const std::pair<const char*, const char*> cases[] = {
        {"a", "a an at ant ate "},
        {"ate", "ate "},
        {"b", "be "},
        {"ax", ""},
        {"", ""},
        {"A", ""},
    };
    for (auto [prefix, expected] : cases) {
        std::string found;
        words->FindWordsPrefixedBy(prefix, [&](auto& word) {
            found += word + " ";
            return true;
        });
        EXPECT_EQ(found, expected);
    }
}

}

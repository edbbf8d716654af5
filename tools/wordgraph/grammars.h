// The grammars of the languages. They leave out wrong words of the sources, and make forms that these lack.
//
// Each grammar is a file in languages/, named like its language in src/rules/words/words.cmake. If it
// changes, the build makes only the lists of this language again. So no other language may use it.
#pragma once
#include "wordgraph/sources.h"

namespace Lexaro {

using Take = std::function<void(std::u32string_view word)>;
// Gives all words of a language to `take`. The order doesn't matter, and a word may come more than once.
using Grammar = void(Sources sources, const Take& take);

// To add a grammar, declare it here, and add it to the list with the beginning of its locales.
Grammar FrenchWords, GermanWords, ItalianWords, PortugueseWords, SpanishWords, TurkishWords;
inline const std::map<std::string, Grammar*> Grammars = {{"de", GermanWords}, {"es", SpanishWords},
    {"fr", FrenchWords}, {"it", ItalianWords}, {"pt", PortugueseWords}, {"tr", TurkishWords}};

// For other languages, and for lists that are shorter than the full one: all words as they are.
Grammar PlainWords;

// ---- For several grammars ----

// In `words` and `endings`, spaces separate the parts.
std::vector<std::u32string> Parts(std::u32string_view words);
bool IsAnyOf(std::u32string_view word, std::u32string_view words);
bool IsAnyOf(std::string_view word, std::string_view words);
bool EndsWithAny(std::u32string_view word, std::u32string_view endings);
bool EndsWithAny(std::string_view word, std::string_view endings);

}

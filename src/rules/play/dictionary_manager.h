// The words and letter values of a game's language.
#pragma once
#include "rules/board/tile.h"
#include "rules/words/dawg.h"

namespace Lexaro {

class DictionaryManager {
public:
    explicit DictionaryManager(Ref<::Lexaro::Dawg> words) : _words(std::move(words)) {}
    // Uses the word list that the registered IWordDictionaryFactory provides.
    static Ref<DictionaryManager> ForLocale(GameLocale locale, DawgType type = DawgType::Full);

    GameLocale Locale() const { return _words->Locale(); }
    const Ref<::Lexaro::Dawg>& Dawg() const { return _words; }

    // `word` has two letters or more, in lower case. A letter of two characters may also be given as the
    // one character that stands for it: "ch" or "ä".
    bool IsWordValid(std::string_view word) const;
    // The sum of the letters' values. Throws OutOfRange if the language doesn't have one of the letters.
    int ScoreWord(std::string_view word) const;

    // Sets the letter and the score of each tile. The letter follows from the tile's flags. The score is
    // the tile's ScoreOverride if it has one, 0 for a blank, and otherwise the letter's value.
    void SetupTiles(std::span<const Ref<Tile>> tiles) const { SetupTiles(tiles, Locale()); }
    static void SetupTiles(std::span<const Ref<Tile>> tiles, GameLocale locale);

private:
    Ref<::Lexaro::Dawg> _words;
};

}

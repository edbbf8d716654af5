// The words and letter values of a game's language.
#pragma once
#include "rules/board/tile.h"
#include "rules/words/dawg.h"

namespace Lexaro {

class DictionaryManager {
public:
    explicit DictionaryManager(Ref<::Lexaro::Dawg> words) : _words(std::move(words)) {}
    // Has the word list of the registered IWordDictionaryFactory.
    static Ref<DictionaryManager> ForLocale(GameLocale locale, DawgType type = DawgType::Full);

    GameLocale Locale() const { return _words->Locale(); }
    const Ref<::Lexaro::Dawg>& Dawg() const { return _words; }

    // in lower case, of two letters or more; "ch" and "ä" are one letter
    bool IsWordValid(std::string_view word) const;
    // the sum of its letters; throws OutOfRange for a foreign one
    int ScoreWord(std::string_view word) const;

    // Gives tiles the letter of their flags, and its value: 0 for a blank, unless a tile has a value of its own.
    void SetupTiles(std::span<const Ref<Tile>> tiles) const { SetupTiles(tiles, Locale()); }
    static void SetupTiles(std::span<const Ref<Tile>> tiles, GameLocale locale);

private:
    Ref<::Lexaro::Dawg> _words;
};

}

// Calculates which 100 tiles are in the bag of a new language.
//
//   tilebag LOCALE GRAPH > content/rules/bags/LOCALE.txt
//
// GRAPH is the word-graph file of the language. There are more tiles of a letter if many words of up to eight
// letters need it, and if it has a low value. Its share is the geometric mean of both. There is at least one
// tile of each letter, and there are at most 15.
#include <iostream>

#include "base/files.h"
#include "rules/words/dawg.h"

using namespace Lexaro;

static constexpr int Tiles = 100, Blanks = 2, Most = 15;
static constexpr size_t LongestWord = 8;

int main(int count, char** arguments) try {
    if (count != 3) throw InvalidArgument("the arguments must be LOCALE GRAPH");
    const GameLocale locale = ToGameLocale(arguments[1]);
    auto file = ReadFile(arguments[2]);
    if (!file) throw IoError(Concat("Cannot read ", arguments[2]));

    const auto values = CharacterMappings::CharacterScoreMap(locale);
    std::vector<double> needed(values.size());
    Dawg(*file, locale).GetAllWords([&](const std::string& word) {
        auto letters = *CharacterMappings::ToLetterIds(locale, word);
        for (uint8_t letter : letters) needed[letter] += letters.size() <= LongestWord;
        return true;
    });

    std::vector<int> tiles(values.size(), 1);
    tiles[0] = Blanks;
    // How much a letter needs one more tile. The letter with the highest value gets it.
    auto claim = [&](size_t letter) {
        return tiles[letter] < Most ? std::sqrt(needed[letter] / values[letter]) / (tiles[letter] + 0.5) : 0;
    };
    for (int left = Tiles - std::accumulate(tiles.begin(), tiles.end(), 0); left > 0; --left) {
        ++tiles[*std::ranges::max_element(std::views::iota(size_t(1), tiles.size()), {}, claim)];
    }
    for (size_t letter = 0; letter < tiles.size(); ++letter) {
        std::cout << CharacterMappings::CharacterMap(locale)[letter] << '\t' << tiles[letter] << '\n';
    }
} catch (const std::exception& e) {
    std::cerr << "tilebag: " << e.what() << '\n';
    return 1;
}

// Helpers for tests and benchmarks: small word lists, a board, racks, and positions from simulated games.
#pragma once
#include "base/files.h"
#include "base/unicode.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/board_design.h"
#include "rules/board/tile.h"
#include "rules/words/move_generator.h"

namespace Lexaro {

// Makes a word list of English words in lower case.
inline Ref<Dawg> EnglishWords(std::initializer_list<std::string_view> words) {
    std::vector<std::string> numbers;
    for (auto word : words) {
        std::ranges::transform(
            word, std::back_inserter(numbers.emplace_back()), [](char c) { return char(c - 'a'); });
    }
    return Make<Dawg>(WriteDawg(numbers, 26), GameLocale::English_US);
}

// Lays a word of English tiles. Capitals are blanks. Squares that already have a tile keep it.
inline void Lay(
    BoardState& state, const BoardLayout& layout, std::string_view word, int x, int y, bool isVertical) {
    std::vector<Ref<Tile>> tiles;
    for (int i = 0; i < int(word.size()); ++i) {
        const int column = x + (isVertical ? 0 : i);
        const int row = y + (isVertical ? i : 0);
        const int square = row * layout.Width + column;
        if (state.HasTileOnIndex(square)) continue;
        const bool isBlank = word[i] < 'a';
        tiles.push_back(Make<Tile>(
            Tile::GetFlagForLetter(GameLocale::English_US, ToLower(word.substr(i, 1)), isBlank), square));
    }
    state.AddTiles(tiles);
    state.SetTilesContent(GameLocale::English_US);
}

// Makes a rack of English tiles. " " is a blank, "-" an empty slot.
inline std::vector<Ref<Tile>> EnglishRack(std::string_view letters) {
    std::vector<Ref<Tile>> rack;
    for (char letter : letters) {
        if (letter == '-') {
            rack.push_back(nullptr);
        } else {
            rack.push_back(Tile::CreateFromLocaleLetter({GameLocale::English_US, std::string(1, letter)}));
        }
    }
    return rack;
}

// A bag with about 100 letters, most of them cheap ones, and two blanks.
inline RackLetters NewBag(GameLocale locale) {
    auto values = CharacterMappings::CharacterScoreMap(locale);
    RackLetters bag{Dawg::Blank, Dawg::Blank};
    for (size_t id = 1; id < values.size(); ++id) bag.insert(bag.end(), 1 + 6 / values[id], int(id) - 1);
    return bag;
}

// The same bag for English, as boards contain it.
inline Ref<TileBagState> NewEnglishBag() {
    constexpr GameLocale english = GameLocale::English_US;
    auto bag = Make<TileBagState>();
    bag->Locale = "en-us";
    for (int letter : NewBag(english)) {
        bag->ReturnLetter({english, letter == Dawg::Blank ? " " : Dawg::IndexToLetter(letter, english)});
    }
    return bag;
}

// A board, and the rack of the player whose turn it is.
struct GamePosition {
    std::vector<uint8_t> tiles;  // the flag byte of the tile on each square, or 0 if there is none
    RackLetters rack;
};

// Reads the classic board.
inline BoardLayout TestLayout() {
    auto design = ReadFile("content/rules/boards/classic.txt");
    if (!design) throw IoError("Tests run in the folder of the sources");
    return *ReadBoardDesign(AsChars(*design));
}

// Simulates games, and returns the position before each turn. Two players lay one of the five best moves
// until a rack stays empty or neither player can move.
inline std::vector<GamePosition> PlayPositions(
    const Dawg& dawg, const BoardLayout& layout, size_t count, uint32_t seed) {
    std::mt19937 random(seed);
    std::vector<GamePosition> positions;
    while (positions.size() < count) {
        RackLetters bag = NewBag(dawg.Locale());
        for (size_t i = bag.size(); i > 1; --i) std::swap(bag[i - 1], bag[random() % i]);
        std::vector<uint8_t> tiles(layout.Squares.size());
        std::array<RackLetters, 2> racks;
        for (int turn = 0, passes = 0; passes < 2 && positions.size() < count; ++turn) {
            RackLetters& rack = racks[turn % 2];
            while (rack.size() < 7 && !bag.empty()) {
                rack.push_back(bag.back());
                bag.pop_back();
            }
            if (rack.empty()) break;
            positions.push_back({tiles, rack});

            AllValidMovesFilter found(layout);
            GenerateMoves(dawg, layout, tiles, rack, found);
            passes = found.Moves.empty() ? passes + 1 : 0;
            if (passes) continue;
            SortByScore(found.Moves);
            const Move& move = found.Moves[random() % std::min<size_t>(found.Moves.size(), 5)];
            std::string_view word = move.word;
            for (int i = 0; !word.empty(); ++i) {
                char32_t letter = TakeCodePoint(word);
                const int square = move.isVertical ? (move.y + i) * layout.Width + move.x
                                                   : move.y * layout.Width + move.x + i;
                uint8_t& tile = tiles[square];
                if (tile) continue;
                bool isBlank = move.blankBitMap >> i & 1;
                uint8_t id = *CharacterMappings::LetterId(dawg.Locale(), char16_t(letter));
                tile = isBlank ? id | Tile::BLANK_TILE_FLAG : id;
                rack.erase(std::ranges::find(rack, isBlank ? Dawg::Blank : id - 1));
            }
        }
    }
    return positions;
}

}

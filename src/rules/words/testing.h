// For tests and benchmarks: small word lists, a board, tiles on it, and positions as games come by.
#pragma once
#include "base/files.h"
#include "base/unicode.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/board_design.h"
#include "rules/board/tile.h"
#include "rules/words/move_generator.h"

namespace Lexaro {

inline Ref<Dawg> EnglishWords(std::initializer_list<std::string_view> words) {
    std::vector<std::string> numbers;
    for (auto word : words) {
        std::ranges::transform(
            word, std::back_inserter(numbers.emplace_back()), [](char c) { return char(c - 'a'); });
    }
    return Make<Dawg>(WriteDawg(numbers, 26), GameLocale::English_US);
}

// Lays a word of English tiles; capitals are blanks.
inline void Lay(
    BoardState& state, const BoardLayout& layout, std::string_view word, int x, int y, bool isVertical) {
    std::vector<Ref<Tile>> tiles;
    for (int i = 0; i < int(word.size()); ++i) {
        int square = (y + (isVertical ? i : 0)) * layout.Width + x + (isVertical ? 0 : i);
        bool isBlank = word[i] < 'a';
        if (!state.HasTileOnIndex(square)) {
            tiles.push_back(Make<Tile>(
                Tile::GetFlagForLetter(GameLocale::English_US, ToLower(word.substr(i, 1)), isBlank), square));
        }
    }
    state.AddTiles(tiles);
    state.SetTilesContent(GameLocale::English_US);
}

// " " is a blank, "-" an empty slot.
inline std::vector<Ref<Tile>> EnglishRack(std::string_view letters) {
    std::vector<Ref<Tile>> rack;
    for (char letter : letters) {
        rack.push_back(letter == '-'
                ? nullptr
                : Tile::CreateFromLocaleLetter({GameLocale::English_US, std::string(1, letter)}));
    }
    return rack;
}

// About 100 letters, the cheap ones more often, and two blanks.
inline RackLetters NewBag(GameLocale locale) {
    auto values = CharacterMappings::CharacterScoreMap(locale);
    RackLetters bag{Dawg::Blank, Dawg::Blank};
    for (size_t id = 1; id < values.size(); ++id) bag.insert(bag.end(), 1 + 6 / values[id], int(id) - 1);
    return bag;
}

// Two players lay good words until the bag is empty or nobody can move.
struct GamePosition {
    std::vector<uint8_t> tiles;
    RackLetters rack;
};

inline BoardLayout TestLayout() {
    auto design = ReadFile("content/rules/boards/classic.txt");
    if (!design) throw IoError("Tests run in the folder of the sources");
    return *ReadBoardDesign(AsChars(*design));
}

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
            for (; rack.size() < 7 && !bag.empty(); bag.pop_back()) rack.push_back(bag.back());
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
                uint8_t& tile = tiles[move.isVertical ? (move.y + i) * layout.Width + move.x
                                                      : move.y * layout.Width + move.x + i];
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

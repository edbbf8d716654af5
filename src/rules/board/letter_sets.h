// What a new tile bag holds. One is set up for each language, kind and mode of game that matches are made for.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/game_kinds.h"

namespace Lexaro {

struct GameDefinition {
    GameLocale Locale{};
    ::Lexaro::GameType GameType{};
    ::Lexaro::GameMode GameMode{};

    std::string ToString() const;
    friend auto operator<=>(const GameDefinition&, const GameDefinition&) = default;
};

struct TileBagEntity {
    uint8_t letterId = 0;
    uint8_t count = 0;

    friend bool operator==(const TileBagEntity&, const TileBagEntity&) = default;
};
using LetterSet = std::vector<TileBagEntity>;  // in the order of the bag

// lines of "letter<tab>count"; throws FormatError
LetterSet ReadLetterSet(GameLocale locale, std::string_view text);

// Any thread.
class LetterSets {
public:
    // For every game that can be made, from the lines in "en-us.txt" and its like. The first failure reaches the caller.
    static void InitializeAllSets(const std::filesystem::path& folder);
    static void SetupLetterSet(const GameDefinition& definition, LetterSet set);  // the first one stays
    // throws CommonException without one
    static LetterSet GetLetterSet(const GameDefinition& definition);
    static Ref<TileBagState> NewBag(const GameDefinition& definition);
};

}

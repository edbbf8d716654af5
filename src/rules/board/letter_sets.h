// The tiles in a new tile bag. There is a letter set for each language, type and mode in which games are
// played.
#pragma once
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/game_options.h"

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

// Reads lines of "letter<tab>count". Throws FormatError.
LetterSet ReadLetterSet(GameLocale locale, std::string_view text);

// All functions may be called from any thread.
class LetterSets {
public:
    // Sets up the letter sets for all games that can be created. The folder has a file for each language,
    // such as "en-us.txt". Throws if one of them is missing or wrong.
    static void InitializeAllSets(const std::filesystem::path& folder);
    static void SetupLetterSet(const GameDefinition& definition, LetterSet set);  // keeps an existing one
    // These two throw CommonException if there is no letter set for the game.
    static LetterSet GetLetterSet(const GameDefinition& definition);
    static Ref<TileBagState> NewBag(const GameDefinition& definition);
};

}

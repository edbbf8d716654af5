// The levels of adventures, as they are designed in content files, and the games that are played on them.
#pragma once
#include "modes/api/records/tree_climb.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// A level is won when the score is reached and, if the board has a finish line, a tile lies on it.
struct AdventureLevelDesign : Record {
    Text Id;
    int Turns = 0;
    int Score = 0;
    bool Hard = false;
    // The rows of the board. These squares can be used in addition to those of board_design.h:
    //
    //   -  no square
    //   F  the finish line
    //   G  turns a tile into a golden one
    //   B  creates premium squares elsewhere
    //   ?  a premium square that changes after each turn
    std::vector<Text> Board;

    // Throws FormatError. `isMirrored` swaps rows and columns.
    Ref<LexaroTreeClimbAdventureLevelDto> ToLevel(int number, bool isMirrored = false) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The settings that all levels share.
struct AdventureTuning : Record {
    Ref<AdventuresFeatureConfig> Features = Make<AdventuresFeatureConfig>();
    // The kinds of racks that levels ask for. A level whose kind is missing gets the first one. Null: the
    // defaults.
    Ref<AdventuresRackDifficultyConfig> Racks;
    Ref<AdventuresRunDifficultyConfig> Runs;
    int GoldenTileScore = 0;

    // Makes the level harder for each run through the adventure, counted from 0. Positive `steps` make it
    // harder for a strong player, and negative ones make it easier for a weak one.
    void Harden(LexaroTreeClimbAdventureLevelDto& level, int run, int steps) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Creates a game that hasn't started yet.
Ref<GameDetailDto> NewAdventureGame(const Text& id, int userId, GameLocale locale,
    const LexaroTreeClimbAdventureLevelDto& level, const AdventureTuning& tuning);

}

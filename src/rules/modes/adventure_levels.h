// The levels of adventures as people draw them, and the games that are played on them.
#pragma once
#include "modes/api/records/tree_climb.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// A level is won when all its goals are met: so many points, and a tile on a finish line if the board has one.
struct AdventureLevelDesign : Record {
    Text Id;
    int Turns = 0;
    int Score = 0;
    bool Hard = false;
    // A row a line, as in board_design.h, and: - no square, F the finish line, G gilds a tile, B makes premiums, ? a changing premium.
    std::vector<Text> Board;

    // Throws FormatError. `mirrored`: along the diagonal.
    Ref<LexaroTreeClimbAdventureLevelDto> ToLevel(int number, bool mirrored = false) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// What all levels have in common.
struct AdventureTuning : Record {
    Ref<AdventuresFeatureConfig> Features = Make<AdventuresFeatureConfig>();
    // the first for a level whose own is missing; null: the built-in ones
    Ref<AdventuresRackDifficultyConfig> Racks;
    Ref<AdventuresRunDifficultyConfig> Runs;
    int GoldenTileScore = 0;

    // Runs are counted from 0. A player for whom it is too easy gets it some steps harder, and one who keeps losing some easier.
    void Harden(LexaroTreeClimbAdventureLevelDto& level, int run, int steps) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Not begun yet.
Ref<GameDetailDto> NewAdventureGame(const Text& id, int userId, GameLocale locale,
    const LexaroTreeClimbAdventureLevelDto& level, const AdventureTuning& tuning);

}

// Records that the word puzzles share: tiles, words, weights for random draws, and bonuses.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/modes/api/enums/puzzles.h"

namespace Lexaro {

struct ScoreBonuses : Record {
    int BonusPointsDeferredTotal = 0;
    // Points and counts are kept in two maps with the same kind of key. Code that books a bonus
    // has to update both, as nothing here keeps them in step.
    OrderedMap<int, int> WordLengthBonusesPointsTotal;
    OrderedMap<int, int> WordLengthBonusesCounts;
    int UniqueWordBonusesPointsTotal = 0;
    int UniqueWordBonusesCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BonusPointsConfiguration : Record {
    // A table from length to points, whereas UniqueWord is one number for all words.
    OrderedMap<int, int> WordLength;
    int UniqueWord = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LetterWeightData : Record {
    Text Letter;
    // Relative to the other weights in the same draw, so they needn't add up to 100: weights of 9
    // and 3 give chances of 3 in 4 and 1 in 4.
    int Weight = 0;
    int Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PremiumTypeWeightData : Record {
    PremiumTileType PremiumType{};
    int Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PremiumTile : Record {
    Text Letter;
    // Starts at the zero value of the enum, so a tile made without a type still has a defined one.
    PremiumTileType Type{};
    bool IsTemporaryPremiumTile = false;
    int Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSubmissionResult : Record {
    int Score = 0;
    Text Word;
    std::vector<Ref<PremiumTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// The phrases that praise a word, by its score.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

// Both bounds are optional, so a missing one can be told from a bound of 0.
struct ConfigElement : Record {
    std::optional<int> ScoreRangeMin;
    std::optional<int> ScoreRangeMax;
    std::vector<Text> Phrases;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Nothing here sorts the ranges or keeps them from overlapping.
struct WordCelebrationsConfig : Record {
    std::vector<Ref<ConfigElement>> Configuration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

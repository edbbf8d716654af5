#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Lexaro {

struct LexarogramItemDefinition : Record {
    int Column = 0;
    int Row = 0;
    Text Answer;
    Text Messy;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexarogramWordResponse : Record {
    std::vector<Ref<LexarogramItemDefinition>> Down;
    std::vector<Ref<LexarogramItemDefinition>> Across;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexarogramResponse : Record {
    Text Name;
    Ref<LexarogramWordResponse> Words;
    int TimeLeftInSeconds = 0;
    int MinimumSwaps = 0;
    Text Key;
    Text Date;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ConfigElement : Record {
    std::optional<int> ScoreRangeMin;
    std::optional<int> ScoreRangeMax;
    std::vector<Text> Phrases;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordCelebrationsConfig : Record {
    std::vector<Ref<ConfigElement>> Configuration;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

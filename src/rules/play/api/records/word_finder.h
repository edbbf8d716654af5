// The requests and answers of the word finder. The simple request, AnagramFinderRequest, is in game_state.h.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// Starts, Contains and Ends are separate texts beside Input and are empty unless set.
struct AnagramFinderByFiltersRequest : Record {
    GameLocale Locale{};
    Text Input;  // "_" stands for any letter
    Text Starts, Contains, Ends;
    // No value means that no length was given, which is different from a length of 0.
    std::optional<int> Length;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The plain answer: the words stand alone, without points.
struct AnagramFinderResult : Record {
    OrderedMap<int, std::vector<Text>> WordsBySize;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AnagramWord : Record {
    int Score = 0;
    Text Word;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Groups words by an int key just as AnagramFinderResult does, but each entry is an AnagramWord
// that carries its score. The two answers therefore can't be read as each other.
struct AnagramFinderByFiltersResult : Record {
    OrderedMap<int, std::vector<Ref<AnagramWord>>> WordsBySizeWithPoints;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// Daily puzzles, made from the word lists: the letters of one word, and some of the words that they spell.
#pragma once
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// The same for the same number and language. It asks for familiar words, as far as the lists tell which those are.
Ref<DailyPuzzleDto> MakeDailyPuzzle(GameLocale locale, int number);

// What all days have in common.
struct DailyPuzzleSettings : Record {
    Ref<DailyPuzzleDataParcel> Rules;
    std::vector<Ref<VariableIncrementalPrice>> HintPrices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// It has not begun.
Ref<GameDetailDto> NewDailyPuzzleGame(
    const Text& id, int userId, const DailyPuzzleDto& day, const DailyPuzzleSettings& settings);

}

// Makes daily puzzles from the word lists. A puzzle has the letters of one word, and requires some of the
// words that these letters spell.
#pragma once
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Always makes the same puzzle for the same number and language. The puzzle requires only words from the list
// of familiar words.
Ref<DailyPuzzleDto> MakeDailyPuzzle(GameLocale locale, int number);

// The settings that all puzzles share.
struct DailyPuzzleSettings : Record {
    Ref<DailyPuzzleDataParcel> Rules;
    std::vector<Ref<VariableIncrementalPrice>> HintPrices;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Creates a player's game for the puzzle of a day. The game has not begun yet.
Ref<GameDetailDto> NewDailyPuzzleGame(
    const Text& id, int userId, const DailyPuzzleDto& day, const DailyPuzzleSettings& settings);

}

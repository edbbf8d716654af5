// The server's part of coaching. Before each turn of the player, the server works out which moves the coach
// would suggest and how much each group of tiles that may stay on the rack is worth. EducationGameModule
// judges the player's moves by this.
#pragma once
#include "rules/modes/api/records/coaching.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// In the metadata of a game against a coach:
inline constexpr const char* CoachingLevelKey = "education-coaching-level-id";
// The code of the language that the coach speaks, such as "de-de". Older clients don't send it. Then the
// coach speaks the language of the game.
inline constexpr const char* CoachLanguageKey = "education-coach-language";

// A coach's messages in one language, by the keys of moves (see PraiseKey) and of warnings.
struct CoachTexts : Record {
    Text Language;
    OrderedMap<Text, Text> Praise, Missed, MissedBySwap, MissedByPass, Warnings;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds a coach to a game that has not begun: the second player coaches the first. The coach praises a move
// whose equity (its score plus the value of the tiles left) is less than `tolerance` below the best move's.
void AddCoach(GameDetailDto& game, const CoachTexts& texts, int tolerance);

// Fills in the suggested moves when the player's turn begins. The best move comes first. The last one is a
// move of medium strength that the coach would still praise: the quick word boost offers it.
void SuggestMoves(GameDetailDto& game, const CoachTexts& texts);

}

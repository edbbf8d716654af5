/*
 * Numbers the fields of the tile, weight and bonus records that the word puzzles share, so a
 * change of number here reaches the daily puzzle, the reel puzzle and the grid puzzle alike.
 */
#include "rules/modes/api/records/puzzle_tiles.h"

#include "rules/modes/api/enums/puzzles.h"

namespace Lexaro {

RECORD(ScoreBonuses, BonusPointsDeferredTotal = 1, WordLengthBonusesPointsTotal = 2, WordLengthBonusesCounts = 3,
    UniqueWordBonusesPointsTotal = 4, UniqueWordBonusesCount = 5);
RECORD(BonusPointsConfiguration, WordLength = 1, UniqueWord = 2);
RECORD(LetterWeightData, Letter = 1, Weight = 2, Score = 3);
RECORD(PremiumTypeWeightData, PremiumType = 1, Weight = 2);
RECORD(PremiumTile, Letter = 1, Type = 2, IsTemporaryPremiumTile = 3, Score = 4);
RECORD(WordSubmissionResult, Score = 1, Word = 2, Tiles = 3 | SkipAbsent);

}

/*
 * Numbers the fields of the records for the reel puzzle and the grid puzzle. In both, a data
 * parcel carries the rules and generator settings, and a player state parcel carries the tiles,
 * score, words and bonuses. The parcels count from 201, while the records nested in them count
 * from 1. The generator settings of the two puzzles share a name, so the second set is defined in
 * its own namespace at the end.
 */
#include "rules/modes/api/records/word_find_and_tumbler.h"

#include "rules/modes/api/enums/puzzles.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/enums/celebrations.h"
#include "social/api/records/celebrations.h"

namespace Lexaro {

RECORD(RaradidReel, Tiles = 1);
RECORD(RaradidReelCollection, Reels = 1 | SkipAbsent);
RECORD(BoardConfiguration, ReelLength = 1, ReelCount = 2, FirstRackOverride = 3);
// Actions and Players come from the base parcel. The numbers skip 206, and the same setting can
// have another number in VadiRiveDataParcel, so don't copy numbers between the two.
RECORD(RaradidDataParcel, Actions = 201, Players = 202, BoardSettings = 203, GeneratorSettings = 204, BonusesSettings = 205,
    FeedbackPhrases = 207, WordCelebrationsConfig = 208);
RECORD(RaradidPlayerStateDataParcel, Reels = 201, TotalScore = 202, SubmittedWords = 203, Bonuses = 204);
RECORD(VadiRiveTileCollection, Tiles = 1 | SkipAbsent, PremiumTilesCount = 2, VowelTilesCount = 3, ConsonantTilesCount = 4,
    WordPremiumTilesCount = 5);
RECORD(GeneratorConfiguration, LetterWeights = 1 | SkipAbsent, PremiumWeightsSetup = 2 | SkipAbsent, MaxPremiumTilesSetup = 3,
    MinPremiumTilesSetup = 4, PremiumWeightsGameBetweenMinMax = 5 | SkipAbsent, PremiumWeightsGameBelowMinimum = 6 | SkipAbsent,
    PremiumWeightsGameAfterMaximum = 7 | SkipAbsent, MaxPremiumTilesGame = 8, MinPremiumTilesGame = 9, MinVowelsRatioPercent = 10,
    MaxVowelsRatioPercent = 11, MaxWordPremiumTiles = 12, DefaultSameLetterLimit = 13);
RECORD(VadiRiveDataParcel, Actions = 201, Players = 202, GeneratorSettings = 204, BoardLayout = 206, FeedbackPhrases = 207,
    BonusesSettings = 208, WordCelebrationsConfig = 209);
RECORD(VadiRivePlayerStateDataParcel, TileCollection = 201, TotalScore = 202, SubmittedWords = 203, Bonuses = 204);

}

namespace Lexaro::Veruvov {

// Must stay inside Veruvov: in the outer namespace the name would mean the generator settings of
// the grid puzzle, which have other fields.
RECORD(GeneratorConfiguration, LetterWeights = 1 | SkipAbsent, PremiumWeights = 2 | SkipAbsent, PremiumOccurrence = 3,
    MaxPremiumTiles = 4, MinVowelsRatioPercent = 5, MaxVowelsRatioPercent = 6, MaxWordPremiumTiles = 7,
    DefaultSameLetterLimit = 8);

}

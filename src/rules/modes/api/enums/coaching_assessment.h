// Enumerations for how a coach judges moves.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Value 0 is what a field declared with {} starts with, so a new EducationAggregatedStat reports
// no progress.
enum class EducationAggregatedStatProgress : int32_t { None = 0, Improves = 1, Worsens = 2 };
ENUM_NAMES(EducationAggregatedStatProgress, None, Improves, Worsens)

enum class EducationDataStatus : int32_t { Ready = 0, WaitingForOpponent = 1 };
ENUM_NAMES(EducationDataStatus, Ready, WaitingForOpponent)

enum class EducationLeaveAssessmentWarnings : int32_t {
    // Single bits that can be combined: TooManySameTile and NoVowels together are 3. A new warning
    // needs the next free bit, 16, and raises All to 31.
    None = 0,
    TooManySameTile = 1,
    NoVowels = 2,
    NoConsonants = 4,
    TileWithoutComplementary = 8,
    All = 15,
};
ENUM_NAMES(EducationLeaveAssessmentWarnings, None, TooManySameTile, NoVowels, NoConsonants,
    TileWithoutComplementary, All)

enum class EducationMoveFeatures : int32_t {
    // Also bits: a bingo that is a parallel play has 2 + 4 = 6.
    None = 0,
    CommonWord = 1,
    Bingo = 2,
    Parallel = 4,
    Hook = 8,
    Premium = 16,
    All = 31,
};
ENUM_NAMES(EducationMoveFeatures, None, CommonWord, Bingo, Parallel, Hook, Premium, All)

enum class EducationPostAssessmentWarnings : int32_t {
    None = 0,
    RackLeave = 1,
    BoardPlacement = 2,
    SuggestedMoveAsWarning = 4,
    // The sum of the bits above, 1 + 2 + 4, which must grow with each new one.
    All = 7,
};
ENUM_NAMES(EducationPostAssessmentWarnings, None, RackLeave, BoardPlacement, SuggestedMoveAsWarning, All)

enum class EducationTileHighlightType : int32_t { None = 0, Dangerous = 1, Suggested = 2 };
ENUM_NAMES(EducationTileHighlightType, None, Dangerous, Suggested)

enum class AssessMoveKind : int32_t { Play = 0, Pass = 1, Swap = 2 };
// Play is 0, so an EducationMoveDto whose kind was not set counts as a play.
ENUM_NAMES(AssessMoveKind, Play, Pass, Swap)

}

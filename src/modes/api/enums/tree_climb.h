// Enumerations for gauntlets and adventures, which records call TreeClimb.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class LossConsequenceType : int32_t { Unknown = 0, ResetProgress = 1, Cooldown = 2 };
ENUM_NAMES(LossConsequenceType, Unknown, ResetProgress, Cooldown)

}

namespace Lexaro {

// Zero is not a member, so a value-initialized difficulty has no name here. Use Unknown, which is
// -1, to say that there is none.
enum class GauntletDifficulty : int32_t {
    Unknown = -1,
    Easy = 100,
    Medium = 200,
    Hard = 300,
    VeryHard = 400,
    Extreme = 500,
};
ENUM_NAMES(GauntletDifficulty, Unknown, Easy, Medium, Hard, VeryHard, Extreme)

enum class GauntletPlayerSegment : int32_t {
    Easy = 100,
    Medium = 200,
    Hard = 300,
    Master = 400,
    GrandMaster = 500,
};
// The numbers are the same as those of GauntletDifficulty, but 400 and 500 have other names, and
// there is no member for an unknown segment.
ENUM_NAMES(GauntletPlayerSegment, Easy, Medium, Hard, Master, GrandMaster)

enum class AdventuresDifficulty : int32_t { NORMAL = 0, HARD = 1 };
ENUM_NAMES(AdventuresDifficulty, NORMAL, HARD)

}

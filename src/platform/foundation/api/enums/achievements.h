// Enumerations for achievements.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Increment is zero, so a value-initialised mode adds to the progress instead of setting it.
enum class AchievementIncrementMode : int32_t { Increment = 0, Set = 1 };
ENUM_NAMES(AchievementIncrementMode, Increment, Set)

enum class AchievementScope : int32_t {
    // Numbering starts at 1. A value-initialised scope is 0 and matches none of these names, so a
    // record has to be given its scope explicitly.
    Default = 1,
    Daily = 2,
    Seasonal = 3,
    Event = 4,
    External = 5,
};
ENUM_NAMES(AchievementScope, Default, Daily, Seasonal, Event, External)

enum class AchievementStatus : int32_t {
    Incomplete = 0,
    ReadyForCompletion = 1,
    Complete = 2,
    Unavailable = 3,
    // Set apart from the states 0 to 3, so code that handles just those four does not cover it.
    ClientMarkedReadyForCompletion = 15,
};
ENUM_NAMES(
    AchievementStatus, Incomplete, ReadyForCompletion, Complete, Unavailable, ClientMarkedReadyForCompletion)

enum class AchievementTrackingMethod : int32_t {
    // None is 1 here, not 0; a test against zero does not detect it.
    None = 1,
    ClientTracksPerGame = 2,
    ClientTracksCrossGame = 3,
    ServerTracks = 4,
    ServerDetectsAndTracks = 5,
};
ENUM_NAMES(AchievementTrackingMethod, None, ClientTracksPerGame, ClientTracksCrossGame, ServerTracks,
    ServerDetectsAndTracks)

enum class AchievementType : int32_t {
    Goal = 1,
    MetaAchievement = 2,
    CorvaneAchievement = 3,
    Level = 4,
    Tutorial = 5,
};
ENUM_NAMES(AchievementType, Goal, MetaAchievement, CorvaneAchievement, Level, Tutorial)

}

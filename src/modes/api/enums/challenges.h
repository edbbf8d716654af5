// Enumerations for challenges, which include quests, daily chests and weekly exercises.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class ChallengeDisplayStyle : int32_t {
    UNKNOWN = 0,
    LIST = 1,
    MILESTONES = 2,
    PROGRESS = 3,
    NUMERICAL = 4,
};
ENUM_NAMES(ChallengeDisplayStyle, UNKNOWN, LIST, MILESTONES, PROGRESS, NUMERICAL)

enum class ChallengeType : int32_t {
    UNKNOWN = 0,
    EXERCISE = 1,          // a quest
    POINTS_IN_PERIOD = 2,  // a daily chest
    SUBTASK = 4,           // a task of a quest
    SOCIAL_INVITE = 5,
    WEEKLY_EXERCISE = 6,
};
ENUM_NAMES(ChallengeType, UNKNOWN, EXERCISE, POINTS_IN_PERIOD, SUBTASK, SOCIAL_INVITE, WEEKLY_EXERCISE)

}

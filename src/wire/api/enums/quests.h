/*
 * Numbers the quest states explicitly, so reordering the lines leaves each state's value
 * unchanged.
 */
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class QuestState : int32_t {
    Inactive = 0,
    Active = 1,
    ReadyToClaim = 2,
    Complete = 3,
    MilestoneReadyToClaim = 4,
};
ENUM_NAMES(QuestState, Inactive, Active, ReadyToClaim, Complete, MilestoneReadyToClaim)

}

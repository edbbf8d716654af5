// Enumerations for tournaments.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class TournamentStatus : int32_t {
    Unknown = 0,
    Pending = 1,
    Active = 2,
    // Deactivated comes before Ended, so a test for values above Active catches deactivated, ended
    // and archived tournaments alike.
    Deactivated = 3,
    Ended = 4,
    Archived = 5,
};
ENUM_NAMES(TournamentStatus, Unknown, Pending, Active, Deactivated, Ended, Archived)

enum class TournamentType : int32_t {
    // Zero is what a value-initialised type holds, which keeps it distinct from Daily.
    Unknown = 0,
    Daily = 1,
    Weekly = 2,
    Monthly = 3,
    Leveled = 4,
    Premium = 5,
};
ENUM_NAMES(TournamentType, Unknown, Daily, Weekly, Monthly, Leveled, Premium)

}

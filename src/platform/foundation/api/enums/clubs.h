#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class ClubMembershipRoles : int32_t { Member = 0, CoLeader = 1, Leader = 2, Assistant = 3 };
ENUM_NAMES(ClubMembershipRoles, Member, CoLeader, Leader, Assistant)

enum class ClubMembershipUpdates : int32_t {
    None = 0,
    Promote = 1,
    Demote = 2,
    Remove = 3,
    Join = 4,
    Leave = 5,
};
ENUM_NAMES(ClubMembershipUpdates, None, Promote, Demote, Remove, Join, Leave)

enum class ClubPerkFlags : int32_t { None = 0, Persistent = 1, Commodity = 2 };
ENUM_NAMES(ClubPerkFlags, None, Persistent, Commodity)

enum class ClubRequestStatuses : int32_t { PendingApproval = 0, Approved = 1, Denied = 2 };
ENUM_NAMES(ClubRequestStatuses, PendingApproval, Approved, Denied)

enum class ClubTypes : int32_t { Public = 0, Private = 1 };
ENUM_NAMES(ClubTypes, Public, Private)

enum class GameRoomMembershipRoles : int32_t { Member = 0, Admin = 1, Leader = 2 };
ENUM_NAMES(GameRoomMembershipRoles, Member, Admin, Leader)

}

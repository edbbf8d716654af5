// The roles of a game room's members.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class GameRoomMembershipRoles : int32_t { Member = 0, Admin = 1, Leader = 2 };
ENUM_NAMES(GameRoomMembershipRoles, Member, Admin, Leader)

}

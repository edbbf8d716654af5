// Enumerations for game rooms.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// The values start at 1, so a zeroed variable matches none of the reasons.
enum class GameRoomReasonToJoin : int32_t {
    BuddiesRoom = 1,
    TournamentsRoom = 2,
    ChattyRoom = 3,
    TimeZoneRoom = 4,
    TopMembersRoom = 5,
    AdminOverrideRoom = 6,
};
// Repeats the enumerators by hand, so a new one has to be added in both places. The same holds for
// the lists below.
ENUM_NAMES(GameRoomReasonToJoin, BuddiesRoom, TournamentsRoom, ChattyRoom, TimeZoneRoom, TopMembersRoom,
    AdminOverrideRoom)

enum class GameRoomRegistrationContext : int32_t { UNKNOWN = 0, FEATURED = 1, SEARCH = 2, INVITE = 3 };
ENUM_NAMES(GameRoomRegistrationContext, UNKNOWN, FEATURED, SEARCH, INVITE)

enum class RoomFriendSource : int32_t { UNKNOWN = 0, FRIENDS = 1, RECENT_OPPONENTS = 2 };
ENUM_NAMES(RoomFriendSource, UNKNOWN, FRIENDS, RECENT_OPPONENTS)

}

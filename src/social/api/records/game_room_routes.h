// The requests about game rooms.
#pragma once
#include "modes/api/records/arena.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/users.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/players.h"

namespace Lexaro::Api {

// The second "game_room" is a fixed part of the path and stands where GetRoom has its slot, so it
// cannot serve as the id of a room.
inline constexpr Endpoint<void, GameRoomsResponse> ListRooms{Get, "game_room/game_room"};
inline constexpr Endpoint<void, GameRoomResponse> GetRoom{Get, "game_room/{}"};
// Returns just a number, which is enough for a badge and avoids loading the members.
inline constexpr Endpoint<void, GameRoomOnlineMembersCountResponse> CountOnlineMembers{
    Get, "game_room/{}/online"};
// Returns ids and a count for a quick view; ListMembers returns the full record of each member.
inline constexpr Endpoint<void, GameRoomMembersSummaryResponse> GetMembersSummary{
    Get, "game_room/{}/member_summary"};
inline constexpr Endpoint<void, GameRoomMembersResponse> ListMembers{Get, "game_room/{}/member"};
// Answers with the room, so the caller can update its copy without a further GetRoom. LeaveRoom
// and EditRoom do the same.
inline constexpr Endpoint<GameRoomJoinRequest, GameRoomResponse> JoinRoom{Put, "game_room/{}/join"};
inline constexpr Endpoint<> DeclineRoom{Post, "game_room/{}/decline"};
inline constexpr Endpoint<void, GameRoomResponse> LeaveRoom{Post, "game_room/{}/leave"};
// Has two slots, and they must be filled in the order of the path, the room first.
inline constexpr Endpoint<> InviteToRoom{Post, "game_room/{}/invite/{}"};
// The room is in the path and the member in the body. PromoteMember and DemoteMember take the same
// record, so the path alone decides what happens.
inline constexpr Endpoint<GameRoomMemberRequest, GameRoomResponse> KickMember{Post, "game_room/{}/kick"};
inline constexpr Endpoint<GameRoomMemberRequest, GameRoomResponse> PromoteMember{
    Post, "game_room/{}/promote"};
inline constexpr Endpoint<GameRoomMemberRequest, GameRoomResponse> DemoteMember{Post, "game_room/{}/demote"};
inline constexpr Endpoint<GameRoomEditRequest, GameRoomResponse> EditRoom{Put, "game_room/{}/edit"};
// Sends an ImageUpload and returns an ImageUploadResponse instead of the room, so a stored
// GameRoomDto is not refreshed by this answer.
inline constexpr Endpoint<ImageUpload, ImageUploadResponse> ChangeRoomPicture{Put, "game_room/{}/picture"};
inline constexpr Endpoint<void, SocialLeaderboardResponse> GetRoomStandings{
    Get, "socialleaderboard/game_room/{}/current"};
// Same slot and answer type as GetRoomStandings; the last word of the path selects the earlier
// period.
inline constexpr Endpoint<void, SocialLeaderboardResponse> GetLastRoomStandings{
    Get, "socialleaderboard/game_room/{}/previous"};

}

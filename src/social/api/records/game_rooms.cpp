/*
 * Numbers the fields of the requests, answers and events about game rooms. The header only
 * declares the tournament and vanity records that some fields refer to, so further headers are
 * included here. None of these records derives from Response, and their numbers start at 1.
 */
#include "social/api/records/game_rooms.h"

#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/api/enums/clubs.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

RECORD(GameRoomInvitationReceivedDomainEvent, GameRoomId = 1);
RECORD(GameRoomTournamentDomainEvent, GameRoomId = 1, Tournament = 2);
RECORD(GameRoomTournamentsCountDomainEvent, GameRoomId = 1, OpenStandardTournamentsCount = 2, OpenSpecialTournamentIds = 3);
RECORD(GameRoomUserBanDomainEvent, GameRoomId = 1, UserId = 2);
// The numbers follow the order of the members and run from 1 to 19 without a gap, so the next free
// one is 20.
RECORD(GameRoomDto, Id = 1, Name = 2, Description = 3, TimeZoneDiffInMins = 4, Image = 5, CreatedOn = 6, Locale = 7,
    MembersCount = 8, OpenStandardTournamentsCount = 9, LeaderId = 10, MatchOfTheDayExpirationTime = 11, ReasonToJoin = 12,
    BuddiesCount = 13, AdminIds = 14, OpenSpecialTournamentIds = 15, OpenSpecialTournamentsCount = 16, BuddiesIds = 17,
    HasTrustedLeader = 18, Recommended = 19);
RECORD(GameRoomEditRequest, Name = 1, Description = 2);
RECORD(GameRoomJoinRequest, Context = 1, InvitationId = 2);
// Uses 1 to 13. The friend flags are numbered apart from one another, 5 and 10 to 12, so keep each
// number with its name when grouping them.
RECORD(GameRoomMemberDto, UserId = 1, Role = 2, AvgWordScore = 3, IsOnline = 4, IsFriend = 5, DisplayName = 6, PictureUrl = 7,
    VanityItems = 8, LastSeen = 9, IsFavorite = 10, IsFbFriend = 11, IsAddressBookFriend = 12, PlayerAttributes = 13);
RECORD(GameRoomMemberRequest, UserId = 1);
RECORD(GameRoomMembersResponse, Members = 1);
// FriendsSource is an enum and UserIds a plain list of numbers, so no member records are sent
// here.
RECORD(GameRoomMembersSummaryResponse, GameRoomId = 1, UserIds = 2, FriendsSource = 3, OnlineMembersCount = 4);
RECORD(GameRoomOnlineMembersCountResponse, Count = 1);
RECORD(GameRoomResponse, GameRoom = 1, IsMember = 2);
RECORD(GameRoomsResponse, GameRooms = 1, From = 2, Count = 3);

}

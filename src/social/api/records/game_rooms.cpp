#include "social/api/records/game_rooms.h"

#include "modes/api/records/room_tournaments.h"
#include "platform/foundation/api/enums/clubs.h"
#include "platform/foundation/api/records/users.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

const RecordType GameRoomInvitationReceivedDomainEvent::record = RecordType::Of<GameRoomInvitationReceivedDomainEvent>("GameRoomInvitationReceivedDomainEvent", nullptr, {
    {1, "GameRoomId", &GameRoomInvitationReceivedDomainEvent::GameRoomId},
});

const RecordType GameRoomTournamentDomainEvent::record = RecordType::Of<GameRoomTournamentDomainEvent>("GameRoomTournamentDomainEvent", nullptr, {
    {1, "GameRoomId", &GameRoomTournamentDomainEvent::GameRoomId},
    {2, "Tournament", &GameRoomTournamentDomainEvent::Tournament},
});

const RecordType GameRoomTournamentsCountDomainEvent::record = RecordType::Of<GameRoomTournamentsCountDomainEvent>("GameRoomTournamentsCountDomainEvent", nullptr, {
    {1, "GameRoomId", &GameRoomTournamentsCountDomainEvent::GameRoomId},
    {2, "OpenStandardTournamentsCount", &GameRoomTournamentsCountDomainEvent::OpenStandardTournamentsCount},
    {3, "OpenSpecialTournamentIds", &GameRoomTournamentsCountDomainEvent::OpenSpecialTournamentIds},
});

const RecordType GameRoomUserBanDomainEvent::record = RecordType::Of<GameRoomUserBanDomainEvent>("GameRoomUserBanDomainEvent", nullptr, {
    {1, "GameRoomId", &GameRoomUserBanDomainEvent::GameRoomId},
    {2, "UserId", &GameRoomUserBanDomainEvent::UserId},
});

const RecordType GameRoomDto::record = RecordType::Of<GameRoomDto>("GameRoomDto", nullptr, {
    {1, "Id", &GameRoomDto::Id},
    {2, "Name", &GameRoomDto::Name},
    {3, "Description", &GameRoomDto::Description},
    {4, "TimeZoneDiffInMins", &GameRoomDto::TimeZoneDiffInMins},
    {5, "Image", &GameRoomDto::Image},
    {6, "CreatedOn", &GameRoomDto::CreatedOn},
    {7, "Locale", &GameRoomDto::Locale},
    {8, "MembersCount", &GameRoomDto::MembersCount},
    {9, "OpenStandardTournamentsCount", &GameRoomDto::OpenStandardTournamentsCount},
    {10, "LeaderId", &GameRoomDto::LeaderId},
    {11, "MatchOfTheDayExpirationTime", &GameRoomDto::MatchOfTheDayExpirationTime},
    {12, "ReasonToJoin", &GameRoomDto::ReasonToJoin},
    {13, "BuddiesCount", &GameRoomDto::BuddiesCount},
    {14, "AdminIds", &GameRoomDto::AdminIds},
    {15, "OpenSpecialTournamentIds", &GameRoomDto::OpenSpecialTournamentIds},
    {16, "OpenSpecialTournamentsCount", &GameRoomDto::OpenSpecialTournamentsCount},
    {17, "BuddiesIds", &GameRoomDto::BuddiesIds},
    {18, "HasTrustedLeader", &GameRoomDto::HasTrustedLeader},
    {19, "Recommended", &GameRoomDto::Recommended},
});

const RecordType GameRoomEditRequest::record = RecordType::Of<GameRoomEditRequest>("GameRoomEditRequest", nullptr, {
    {1, "Name", &GameRoomEditRequest::Name},
    {2, "Description", &GameRoomEditRequest::Description},
});

const RecordType GameRoomJoinRequest::record = RecordType::Of<GameRoomJoinRequest>("GameRoomJoinRequest", nullptr, {
    {1, "Context", &GameRoomJoinRequest::Context},
    {2, "InvitationId", &GameRoomJoinRequest::InvitationId},
});

const RecordType GameRoomMemberDto::record = RecordType::Of<GameRoomMemberDto>("GameRoomMemberDto", nullptr, {
    {1, "UserId", &GameRoomMemberDto::UserId},
    {2, "Role", &GameRoomMemberDto::Role},
    {3, "AvgWordScore", &GameRoomMemberDto::AvgWordScore},
    {4, "IsOnline", &GameRoomMemberDto::IsOnline},
    {5, "IsFriend", &GameRoomMemberDto::IsFriend},
    {6, "DisplayName", &GameRoomMemberDto::DisplayName},
    {7, "PictureUrl", &GameRoomMemberDto::PictureUrl},
    {8, "VanityItems", &GameRoomMemberDto::VanityItems},
    {9, "LastSeen", &GameRoomMemberDto::LastSeen},
    {10, "IsFavorite", &GameRoomMemberDto::IsFavorite},
    {11, "IsFbFriend", &GameRoomMemberDto::IsFbFriend},
    {12, "IsAddressBookFriend", &GameRoomMemberDto::IsAddressBookFriend},
    {13, "PlayerAttributes", &GameRoomMemberDto::PlayerAttributes},
});

const RecordType GameRoomMemberRequest::record = RecordType::Of<GameRoomMemberRequest>("GameRoomMemberRequest", nullptr, {
    {1, "UserId", &GameRoomMemberRequest::UserId},
});

const RecordType GameRoomMembersResponse::record = RecordType::Of<GameRoomMembersResponse>("GameRoomMembersResponse", nullptr, {
    {1, "Members", &GameRoomMembersResponse::Members},
});

const RecordType GameRoomMembersSummaryResponse::record = RecordType::Of<GameRoomMembersSummaryResponse>("GameRoomMembersSummaryResponse", nullptr, {
    {1, "GameRoomId", &GameRoomMembersSummaryResponse::GameRoomId},
    {2, "UserIds", &GameRoomMembersSummaryResponse::UserIds},
    {3, "FriendsSource", &GameRoomMembersSummaryResponse::FriendsSource},
    {4, "OnlineMembersCount", &GameRoomMembersSummaryResponse::OnlineMembersCount},
});

const RecordType GameRoomOnlineMembersCountResponse::record = RecordType::Of<GameRoomOnlineMembersCountResponse>("GameRoomOnlineMembersCountResponse", nullptr, {
    {1, "Count", &GameRoomOnlineMembersCountResponse::Count},
});

const RecordType GameRoomResponse::record = RecordType::Of<GameRoomResponse>("GameRoomResponse", nullptr, {
    {1, "GameRoom", &GameRoomResponse::GameRoom},
    {2, "IsMember", &GameRoomResponse::IsMember},
});

const RecordType GameRoomsResponse::record = RecordType::Of<GameRoomsResponse>("GameRoomsResponse", nullptr, {
    {1, "GameRooms", &GameRoomsResponse::GameRooms},
    {2, "From", &GameRoomsResponse::From},
    {3, "Count", &GameRoomsResponse::Count},
});

}

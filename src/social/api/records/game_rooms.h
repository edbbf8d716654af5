// Requests, answers and events about game rooms.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/clubs.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/game_rooms.h"

namespace Kindrel {

// Declared only, because the member record merely holds a Ref to it.
struct EquippedVanityItems;

}

namespace Lexaro {

struct LexaroTournamentDto;

// Carries nothing but the id. To show the name or picture of the room, the receiver has to load it
// first, for example with GetRoom.
struct GameRoomInvitationReceivedDomainEvent : Record {
    Text GameRoomId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Brings the tournament along, so the receiver need not ask for it after the event.
struct GameRoomTournamentDomainEvent : Record {
    Text GameRoomId;
    Ref<LexaroTournamentDto> Tournament;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Its two values have the same names as fields of GameRoomDto, so a client can copy them into a
// stored room. The special tournaments come as ids, the standard ones as a bare number.
struct GameRoomTournamentsCountDomainEvent : Record {
    Text GameRoomId;
    int OpenStandardTournamentsCount = 0;
    std::vector<Text> OpenSpecialTournamentIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Compare UserId with the own player first: the event can concern somebody else in the room.
struct GameRoomUserBanDomainEvent : Record {
    Text GameRoomId;
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomDto : Record {
    Text Id;
    Text Name;
    Text Description;
    // In minutes, as some time zones differ by parts of an hour: 330 is 5 hours and 30 minutes.
    int TimeZoneDiffInMins = 0;
    Text Image;
    DateTime CreatedOn;
    GameLocale Locale{};
    int MembersCount = 0;
    int OpenStandardTournamentsCount = 0;
    // Can be empty, so test it before comparing it with a player. AdminIds is a separate list, and
    // nothing here puts the leader into it.
    std::optional<int> LeaderId;
    std::optional<DateTime> MatchOfTheDayExpirationTime;
    std::optional<GameRoomReasonToJoin> ReasonToJoin;
    // Empty means unknown or not sent, which is not the same as 0. BuddiesIds is a field of its
    // own and need not be filled when this is.
    std::optional<int> BuddiesCount;
    std::vector<int> AdminIds;
    std::vector<Text> OpenSpecialTournamentIds;
    // Stored beside OpenSpecialTournamentIds and not derived from it, so code that changes the
    // list has to update this number too.
    int OpenSpecialTournamentsCount = 0;
    std::vector<int> BuddiesIds;
    bool HasTrustedLeader = false;
    bool Recommended = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Neither field is a std::optional, so the record has no separate way to say that one of them
// stays as it is.
struct GameRoomEditRequest : Record {
    Text Name;
    Text Description;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Used with the room in the path; this record adds how the player came to join, and the invitation
// if there was one.
struct GameRoomJoinRequest : Record {
    GameRoomRegistrationContext Context{};
    Text InvitationId;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomMemberDto : Record {
    int UserId = 0;
    GameRoomMembershipRoles Role{};
    // Empty if there is no average, so do not treat it as a score of 0.
    std::optional<int> AvgWordScore;
    bool IsOnline = false;
    bool IsFriend = false;
    Text DisplayName;
    Text PictureUrl;
    Ref<EquippedVanityItems> VanityItems;
    // Independent of IsOnline, and empty if no time is known.
    std::optional<DateTime> LastSeen;
    // This flag and the friend flags are independent of one another, so several can be set for the
    // same member.
    bool IsFavorite = false;
    bool IsFbFriend = false;
    bool IsAddressBookFriend = false;
    // Free pairs of texts, so a reader must expect a key to be absent.
    OrderedMap<Text, Text> PlayerAttributes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Serves for kicking, promoting and demoting alike. It does not say which is meant; the route
// does.
struct GameRoomMemberRequest : Record {
    int UserId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomMembersResponse : Record {
    std::vector<Ref<GameRoomMemberDto>> Members;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomMembersSummaryResponse : Record {
    Text GameRoomId;
    std::vector<int> UserIds;
    RoomFriendSource FriendsSource{};
    // A number of its own that does not say which of the UserIds are online.
    int OnlineMembersCount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomOnlineMembersCountResponse : Record {
    int Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomResponse : Record {
    Ref<GameRoomDto> GameRoom;
    // Kept beside the room and not in it, so it is lost if a caller stores just GameRoom.
    bool IsMember = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameRoomsResponse : Record {
    std::vector<Ref<GameRoomDto>> GameRooms;
    int From = 0;
    // Separate from the size of GameRooms; use the size of the list when walking it.
    int Count = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

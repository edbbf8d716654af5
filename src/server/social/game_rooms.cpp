/*
 * Serves the game rooms: lists them, lets players join, leave, invite, edit and rank, and ties
 * games to the room they are played in. A room starts as a listing in game_rooms.json, and the
 * database rows for roles, edits and pictures are laid over it each time it is read, so a Room is
 * a snapshot that later writes don't change. HandleInRoom finds the room and checks the caller's
 * role before a handler runs, and handlers that change the room answer through RespondWithRoom,
 * which reads it again. PrepareRoomGame marks a new game with its room's rules, RecordRoomGame
 * turns the marks into prizes and weekly scores, and RankMembers shows those scores.
 */
#include "server/social/game_rooms.h"

#include "base/encoding.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/game_day.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/board/character_mappings.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/stats_events.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/appearance.h"
#include "server/players/players.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"
#include "server/social/chat.h"
#include "server/social/contacts.h"
#include "server/social/inbox.h"
#include "server/social/tournaments.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "social/api/records/profile_stats.h"
#include "social/api/records/settings.h"

namespace Lexaro::Server {

namespace {

namespace RoomErrors = LexaroErrors::GameRooms;
using enum GameRoomMembershipRoles;
using Entry = LexaroRewardInboxEntryModel;

// It is stored in the role column of room_members, so a ban takes the place of the role that the
// member had. The constructor of Room sorts such rows into `banned`, and they never count as
// members.
constexpr int BannedRole = -1;  // in place of a role
// The two lengths are counted in UTF-16 units, as IsPresentable does. PageSize holds for the list
// of rooms and the list of members.
constexpr size_t PageSize = 20, MaxRoomNameLength = 25, MaxRoomDescriptionLength = 90;
constexpr const char* MatchOfTheDayKey = "GameRoomMatchOfTheDay";

// A room in game_rooms.json.
struct RoomListing : Record {
    Text Id, Name, Description, Picture;
    GameLocale Locale{};
    std::vector<int> Members;  // only computer players
    int Leader = 0;            // 0: the first person who joins becomes the leader
    // An id takes effect only if it is in Members too, and an id that is also the Leader stays the
    // leader.
    std::vector<int> Admins;
    // The leader can't change the name and description, and has to write to support instead.
    bool AsksSupport = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(RoomListing, Id = 1, Name = 2, Description = 3, Picture = 4, Locale = 5, Members = 6, Leader = 7,
    Admins = 8, AsksSupport = 9);

struct RoomRules : Record {
    // People can join until this number is reached, but computer players can be invited only while
    // the room is less than half full.
    int MostMembers = 0;
    // Handed to the room's computer players as their reaction when somebody is welcomed in the
    // chat.
    Text Greeting;
    std::vector<Ref<LineItemAdjustmentDto>> MatchOfTheDayRewards;
    std::vector<Ref<RoomListing>> Rooms;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(RoomRules, MostMembers = 1, Greeting = 2, MatchOfTheDayRewards = 3, Rooms = 4);

const Content<RoomRules> roomRules{"game_rooms.json"};

// ---- One room ----

struct Room {
    Ref<RoomListing> listing;  // with the changes that the leader has made
    RoomMembers members;
    // Kept apart from `members`, so that a banned user neither counts towards the size of the room
    // nor passes a check for membership.
    std::set<int> banned;

    // Builds the room in layers: the listed computer players, then the rows of room_members, then
    // the leader's edits. A later layer wins, so a row with another role overrides the role in the
    // file. The listing is copied first, because the edits are written into it and must not reach
    // the shared roomRules.
    Room(Database& database, const RoomListing& listed) : listing(Make<RoomListing>(listed)) {
        for (int id : listing->Members) {
            if (!FindOpponent(id)) continue;
            auto role = Member;
            if (id == listing->Leader) {
                role = Leader;
            } else if (std::ranges::count(listing->Admins, id)) {
                role = Admin;
            }
            members[id] = role;
        }
        // The third column tells whether the user still has an account. A user with neither an
        // account nor an entry among the opponents is left out.
        const auto rows = database.Run(
            "SELECT user, role, EXISTS (SELECT 1 FROM accounts WHERE id = user) FROM room_members "
            "WHERE room = ?",
            {Id()});
        for (auto& row : rows) {
            const int user = row[0].To<int>();
            const int role = row[1].To<int>();
            // Skips computer players who were removed from opponents.json.
            if (!row[2].To<bool>() && !FindOpponent(user)) continue;
            if (role == BannedRole) {
                // A listed computer player is already in `members` at this point, so a ban has to
                // take it out again.
                members.erase(user);
                banned.insert(user);
            } else {
                members[user] = GameRoomMembershipRoles(role);
            }
        }
        for (auto& row : database.Run("SELECT name, description FROM room_edits WHERE room = ?", {Id()})) {
            listing->Name = row[0].ToText();
            listing->Description = row[1].ToText();
        }
    }

    const Text& Id() const { return listing->Id; }
    Text Picture(Database& database) const {
        // An uploaded picture wins over the listed one. It is saved without the site's own
        // address, which is put in front here, so the rows stay valid if that address changes.
        const auto uploaded = database.Run("SELECT address FROM room_pictures WHERE room = ?", {Id()});
        if (uploaded.empty()) return Service<Site>()->PictureAddress(listing->Picture);
        return Concat(Service<Site>()->url, uploaded[0][0].ToText());
    }
    bool HasMember(int userId) const { return members.contains(userId); }
    std::vector<int> MembersWhere(Function<bool(int user, GameRoomMembershipRoles)> isWanted) const {
        std::vector<int> ids;
        for (auto [user, role] : members) {
            if (isWanted(user, role)) ids.push_back(user);
        }
        return ids;
    }
    std::vector<int> MembersWithRole(GameRoomMembershipRoles wantedRole) const {
        return MembersWhere([=](int, auto role) { return role == wantedRole; });
    }
    std::vector<int> ComputerPlayers() const {
        return MembersWhere([](int user, auto) { return FindOpponent(user) != nullptr; });
    }

    // Writes to the database only. `members` keeps the old role, so a handler that needs the new
    // one has to read the room again.
    void SetRole(Database& database, int userId, int role) const {
        database.Run("INSERT OR REPLACE INTO room_members VALUES (?, ?, ?)", {Id(), userId, role});
    }
};

// Only the listing decides which rooms exist: rows for an id that isn't in game_rooms.json don't
// make a room. Each call runs the queries of the constructor again.
std::optional<Room> FindRoom(Database& database, const Text& id) {
    auto listing = std::ranges::find(roomRules->Rooms, id, [](auto& room) { return room->Id; });
    return listing == roomRules->Rooms.end() ? std::nullopt : std::optional(Room(database, **listing));
}

// Null if the player's profile can't be read.
Ref<BasePlayer> PlayerOf(Call& call, int userId) {
    const auto profile = FindBriefProfile(call.database, userId);
    return profile ? PublicProfile(call, *profile) : nullptr;
}

// Connected players were last seen now, and computer players less than a minute ago.
bool IsOnline(const BasePlayer& player) {
    // A player without a LastSeen counts as offline.
    return player.LastSeen && Now() - *player.LastSeen < TimeSpan::FromMinutes(2);
}

std::vector<int> FriendsInRoom(Call& call, const Room& room) {
    // Either kind of friend is enough, and it is the caller's own contacts and favorites that
    // count, not those of the other member.
    return room.MembersWhere([&](int user, auto) {
        return user != call.userId && (IsContact(call.database, call.userId, user) || IsFavorite(call, user));
    });
}

int CountOnline(Call& call, const Room& room) {
    // Builds the public profile of every member, so the cost grows with the room. Members whose
    // profile can't be read aren't counted, and the caller isn't left out.
    const auto online = room.MembersWhere([&](int user, auto) {
        const auto player = PlayerOf(call, user);
        return player && IsOnline(*player);
    });
    return int(online.size());
}

// When the caller can play the room's next match of the day. Empty if the caller hasn't played one yet.
std::optional<DateTime> NextMatchOfTheDay(Call& call, const Text& roomId) {
    // A date after tomorrow was saved while the clock was ahead, so it is ignored.
    auto rows = call.database.Run("SELECT next FROM room_days WHERE room = ? AND user = ? AND next <= ?",
        {roomId, call.userId, StartOfDay(DayNumber() + 1).Ticks()});
    // For example, on day 100 a saved start of day 101 is returned, but a start of day 106 is
    // ignored and the caller may play at once.
    return rows.empty() ? std::nullopt : std::optional(DateTime(rows[0][0].To<int64_t>(), DateTimeKind::Utc));
}

// The first reason that holds wins: friends, then special tournaments, then a busy chat. It reads
// BuddiesIds and OpenSpecialTournamentsCount from the description, so both must be filled in
// before the call.
std::optional<GameRoomReasonToJoin> ChooseReasonToJoin(Call& call, const GameRoomDto& room) {
    constexpr int MinMessagesOfChattyRoom = 20;  // in a day
    if (!room.BuddiesIds.empty()) return GameRoomReasonToJoin::BuddiesRoom;
    if (room.OpenSpecialTournamentsCount) return GameRoomReasonToJoin::TournamentsRoom;
    const Text chat = ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::GameRoom, room.Id);
    // A count without grouping gives exactly one row, even for a chat without messages, so the
    // first row can be read unchecked.
    const auto messageCount = call.database.Run(
        "SELECT count(*) FROM chat_messages WHERE room = ? AND time > ?", {chat, Now().AddDays(-1).Ticks()});
    return messageCount[0][0].To<int>() >= MinMessagesOfChattyRoom
        ? std::optional(GameRoomReasonToJoin::ChattyRoom)
        : std::nullopt;
}

// Describes the room as the caller sees it: the friends, the next match of the day and the reason
// to join differ from caller to caller.
Ref<GameRoomDto> DescribeRoom(Call& call, const Room& room) {
    auto dto = Make<GameRoomDto>();
    dto->Id = room.Id();
    dto->Name = room.listing->Name;
    dto->Description = room.listing->Description;
    dto->Image = room.Picture(call.database);
    dto->Locale = room.listing->Locale;
    dto->MembersCount = int(room.members.size());
    // The description has room for one leader. If nobody leads the room, LeaderId keeps its
    // default.
    for (int leader : room.MembersWithRole(Leader)) dto->LeaderId = leader;
    // Follows from the same flag that makes EditRoom refuse changes.
    dto->HasTrustedLeader = !room.listing->AsksSupport;
    dto->AdminIds = room.MembersWithRole(Admin);
    dto->BuddiesIds = FriendsInRoom(call, room);
    dto->BuddiesCount = int(dto->BuddiesIds.size());
    dto->MatchOfTheDayExpirationTime = NextMatchOfTheDay(call, room.Id());
    // Fills in the tournament counts, which the next lines raise and read, so it has to come
    // before them.
    CountOpenTournaments(call.database, *dto);
    // Clients that list the tournaments always get a standard one: it is opened then, if there is none.
    dto->OpenStandardTournamentsCount = std::max(dto->OpenStandardTournamentsCount, 1);
    // Comes last because it depends on the fields above. Members get no reason, which also puts
    // their rooms behind the recommended ones in ListRooms.
    if (!room.HasMember(call.userId)) dto->ReasonToJoin = ChooseReasonToJoin(call, *dto);
    return dto;
}

// Reads the room again, because the request may have changed it since `before` was read.
Ref<Response> RespondWithRoom(Call& call, const Room& before) {
    // The result is used unchecked, which relies on the listing still containing the room that
    // `before` came from.
    const Room room = *FindRoom(call.database, before.Id());
    auto answer = Make<GameRoomResponse>();
    answer->GameRoom = DescribeRoom(call, room);
    answer->IsMember = room.HasMember(call.userId);
    return Response::Success<GameRoomResponse>(answer);
}

// Finds the room that the route names, and calls `handler` with it. The caller must have at least the role
// `minRole` in the room. Without `minRole`, the caller doesn't have to be a member.
template <Ref<Response> (*handler)(Call&, const Room&), GameRoomMembershipRoles... minRole>
Ref<Response> HandleInRoom(Call& call) {
    // Every route that uses this handler must have the room's id as its first path argument.
    const auto room = FindRoom(call.database, call.pathArguments[0]);
    if (!room) return Response::Failure(RoomErrors::GameRoomNotFound);
    // This must come before the comparison of roles, because at() throws for a user who isn't a
    // member.
    if (sizeof...(minRole) > 0 && !room->HasMember(call.userId)) {
        return Response::Failure(RoomErrors::NotARoomMember);
    }
    // With an empty `minRole` the fold is false and at() isn't called, so strangers pass. The
    // comparison relies on the roles being declared in rising order: Member, Admin, Leader.
    if (((room->members.at(call.userId) < minRole) || ...)) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    return handler(call, *room);
}

// ---- Lists ----

size_t FirstItemOf(const Call& call) {
    // A missing, unreadable or negative offset becomes 0. The limit is applied before the
    // conversion, since -5 as a size_t would be a huge offset and skip everything.
    return size_t(std::max(ParseNumber<int>(call.query.Get("from")).value_or(0), 0));
}
bool MatchesQuery(const Call& call, const Text& text) {
    // Ignores case as far as ToLower does. An empty query is found in any text, so it filters
    // nothing out.
    return ToLower(text).find(ToLower(call.query.Get("q"))) != std::string::npos;
}
auto PageOf(const Call& call, auto& items) {
    // Gives a view into `items`, which must live until the page has been copied. With from=40 it
    // covers items 40 to 59, and an offset past the end gives an empty page.
    return items | std::views::drop(FirstItemOf(call)) | std::views::take(PageSize);
}

Ref<Response> ListRooms(Call& call) {
    const Text filter = call.query.Get("filter");
    std::vector<Ref<GameRoomDto>> rooms;
    for (auto& listing : roomRules->Rooms) {
        const Room room(call.database, *listing);
        // A room is offered only in the locale that was asked for, and not to a user who is banned
        // from it.
        const bool isOffered =
            ToIsoString(listing->Locale) == call.query.Get("locale") && !room.banned.contains(call.userId);
        bool isListed = false;
        if (filter == "user") {
            // Doesn't ask for the locale, so players find their own rooms whichever language they
            // are browsing.
            isListed = room.HasMember(call.userId);
        } else if (filter == "q") {
            // A search also finds rooms that the caller has joined already, unlike the default
            // list below.
            isListed = isOffered &&
                (MatchesQuery(call, room.listing->Name) || MatchesQuery(call, room.listing->Description));
        } else {
            isListed = isOffered && !room.HasMember(call.userId);
        }
        // Each listed room is described in full before the page is cut, because the order below
        // depends on ReasonToJoin.
        if (isListed) rooms.push_back(DescribeRoom(call, room));
    }
    // Puts rooms with a reason to join first. The partition is stable, so within both groups the
    // order of game_rooms.json remains and pages don't shuffle between requests.
    std::ranges::stable_partition(rooms, [](auto& room) { return room->ReasonToJoin.has_value(); });
    auto answer = Make<GameRoomsResponse>();
    std::ranges::copy(PageOf(call, rooms), std::back_inserter(answer->GameRooms));
    answer->From = int(FirstItemOf(call));
    // The number of rooms on this page, not of all rooms that matched.
    answer->Count = int(answer->GameRooms.size());
    return Response::Success<GameRoomsResponse>(answer);
}

Ref<Response> RespondWithOnlineCount(Call& call, const Room& room) {
    auto answer = Make<GameRoomOnlineMembersCountResponse>();
    answer->Count = CountOnline(call, room);
    return Response::Success<GameRoomOnlineMembersCountResponse>(answer);
}

// Lists the caller's friends in the room. If the caller has no friends at all, it lists the members with whom
// the caller has played.
Ref<Response> SummarizeMembers(Call& call, const Room& room) {
    auto answer = Make<GameRoomMembersSummaryResponse>();
    answer->GameRoomId = room.Id();
    answer->OnlineMembersCount = CountOnline(call, room);
    const auto anyFriend = call.database.Run(
        "SELECT 1 FROM favorites WHERE user = ?1 UNION SELECT 1 FROM contacts c JOIN phones p USING (number) "
        "WHERE c.user = ?1 AND p.user != ?1 AND p.verified",
        {call.userId});
    // Asks about friends anywhere, not just in this room. A caller whose friends are all elsewhere
    // therefore gets an empty list, and not the recent opponents.
    const bool hasFriends = !anyFriend.empty();
    answer->FriendsSource = hasFriends ? RoomFriendSource::FRIENDS : RoomFriendSource::RECENT_OPPONENTS;
    if (hasFriends) {
        answer->UserIds = FriendsInRoom(call, room);
    } else {
        answer->UserIds = room.MembersWhere([&](int user, auto) {
            return user != call.userId && !GameStore(call.database).FindShared(call.userId, user).empty();
        });
    }
    return Response::Success<GameRoomMembersSummaryResponse>(answer);
}

Ref<Response> ListMembers(Call& call, const Room& room) {
    std::vector<Ref<GameRoomMemberDto>> members;
    for (auto [user, role] : room.members) {
        // The profile is read here rather than through PlayerOf, because the statistics below need
        // it as well.
        const auto profile = FindBriefProfile(call.database, user);
        if (!profile) continue;  // the disk has damaged the profile
        const auto player = PublicProfile(call, *profile);
        // The query may also be a part of the user's id: "12" finds user 4123.
        if (!MatchesQuery(call, player->DisplayName) && !MatchesQuery(call, Concat(user))) continue;
        auto& member = *members.emplace_back(Make<GameRoomMemberDto>());
        member.UserId = user;
        member.Role = role;
        member.DisplayName = player->DisplayName;
        member.PictureUrl = player->PictureUrl;
        member.VanityItems = player->VanityItems;
        member.LastSeen = player->LastSeen;
        member.IsOnline = IsOnline(*player);
        member.IsFavorite = player->IsFavorite;
        member.IsFriend = player->IsFavorite;
        member.IsAddressBookFriend = player->IsAddressBookFriend;
        // An average of 0 leaves the field unset instead of showing a zero.
        if (const int average = ProfileStats(*StatisticsOf(call.database, *profile)).WordAverageScore()) {
            member.AvgWordScore = average;
        }
    }
    // Sorts by presence first and by role second, so an online member comes before an offline
    // leader. Members who are equal in both keep the order of the room.
    std::ranges::stable_sort(
        members, std::greater(), [](auto& member) { return std::pair(member->IsOnline, member->Role); });
    auto answer = Make<GameRoomMembersResponse>();
    std::ranges::copy(PageOf(call, members), std::back_inserter(answer->Members));
    return Response::Success<GameRoomMembersResponse>(answer);
}

// ---- Coming and going ----

// Why the user can't become a member, or null.
const ErrorRow* WhyCannotJoin(const Room& room, int userId) {
    // The order decides which reason is given: a member of a full room is told of being in it, and
    // a banned user is told of the ban even if the room is full.
    if (room.HasMember(userId)) return &RoomErrors::UserIsInRoom;
    if (room.banned.contains(userId)) return &RoomErrors::UserIsBanned;
    return int(room.members.size()) >= roomRules->MostMembers ? &RoomErrors::GameRoomIsFull : nullptr;
}

// Makes the caller the leader, unless somebody leads the room already. If a leader hasn't been here for a
// long time, nobody does, and this leader becomes an admin. Computer players always lead their rooms.
void LeadIfNobodyDoes(Call& call, const Room& room) {
    constexpr int MaxDaysAway = 30;
    // `room` may have been read before JoinRoom added the caller. That doesn't matter here, since
    // only the leaders are looked at.
    for (int leader : room.MembersWithRole(Leader)) {
        const auto recentVisit = call.database.Run("SELECT 1 FROM presence WHERE user = ? AND seen > ?",
            {leader, Now().AddDays(-MaxDaysAway).Ticks()});
        // One leader who still counts is enough to stop. A leader without a row in presence counts
        // as having been away too long.
        if (leader == call.userId || !IsPerson(leader) || !recentVisit.empty()) return;
        // The old leader has to step down before the caller takes over, or the room would have two
        // leaders.
        room.SetRole(call.database, leader, int(Admin));
    }
    // Replaces whatever role the caller had, including the Member that JoinRoom has just written.
    room.SetRole(call.database, call.userId, int(Leader));
}

Ref<Response> OpenRoom(Call& call, const Room& room) {
    // Leadership changes hands when a member opens the room, as no timer does it. Visitors who
    // aren't members change nothing.
    if (room.HasMember(call.userId)) LeadIfNobodyDoes(call, room);
    return RespondWithRoom(call, room);
}

Ref<Response> JoinRoom(Call& call, const Room& room) {
    if (auto* refusal = WhyCannotJoin(room, call.userId)) return Response::Failure(*refusal);
    // Has to come before LeadIfNobodyDoes: the other way round, it would turn a new leader back
    // into a plain member.
    room.SetRole(call.database, call.userId, int(Member));
    LeadIfNobodyDoes(call, room);
    const Text chat = ChatRoomIdGenerator::GetChatDomainId(ChatRoomIdGenerator::GameRoom, room.Id());
    // Players who leave and join again within a day are welcomed only once, so that they don't fill the chat.
    const auto earlierWelcomes = call.database.Run(
        "SELECT 1 FROM chat_messages WHERE room = ? AND time > ? AND sender = ? AND type = ?",
        {chat, Now().AddDays(-1).Ticks(), call.userId, EnumName(MessageType::GAMEROOM_WELCOME)});
    if (!earlierWelcomes.empty()) return RespondWithRoom(call, room);
    PostMessage(call, chat, call.userId, MessageType::GAMEROOM_WELCOME, "");
    // Like the welcome, this is skipped for a player who was welcomed within the last day. The
    // computer players come from the snapshot, where joining hasn't changed them.
    ScheduleReaction(call, room.ComputerPlayers(), chat, roomRules->Greeting);
    return RespondWithRoom(call, room);
}

// When the leader leaves, another person becomes the leader, an admin if there is one. If there are no other
// people in the room, the next person who joins becomes the leader.
Ref<Response> LeaveRoom(Call& call, const Room& room) {
    // Throws for a user who isn't a member. The route demands the role Member, so the caller is in
    // the map.
    auto roleOf = [&](int user) { return room.members.at(user); };
    // Computer players are left out, so they never inherit a room from a person.
    const auto others =
        room.MembersWhere([&](int user, auto) { return user != call.userId && IsPerson(user); });
    if (roleOf(call.userId) == Leader && !others.empty()) {
        // Takes the highest role among the others, and the first of them if several are equal. The
        // check above is needed because max must not be called on an empty list.
        room.SetRole(call.database, std::ranges::max(others, {}, roleOf), int(Leader));
    }
    // Deletes the row instead of keeping a mark, so the player can join again later. A banned user
    // can't lift the ban this way, because the route turns away anybody who isn't a member.
    call.database.Run("DELETE FROM room_members WHERE room = ? AND user = ?", {room.Id(), call.userId});
    return Response::Success();
}

// The entry's id is made of `kind` and `uniquePart`, so `uniquePart` decides what counts as the
// same entry: room and day for an invitation, the game for a prize. The metadata ties the entry to
// its room.
Entry MakeRoomEntry(const Text& roomId, const Text& kind, const Text& uniquePart, const Text& title) {
    auto entry = InboxEntry(Concat(kind, '-', uniquePart), title, kind);
    entry.Metadata = ToJson(Value::Map{{GameRoomKey, roomId}});
    return entry;
}

// A computer player joins at once. A person finds an invitation in the inbox, at most one a day from each
// room.
Ref<Response> InviteToRoom(Call& call, const Room& room) {
    // An id that isn't a number becomes 0 and goes through the same lookup as any other.
    const int guestId = ParseNumber<int>(call.pathArguments[1]).value_or(0);
    if (!FindProfile(call.database, guestId)) return Response::Failure(Errors::General::UserNotFound);
    // Asks whether the guest has blocked the caller, not the reverse.
    if (HasBlocked(call.database, guestId, call.userId)) {
        return Response::Failure(Errors::Games::UserHasBlockedYou);
    }
    // Applies the rules of joining to the guest, so members and banned users can't be invited, nor
    // can anybody into a full room.
    if (auto* refusal = WhyCannotJoin(room, guestId)) return Response::Failure(*refusal);
    if (FindOpponent(guestId)) {
        // Computer players can join until the room is half full. The other places are kept for people.
        if (std::ssize(room.members) * 2 >= roomRules->MostMembers) {
            return Response::Failure(RoomErrors::GameRoomIsFull);
        }
        room.SetRole(call.database, guestId, int(Member));
        return Response::Success();
    }
    // The guest doesn't become a member here and still has to join. The caller isn't part of the
    // id, so invitations from two members on one day are the same entry.
    auto entry = MakeRoomEntry(
        room.Id(), "GameRoomInvite", Concat(room.Id(), '-', Today().Format("yyyyMMdd")), room.listing->Name);
    entry.ReferenceId = Concat(call.userId);
    PostToInbox(call.database, guestId, entry);
    GameRoomInvitationReceivedDomainEvent invitation;
    invitation.GameRoomId = room.Id();
    // Sent for each invitation, whether or not the inbox already held today's entry.
    call.push.Send(guestId, invitation);
    return Response::Success();
}

// An invitation exists only as an entry in the player's inbox, so there is nothing else to change.
Ref<Response> DeclineRoom(Call&, const Room&) {
    return Response::Success();
}

// ---- Rights ----

// Gives a member another role, or bans the member. The caller must have a higher role than the member.
template <int role>
Ref<Response> ChangeRole(Call& call, const Room& room) {
    const int otherId = call.Body<GameRoomMemberRequest>()->UserId;
    if (!room.HasMember(otherId)) return Response::Failure(RoomErrors::NotARoomMember);
    // Equal roles are refused too, so admins can't ban each other, and callers can't change their
    // own role, which always equals itself.
    if (room.members.at(otherId) >= room.members.at(call.userId)) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    room.SetRole(call.database, otherId, role);
    // Only a ban is pushed to the member. The ban also keeps the member from joining again or
    // being invited for as long as its row stands.
    if (role == BannedRole) {
        GameRoomUserBanDomainEvent ban;
        ban.GameRoomId = room.Id();
        ban.UserId = otherId;
        call.push.Send(otherId, ban);
    }
    return RespondWithRoom(call, room);
}

Ref<Response> EditRoom(Call& call, const Room& room) {
    if (room.listing->AsksSupport) return Response::Failure(Errors::General::Unauthorized);
    const auto request = call.Body<GameRoomEditRequest>();
    const Text name = Trim(request->Name);
    const Text description = Trim(request->Description);
    // A name must not be empty, but a description may be.
    if (name.Empty() || !IsPresentable(name, MaxRoomNameLength)) {
        return Response::Failure(RoomErrors::InvalidGameRoomName);
    }
    if (!IsPresentable(description, MaxRoomDescriptionLength)) {
        return Response::Failure(RoomErrors::InvalidGameRoomDescription);
    }
    // Saves both texts together, as the constructor of Room replaces both when it finds a row.
    // Sending only one of them would not keep the other.
    call.database.Run("INSERT OR REPLACE INTO room_edits VALUES (?, ?, ?)", {room.Id(), name, description});
    return RespondWithRoom(call, room);
}

Ref<Response> ChangePicture(Call& call, const Room& room) {
    // The id may contain a slash, which the name of a file can't.
    const Text name = Concat("room-", UrlEscape(room.Id()));
    const auto address = StorePicture(name, call.Body<ImageUpload>()->ImageStream);
    // Returns before the database is touched, so a refused upload leaves the current picture in
    // place.
    if (!address) return Response::Failure(Errors::General::ParameterValidationFailed);
    call.database.Run("INSERT OR REPLACE INTO room_pictures VALUES (?, ?)", {room.Id(), *address});
    auto answer = Make<ImageUploadResponse>();
    // Picture asks the database each time, so it gives the new address although `room` was read
    // before the upload.
    answer->Url = room.Picture(call.database);
    return Response::Success<ImageUploadResponse>(answer);
}

// ---- Rankings ----

// The week's number in the table room_scores.
int CurrentWeek() {
    return Calendar().RoundAt(Today()).Number;
}

template <int weeksAgo>
Ref<Response> RankMembers(Call& call, const Room& room) {
    const int week = CurrentWeek() - weeksAgo;
    // Relies on day numbers that are divisible by 7 being Mondays. On day 703 the remainder is 3,
    // so this week starts on day 700 and last week on day 693. The scores are chosen by `week` and
    // the dates by `monday`, so both must move on at the same moment.
    const int monday = DayNumber() - DayNumber() % 7 - weeksAgo * 7;
    // Read once for both boards. Only current members are in it, so players who have left vanish
    // from the boards, though their scores stay in the table.
    std::map<int, Ref<BasePlayer>> players;
    for (auto [user, role] : room.members) {
        if (auto player = PlayerOf(call, user)) players[user] = player;
    }
    // `column` is an index into the SELECT below: 0 for points, 1 for wins.
    auto makeBoard = [&](const char* title, size_t column) {
        auto leaderboard = Make<SocialLeaderBoard>();
        leaderboard->Title = title;
        leaderboard->KpiDescription = Concat(title, "_TEXT");
        for (auto& [user, player] : players) {
            auto rows = call.database.Run(
                "SELECT points, wins FROM room_scores WHERE room = ? AND week = ? AND user = ?",
                {room.Id(), week, user});
            auto& item = *leaderboard->Items.emplace_back(Make<SocialLeaderBoardItem>());
            item.User = player;
            // Members who haven't scored in that week are listed with 0 rather than left out.
            item.Score = rows.empty() ? 0 : rows[0][column].To<int>();
        }
        // With equal scores, the caller comes first.
        std::ranges::stable_sort(leaderboard->Items, std::greater(),
            [&](auto& item) { return std::pair(item->Score, item->User->UserId == call.userId); });
        return leaderboard;
    };
    auto answer = Make<SocialLeaderboardResponse>();
    answer->Main = makeBoard("ROOMS_BOARD_POINTS", /*column=*/0);
    answer->LiveOps = makeBoard("ROOMS_BOARD_WINS", /*column=*/1);
    answer->Start = StartOfDay(monday);
    // The start of the next Monday, so the week ends just before this moment.
    answer->End = StartOfDay(monday + 7);
    answer->LastRefresh = Now();
    return Response::Success<SocialLeaderboardResponse>(answer);
}

}

// An unknown room has no members here, whereas the functions for its name and locale throw.
RoomMembers MembersOfGameRoom(Database& database, const Text& roomId) {
    const auto room = FindRoom(database, roomId);
    return room ? room->members : RoomMembers();
}

// The listing is a copy that belongs to the caller and outlives the room it was read with. Its
// name is the leader's edit if there is one.
static Ref<RoomListing> ListingOf(Database& database, const Text& roomId) {
    const auto room = FindRoom(database, roomId);
    return room ? room->listing : throw InvalidOperation(Concat("There is no room ", roomId));
}

Text NameOfGameRoom(Database& database, const Text& roomId) {
    return ListingOf(database, roomId)->Name;
}
GameLocale LocaleOfGameRoom(Database& database, const Text& roomId) {
    return ListingOf(database, roomId)->Locale;
}

// Tests for valid UTF-8 first, so that the length is only measured on text that can be decoded.
// Characters below the space, such as tabs and line breaks, are refused. They are compared as
// unsigned, because the bytes of non-English letters could be negative as plain char and be
// refused as well. A text of exactly `maxLength` passes.
bool IsPresentable(const Text& text, size_t maxLength) {
    return IsUtf8(text) && Utf16Length(text) <= maxLength &&
        std::ranges::none_of(text.View(), [](unsigned char c) { return c < ' '; }) &&
        !Service<IBadWordFilter>()->ContainsBadWord(text);
}

// ---- Games ----

const ErrorRow* PrepareRoomGame(Call& call, LexaroGameCreateRequest& request) {
    // Only the server may set these keys.
    for (auto* key : {MatchOfTheDayKey, TournamentKey}) request.Metadata.Remove(key);
    // Null means that there is no objection. A game outside a room needs nothing further.
    if (!request.Metadata.Contains(GameRoomKey)) return nullptr;
    const auto room = FindRoom(call.database, request.Metadata.Get(GameRoomKey));
    // An unknown room and a room without the caller give the same error.
    if (!room || !room->HasMember(call.userId)) return &RoomErrors::NotARoomMember;
    // Overrides the locale in the request, so all games of a room are played in its language.
    request.Locale = room->listing->Locale;

    const auto namedOpponents = request.Opponents();
    // Looks only at the first opponent, who counts as named with an id above 0 or a name. Such a
    // game keeps its opponent and never becomes a match of the day.
    const bool isOpponentNamed = !namedOpponents.empty() &&
        (namedOpponents[0]->OpponentUserId.value_or(0) > 0 || !namedOpponents[0]->OpponentName.Empty());
    if (isOpponentNamed) return nullptr;
    auto candidates = room->ComputerPlayers();
    std::erase_if(candidates, [&](int user) {
        // A new match with a practice partner would end the one that the caller is playing.
        return FindOpponent(user)->Identity == BotIdentity::PRACTICE ||
            HasBlocked(call.database, call.userId, user);
    });
    // Without candidates, the request goes on with no opponent set.
    if (!candidates.empty()) request.SetOpponentUserId(PickRandom(candidates));
    // NextMatchOfTheDay is empty if this is the caller's first one. An empty date counts as earlier than now.
    if (request.GameCreationFunnel == "MatchOfTheDay" && NextMatchOfTheDay(call, room->Id()) <= Now()) {
        request.Metadata.Set(MatchOfTheDayKey, "true");
        // Saved when the game is prepared, not when it ends, so a second request on the same day
        // makes an ordinary game. On day 100 this stores the start of day 101.
        call.database.Run("INSERT OR REPLACE INTO room_days VALUES (?, ?, ?)",
            {room->Id(), call.userId, StartOfDay(DayNumber() + 1).Ticks()});
    }
    return nullptr;
}

void RecordRoomGame(Database& database, const GameDetailDto& game) {
    const auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    if (!header || !header->Metadata.Contains(GameRoomKey)) return;
    const Text roomId = header->Metadata.Get(GameRoomKey);
    // The prize and the right to another match concern only the first player, who is taken as the
    // one who asked for the game.
    auto& challenger = *game.Players[0];
    const bool isMatchOfTheDay = header->Metadata.Contains(MatchOfTheDayKey);
    // Depends on points and not on the result, so a lost match can win the prize too.
    const bool hasWonPrize = challenger.Score >= Settings::GameRoomMatchOfTheDayPoints();
    if (isMatchOfTheDay && hasWonPrize) {
        // The game's id makes the entry unique to this match, which is what lets the inbox
        // recognize a repeated prize.
        auto prize = MakeRoomEntry(roomId, MatchOfTheDayKey, game.GameId, "ROOMS_MATCH_OF_THE_DAY");
        prize.Rewards = roomRules->MatchOfTheDayRewards;
        // This function is called after each further turn, too, but the inbox takes the prize only once.
        PostToInbox(database, challenger.UserId, prize);
    }
    // The prize above can be won in the middle of a game. What follows is for finished games, and
    // since AddRoomScore adds up, it relies on being reached once for each game.
    if (!game.IsGameOver()) return;
    const bool wasCalledOff = game.Status == GameStatus::Rejected || TurnBasedGameEndEvent::IsCancelled(game);
    // The player may start another match of the day instead.
    if (wasCalledOff && isMatchOfTheDay && !hasWonPrize) {
        // Matches the date that was saved when this game started. If it began on day 100 and is
        // called off on day 102, after a new match was started that day, the row holds day 103 and
        // stays.
        database.Run("DELETE FROM room_days WHERE room = ? AND user = ? AND next = ?",
            {roomId, challenger.UserId, StartOfDay(DayNumber(game.StartDate) + 1).Ticks()});
    }
    const int winner = TurnBasedGameEndEvent::WinnerOf(game);
    for (auto& player : game.Players) {
        // A score below zero counts as 0, so a game never lowers a player's weekly total.
        AddRoomScore(database, roomId, player->UserId, std::max(player->Score, 0), player->UserId == winner);
    }
}

// Keeps one row for each room, week and user. A row with 300 points and 1 win becomes 550 points
// and 2 wins after a won game of 250 points. The week is the one in which this is called, so a
// game counts for the week in which it ends.
void AddRoomScore(Database& database, const Text& roomId, int userId, int points, bool hasWon) {
    database.Run(
        "INSERT INTO room_scores VALUES (?1, ?2, ?3, ?4, ?5) "
        "ON CONFLICT DO UPDATE SET points = points + ?4, wins = wins + ?5",
        {roomId, CurrentWeek(), userId, points, int(hasWon)});
}

// The role beside a handler is what HandleInRoom demands, and several handlers rely on it:
// LeaveRoom, ChangeRole and RankMembers expect a member as the caller. A route without a role is
// open to players who aren't in the room, as joining must be.
Routes GameRoomRoutes() {
    return {
        {Api::ListRooms, ListRooms},
        {Api::GetRoom, HandleInRoom<OpenRoom>},
        {Api::CountOnlineMembers, HandleInRoom<RespondWithOnlineCount>},
        {Api::GetMembersSummary, HandleInRoom<SummarizeMembers>},
        {Api::JoinRoom, HandleInRoom<JoinRoom>},
        {Api::DeclineRoom, HandleInRoom<DeclineRoom>},
        {Api::ListMembers, HandleInRoom<ListMembers, Member>},
        {Api::LeaveRoom, HandleInRoom<LeaveRoom, Member>},
        {Api::InviteToRoom, HandleInRoom<InviteToRoom, Member>},
        {Api::KickMember, HandleInRoom<ChangeRole<BannedRole>, Admin>},
        {Api::PromoteMember, HandleInRoom<ChangeRole<int(Admin)>, Leader>},
        {Api::DemoteMember, HandleInRoom<ChangeRole<int(Member)>, Leader>},
        {Api::EditRoom, HandleInRoom<EditRoom, Leader>},
        {Api::ChangeRoomPicture, HandleInRoom<ChangePicture, Leader>},
        {Api::GetRoomStandings, HandleInRoom<RankMembers<0>, Member>},
        {Api::GetLastRoomStandings, HandleInRoom<RankMembers<1>, Member>},
    };
}

}

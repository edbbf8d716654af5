#include "server/social/blocks.h"

#include "base/numbers.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/call.h"
#include "server/players/accounts.h"
#include "server/social/chat.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/chat_routes.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

// What a player can set for another player, or for a chat room.
static constexpr const char* Blocked = "blocked";
static constexpr const char* Muted = "muted";
static constexpr const char* Heard = "heard";  // even if the player has muted everybody
static constexpr const char* MutedRoom = "muted room";

template <class T>
static std::vector<T> Marked(Database& database, int userId, const char* mark) {
    std::vector<T> all;
    for (auto& row :
        database.Run("SELECT other FROM chat_marks WHERE user = ? AND mark = ?", {userId, mark})) {
        all.push_back(row[0].To<T>());
    }
    return all;
}

static bool IsMarked(Database& database, int userId, const char* mark, const Value& other) {
    return !database
                .Run("SELECT 1 FROM chat_marks WHERE user = ? AND mark = ? AND other = ?",
                    {userId, mark, other})
                .empty();
}

static Ref<Response> Mark(Call& call, const char* mark, const Value& other, bool set) {
    call.database.Run(set ? "INSERT OR IGNORE INTO chat_marks VALUES (?, ?, ?)"
                          : "DELETE FROM chat_marks WHERE user = ? AND mark = ? AND other = ?",
        {call.userId, mark, other});
    return Response::Success();
}

// Whose messages a player still gets after muting everybody: those of friends, and of players who were
// unmuted one by one.
static std::vector<int> WhiteList(Database& database, int userId) {
    auto all = Marked<int>(database, userId, Heard);
    for (auto& row : database.Run("SELECT other FROM favorites WHERE user = ?", {userId})) {
        if (!std::ranges::count(all, row[0].To<int>())) all.push_back(row[0].To<int>());
    }
    return all;
}

bool HasBlocked(Database& database, int userId, int otherId) {
    return IsMarked(database, userId, Blocked, otherId);
}

std::set<int> FindApart(Database& database, int userId, const std::vector<int>& others) {
    std::set<int> apart;
    for (auto& row : database.Run(
             "SELECT value FROM json_each(?1) "
             "WHERE EXISTS (SELECT 1 FROM chat_marks WHERE user = ?2 AND mark = ?3 AND other = value) "
             "OR EXISTS (SELECT 1 FROM chat_marks WHERE user = value AND mark = ?3 AND other = ?2)",
             {Concat('[', Join(others, ","), ']'), userId, Blocked})) {
        apart.insert(row[0].To<int>());
    }
    return apart;
}

bool HasMutedRoom(Database& database, int userId, const Text& roomId) {
    return IsMarked(database, userId, MutedRoom, roomId);
}

std::set<int> Unheard(Database& database, int userId, const std::set<int>& senders) {
    const bool mutesAll = FindBrief(database, userId)->PrivacyChatGlobalMute;
    const auto heard = mutesAll ? WhiteList(database, userId) : std::vector<int>();
    std::set<int> unheard;
    for (int sender : senders) {
        if (sender == userId || sender == 0) continue;
        const bool isMuted =
            IsMarked(database, userId, Muted, sender) || (mutesAll && !std::ranges::count(heard, sender));
        if (isMuted || HasBlocked(database, userId, sender)) unheard.insert(sender);
    }
    return unheard;
}

// ---- Routes ----

static int Named(const Call& call) {
    return ParseNumber<int>(call.names[0]).value_or(0);
}
static bool IsSomebodyElse(Call& call, int other) {
    return other != call.userId && FindProfile(call.database, other);
}

static Ref<Response> ListBlocked(Call& call) {
    auto answer = Make<BlockListIdsResponse>();
    answer->Ids = Marked<int>(call.database, call.userId, Blocked);
    return Response::Success<BlockListIdsResponse>(answer);
}

static Ref<Response> Block(Call& call) {
    const int other = call.Body<BlockListRequest>()->BuddyId.value_or(0);
    if (other == call.userId) return Response::Failure(Errors::Blocklist::CannotBlockSelf);
    return IsSomebodyElse(call, other) ? Mark(call, Blocked, other, true)
                                       : Response::Failure(Errors::General::UserNotFound);
}

static Ref<Response> Unblock(Call& call) {
    return Mark(call, Blocked, Named(call), false);
}

static Ref<Response> ListMuted(Call& call) {
    auto answer = Make<MuteListResponse>();
    answer->MutedUsers = Marked<int>(call.database, call.userId, Muted);
    return Response::Success<MuteListResponse>(answer);
}

static Ref<Response> ListHeard(Call& call) {
    auto answer = Make<WhiteListResponse>();
    answer->WhitelistedUsers = WhiteList(call.database, call.userId);
    return Response::Success<WhiteListResponse>(answer);
}

static Ref<Response> SetMuted(Call& call, int other, bool muted) {
    if (!IsSomebodyElse(call, other)) return Response::Failure(Errors::General::UserNotFound);
    Mark(call, Heard, other, !muted);
    return Mark(call, Muted, other, muted);
}

static Ref<Response> Mute(Call& call) {
    return SetMuted(call, call.Body<MuteUserRequest>()->MutedUserId, true);
}
static Ref<Response> Unmute(Call& call) {
    return SetMuted(call, Named(call), false);
}

static Ref<Response> ListMutedRooms(Call& call) {
    auto answer = Make<MutedRoomsResponse>();
    answer->MutedRooms = Marked<Text>(call.database, call.userId, MutedRoom);
    return Response::Success<MutedRoomsResponse>(answer);
}

static Ref<Response> MuteRoom(Call& call) {
    if (!IsChatMember(call.database, call.userId, call.names[0])) {
        return Response::Failure(LexaroErrors::ChatRoom::UnknownChatRoomMember);
    }
    return Mark(call, MutedRoom, call.names[0], true);
}

static Ref<Response> UnmuteRoom(Call& call) {
    return Mark(call, MutedRoom, call.names[0], false);
}

// Stores the report for the people who run the server.
static Ref<Response> Report(Call& call) {
    if (!IsSomebodyElse(call, Named(call))) return Response::Failure(Errors::General::UserNotFound);
    call.database.Run("INSERT OR REPLACE INTO reports VALUES (?, ?, ?)",
        {call.userId, Named(call), Clock::Instance()->ServerTime().Ticks()});
    return Response::Success();
}

Routes BlockRoutes() {
    return {
        {Api::ListBlockedUsers, ListBlocked},
        {Api::BlockUser, Block},
        {Api::UnblockUser, Unblock},
        {Api::ListMutedUsers, ListMuted},
        {Api::MuteUser, Mute},
        {Api::UnmuteUser, Unmute},
        {Api::ListHeardUsers, ListHeard},
        {Api::ReportUser, Report},
        {Api::ReportProfile, Report},
        {Api::ListMutedRooms, ListMutedRooms},
        {Api::MuteRoom, MuteRoom},
        {Api::UnmuteRoom, UnmuteRoom},
    };
}

}

/*
 * Stores what players have set for others as rows of chat_marks, each made of the player who set
 * it, the kind of mark, and the player or room it is for. The routes list and change the marks of
 * the caller, while the chat asks through the public functions whom to leave out. Muting everybody
 * isn't a mark but a setting in the profile, and FindIgnoredSenders combines the two.
 */
#include "server/social/blocks.h"

#include "base/numbers.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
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
static constexpr const char* BlockedMark = "blocked";
static constexpr const char* MutedMark = "muted";
static constexpr const char* HeardMark = "heard";  // even if the player has muted everybody
// Under this mark the column "other" holds the id of a room, under the others that of a player.
static constexpr const char* MutedRoomMark = "muted room";

// T is int for marks on players and Text for marks on rooms. The query sets no order, so callers
// can't rely on one.
template <class T>
static std::vector<T> ListMarked(Database& database, int userId, const char* mark) {
    std::vector<T> others;
    for (auto& row :
        database.Run("SELECT other FROM chat_marks WHERE user = ? AND mark = ?", {userId, mark})) {
        others.push_back(row[0].To<T>());
    }
    return others;
}

static bool IsMarked(Database& database, int userId, const char* mark, const Value& other) {
    return !database
                .Run("SELECT 1 FROM chat_marks WHERE user = ? AND mark = ? AND other = ?",
                    {userId, mark, other})
                .empty();
}

static Ref<Response> SetMark(Call& call, const char* mark, const Value& other, bool isSet) {
    // Both statements take the same three values in the same order, so one argument list serves
    // them. Setting a mark again or removing one that isn't there changes nothing and still
    // succeeds.
    call.database.Run(isSet ? "INSERT OR IGNORE INTO chat_marks VALUES (?, ?, ?)"
                            : "DELETE FROM chat_marks WHERE user = ? AND mark = ? AND other = ?",
        {call.userId, mark, other});
    return Response::Success();
}

// Whose messages a player still gets after muting everybody: those of friends, and of players who were
// unmuted one by one.
static std::vector<int> ListUnmuted(Database& database, int userId) {
    auto unmuted = ListMarked<int>(database, userId, HeardMark);
    for (auto& row : database.Run("SELECT other FROM favorites WHERE user = ?", {userId})) {
        // Friends who were also unmuted one by one are listed once: marks for 5 and 8 with the
        // friends 8 and 9 give 5, 8, 9.
        if (!std::ranges::count(unmuted, row[0].To<int>())) unmuted.push_back(row[0].To<int>());
    }
    return unmuted;
}

// This looks in one direction only: whether userId has blocked otherId. To learn if a message may
// reach someone, pass the recipient first, as WriteMessage in chat.cpp does.
bool HasBlocked(Database& database, int userId, int otherId) {
    return IsMarked(database, userId, BlockedMark, otherId);
}

std::set<int> FindBlockedEitherWay(Database& database, int userId, const std::vector<int>& others) {
    std::set<int> blockedIds;
    // One query serves the whole list. The ids 4 and 7 become the JSON array [4,7], which
    // json_each turns into rows, and an empty list becomes [], which has none.
    for (auto& row : database.Run(
             "SELECT value FROM json_each(?1) "
             "WHERE EXISTS (SELECT 1 FROM chat_marks WHERE user = ?2 AND mark = ?3 AND other = value) "
             "OR EXISTS (SELECT 1 FROM chat_marks WHERE user = value AND mark = ?3 AND other = ?2)",
             {Concat('[', Join(others, ","), ']'), userId, BlockedMark})) {
        blockedIds.insert(row[0].To<int>());
    }
    return blockedIds;
}

bool HasMutedRoom(Database& database, int userId, const Text& roomId) {
    return IsMarked(database, userId, MutedRoomMark, roomId);
}

std::set<int> FindIgnoredSenders(Database& database, int userId, const std::set<int>& senders) {
    // The user must have a profile, as the setting is read straight from it.
    const bool mutesAll = FindBriefProfile(database, userId)->PrivacyChatGlobalMute;
    const auto unmuted = mutesAll ? ListUnmuted(database, userId) : std::vector<int>();
    std::set<int> ignoredSenders;
    for (int sender : senders) {
        // Sender 0 is the server, whose messages can't be muted, and players always get their own.
        if (sender == userId || sender == 0) continue;
        // A mark on a single player counts even if that player is a friend. If everybody is muted
        // and only 5 is unmuted, the senders 0, 5 and 6 give just 6. If 5 is blocked as well, the
        // result is 5 and 6.
        const bool isMuted = IsMarked(database, userId, MutedMark, sender) ||
            (mutesAll && !std::ranges::count(unmuted, sender));
        if (isMuted || HasBlocked(database, userId, sender)) ignoredSenders.insert(sender);
    }
    return ignoredSenders;
}

// ---- Routes ----

static int NamedUserId(const Call& call) {
    // Text that isn't a number gives 0. Routes that use this must have the player's id as their
    // first path argument.
    return ParseNumber<int>(call.pathArguments[0]).value_or(0);
}
static bool IsOtherPlayer(Call& call, int other) {
    return other != call.userId && FindProfile(call.database, other);
}

static Ref<Response> ListBlocked(Call& call) {
    auto answer = Make<BlockListIdsResponse>();
    answer->Ids = ListMarked<int>(call.database, call.userId, BlockedMark);
    return Response::Success<BlockListIdsResponse>(answer);
}

static Ref<Response> Block(Call& call) {
    const int other = call.Body<BlockListRequest>()->BuddyId.value_or(0);
    // Has to come before IsOtherPlayer, which is false for the caller too and would lead to the
    // answer that the user wasn't found.
    if (other == call.userId) return Response::Failure(Errors::Blocklist::CannotBlockSelf);
    return IsOtherPlayer(call, other) ? SetMark(call, BlockedMark, other, true)
                                      : Response::Failure(Errors::General::UserNotFound);
}

static Ref<Response> Unblock(Call& call) {
    // Doesn't ask whether the player still exists, so a mark can be removed even after the profile
    // is gone.
    return SetMark(call, BlockedMark, NamedUserId(call), false);
}

static Ref<Response> ListMuted(Call& call) {
    auto answer = Make<MuteListResponse>();
    answer->MutedUsers = ListMarked<int>(call.database, call.userId, MutedMark);
    return Response::Success<MuteListResponse>(answer);
}

static Ref<Response> ListHeard(Call& call) {
    auto answer = Make<WhiteListResponse>();
    // Includes friends, and is answered the same way whether or not the caller has muted
    // everybody.
    answer->WhitelistedUsers = ListUnmuted(call.database, call.userId);
    return Response::Success<WhiteListResponse>(answer);
}

// Keeps the two marks opposite: muting removes "heard" and sets "muted", unmuting does the
// reverse. Unmuting therefore leaves a mark even if the player was never muted, and it takes
// effect when the caller mutes everybody later.
static Ref<Response> SetMuted(Call& call, int other, bool muted) {
    if (!IsOtherPlayer(call, other)) return Response::Failure(Errors::General::UserNotFound);
    SetMark(call, HeardMark, other, !muted);
    return SetMark(call, MutedMark, other, muted);
}

static Ref<Response> Mute(Call& call) {
    return SetMuted(call, call.Body<MuteUserRequest>()->MutedUserId, true);
}
static Ref<Response> Unmute(Call& call) {
    return SetMuted(call, NamedUserId(call), false);
}

static Ref<Response> ListMutedRooms(Call& call) {
    auto answer = Make<MutedRoomsResponse>();
    answer->MutedRooms = ListMarked<Text>(call.database, call.userId, MutedRoomMark);
    return Response::Success<MutedRoomsResponse>(answer);
}

static Ref<Response> MuteRoom(Call& call) {
    if (!IsChatMember(call.database, call.userId, call.pathArguments[0])) {
        return Response::Failure(LexaroErrors::ChatRoom::UnknownChatRoomMember);
    }
    return SetMark(call, MutedRoomMark, call.pathArguments[0], true);
}

static Ref<Response> UnmuteRoom(Call& call) {
    // Unlike muting, this needs no membership, so players who have left a room can still clear
    // their mark.
    return SetMark(call, MutedRoomMark, call.pathArguments[0], false);
}

static Text NameOf(Call& call, int userId) {
    const auto profile = FindBriefProfile(call.database, userId);
    return profile ? profile->DisplayName : Text();
}

// Stores the report, and logs it for whoever looks after the server.
static Ref<Response> ReportPlayer(Call& call) {
    const int reportedId = NamedUserId(call);
    if (!IsOtherPlayer(call, reportedId)) return Response::Failure(Errors::General::UserNotFound);
    call.database.Run("INSERT OR REPLACE INTO reports VALUES (?, ?, ?)",
        {call.userId, reportedId, Clock::Instance()->ServerTime().Ticks()});
    Log::Warn("A player has reported another one",
        {{"reported_id", reportedId}, {"reported_name", NameOf(call, reportedId)}, {"by_id", call.userId},
            {"by_name", NameOf(call, call.userId)}});
    return Response::Success();
}

// Reports from a profile and from elsewhere share one handler.
Routes BlockRoutes() {
    return {
        {Api::ListBlockedUsers, ListBlocked},
        {Api::BlockUser, Block},
        {Api::UnblockUser, Unblock},
        {Api::ListMutedUsers, ListMuted},
        {Api::MuteUser, Mute},
        {Api::UnmuteUser, Unmute},
        {Api::ListHeardUsers, ListHeard},
        {Api::ReportUser, ReportPlayer},
        {Api::ReportProfile, ReportPlayer},
        {Api::ListMutedRooms, ListMutedRooms},
        {Api::MuteRoom, MuteRoom},
        {Api::UnmuteRoom, UnmuteRoom},
    };
}

}

/*
 * Builds the text ids of chat rooms and takes them apart again. GetChatRoomId picks the kind of
 * id, and both kinds are put together by GetChatDomainId as a domain, a dash and the rest.
 * GetDomainFromId relies on that layout, so a change to the builders must be matched there.
 */
#include "social/api/records/chat_room_ids.h"

#include "base/strings.h"
#include "platform/foundation/api/server_event_utils.h"

namespace Lexaro::ChatRoomIdGenerator {

Text GetChatDomainId(std::string_view domain, std::string_view id) { return Concat(domain, '-', id); }

// Takes a copy so that sorting leaves the caller's list alone. Sorting makes the id independent of
// the order of players: {34, 12} and {12, 34} both give "game-12-34". Duplicates are kept.
Text GetVersusChatRoomId(std::vector<int> members) {
    std::ranges::sort(members);
    return GetChatDomainId(ChatRoomIdPrefix, Join(members, "-"));
}

// Three random players in GAME get "ChatRoomTemp-3-GAME". Two random players, or any group that
// was not matched at random, get the lasting chat instead, and gameId is ignored.
Text GetChatRoomId(const std::vector<int>& members, StartContext context, const Text& gameId) {
    if (context != StartContext::Random || members.size() <= 2) return GetVersusChatRoomId(members);
    return GetChatDomainId(ChatRoomTempIdPrefix, Concat(members.size(), '-', gameId));
}

// "game-12-34" splits at the first dash into "game" and "12-34", while "ChatRoomTemp-3-GAME" gives
// "ChatRoomTemp" and "GAME", dropping the 3.
DomainAndId GetDomainFromId(const Text& roomId) {
    const auto whole = roomId.View();
    const size_t domainEnd = whole.find('-');
    if (domainEnd == whole.npos) return {roomId, ""};
    // In "ChatRoomTemp-3-GAME", the number of members stands between the domain and the id.
    const bool hasMemberCount = whole.starts_with(ChatRoomTempIdPrefix);
    const size_t lastDash = hasMemberCount ? whole.find('-', domainEnd + 1) : domainEnd;
    // A temporary id without a second dash, such as "ChatRoomTemp-3", comes back whole as the
    // domain.
    if (lastDash == whole.npos) return {roomId, ""};
    return {whole.substr(0, domainEnd), whole.substr(lastDash + 1)};
}

Text GetChannelName(const Text& roomId) { return ServerEventUtils::GetChannelName("chatroom", roomId); }

}

#include "social/api/records/chat_room_ids.h"

#include "base/strings.h"
#include "platform/foundation/api/server_event_utils.h"

namespace Lexaro::ChatRoomIdGenerator {

Text GetChatDomainId(std::string_view domain, std::string_view id) { return Concat(domain, '-', id); }

Text GetVersusChatRoomId(std::vector<int> members) {
    std::ranges::sort(members);
    return GetChatDomainId(ChatRoomIdPrefix, Join(members, "-"));
}

Text GetChatRoomId(const std::vector<int>& members, StartContext context, const Text& gameId) {
    if (context != StartContext::Random || members.size() <= 2) return GetVersusChatRoomId(members);
    return GetChatDomainId(ChatRoomTempIdPrefix, Concat(members.size(), '-', gameId));
}

DomainAndId GetDomainFromId(const Text& roomId) {
    const auto whole = roomId.View();
    const size_t first = whole.find('-');
    const size_t last = first != whole.npos && whole.starts_with(ChatRoomTempIdPrefix) ? whole.find('-', first + 1) : first;
    if (last == whole.npos) return {roomId, ""};
    return {whole.substr(0, first), whole.substr(last + 1)};
}

Text GetChannelName(const Text& roomId) { return ServerEventUtils::GetChannelName("chatroom", roomId); }

}

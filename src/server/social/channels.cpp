// Decides who may subscribe to which push channel (server/core/push.h).
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/social/chat.h"
#include "server/social/tournaments.h"

namespace Lexaro::Server {

// The channel names that belong to the caller are compared first, as that needs no database. Chat
// channels are open only to members of the room.
static bool MaySubscribe(const Call& call, const Text& channel) {
    return channel == ServerEventUtils::GetUserChannelName(call.userId) ||
        channel.View().starts_with(Push::OwnChannel(call.userId, "").View()) ||
        MayListenToChat(call, channel) || MayListenToTournaments(call, channel);
}

static Ref<Response> Authorise(Call& call) {
    auto request = call.Body<PusherAuthRequest>();
    if (!MaySubscribe(call, request->ChannelName)) return Response::Failure(Errors::General::Unauthorized);
    auto answer = Make<PusherAuthResponse>();
    // Reached only after the check above. The answer is made for this user, socket and channel
    // together.
    answer->Auth = call.push.Authorise(call.userId, request->SocketId, request->ChannelName);
    return Response::Success<PusherAuthResponse>(answer);
}

// Each channel is judged by itself, so a refused one gets an error in its own item while the
// request as a whole succeeds.
static Ref<Response> AuthoriseAll(Call& call) {
    static constexpr size_t MaxChannels = 1000;
    auto request = call.Body<PusherMultiAuthRequest>();
    auto answer = Make<PusherMultiAuthResponse>();
    // Names beyond the limit get no item at all: 1200 names bring 1000 items, in the order of the
    // request.
    for (auto& channel : request->ChannelNames | std::views::take(MaxChannels)) {
        // The list and this variable refer to the same item, so what is set below shows up in the
        // answer.
        auto item = answer->Channels.emplace_back(Make<PusherMultiAuthItem>());
        item->Channel = channel;
        item->IsSuccess = MaySubscribe(call, channel);
        if (item->IsSuccess) {
            item->Auth = call.push.Authorise(call.userId, request->SocketId, channel);
        } else {
            item->Error = Errors::General::Unauthorized.Message;
        }
    }
    return Response::Success<PusherMultiAuthResponse>(answer);
}

Routes ChannelRoutes() {
    return {
        {Api::AuthorizePusher, Authorise},
        {Api::AuthorizePusherChannels, AuthoriseAll},
    };
}

}

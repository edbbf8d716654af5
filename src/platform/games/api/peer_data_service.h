// Small messages between the players of a game. They aren't stored in the game's record. The server passes
// them on, but doesn't repeat lost ones.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

class IPeerDataUpdaterService : public virtual IBaseService {
public:
    virtual void SendData(const Text& channel, Ref<PeerDataMessageDto> message,
        std::vector<int> targetPlayers, bool requiresFeedback) = 0;

    // Calls `onMessage` for messages of exactly this type, and `onAnswerRequested` if the sender wants an
    // answer.
    template <class Message>
    Connection SubscribeToMessages(Text channel, Function<void(int senderId, const Message&)> onMessage,
        Function<void(int senderId)> onAnswerRequested = nullptr) {
        return _messageReceived.Connect(
            [channel, received = std::move(onMessage), requested = std::move(onAnswerRequested)](
                const PeerDataUpdaterEvent& event) {
                if (event.Channel != channel || &event.Message->recordType() != &Message::record) return;
                received(event.InformedBy, static_cast<const Message&>(*event.Message));
                if (event.RequiresFeedback && requested) requested(event.InformedBy);
            });
    }

protected:
    Signal<const PeerDataUpdaterEvent&> _messageReceived;  // the event always has a message
};

}

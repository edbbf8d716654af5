// Small messages between the players of a game, past its record. The server passes them on; one that is lost stays lost.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

class IPeerDataUpdaterService : public virtual IBaseService {
public:
    virtual void SendData(const Text& channel, Ref<PeerDataMessageDto> message,
        std::vector<int> targetPlayers, bool requiresFeedback) = 0;

    // Those of exactly this type. `requested` hears of a sender who wants an answer.
    template <class Message>
    Connection Listen(Text channel, Function<void(int informedBy, const Message&)> received,
        Function<void(int informedBy)> requested = nullptr) {
        return _arrived.Connect([channel, received = std::move(received), requested = std::move(requested)](
                                    const PeerDataUpdaterEvent& event) {
            if (event.Channel != channel || &event.Message->recordType() != &Message::record) return;
            received(event.InformedBy, static_cast<const Message&>(*event.Message));
            if (event.RequiresFeedback && requested) requested(event.InformedBy);
        });
    }

protected:
    Signal<const PeerDataUpdaterEvent&> _arrived;  // never without a message
};

}

// Subscribes to channels, on which the server pushes events. The player's own channel is always subscribed.
// Game rooms and tournaments have more. A server event (server_events.h) is raised as its record, and any
// other event as a PusherDomainEvent.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/error_row.h"

namespace Kindrel {

struct PusherDomainEvent {
    Text Name, Data;
};

// The connection for pushed events is back. Events that were sent in the meantime are lost.
struct NewsMissedEvent {};

namespace PusherErrors {
inline constexpr ErrorRow StaleChannel{
    -50001, 400, "Stale unsubscribed channel, probably failed to authorize"};
inline constexpr ErrorRow EarlyUnsubscribe{-50002, 400, "Unsubscribed before subscription finished"};
}

class IPusherService {
public:
    virtual ~IPusherService() = default;

    // Calls back with null when the channel is subscribed. The subscription survives a lost connection. A
    // name without the prefix "private-" or "presence-" gets "private-".
    virtual void Subscribe(const Text& channelName, Answer<Ref<Error>> callback) = 0;
    virtual void SubscribeBatch(
        const std::vector<Text>& channelNames, Function<void(Ref<Error>, Text channelName)> callback) = 0;
    // Ends the subscription for all who have subscribed. Those who still wait for it get EarlyUnsubscribe.
    virtual void Unsubscribe(const Text& channelName) = 0;
    virtual bool IsConnected() const = 0;
};

}

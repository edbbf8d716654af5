// What the server tells without being asked comes on channels. The player's own is always subscribed; rooms and tournaments
// add theirs. A server event is raised as its record (server_events.h), anything else as a PusherDomainEvent.
#pragma once
#include "base/answer.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/error_row.h"

namespace Kindrel {

struct PusherDomainEvent {
    Text Name, Data;
};

// The server's news come again: those of the time without a connection are lost.
struct NewsMissedEvent {};

namespace PusherErrors {
inline constexpr ErrorRow StaleChannel{
    -50001, 400, "Stale unsubscribed channel, probably failed to authorize"};
inline constexpr ErrorRow EarlyUnsubscribe{-50002, 400, "Unsubscribed before subscription finished"};
}

class IPusherService {
public:
    virtual ~IPusherService() = default;

    // The wish outlasts lost connections. A name without "private-" or "presence-" gets the first. No error is success.
    virtual void Subscribe(const Text& channelName, Answer<Ref<Error>> callback) = 0;
    virtual void SubscribeBatch(
        const std::vector<Text>& channelNames, Function<void(Ref<Error>, Text channelName)> callback) = 0;
    virtual void Unsubscribe(const Text& channelName) = 0;
    virtual bool IsConnected() const = 0;
};

}

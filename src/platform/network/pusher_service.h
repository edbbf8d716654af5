// Receives the events that the server pushes while a player is signed in. It sends a long request, which the
// server answers when there are events, and then the next one (server/core/push.h). The key and the address
// for it come with each new session.
#pragma once
#include "base/routine.h"
#include "base/signal.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/network/api/pusher_service.h"

namespace Kindrel {

class NetworkService;
class UserService;

class PusherService : public IPusherService {
public:
    PusherService();

    void Subscribe(const Text& channelName, Answer<Ref<Error>> callback) override;
    void SubscribeBatch(
        const std::vector<Text>& channelNames, Function<void(Ref<Error>, Text)> callback) override;
    void Unsubscribe(const Text& channelName) override;
    bool IsConnected() const override { return !_socketId.empty(); }

    static inline bool VerboseLogging = false;  // logs every event and every subscription
    // Disconnects, and forgets the key and all channels. The next session brings a new key.
    void Reset();
    static Text FixChannel(const Text& name);  // adds "private-" to a name without a prefix

private:
    struct ChannelSummary {
        std::vector<Answer<Ref<Error>>> Callbacks;  // called when the current attempt to subscribe ends
        bool IsSubscribed = false;  // on the current connection
        double CreatedAt = 0;  // when the last attempt began or ended, by Frame::RealNow
        bool Retried = false;  // the second attempt has begun; if it fails, too, the channel is removed
    };

    // ---- The connection ----
    void UpdateConfig(const Text& key, const Text& cluster);
    void SetPaused(bool paused);
    Routine EnsureConnection();
    Routine ReceiveEvents();
    void Disconnect();

    // ---- Channels ----
    // Adds the channel if it is new, and calls back when it is subscribed. Returns true if no other caller
    // waits for the subscription, so that this one has to start it.
    bool RequestChannel(const Text& name, Answer<Ref<Error>> callback);
    Routine AuthorizeChannels(std::vector<Text> names);
    Routine Join(Text name, Text auth);  // without `auth`, asks the server for it first
    void FinishSubscription(const Text& name, const Ref<Error>& error);
    Routine RetryAndRemoveStaleChannels();
    Text UserChannelName() const;

    // ---- Events ----
    void HandleEvent(const Text& name, const Text& data);
    Routine PumpEvents();

    Text _key, _cluster;
    std::string _socketId;  // the connection's id; empty while there is no connection
    bool _hasBeenSubscribed = false;  // the player's own channel has been subscribed since Reset
    std::optional<double> _pausedAt;
    OrderedMap<Text, Ref<ChannelSummary>> _channels;  // all wanted ones; each new connection joins them
    std::deque<Function<void()>> _events;  // to be raised, one in each frame

    Service<NetworkService> _network;
    Service<UserService> _user;
    Connections _connections;
    RoutineHandle _keepAliveRoutine, _receiveRoutine, _pumpRoutine;
    Routines _routines;
    Routines _routinesOfConnection;  // stopped when the connection ends
};

}

// Keeps the one connection on which the server pushes, for as long as somebody is signed in. It is a request that waits
// for news, asked again and again (server/core/push.h); its key and address come with each session.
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
    bool IsConnected() const override { return !_socket.empty(); }

    static inline bool VerboseLogging = false;  // of what comes and what is joined
    void Reset();  // forgets key and channels, until the next session
    static Text FixChannel(const Text& name);

private:
    struct ChannelSummary {
        std::vector<Answer<Ref<Error>>> Callbacks;  // who waits for it to be subscribed
        bool IsSubscribed = false;
        double CreatedAt = 0;  // when the present try began
        bool Retried = false;
    };

    // ---- The connection ----
    void UpdateConfig(const Text& key, const Text& cluster);
    void SetPaused(bool paused);
    Routine EnsureConnection();
    Routine Listen();
    void Disconnect();

    // ---- Channels ----
    bool Want(const Text& name, Answer<Ref<Error>> callback);  // true when nobody has asked for it yet
    Routine AuthorizeAsABatch(std::vector<Text> names);
    Routine Join(Text name, Text auth);
    void Finish(const Text& name, const Ref<Error>& error);
    Routine RetryAndRemoveStaleChannels();
    Text UserChannelName() const;

    // ---- What comes ----
    void HandleEvent(const Text& name, const Text& data);
    Routine PumpEvents();

    Text _key, _cluster;
    std::string _socket;  // empty while there is no connection
    bool _wasHeard = false;  // the player's own channel has been subscribed before
    std::optional<double> _pausedAt;
    OrderedMap<Text, Ref<ChannelSummary>> _channels;
    std::deque<Function<void()>> _events;  // one is raised in each frame

    Service<NetworkService> _network;
    Service<UserService> _user;
    Connections _connections;
    RoutineHandle _keeping, _listening, _pumping;
    Routines _routines, _ofConnection;
};

}

/*
 * Keeps a connection to a push server over plain HTTP requests and turns its messages into domain
 * events. EnsureConnection checks at intervals whether ReceiveEvents has to be started, which
 * opens the connection, has the known channels joined and then asks for events until a request
 * fails. Subscriptions are kept in `_channels` independently of the connection, so each new
 * connection joins them again. Events go through a queue that raises one per frame. Routines in
 * `_routinesOfConnection` end with the connection, while those in `_routines` go on.
 */
#include "platform/network/pusher_service.h"

#include "base/awaited.h"
#include "base/encoding.h"
#include "base/json.h"
#include "engine/http.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/teardown_events.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/log.h"
#include "platform/network/api/records/settings.h"
#include "platform/network/network_request_factory.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

using Engine::Http;

// All in seconds.
static constexpr double OnlineCheckInterval = 2;  // between checks whether a connection has to be opened
static constexpr double OfflineCheckInterval = 1;  // the same, while the server can't be reached
static constexpr double PusherRequestTimeout = 10;  // for each request, except the one that waits for events
static constexpr double EventRequestTimeout = 40;  // for the request that waits for events
static constexpr double StaleCheckInterval = 5;  // between looks for channels that aren't subscribed
static constexpr double StaleAuthTimeout = 60;  // after the last attempt to subscribe, before the next one

PusherService::PusherService() {
    _connections += DomainEvents::RegisterDomainEventHandler<AppOpenEvent>(
        [this](auto& e) { UpdateConfig(e.Response->PusherKey, e.Response->PusherCluster); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedOutEvent>([this](auto&) { Reset(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<Harbix::TeardownStartEvent>([this](auto&) { Reset(); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>([this](auto&) {
        // Another player has signed in.
        if (IsConnected() && !_channels.Contains(UserChannelName())) Reset();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<Harbix::ApplicationPauseEvent>(
        [this](auto& e) { SetPaused(e.IsPaused); });
}

// ---- The connection ----

void PusherService::UpdateConfig(const Text& key, const Text& cluster) {
    // Comes before the assignments, because Disconnect still needs the old cluster for its last
    // request.
    if (key != _key || cluster != _cluster) Disconnect();
    _key = key;
    _cluster = cluster;
    _pausedAt.reset();
    // The previous routine may still be waiting or have ended after a refused key. Starting anew
    // looks for a connection at once and leaves only one such routine.
    _keepAliveRoutine.Stop();
    _keepAliveRoutine = _routines.Start(EnsureConnection());
}

void PusherService::Reset() {
    // Has to come first: it needs the cluster for its request, and stops the routines that work
    // with the channels cleared below.
    Disconnect();
    // An empty key also ends the loop in EnsureConnection when it next wakes up.
    _key = _cluster = nullptr;
    // For the next player, the first subscription is no reconnection, so no news count as missed.
    _hasBeenSubscribed = false;
    _events.clear();
    _channels.Clear();
}

void PusherService::SetPaused(bool paused) {
    // Without the setting, the connection stays open: a player who has minimised the game still waits for
    // news.
    if (paused && !_pausedAt && Settings::PusherDisconnectOnPause()) {
        // A second pause event doesn't get here, so the time of the first one is kept.
        _pausedAt = Frame::RealNow();
        Disconnect();
    } else if (!paused && _pausedAt) {
        // Channels don't become stale during the pause.
        for (auto& [name, channel] : _channels) channel->CreatedAt += Frame::RealNow() - *_pausedAt;
        // Example: a channel from second 100, a pause from 130 to 430. CreatedAt moves to 400, and
        // the channel is still 30 seconds old.
        _pausedAt.reset();
    }
}

// Also serves as the retry after a lost connection: ReceiveEvents simply ends, and the next check
// here starts it again.
Routine PusherService::EnsureConnection() {
    while (!_key.Empty()) {
        bool isOnline = _network->IsOnline();
        // The last condition prevents a second connection while one is being opened or in use.
        if (isOnline && !_pausedAt && _user->IsLoggedIn() && !_receiveRoutine.IsRunning()) {
            _receiveRoutine = _routinesOfConnection.Start(ReceiveEvents());
        }
        co_await RealSeconds(isOnline ? OnlineCheckInterval : OfflineCheckInterval);
    }
}

Routine PusherService::ReceiveEvents() {
    auto answer = co_await Http::Send({.url = Concat(_cluster, "?key=", UrlEscape(_key)),
        .method = "POST",
        .timeoutSeconds = PusherRequestTimeout});
    if (answer.status == 403) {
        Log::Warn("Pusher: Unrecoverable error (the key is refused), will stay disconnected");
        // Without a key, EnsureConnection ends too. Only UpdateConfig with a new key starts it
        // again.
        _key = _cluster = nullptr;
    }
    if (answer.error == Engine::HttpError::Connection) {
        // Only NetworkService tells the game that the server is gone, and waits for its return. It notices
        // that only when one of its own requests fails. The player may not cause any now, so this one is
        // sent.
        _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            Api::GetFeatures().At(NetworkRequestPriority::Alone), nullptr));
    }
    // No socket has been assigned yet, so there is nothing to close. EnsureConnection makes the
    // next attempt.
    if (!answer.Ok()) co_return;
    try {
        _socketId = ParseJson(answer.Text())["socket"].As<Text>().Str();
        // The player's own channel is always wanted, even if no one has subscribed to it.
        RequestChannel(UserChannelName(), nullptr);
        // Includes the channels of an earlier connection and those requested while there was none.
        std::vector<Text> names;
        for (auto& [name, channel] : _channels) names.push_back(name);
        _routinesOfConnection.Start(AuthorizeChannels(names));
        _routinesOfConnection.Start(RetryAndRemoveStaleChannels());
        for (;;) {
            // The server may hold this request open until it has events, hence the longer timeout.
            answer = co_await Http::Send({.url = Concat(_cluster, '/', UrlEscape(_socketId)),
                .timeoutSeconds = EventRequestTimeout,
                .isLongPoll = true});
            // A timeout or an error ends the connection. The next one gets a new socket, so all
            // channels have to be joined again.
            if (!answer.Ok()) break;
            const Value events = ParseJson(answer.Text());
            for (auto& message : events.As<Value::List>()) {
                HandleEvent(message["event"].ToText(), message["data"].ToText());
            }
            // Prevents a request in every frame if the server answers at once.
            if (events.As<Value::List>().empty()) co_await RealSeconds(0.15);
        }
    } catch (const Exception& failure) {
        Log::Warn(Concat("Pusher: Exception during connect: ", failure.what()));
    }
    Disconnect();
}

// Closes the connection but keeps the channels, so that the next connection can join them. The
// server is told without waiting for its answer. The socket is cleared after that, because the
// address of the request contains it.
void PusherService::Disconnect() {
    if (IsConnected()) {
        Http::Send({.url = Concat(_cluster, '/', UrlEscape(_socketId)),
                       .method = "DELETE",
                       .timeoutSeconds = PusherRequestTimeout},
            [](auto) {});
    }
    _socketId.clear();
    for (auto& [name, channel] : _channels) channel->IsSubscribed = false;
    // Comes last, because ReceiveEvents is one of these routines and calls this method itself.
    _routinesOfConnection.StopAll();
}

// ---- Channels ----

Text PusherService::FixChannel(const Text& name) {
    // "news" becomes "private-news", while "presence-room" stays as it is. All methods for callers
    // use this form, so both spellings mean the same channel.
    const bool hasPrefix = name.View().starts_with("private-") || name.View().starts_with("presence-");
    return hasPrefix ? name : Text("private-" + name.Str());
}

Text PusherService::UserChannelName() const {
    return ServerEventUtils::GetUserChannelName(_user->User->Id);
}

// Returns whether the caller has to start joining. If two callers ask for the same channel before
// it is joined, the first gets true and the second false, and both callbacks wait for the one
// result. For a channel that is already subscribed, the callback is called at once.
bool PusherService::RequestChannel(const Text& name, Answer<Ref<Error>> callback) {
    if (!_channels.Contains(name)) _channels.Add(name, Make<ChannelSummary>());
    auto channel = _channels.Get(name);
    if (channel->IsSubscribed) {
        callback(nullptr);
        return false;
    }
    channel->Callbacks.push_back(std::move(callback));
    return channel->Callbacks.size() == 1;
}

void PusherService::Subscribe(const Text& channelName, Answer<Ref<Error>> callback) {
    Text name = FixChannel(channelName);
    const bool mustJoin = RequestChannel(name, std::move(callback));
    // Without a connection, the channel just stays in the list, from which ReceiveEvents takes it
    // later.
    if (mustJoin && IsConnected()) _routinesOfConnection.Start(Join(name, nullptr));
}

void PusherService::SubscribeBatch(
    const std::vector<Text>& channelNames, Function<void(Ref<Error>, Text)> callback) {
    // One callback serves all channels and is called separately for each, so the functions below
    // share it.
    auto sharedCallback = Make<Function<void(Ref<Error>, Text)>>(std::move(callback));
    std::vector<Text> names;
    for (auto& channelName : channelNames) {
        Text name = FixChannel(channelName);
        // The name is captured with its prefix, so the caller gets back "private-news" even after
        // asking for "news".
        auto onFinished = [sharedCallback, name](Ref<Error> error) {
            if (*sharedCallback) (*sharedCallback)(std::move(error), name);
        };
        // Leaves out channels that are subscribed already or are being joined for someone else.
        if (RequestChannel(name, onFinished)) names.push_back(name);
    }
    if (!names.empty() && IsConnected()) _routinesOfConnection.Start(AuthorizeChannels(names));
}

void PusherService::Unsubscribe(const Text& channelName) {
    Text name = FixChannel(channelName);
    auto channel = _channels.Get(name);
    if (!channel) return;
    // Removed before the callbacks run, so that a Join under way finds its channel gone, and a
    // callback may subscribe to the same name again.
    _channels.Remove(name);
    if (IsConnected()) {
        Http::Send({.url = Concat(_cluster, '/', UrlEscape(_socketId), '/', UrlEscape(name)),
                       .method = "DELETE",
                       .timeoutSeconds = PusherRequestTimeout},
            [](auto) {});
    }
    // Only callers still waiting for the subscription are left here. FinishSubscription has
    // emptied the list of a joined channel.
    for (auto& callback : channel->Callbacks) callback(PusherErrors::EarlyUnsubscribe);
}

// Asks for the authorisation of all channels in one request. For a channel that isn't granted, Join asks
// again, because only the answer to a single request contains the error.
Routine PusherService::AuthorizeChannels(std::vector<Text> names) {
    // Restarts the waiting time, so that the channels don't count as stale during this request.
    for (auto& name : names) _channels.Get(name)->CreatedAt = Frame::RealNow();
    auto request = Make<PusherMultiAuthRequest>();
    request->ChannelNames = names;
    request->SocketId = _socketId;
    Awaited<Ref<ResponseOf<PusherMultiAuthResponse>>> answer;
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::AuthorizePusherChannels(request).At(NetworkRequestPriority::Alone), answer.Callback()));
    // Goes on after ten seconds even without an answer. Each channel then asks for itself in Join.
    co_await Until([answer] { return answer.Ready(); }, PusherRequestTimeout);

    std::map<Text, Text> authByChannel;
    if (answer.Ready() && answer.Result()->Data) {
        for (auto& item : answer.Result()->Data->Channels) {
            if (item && item->IsSuccess) {
                authByChannel[item->Channel] =
                    ToJson(Value::Map{{"auth", item->Auth}, {"channel_data", item->ChannelData}});
            }
        }
    }
    // For a channel without an entry, the index operator gives a null text, which tells Join to
    // ask for the authorisation itself.
    for (auto& name : names) _routinesOfConnection.Start(Join(name, authByChannel[name]));
}

Routine PusherService::Join(Text name, Text auth) {
    auto channel = _channels.Get(name);
    // The channel may have been unsubscribed since this routine was planned.
    if (!channel) co_return;
    channel->CreatedAt = Frame::RealNow();
    if (auth == nullptr) {
        auto request = Make<PusherAuthRequest>();
        request->ChannelName = name;
        request->SocketId = _socketId;
        Awaited<Ref<ResponseOf<PusherAuthResponse>>> answer;
        _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
            Api::AuthorizePusher(request).At(NetworkRequestPriority::Alone), answer.Callback()));
        co_await Until([answer] { return answer.Ready(); }, PusherRequestTimeout);
        // Compares the object, not just the name: during the wait, the channel may have been
        // removed and requested again, which makes a new object with its own attempt.
        if (_channels.Get(name) != channel) co_return;
        // A timeout is kept apart from a refusal, because FinishSubscription leaves the channel in
        // the list after a timeout.
        if (!answer.Ready()) co_return FinishSubscription(name, Errors::General::NetworkRequestTimedOut);
        auto authorization = answer.Result()->Data;
        if (!authorization) {
            co_return FinishSubscription(name,
                answer.Result()->Error ? answer.Result()->Error : Ref<Error>(Errors::General::Unauthorized));
        }
        auth =
            ToJson(Value::Map{{"auth", authorization->Auth}, {"channel_data", authorization->ChannelData}});
    }
    // The authorisation goes to the push server, which isn't reached through NetworkService. A
    // failure isn't reported to the callbacks here, so they keep waiting.
    auto answer =
        co_await Http::Send({.url = Concat(_cluster, '/', UrlEscape(_socketId), '/', UrlEscape(name)),
            .method = "POST",
            .body = AsBytes(auth),
            .timeoutSeconds = PusherRequestTimeout});
    // After a failure, RetryAndRemoveStaleChannels tries a second time, or the next connection does.
    if (answer.Ok() && _channels.Get(name) == channel) FinishSubscription(name, nullptr);
}

// Ends an attempt to subscribe. After an error, the channel is removed, except for the player's own channel
// and after a timeout: then there will be another attempt.
void PusherService::FinishSubscription(const Text& name, const Ref<Error>& error) {
    // The channel must still be in the list. The callers check this just before.
    auto channel = _channels.Get(name);
    if (VerboseLogging) {
        Log::Warn(
            "Pusher: a channel was joined", {{"name", name}, {"error", error ? error->Message : nullptr}});
    }
    channel->IsSubscribed = !error;
    channel->Retried = false;
    channel->CreatedAt = Frame::RealNow();
    if (error && !Errors::General::NetworkRequestTimedOut.Is(error) && name != UserChannelName()) {
        _channels.Remove(name);
    }
    // The list is emptied before the first call, and the state is already final. A callback can
    // therefore subscribe again without changing the list being walked through.
    for (auto& callback : std::exchange(channel->Callbacks, {})) callback(error);
    // The first success only sets the flag. Each later one means that the connection was lost in
    // between.
    if (!error && name == UserChannelName()) {
        // After a reconnection, the events of the time in between are lost.
        if (std::exchange(_hasBeenSubscribed, true)) DomainEvents::Raise(NewsMissedEvent{});
    }
}

// Gives each unfinished channel a second attempt and then gives up on it. With a look every 5
// seconds and a limit of 60, an attempt is given up a little over 60 to about 65 seconds after it
// began.
Routine PusherService::RetryAndRemoveStaleChannels() {
    for (;;) {
        co_await RealSeconds(StaleCheckInterval);
        if (_pausedAt || !_network->IsOnline()) continue;
        auto channels = _channels;  // a copy, because FinishSubscription may remove some
        for (auto& [name, channel] : channels) {
            if (channel->IsSubscribed) continue;
            if (Frame::RealNow() - channel->CreatedAt <= StaleAuthTimeout) continue;
            // A callback called earlier in this loop may have removed or replaced the channel.
            if (_channels.Get(name) != channel) continue;
            // The old value decides: false starts another Join, which also renews CreatedAt, and
            // true after a further wait ends in an error. For the player's own channel,
            // FinishSubscription resets the flag, and the attempts go on.
            if (std::exchange(channel->Retried, true)) {
                FinishSubscription(name, PusherErrors::StaleChannel);
            } else {
                _routinesOfConnection.Start(Join(name, nullptr));
            }
        }
    }
}

// ---- Events ----

static void RaiseServerEvent(const Text& data) {
    // Stands outside the try block, so PumpEvents catches the exception if the text can't be
    // parsed.
    const Value message = ParseJson(data);
    Text name = message["Type"].ToText();
    auto* event = ServerEvents::Find(name);
    // A type of event that this game doesn't know is ignored without a message.
    if (!event) return;
    try {
        auto bytes = FromBase64(message["Base64Data"].ToText());
        if (!bytes) throw FormatError("It is not in Base64");
        if (auto record = Service<ISerializer>()->Deserialize(*bytes, *event->type)) event->raise(*record);
    } catch (const Exception& failure) {
        Log::Error(Concat("Exception forwarding server event for eventName ", name, ": ", failure.what()));
    }
}

// Only queues the event, with copies of its texts, since it is raised in a later frame.
void PusherService::HandleEvent(const Text& name, const Text& data) {
    if (VerboseLogging) {
        Log::Warn("Pusher: an event has come", {{"name", name}, {"length", int(data.Size())}});
    }
    if (name == ServerEventUtils::EventName) {
        _events.push_back([data] { RaiseServerEvent(data); });
    } else {
        _events.push_back([name, data] { DomainEvents::Raise(PusherDomainEvent{name, data}); });
    }
    // Started in `_routines`, so events that have already come are still raised after a
    // disconnection.
    if (!_pumpRoutine.IsRunning()) _pumpRoutine = _routines.Start(PumpEvents());
}

Routine PusherService::PumpEvents() {
    for (;;) {
        // Waiting comes first, so no handler runs inside HandleEvent, and many messages at once
        // are spread over as many frames.
        co_await NextFrame();
        if (_events.empty()) co_return;
        // The event is taken out before it is raised, because a handler may lead to Reset, which
        // clears the queue.
        auto raiseEvent = std::move(_events.front());
        _events.pop_front();
        try {
            raiseEvent();
        } catch (const std::exception& failure) {
            // One failing handler must not end the routine and hold up the events behind it.
            Log::Warn(Concat("Pusher: Swallowing exception from event queue: ", failure.what()));
        }
    }
}

}

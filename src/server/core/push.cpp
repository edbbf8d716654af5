/*
 * Delivers events to clients by long polling. A client opens a connection, has its channels signed
 * by Authorise, joins them with these signatures, and then asks again and again for the contents
 * of its mailbox. Senders pack an event at once but put it into mailboxes only after the database
 * transaction has committed. One lock guards the connections, the scheduled messages and the count
 * of waiting requests, and `_changed` wakes the waiting requests after a change that concerns
 * them. No thread watches the scheduled messages: the waiting requests deliver those that are due.
 */
#include "server/core/push.h"

#include "base/encoding.h"
#include "base/guid.h"
#include "base/hash.h"
#include "base/json.h"
#include "base/simulated_time.h"
#include "base/strings.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/clock.h"
#include "server/core/database.h"
#include "server/core/packing.h"

namespace Lexaro::Server {

using namespace std::chrono_literals;
static constexpr auto MaxWait = 20s;              // then a request is answered without events
static constexpr auto MaxIdleTime = 60s;          // then a client that hasn't asked is gone
static constexpr auto ClockCheckInterval = 40ms;  // while there are events for later
static constexpr int MaxWaitingRequests = 150;    // each occupies a thread
static constexpr size_t MaxConnections = 10;      // of one player
// A connection with more unread JSON than this is closed, so that a client that stops asking can't
// fill the memory.
static constexpr size_t MaxMailboxBytes = 1 << 20;

// Tells how long clients have been idle. In simulated time, tests move it.
static std::chrono::steady_clock::time_point SteadyNow() {
    using Clock = std::chrono::steady_clock;
    const auto simulated = SimulatedTime::Elapsed();
    return simulated ? Clock::time_point(simulated->Ticks() * 100ns) : Clock::now();
}

// The secret is new at each start, so signatures from an earlier run no longer match.
Push::Push() : _secret(Guid::New().Digits()) {}

// The signature covers both names, so it can't be used for another socket or channel. Handle
// computes it again to compare, and nothing has to be stored.
std::string Push::Sign(std::string_view socket, std::string_view channel) const {
    return Concat(key, ":", HexLower(HmacSha256(_secret, Concat(socket, ":", channel))));
}

std::string Push::Authorise(int userId, std::string_view socket, std::string_view channel) {
    std::lock_guard hold(_lock);
    if (auto connection = _connections.find(socket); connection != _connections.end()) {
        connection->second.users.insert(userId);
    }
    std::vector<decltype(_connections)::iterator> userConnections;
    for (auto connection = _connections.begin(); connection != _connections.end(); ++connection) {
        if (connection->second.users.contains(userId)) userConnections.push_back(connection);
    }
    // A call adds at most one connection to the user's, so closing one is enough to get back to
    // the limit. The one that was answered longest ago goes, and a request still waiting on it
    // wakes and gets 404.
    if (userConnections.size() > MaxConnections) {
        _connections.erase(std::ranges::min(
            userConnections, {}, [](auto connection) { return connection->second.lastAnswer; }));
        _changed.notify_all();
    }
    return Sign(socket, channel);
}

void Push::CloseConnections(int userId) {
    Database::Transaction::AfterCommit([this, userId] {
        std::lock_guard hold(_lock);
        std::erase_if(_connections, [&](auto& entry) { return entry.second.users.contains(userId); });
        _changed.notify_all();
    });
}

// The number of path parts selects the action: one opens a connection, two wait for events or
// close it, and three join or leave a channel.
Push::Answer Push::Handle(
    std::string_view method, std::string_view path, std::string_view query, std::string_view body) {
    auto parts = Split(path, "/", true);  // "push", the socket, the channel
    std::unique_lock hold(_lock);
    if (parts.size() == 1) {
        if (method != "POST" || !SameSecret(query, Concat("key=", key))) return {403, {}};
        const auto now = SteadyNow();
        // Idle connections are cleared out when somebody opens a new one. A client that keeps
        // asking isn't affected, because a wait lasts about 20 seconds and its answer renews
        // `lastAnswer`.
        std::erase_if(_connections, [&](auto& entry) { return now - entry.second.lastAnswer > MaxIdleTime; });
        std::string socket = Guid::New().Digits();
        _connections[socket].lastAnswer = now;
        return {200, ToJson(Value::Map{{"socket", socket}})};
    }

    std::string socket = parts[1].Str();
    auto connection = _connections.find(socket);
    if (connection == _connections.end()) return {404, {}};
    if (parts.size() == 2) {
        if (method == "GET") {
            // WaitForEvents takes the lock itself, and looks the connection up again because it
            // may vanish in between.
            hold.unlock();
            return WaitForEvents(socket);
        }
        _connections.erase(connection);
        _changed.notify_all();
        return {};
    }

    // The signature was made for the plain channel name, so the escapes must be undone before
    // comparing.
    std::string channel = UrlUnescape(parts[2]);
    auto& channels = connection->second.channels;
    if (method == "DELETE") {
        channels.erase(channel);
        return {};
    }
    Value auth = ParseJson(body)["auth"];
    if (!auth.Is<Text>() || !SameSecret(auth.As<Text>(), Sign(socket, channel))) return {403, {}};
    channels.insert(channel);
    return {};
}

void Push::Mailbox::Add(std::string json) {
    // The count must stay the sum of the sizes in the queue. RemoveAll subtracts what it takes
    // out.
    _byteCount += json.size();
    _events.push_back({std::move(json), SimulatedTime::Elapsed()});
}

std::string Push::Mailbox::RemoveAll() {
    const auto now = SimulatedTime::Elapsed();
    std::vector<std::string> removed;
    // In simulated time, events of the current moment stay for the next request.
    for (; !IsEmpty() && (!now || _events.front().sent < now); _events.pop_front()) {
        // The size is read first, because the next line moves the text away.
        _byteCount -= _events.front().json.size();
        removed.push_back(std::move(_events.front().json));
    }
    return Concat("[", Join(removed, ","), "]");
}

Push::Answer Push::WaitForEvents(const std::string& socket) {
    std::unique_lock hold(_lock);
    auto connection = _connections.find(socket);
    if (connection == _connections.end()) return {404, {}};
    if (_waitingCount >= MaxWaitingRequests) return {503, {}};
    ++_waitingCount;
    // A shared_ptr runs its deleter even for a null pointer, so the count drops on every way out.
    // It is declared after `hold` and so destroyed before it, while the lock is still held.
    std::shared_ptr<void> endOfWait(nullptr, [this](void*) { --_waitingCount; });
    // If a second request comes for the same socket, the number goes from 1 to 2. The first one
    // wakes, sees that its number is old, and gives up.
    const int requestNumber = ++connection->second.requestCount;
    // Ends an older request that still waits for events of this connection.
    _changed.notify_all();
    // In simulated time the end is now: the loop delivers what is due, and then leaves without
    // sleeping.
    const auto end = std::chrono::steady_clock::now() + (SimulatedTime::Elapsed() ? 0s : MaxWait);
    for (;;) {
        // This delivers due messages for all connections, not just this one. Deliver may erase
        // connections, and so may others during the wait, which is why the connection is looked up
        // afresh in each round.
        while (!_scheduledMessages.empty() &&
            _scheduledMessages.begin()->first <= Clock::Instance()->ServerTime()) {
            Deliver(_scheduledMessages.extract(_scheduledMessages.begin()).mapped());
        }
        // This wait is over if the connection was closed, if a newer request has
        // come, or if there are events.
        connection = _connections.find(socket);
        const bool isOver = connection == _connections.end() ||
            connection->second.requestCount != requestNumber || !connection->second.mailbox.IsEmpty();
        if (isOver || std::chrono::steady_clock::now() >= end) break;
        // Nothing signals that a scheduled time has come, so the clock is checked every 40 ms
        // while a message is pending. Otherwise a notification or the end of the wait is enough.
        if (_scheduledMessages.empty()) {
            _changed.wait_until(hold, end);
        } else {
            _changed.wait_for(hold, ClockCheckInterval);
        }
    }
    if (connection == _connections.end()) return {404, {}};
    // The older request leaves the mailbox alone, so that the events go to the newer one.
    if (connection->second.requestCount != requestNumber) return {200, "[]"};
    connection->second.lastAnswer = SteadyNow();
    return {200, connection->second.mailbox.RemoveAll()};
}

// The data is JSON inside a JSON string, so it is encoded twice. This happens once per event,
// however many connections receive it.
Push::Message::Message(const Text& to, const Record& event) : channel(to.Str()) {
    std::string data =
        ToJson(Value::Map{{"Base64Data", Base64(Pack(event))}, {"Type", event.recordType().Name()}});
    json = ToJson(Value::Map{{"channel", channel}, {"event", ServerEventUtils::EventName}, {"data", data}});
}

// The caller must hold the lock. If `otherChannel` is given, a connection must have joined both
// channels.
void Push::Deliver(const Message& message, std::string_view otherChannel) {
    for (auto& [socket, connection] : _connections) {
        auto& channels = connection.channels;
        if (channels.contains(message.channel) && (otherChannel.empty() || channels.contains(otherChannel))) {
            connection.mailbox.Add(message.json);
        }
    }
    // Connections are erased only after the loop, since erasing the current one would break the
    // iteration.
    CloseAbandonedConnections();
    _changed.notify_all();
}

void Push::CloseAbandonedConnections() {
    std::erase_if(
        _connections, [](auto& entry) { return entry.second.mailbox.ByteCount() > MaxMailboxBytes; });
}

void Push::Send(int userId, const Record& event) {
    Send(userId, ServerEventUtils::GetUserChannelName(userId), event);
}

void Push::Send(int userId, const Text& channel, const Record& event) {
    // The message is built now, because the reference to the event may no longer be valid when the
    // transaction commits.
    Database::Transaction::AfterCommit([this, userId, message = Message(channel, event)] {
        std::lock_guard hold(_lock);
        Deliver(message, ServerEventUtils::GetUserChannelName(userId).View());
    });
}

void Push::SendToAll(const Record& event) {
    Database::Transaction::AfterCommit([this, message = Message("", event)] {
        std::lock_guard hold(_lock);
        // Goes to every connection, whatever channels it has joined.
        for (auto& [socket, connection] : _connections) connection.mailbox.Add(message.json);
        CloseAbandonedConnections();
        _changed.notify_all();
    });
}

void Push::SendAt(DateTime time, const Text& channel, const Record& event) {
    Database::Transaction::AfterCommit([this, time, message = Message(channel, event)] {
        std::lock_guard hold(_lock);
        _scheduledMessages.emplace(time, message);
        // A request that sleeps until its end must wake to begin checking the clock.
        _changed.notify_all();
    });
}

void Push::Reschedule(const Text& channel, std::function<DateTime(DateTime)> newTime) {
    Database::Transaction::AfterCommit([this, channel = channel.Str(), newTime = std::move(newTime)] {
        std::lock_guard hold(_lock);
        // The messages are all taken out before any is put back. Otherwise one moved from 10:00 to
        // 10:05 could turn up again later in the loop and be moved twice.
        std::vector<decltype(_scheduledMessages)::node_type> moved;
        for (auto next = _scheduledMessages.begin(); next != _scheduledMessages.end();) {
            const auto message = next++;
            if (message->second.channel == channel) moved.push_back(_scheduledMessages.extract(message));
        }
        for (auto& message : moved) {
            message.key() = newTime(message.key());
            _scheduledMessages.insert(std::move(message));
        }
        _changed.notify_all();
    });
}

bool Push::HasSubscriber(std::string_view channel) {
    std::lock_guard hold(_lock);
    return std::ranges::any_of(_connections, [&](auto& entry) {
        // A client that has gone silent may still be in the map, so its last answer must also be
        // recent.
        return entry.second.channels.contains(channel) && SteadyNow() - entry.second.lastAnswer < MaxIdleTime;
    });
}

}

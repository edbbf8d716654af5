#include "server/core/push.h"

#include "base/encoding.h"
#include "base/guid.h"
#include "base/hash.h"
#include "base/json.h"
#include "base/simulated_time.h"
#include "base/strings.h"
#include "platform/foundation/api/server_event_utils.h"
#include "platform/foundation/clock.h"
#include "server/core/packing.h"

namespace Lexaro::Server {

using namespace std::chrono_literals;
static constexpr auto LongestWait = 20s;          // then a request is answered without events
static constexpr auto LongestSilence = 60s;       // then a client that hasn't asked is gone
static constexpr auto BetweenLooks = 40ms;        // at the clock, while there are events for later
static constexpr int MostWaiting = 150;           // requests; each occupies a thread
static constexpr size_t MostConnections = 10;     // of one player
static constexpr size_t MostBytesKept = 1 << 20;  // of events that a client hasn't fetched

// The state of Push::Silence in this thread.
static thread_local bool isSilent = false;
static thread_local bool isBroken = false;
static bool MaySend() {
    isBroken |= isSilent;
    return !isSilent;
}

Push::Silence::Silence() {
    isSilent = true;
    isBroken = false;
}
Push::Silence::~Silence() {
    isSilent = false;
}
bool Push::Silence::IsBroken() const {
    return isBroken;
}

Push::Push() : _secret(Guid::New().Digits()) {}

std::string Push::Sign(std::string_view socket, std::string_view channel) const {
    return Concat(key, ":", HexLower(HmacSha256(_secret, Concat(socket, ":", channel))));
}

std::string Push::Authorise(int userId, std::string_view socket, std::string_view channel) {
    std::lock_guard hold(_lock);
    if (auto connection = _connections.find(socket); connection != _connections.end()) {
        connection->second.users.insert(userId);
    }
    std::vector<decltype(_connections)::iterator> ofUser;
    for (auto connection = _connections.begin(); connection != _connections.end(); ++connection) {
        if (connection->second.users.contains(userId)) ofUser.push_back(connection);
    }
    if (ofUser.size() > MostConnections) {
        _connections.erase(
            std::ranges::min(ofUser, {}, [](auto connection) { return connection->second.asked; }));
        _changed.notify_all();
    }
    return Sign(socket, channel);
}

void Push::Drop(int userId) {
    if (!MaySend()) return;
    std::lock_guard hold(_lock);
    std::erase_if(_connections, [&](auto& entry) { return entry.second.users.contains(userId); });
    _changed.notify_all();
}

Push::Answer Push::Handle(
    std::string_view method, std::string_view path, std::string_view query, std::string_view body) {
    auto parts = Split(path, "/", true);  // "push", the socket, the channel
    std::unique_lock hold(_lock);
    if (parts.size() == 1) {
        if (method != "POST" || !SameSecret(query, Concat("key=", key))) return {403, {}};
        auto now = std::chrono::steady_clock::now();
        std::erase_if(_connections, [&](auto& entry) { return now - entry.second.asked > LongestSilence; });
        std::string socket = Guid::New().Digits();
        _connections[socket].asked = now;
        return {200, ToJson(Value::Map{{"socket", socket}})};
    }

    std::string socket = parts[1].Str();
    auto connection = _connections.find(socket);
    if (connection == _connections.end()) return {404, {}};
    if (parts.size() == 2) {
        if (method == "GET") {
            hold.unlock();
            return Wait(socket);
        }
        _connections.erase(connection);
        _changed.notify_all();
        return {};
    }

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

void Push::Mailbox::push_back(std::string json) {
    _bytes += json.size();
    _events.push_back({std::move(json), SimulatedTime::Elapsed()});
}

std::string Push::Mailbox::Take() {
    const auto now = SimulatedTime::Elapsed();
    std::vector<std::string> taken;
    // In simulated time, events of the current moment stay for the next request.
    for (; !empty() && (!now || _events.front().sent < now); _events.pop_front()) {
        _bytes -= _events.front().json.size();
        taken.push_back(std::move(_events.front().json));
    }
    return Concat("[", Join(taken, ","), "]");
}

Push::Answer Push::Wait(const std::string& socket) {
    std::unique_lock hold(_lock);
    auto connection = _connections.find(socket);
    if (connection == _connections.end()) return {404, {}};
    if (_waiting >= MostWaiting) return {503, {}};
    ++_waiting;
    std::shared_ptr<void> waited(nullptr, [this](void*) { --_waiting; });
    const int question = ++connection->second.questions;
    // Ends an older request that still waits for events of this connection.
    _changed.notify_all();
    const auto end = std::chrono::steady_clock::now() + (SimulatedTime::Elapsed() ? 0s : LongestWait);
    for (;;) {
        while (!_later.empty() && _later.begin()->first <= Clock::Instance()->ServerTime()) {
            Deliver(_later.extract(_later.begin()).mapped());
        }
        // This wait is over if the connection was closed, if a newer request has
        // come, or if there are events.
        connection = _connections.find(socket);
        const bool isOver = connection == _connections.end() || connection->second.questions != question ||
            !connection->second.events.empty();
        if (isOver || std::chrono::steady_clock::now() >= end) break;
        if (_later.empty()) {
            _changed.wait_until(hold, end);
        } else {
            _changed.wait_for(hold, BetweenLooks);
        }
    }
    if (connection == _connections.end()) return {404, {}};
    if (connection->second.questions != question) return {200, "[]"};
    connection->second.asked = std::chrono::steady_clock::now();
    return {200, connection->second.events.Take()};
}

Push::Message::Message(const Text& to, const Record& event) : channel(to.Str()) {
    std::string data =
        ToJson(Value::Map{{"Base64Data", Base64(Pack(event))}, {"Type", event.recordType().Name()}});
    json = ToJson(Value::Map{{"channel", channel}, {"event", ServerEventUtils::EventName}, {"data", data}});
}

void Push::Deliver(const Message& message, std::string_view otherChannel) {
    for (auto& [socket, connection] : _connections) {
        auto& channels = connection.channels;
        if (channels.contains(message.channel) && (otherChannel.empty() || channels.contains(otherChannel))) {
            connection.events.push_back(message.json);
        }
    }
    EndWhoNeverAsks();
    _changed.notify_all();
}

void Push::EndWhoNeverAsks() {
    std::erase_if(_connections, [](auto& entry) { return entry.second.events.Bytes() > MostBytesKept; });
}

void Push::Send(int userId, const Record& event) {
    Send(userId, ServerEventUtils::GetUserChannelName(userId), event);
}

void Push::Send(int userId, const Text& channel, const Record& event) {
    if (!MaySend()) return;
    const Message message(channel, event);
    std::lock_guard hold(_lock);
    Deliver(message, ServerEventUtils::GetUserChannelName(userId).View());
}

void Push::SendToAll(const Record& event) {
    if (!MaySend()) return;
    const Message message("", event);
    std::lock_guard hold(_lock);
    for (auto& [socket, connection] : _connections) connection.events.push_back(message.json);
    EndWhoNeverAsks();
    _changed.notify_all();
}

void Push::SendAt(DateTime time, const Text& channel, const Record& event) {
    if (!MaySend()) return;
    Message message(channel, event);
    std::lock_guard hold(_lock);
    _later.emplace(time, std::move(message));
    _changed.notify_all();
}

bool Push::IsHeard(std::string_view channel) {
    std::lock_guard hold(_lock);
    return std::ranges::any_of(_connections, [&](auto& entry) {
        return entry.second.channels.contains(channel) &&
            std::chrono::steady_clock::now() - entry.second.asked < LongestSilence;
    });
}

}

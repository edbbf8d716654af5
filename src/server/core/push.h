// Sends events to clients, which subscribe to channels and wait for events with long requests. Clients learn
// the key and the address ("cluster") from the answer to device/open.
//
//   POST   push?key=KEY          opens a connection: {"socket": "…"}
//   GET    push/SOCKET           waits for events: [{"channel": "private-7", "event": "…", "data": "…"}]
//   POST   push/SOCKET/CHANNEL   subscribes to a channel; the body is its authorisation: {"auth": "…"}
//   DELETE push/SOCKET           closes the connection
//   DELETE push/SOCKET/CHANNEL   ends a subscription
//
// The answer is 403 for a wrong key or authorisation, 404 for a connection that was closed, and 503 if too
// many requests wait already. All functions may be called from any thread.
//
// Clients learn only of changes that are certain: while a thread changes the database, its events wait until
// the changes are committed, and are dropped if the changes are undone.
//
// In simulated time no request waits. It gets the events that were sent before the current moment, so that
// tests always run in the same way.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

class Push {
public:
    Push();
    // Names the game, and isn't secret. It never changes, so clients can reconnect
    // after a restart of the server.
    const std::string key = "lexaro";

    struct Answer {
        int status = 200;
        std::string text;
    };
    Answer Handle(
        std::string_view method, std::string_view path, std::string_view query, std::string_view body);

    // The signature that lets a user's connection subscribe to a channel. If the user has too many
    // connections, this closes the one that has been idle for longest.
    std::string Authorise(int userId, std::string_view socket, std::string_view channel);
    // Closes all connections of a user. Clients that are still signed in reconnect.
    void CloseConnections(int userId);

    // Sends an event to all clients of a user. The event is named after its record.
    void Send(int userId, const Record& event);
    // Sends it only to those clients of the user that have subscribed to the channel.
    void Send(int userId, const Text& channel, const Record& event);
    void SendToAll(const Record& event);  // to all connected clients
    // Sends an event to the subscribers of the channel when the server's clock reaches `time`. If the server
    // ends before, the event is lost.
    void SendAt(DateTime time, const Text& channel, const Record& event);
    // Gives new times to the events that SendAt still keeps for the channel.
    void Reschedule(const Text& channel, std::function<DateTime(DateTime)> newTime);
    // Whether a client has subscribed to the channel and has asked for events lately.
    bool HasSubscriber(std::string_view channel);
    // The name of a channel that only this user may subscribe to.
    static Text OwnChannel(int userId, const Text& name) { return Concat("private-own-", userId, '-', name); }

private:
    // The events that a client hasn't fetched yet.
    class Mailbox {
    public:
        void Add(std::string json);
        bool IsEmpty() const { return _events.empty(); }
        size_t ByteCount() const { return _byteCount; }
        // Removes the events and returns them as a JSON list.
        std::string RemoveAll();

    private:
        struct Event {
            std::string json;
            std::optional<TimeSpan> sent;  // only in simulated time
        };
        std::deque<Event> _events;
        size_t _byteCount = 0;
    };
    struct Connection {
        std::set<int> users;  // for whom a channel was authorised
        std::set<std::string, std::less<>> channels;
        int requestCount = 0;  // requests for events; only the latest one gets them
        Mailbox mailbox;
        std::chrono::steady_clock::time_point lastAnswer;  // or when it was opened
    };
    struct Message {
        std::string channel, json;
        Message(const Text& to, const Record& event);
    };
    std::string Sign(std::string_view socket, std::string_view channel) const;
    Answer WaitForEvents(const std::string& socket);
    // Sends to the subscribers of the message's channel; with `otherChannel`, only to those that have both.
    void Deliver(const Message& message, std::string_view otherChannel = {});
    // Closes connections whose clients no longer fetch their events. Such a client gets
    // 404 later, and reconnects.
    void CloseAbandonedConnections();

    const std::string _secret;
    std::mutex _lock;
    std::condition_variable _changed;
    int _waitingCount = 0;
    std::map<std::string, Connection, std::less<>> _connections;
    std::multimap<DateTime, Message> _scheduledMessages;
};

}

// What happens while a client is not asking: events on channels, fetched by requests that wait for them. Key and address
// ("cluster") come with the answer to device/open.
//
//   POST   push?key=KEY            a new connection: {"socket": "…"}
//   GET    push/SOCKET             waits for events: [{"channel": "private-7", "event": "ServerEvent", "data": "…"}]
//   POST   push/SOCKET/CHANNEL     subscribes; the body is what the channel's authorisation says: {"auth": "…"}
//   DELETE push/SOCKET[/CHANNEL]
//
// 403 answers a wrong key or authorisation, 404 a connection that is gone, 503 when too many wait. Any thread.
// In simulated time nobody waits: a request gets what was sent before this moment, so that tests repeat to the frame.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

class Push {
public:
    Push();
    // names the game, and is no secret: clients come back with it after a restart
    const std::string key = "lexaro";

    struct Answer {
        int status = 200;
        std::string text;
    };
    Answer Handle(
        std::string_view method, std::string_view path, std::string_view query, std::string_view body);

    // What lets a user's connection subscribe to a channel.
    std::string Authorise(int userId, std::string_view socket, std::string_view channel);
    void Drop(int userId);  // all his connections: who still may comes again

    // To all clients of a user. The event's name is its record's.
    void Send(int userId, const Record& event);
    // to those of them that have the channel
    void Send(int userId, const Text& channel, const Record& event);
    void SendToAll(const Record& event);  // whoever is connected
    // To whoever has the channel when the server's clock comes to that time. What is not due yet is lost with the server.
    void SendAt(DateTime time, const Text& channel, const Record& event);
    bool IsHeard(std::string_view channel);  // somebody has it
    // While it lives its thread sends nothing: what happens may be undone yet. It knows whether something was to be sent.
    class Silence {
    public:
        Silence();
        Silence(const Silence&) = delete;
        ~Silence();
        bool IsBroken() const;
    };
    // The channels that begin so are the user's own.
    static Text OwnChannel(int userId, const Text& name) { return Concat("private-own-", userId, '-', name); }

private:
    class Mailbox {
    public:
        void push_back(std::string json);
        bool empty() const { return _events.empty(); }
        size_t Bytes() const { return _bytes; }
        std::string Take();  // as a JSON list

    private:
        struct Event {
            std::string json;
            std::optional<TimeSpan> sent;  // in simulated time
        };
        std::deque<Event> _events;
        size_t _bytes = 0;
    };
    struct Connection {
        std::set<int> users;  // for whom it was ever authorised
        std::set<std::string, std::less<>> channels;
        int questions = 0;  // only the last one is answered with events
        Mailbox events;
        std::chrono::steady_clock::time_point asked;
    };
    struct Message {
        std::string channel, json;
        Message(const Text& to, const Record& event);
    };
    std::string Sign(std::string_view socket, std::string_view channel) const;
    Answer Wait(const std::string& socket);
    void Deliver(const Message& message, std::string_view whoAlsoHas = {});
    void EndWhoNeverAsks();  // their client gets 404, and connects anew

    const std::string _secret;
    std::mutex _lock;
    std::condition_variable _changed;
    int _waiting = 0;
    std::map<std::string, Connection, std::less<>> _connections;
    std::multimap<DateTime, Message> _later;
};

}

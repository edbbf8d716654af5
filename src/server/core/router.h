// From the bytes of a request to those of its answer. Requests are answered one after the other, each wholly or not at
// all; one that comes again, because its answer was lost on the way, gets the same answer and changes nothing.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

struct Request {
    HttpMethod method;
    std::string_view route, query;  // as they were sent
    std::string_view token, signature;  // from its headers
    ByteView body;
    Text guest = {};  // likewise: of one who has no token yet
    bool obfuscated = false;  // the body, and so the answer
    int64_t* purse = nullptr;  // is told in which state the player's purse is afterwards
};

// A request that the server asks of itself, in a player's name.
struct Errand {
    int userId = 0;
    HttpMethod method{};
    Text route;
    Bytes body;
};

// What the router has from the rooms above it.
struct Rooms {
    Routes routes;
    int (*findSession)(Database& database, const Text& token);  // whose it is, or 0
    int (*accountOfGuest)(const Call& call, const Text& guest);
    // his account and its token
    std::optional<std::pair<int, Text>> (*findGuest)(Database& database, const Text& guest);
    void (*noteSeen)(Call& call);
    int64_t (*purseState)(int userId);
    void (*noteErrand)(Database& database, int tries);  // so many more of the next one
    std::optional<Errand> (*takeErrand)(Database& database);  // the next that is due
    std::optional<DateTime> (*nextErrand)(Database& database);
    void (*dateMoved)(Call& call, TimeSpan by);  // the server's
};

class Router {
public:
    Router(Database& database, Rooms rooms);

    Bytes Answer(const Request& request);
    Ref<Response> Run(HttpMethod method, std::string_view path, Call call);  // within a request
    int UserOf(const Text& session);  // or 0
    std::optional<std::pair<int, Text>> FindGuest(const Text& guest);
    void RunErrands();  // what is due by now; each request does so first
    [[noreturn]] void Attend();  // does it when it is due
    void ForgetOldAnswers();
    // no request is half done while it is held
    std::unique_lock<std::mutex> Pause() { return std::unique_lock(_lock); }

    const Routes& AllRoutes() const { return _rooms.routes; }

    Push push;  // any thread
    std::function<void(const Route&)> BeforeRoute;
    std::atomic<bool> isReadOnly = false;  // while it is, whoever changes something waits

private:
    Bytes AnswerSigned(const Request& request);
    std::optional<Bytes> TryToAnswer(const Request& request);
    void AwaitCheck(std::unique_lock<std::mutex>& hold);
    void FollowClock();
    void RunDueErrands();

    std::mutex _lock;
    std::condition_variable _answered;
    Database& _database;
    Rooms _rooms;
    int _held = 0;  // requests that wait while it is read-only
    bool _hasCaughtUp = false;  // with the errands from before the start
    TimeSpan _moved;  // the clock, and nothing has gone along yet
};

// What takes long, as passwords do on purpose: others are answered meanwhile. The request that asks is undone, and run again
// once it is known.
Bytes Reckon(const Text& name, std::function<Bytes()> work);

}

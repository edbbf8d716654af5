// Takes the bytes of a request and returns those of its answer. Requests are answered one after the other.
// Each takes effect completely or not at all. If a client repeats a request because the answer was lost, it
// gets the same answer again, and nothing changes a second time.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

struct Request {
    HttpMethod method;
    std::string_view route, query;  // as they were sent
    std::string_view token, signature;  // from its headers
    ByteView body;
    Text guest = {};  // from its headers, if the client has no token yet
    bool isObfuscated = false;  // the body; then the answer is obfuscated, too
    int64_t* purse = nullptr;  // receives the state of the player's purse after the request
};

// A request that the server sends to itself in the name of a computer player (server/social/residents.h).
struct Errand {
    int userId = 0;
    HttpMethod method{};
    Text route;
    Bytes body;
};

// What the router needs from the rest of the server. server/features.cpp fills it in.
struct RouterHooks {
    Routes routes;
    int (*findUserBySession)(Database& database, const Text& token);  // the user's id, or 0
    int (*getOrCreateGuestAccount)(const Call& call, const Text& guest);
    // The guest's account and its token.
    std::optional<std::pair<int, Text>> (*findGuest)(Database& database, const Text& guest);
    void (*recordVisit)(Call& call);
    int64_t (*purseState)(int userId);
    // Adds `tries` to the number of times that the next errand was tried.
    // After too many, the errand is deleted.
    void (*countErrandTries)(Database& database, int tries);
    // Removes the next errand that is due from the database, and returns it.
    std::optional<Errand> (*popNextErrand)(Database& database);
    // When the next errand is due.
    std::optional<DateTime> (*nextErrandDate)(Database& database);
    // Called when the server's date has moved by a minute or more.
    void (*onDateMoved)(Call& call, TimeSpan by);
};

class Router {
public:
    Router(Database& database, RouterHooks hooks);

    Bytes Answer(const Request& request);
    // Runs a route within a request.
    Ref<Response> RunRoute(HttpMethod method, std::string_view path, Call call);
    int FindUserBySession(const Text& session);  // the user's id, or 0
    std::optional<std::pair<int, Text>> FindGuest(const Text& guest);
    // Runs the errands that are due. Each request does this first.
    void RunErrands();
    // Runs each errand when it is due, for as long as the server runs.
    [[noreturn]] void RunErrandsForever();
    void DeleteOldAnswers();
    // No request is being answered while the lock is held.
    std::unique_lock<std::mutex> Pause() { return std::unique_lock(_lock); }

    const Routes& AllRoutes() const { return _hooks.routes; }

    Push push;  // may be used from any thread
    std::function<void(const Route&)> beforeRoute;  // set only in tests
    std::atomic<bool> isReadOnly = false;  // while it is set, requests that change something wait

private:
    Bytes AnswerSigned(const Request& request);
    std::optional<Bytes> TryToAnswer(const Request& request);
    void WaitForDatabaseCheck(std::unique_lock<std::mutex>& hold);
    void ApplyClockStep();
    void RunDueErrands();

    std::mutex _lock;
    std::condition_variable _answered;
    Database& _database;
    RouterHooks _hooks;
    int _waitingCount = 0;  // requests that wait while isReadOnly is set
    bool _hasCaughtUp = false;  // the errands that were due at the start have run
    TimeSpan _pendingStep;  // by how much the date has moved since onDateMoved was last called
};

// Returns the result of work that takes long, as hashing a password does on purpose. If the result isn't
// known yet, this throws: the request is undone, `work` runs while other requests are answered, and then the
// request runs again.
Bytes RunLongWork(const Text& name, std::function<Bytes()> work);

}

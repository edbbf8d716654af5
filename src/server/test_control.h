// How tests set the server's time and draws, and put faults between it and its clients. Exists only with --test.
//
//   POST test?clock=2024-01-31T12:00:00Z&seed=42&faults=503,cut&route=hxgame
//
// The clock stands still from then on; each request draws from a seed of its own (but those that a client sends by timers). The next requests whose path begins with
// the route get one fault each: a status (then nothing is done), or, after the request was carried out,
//   cut: half an answer · garbage · silence · twice: the request arrives two times · die: the server ends without a word
// "faults=" takes back those that are left. A route that ends in $ is the whole path. "setting=board-pace:1" holds in place of what settings.json says.
// From "hold=on" to "hold=off" all requests wait.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

struct Fault {
    int status = 0;
    std::string kind;
};

class TestControl {
public:
    using Parameters = std::multimap<std::string, std::string>;
    void Set(const Parameters& parameters);
    Fault Next(std::string_view path);  // for a request that begins on this thread

private:
    std::mutex _lock;
    std::condition_variable _released;
    bool _holding = false;
    std::optional<int> _seed;
    std::deque<std::string> _faults;
    std::string _route;
};

}

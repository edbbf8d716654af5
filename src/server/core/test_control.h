// How tests set the server's time and draws, and put faults between it and its clients. Exists only with --test.
//
//   POST test?clock=2024-01-31T12:00:00Z&seed=42&faults=503,cut&route=hxgame
//
//   clock    stands still from then on
//   seed     the next new game is drawn from this number, the one after it from the next. Every other route counts for itself,
//            so that no draw depends on what else a client asks for. Give no number twice; each start has its own
//   distrust so many seconds from now the clock may be wrong, as after a start
//   setting  "board-pace:1" holds in place of what settings.json says
//   disk     from "full" to "free" no file takes a byte
//   hold     from "on" to "off" all requests wait
//   route    the beginning of the paths that get the faults, or with a $ at its end the whole path; none inside a batch
//   faults   one for each of the next requests; empty, it takes back those that are left. A status (then nothing is done),
//            or, after the request was carried out, cut: half an answer · garbage · silence · twice: the request arrives
//            two times · die: the server ends without a word
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/full_disk_testing.h"

namespace Lexaro::Server {

struct Route;

struct Fault {
    int status = 0;
    std::string kind;
};

class TestControl {
public:
    using Parameters = std::multimap<std::string, std::string>;
    std::function<void(double seconds)> DistrustClock;
    void Begin(const std::filesystem::path& data);
    void Set(const Parameters& parameters);
    Fault Next(std::string_view path);  // for a request that begins
    void Seed(const Route& route);      // the draws of this thread, which is about to answer it

private:
    std::mutex _lock;
    std::condition_variable _released;
    bool _holding = false;
    std::optional<Kindrel::Testing::FullDisk> _fullDisk;
    int _seed = 0;
    std::map<const Route*, int> _answered;  // how often since the seed was given
    std::deque<std::string> _faults;
    std::string _route;
};

}

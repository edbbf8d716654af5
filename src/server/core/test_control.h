// How tests set the server's time and draws, and put faults between it and its clients. Exists only with --test.
//
//   POST test?clock=2024-01-31T12:00:00Z&seed=42&faults=503,cut&route=hxgame
//
//   clock    so much time goes by, or the clock is set back; it stands still from then on
//   date     what the machine's clock says in place of the right date
//   told     "no": the machine was just switched on, and nobody has told it the time; until "yes", or for three minutes of clock=
//   seed     the next new game is drawn from this number, the one after it from the next. Every other route counts for itself,
//            so that no draw depends on what else a client asks for. Give no number twice; each start has its own
//   setting  "board-pace:1" holds in place of what settings.json says
//   disk     from "full" to "free" no file takes a byte
//   hold     from "on" to "off" all requests wait
//   check    from "on" to "off" it is as if a very large database were still being looked through: whoever changes something waits
//   tidy     "now": the server does what it does each hour, a copy first
//   route    the beginning of the paths that get the faults, or with a $ at its end the whole path; none inside a batch
//   faults   one for each of the next requests; empty, it takes back those that are left. A status (then nothing is done),
//            or, after the request was carried out, cut: half an answer · garbage · silence · twice: the request arrives
//            two times · die: the server ends without a word
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/full_disk_testing.h"
#include "server/core/world_clock.h"

namespace Lexaro::Server {

struct Route;

struct Fault {
    int status = 0;
    std::string kind;
};

// Its time stands still once a test has set it.
class TestMachine : public Machine {
public:
    DateTime Date() const override {
        return _isSet ? DateTime(_date, DateTimeKind::Utc) : DateTime::UtcNow();
    }
    TimeSpan Uptime() const override {
        return TimeSpan(_isSet ? int64_t(_uptime) : DateTime::UtcNow().Ticks());
    }
    bool IsTold() const override { return _isTold; }

    void Stop();
    void LetPass(TimeSpan span) { _date += span.Ticks(), _uptime += span.Ticks(); }
    void SetDate(DateTime date) { _date = date.Ticks(); }
    void SwitchOn() { _uptime = 0, _isTold = false; }
    void Tell() { _isTold = true; }

private:
    std::atomic<bool> _isSet = false, _isTold = true;
    std::atomic<int64_t> _date = 0, _uptime = 0;
};

class TestControl {
public:
    using Parameters = std::multimap<std::string, std::string>;
    const Ref<TestMachine> machine = Make<TestMachine>();
    std::function<std::unique_lock<std::mutex>()> pause;  // of requests: none meets one half of a new time
    std::function<void()> tidy;
    std::function<void(bool is)> setReadOnly;
    void Begin(const std::filesystem::path& data);
    void Set(const Parameters& parameters);
    Fault Next(std::string_view path);  // for a request that begins
    void Seed(const Route& route);  // the draws of this thread, which is about to answer it

private:
    void SetTime(const Parameters& parameters);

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

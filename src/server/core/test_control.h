// Lets tests set the server's time and random numbers, and disturb its answers. Exists only with --test.
//
//   POST test?clock=2024-01-31T12:00:00Z&seed=42&faults=503,cut&route=hxgame
//
//   clock    the server's time. If it is later than now, the time in between goes by. If it is earlier, the
//            clock is set back. From then on, time stands still
//   date     what the machine's clock shows, whatever the right date is
//   told     "no": the machine was just switched on, and hasn't yet got the time from the network. It has it
//            after "yes", or after three minutes that go by with clock=
//   seed     the seed of the random numbers for the next new game. Each further game gets the next number.
//            Every other route counts for itself, so its random numbers don't depend on what else a client
//            asks for. Don't use a number twice. Each start of the server begins with another one
//   setting  "board-pace:1" replaces the value in settings.json
//   disk     from "full" to "free", nothing can be written to any file
//   hold     from "on" to "off", all requests wait
//   check    from "on" to "off", the server behaves as if it were still checking a very large database:
//            requests that change something wait
//   tidy     "now": the server does its hourly work, which begins with a copy of the database
//   route    only paths that begin like this get the faults. With a $ at its end, only this exact path does.
//            Requests inside a batch get none
//   faults   one for each of the next requests, separated by commas. An empty list drops those that are left.
//            A number is the status of the answer, and the request isn't carried out. With the other faults
//            it is:
//              cut       half of the answer arrives
//              garbage   the answer makes no sense
//              silence   the answer comes much too late
//              twice     the request arrives two times
//              die       the server ends without an answer
#pragma once
#include "base/simulated_time.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/full_disk_testing.h"
#include "server/core/world_clock.h"

namespace Lexaro::Server {

struct Route;

struct Fault {
    int status = 0;
    std::string kind;
};

// The time of a test. Unless it is simulated, each start of the server begins on the same date, whatever day
// it is. The time stands still as soon as a test has set it.
class TestMachine : public Machine {
public:
    DateTime Date() const override { return _isSet ? DateTime(_date, DateTimeKind::Utc) : RunningDate(); }
    TimeSpan Uptime() const override { return TimeSpan(_isSet ? int64_t(_uptime) : RunningDate().Ticks()); }
    bool HasNetworkTime() const override { return _hasNetworkTime; }

    void StopTime();
    void AdvanceTime(TimeSpan span) {
        _date += span.Ticks();
        _uptime += span.Ticks();
    }
    void SetDate(DateTime date) { _date = date.Ticks(); }
    void SimulateRestart() {
        _uptime = 0;
        _hasNetworkTime = false;
    }
    void ReceiveNetworkTime() { _hasNetworkTime = true; }

private:
    DateTime RunningDate() const { return DateTime::UtcNow() + _ahead; }

    // By how much the test's date is ahead of the real one.
    const TimeSpan _ahead = SimulatedTime::Elapsed()
        ? TimeSpan()
        : DateTime(2027, 2, 24, 12, 0, 0, 0, DateTimeKind::Utc) - DateTime::UtcNow();
    std::atomic<bool> _isSet = false, _hasNetworkTime = true;
    std::atomic<int64_t> _date = 0, _uptime = 0;
};

class TestControl {
public:
    using Parameters = std::multimap<std::string, std::string>;
    const Ref<TestMachine> machine = Make<TestMachine>();

    // These three are set in main.cpp.
    std::function<std::unique_lock<std::mutex>()> pauseRouter;
    std::function<void()> runMaintenance;
    std::function<void(bool isReadOnly)> setReadOnly;

    void SetFirstSeed(const std::filesystem::path& data);  // called at the start of the server
    void Apply(const Parameters& parameters);
    // The fault for a request that has just arrived. This waits while requests are held.
    Fault NextFault(std::string_view path);
    // Seeds the random numbers of this thread, which is about to answer the route.
    void SeedRandomNumbers(const Route& route);

private:
    void SetTime(const Parameters& parameters);

    std::mutex _lock;
    std::condition_variable _released;
    bool _areRequestsHeld = false;
    std::optional<Kindrel::Testing::FullDisk> _fullDisk;
    int _seed = 0;
    std::map<const Route*, int> _answerCounts;  // since the seed was set
    std::deque<std::string> _faults;
    std::string _faultyRoute;
};

}

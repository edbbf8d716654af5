/*
 * Carries out what a test asks of the server, and keeps disturbances for later requests. Apply
 * sets the time and runs maintenance before it takes _lock, then changes the other settings under
 * it. NextFault and SeedRandomNumbers use up faults and count answers under the same lock.
 * SetFirstSeed writes the seed without it, so it has to run before requests are answered.
 */
#include "server/core/test_control.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/random.h"
#include "server/core/call.h"
#include "server/core/content.h"

namespace Lexaro::Server {

void TestMachine::StopTime() {
    if (_isSet) return;
    // Both start at the running time, so neither jumps when _isSet, written last, makes readers
    // use them.
    _date = _uptime = RunningDate().Ticks();
    _isSet = true;
}

void TestControl::SetFirstSeed(const std::filesystem::path& data) {
    // The file "starts" has one byte for each start of the server.
    const size_t starts = ReadFile(data / "starts").value_or(Bytes()).size() + 1;
    WriteFile(data / "starts", std::string(starts, '|'));
    // On the second start the file holds one byte, so the seed is 2000.
    _seed = 1000 * int(starts);
}

void TestControl::SetTime(const Parameters& parameters) {
    const auto pause = pauseRouter();  // so that no request sees a time that is only half set
    machine->StopTime();
    // The map is sorted by name, so clock comes before date and told, however the test ordered
    // them.
    for (auto& [name, value] : parameters) {
        const DateTime now = Clock::Instance()->ServerTime();
        if (name == "clock") {
            const DateTime time = DateTime::Parse(value).value();
            if (time > now) {
                machine->AdvanceTime(time - now);
            } else {
                machine->SetDate(time);
            }
        }
        if (name == "date") machine->SetDate(DateTime::Parse(value).value());
        if (name == "told" && value == "yes") machine->ReceiveNetworkTime();
        if (name == "told" && value == "no") {
            // This sets the uptime to 0, so the new clock gets the server time read before it.
            machine->SimulateRestart();
            CommonServiceFactory::Register<IClock>(Make<WorldClock>(machine, now));
        }
    }
}

void TestControl::Apply(const Parameters& parameters) {
    static constexpr const char* times[] = {"clock", "date", "told"};
    if (std::ranges::any_of(times, [&](auto* name) { return parameters.contains(name); })) {
        SetTime(parameters);
    }
    // Done without _lock, or NextFault would block arriving requests until the work is over.
    if (parameters.contains("tidy")) runMaintenance();
    std::lock_guard hold(_lock);
    for (auto& [name, value] : parameters) {
        if (name == "seed") {
            _seed = ParseNumber<int>(value).value();
            _answerCounts.clear();
        }
        if (name == "disk") {
            if (value == "full") {
                _fullDisk.emplace();
            } else {
                _fullDisk.reset();
            }
        }
        if (name == "check") setReadOnly(value == "on");
        if (name == "hold") {
            _areRequestsHeld = value == "on";
            _released.notify_all();
        }
        if (name == "route") _faultyRoute = value;
        if (name == "setting") {
            const size_t colon = value.find(':');
            Service<ServerSettings>()->Override(value.substr(0, colon), value.substr(colon + 1));
        }
        if (name == "faults") {
            if (value.empty()) _faults.clear();
            for (auto& fault : Split(value, ",", true)) _faults.push_back(fault.Str());
        }
    }
}

void TestControl::SeedRandomNumbers(const Route& route) {
    std::lock_guard hold(_lock);
    const std::string name = Concat(EnumName(route.endpoint.Method), ' ', route.endpoint.Path);
    const bool createsGame = name == "Post hxgame";
    const unsigned routeSeed = createsGame ? 0 : unsigned(std::hash<std::string>()(name));
    const int answerCount = _answerCounts[&route]++;
    // With seed 42, the first new game gets 42 and the second 43. Unsigned sums wrap around where
    // an int would overflow.
    ThreadSafeRandom::Random() = GeneralRandom(int(routeSeed + unsigned(_seed) + unsigned(answerCount)));
}

Fault TestControl::NextFault(std::string_view path) {
    std::unique_lock hold(_lock);
    // Waiting gives up the lock, so Apply can take it to end the hold.
    _released.wait(hold, [this] { return !_areRequestsHeld; });
    // With the added $, a _faultyRoute that ends with one fits only the whole path.
    if (_faults.empty() || !Concat(path, "$").starts_with(_faultyRoute)) return {};
    std::string fault = _faults.front();
    _faults.pop_front();
    // "503" becomes status 503, while "cut" is no number and leaves status 0, so the request is
    // carried out.
    return {ParseNumber<int>(fault).value_or(0), fault};
}

}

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

void TestMachine::Stop() {
    if (_isSet) return;
    _date = _uptime = DateTime::UtcNow().Ticks();
    _isSet = true;
}

void TestControl::Begin(const std::filesystem::path& data) {
    // The file "starts" has one byte for each start of the server.
    const size_t starts = ReadFile(data / "starts").value_or(Bytes()).size() + 1;
    WriteFile(data / "starts", std::string(starts, '|'));
    _seed = 1000 * int(starts);
}

void TestControl::SetTime(const Parameters& parameters) {
    const auto paused = pause();
    machine->Stop();
    for (auto& [name, value] : parameters) {
        const DateTime now = Clock::Instance()->ServerTime();
        if (name == "clock") {
            const DateTime time = DateTime::Parse(value).value();
            if (time > now) {
                machine->LetPass(time - now);
            } else {
                machine->SetDate(time);
            }
        }
        if (name == "date") machine->SetDate(DateTime::Parse(value).value());
        if (name == "told" && value == "yes") machine->Tell();
        if (name == "told" && value == "no") {
            machine->SwitchOn();
            CommonServiceFactory::Register<IClock>(Make<WorldClock>(machine, now));
        }
    }
}

void TestControl::Set(const Parameters& parameters) {
    static constexpr const char* times[] = {"clock", "date", "told"};
    if (std::ranges::any_of(times, [&](auto* name) { return parameters.contains(name); })) {
        SetTime(parameters);
    }
    if (parameters.contains("tidy")) tidy();
    std::lock_guard hold(_lock);
    for (auto& [name, value] : parameters) {
        if (name == "seed") {
            _seed = ParseNumber<int>(value).value();
            _answered.clear();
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
            _holding = value == "on";
            _released.notify_all();
        }
        if (name == "route") _route = value;
        if (size_t colon = value.find(':'); name == "setting") {
            Service<ServerSettings>()->Override(value.substr(0, colon), value.substr(colon + 1));
        }
        if (name == "faults") {
            if (value.empty()) _faults.clear();
            for (auto& fault : Split(value, ",", true)) _faults.push_back(fault.Str());
        }
    }
}

void TestControl::Seed(const Route& route) {
    std::lock_guard hold(_lock);
    const std::string name = Concat(EnumName(route.endpoint.Method), ' ', route.endpoint.Path);
    const unsigned own = name == "Post hxgame" ? 0 : unsigned(std::hash<std::string>()(name));
    const int answered = _answered[&route]++;
    ThreadSafeRandom::Random() = GeneralRandom(int(own + unsigned(_seed) + unsigned(answered)));
}

Fault TestControl::Next(std::string_view path) {
    std::unique_lock hold(_lock);
    _released.wait(hold, [this] { return !_holding; });
    // With the added $, a _route that ends with one fits only the whole path.
    if (_faults.empty() || !Concat(path, "$").starts_with(_route)) return {};
    std::string fault = _faults.front();
    _faults.pop_front();
    return {ParseNumber<int>(fault).value_or(0), fault};
}

}

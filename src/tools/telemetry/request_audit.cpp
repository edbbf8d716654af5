/*
 * Counts network requests by route and, separately, logs each request and answer, both controlled
 * from the console. RequestAudit adds calls and bytes up when a request is queued, then finds it
 * again by id when it finishes to add bytes down and time. AddRequestAudit registers the commands,
 * whose callbacks own the log and the audit.
 */
#include "tools/telemetry/request_audit.h"

#include "base/strings.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/log.h"
#include "platform/foundation/tellable_route.h"
#include "platform/network/network_service.h"

namespace Lexaro {

// "games/0f3c…/play" and "games/17/play" are one route.
static Text RouteOf(const NetworkRequest& request) {
    std::string route(EnumName(request.HttpMethod));
    // A space follows the method, and slashes separate the later parts: "games/17/play" becomes
    // the method, then " games/{}/play".
    char before = ' ';
    for (auto& part : Split(request.Endpoint, "/")) {
        // One digit anywhere is enough, so a part such as "v2" is replaced as well.
        const bool isName = std::ranges::any_of(part.View(), [](char c) { return c >= '0' && c <= '9'; });
        route += std::exchange(before, '/');
        route += isName ? "{}" : part.Str();
    }
    return route;
}

RequestAudit::RequestAudit() {
    auto network = Service<NetworkService>().Get();
    _connections += network->NetworkRequestQueued.Connect([this](const Ref<NetworkRequest>& request) {
        const Text name = RouteOf(*request);
        auto& route = _routes[name];
        ++route.calls;
        route.up += request->Content.size();
        // The time counts from queueing, so waiting to be sent is part of a route's seconds.
        _open[request->Id] = {name, Frame::RealNow()};
    });
    _connections += network->NetworkRequestFinished.Connect([this](const NetworkService::Finished& finished) {
        auto open = _open.extract(finished.RequestId);
        // A request queued before the audit began has no entry here, and its answer is left out.
        if (!open) return;
        auto& route = _routes[open.mapped().route];
        route.down += finished.PayloadLength;
        route.seconds += Frame::RealNow() - open.mapped().since;
    });
}

std::vector<std::pair<Text, RequestAudit::Route>> RequestAudit::Routes() const {
    std::vector<std::pair<Text, Route>> routes(_routes.begin(), _routes.end());
    // Routes with equally many calls keep the order they have in _routes.
    std::ranges::stable_sort(routes, std::greater(), [](auto& entry) { return entry.second.calls; });
    return routes;
}

// Each request as it is answered, while the preference says so: at the next start, too.
struct RequestLog : Object {
    Connections connections;

    void Switch(bool on) {
        // Dropping the old connections first keeps a repeated switch-on from logging everything
        // twice.
        connections.Clear();
        if (!on) return;
        auto network = Service<NetworkService>().Get();
        connections += network->NetworkRequestQueued.Connect([](const Ref<NetworkRequest>& request) {
            Log::Warn("Request", {{"id", request->Id}, {"method", request->HttpMethod}, {"route", TellableRoute(request->Endpoint)}, {"bytes", int(request->Content.size())}});
        });
        connections += network->NetworkRequestFinished.Connect([](const NetworkService::Finished& finished) {
            Log::Warn("Answer", {{"id", finished.RequestId}, {"status", finished.HttpStatusCode}, {"bytes", int(finished.PayloadLength)}});
        });
    }
};

void AddRequestAudit(Connections& commands) {
    static constexpr const char* LogPreference = "log-Network";
    auto log = Make<RequestLog>();
    log->Switch(PlayerPrefsProxy::GetBool(LogPreference));
    commands += Harbix::GameConsole::AddCallback("log-network", [log] {
        // The command flips the stored preference, and the switch above reads it at the next
        // start.
        const bool on = !PlayerPrefsProxy::GetBool(LogPreference);
        PlayerPrefsProxy::PutBool(LogPreference, on);
        log->Switch(on);
        Log::Info("Network Logging", {{"verbose", on}});
    }, "Enables Logging of Network Calls");
    // Both commands share this slot. It is empty until api-audit-start fills it, and starting
    // again replaces the audit, so counting begins anew.
    auto audit = std::make_shared<std::unique_ptr<RequestAudit>>();
    commands += Harbix::GameConsole::AddCallback("api-audit-start", [audit] { *audit = std::make_unique<RequestAudit>(); }, "Counts all requests from now on");
    commands += Harbix::GameConsole::AddCallback("api-audit-list", [audit] {
        if (!*audit) return Log::Warn("Nothing is counted: api-audit-start begins");
        std::string list = "LONGTEXTCalls, bytes up and down, seconds each\n";
        for (auto& [name, route] : (*audit)->Routes()) {
            // A route is created as its first call is counted, so calls is at least 1 here: 3
            // seconds over 4 calls give 0.75.
            list += Concat(name, ": ", route.calls, ", ", route.up, ", ", route.down, ", ", float(route.seconds / route.calls), '\n');
        }
        Log::Info(list);
    }, "The routes that were called, the most called first");
}

}

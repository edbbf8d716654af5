/*
 * Observes the network service in two independent ways for the developer console. RequestAudit
 * keeps an entry for each request from the moment it is queued, completes it when the answer
 * comes, and sums up the entries by route on demand. RequestLog stores nothing and logs requests
 * and answers as they happen. AddRequestAudit creates the commands, and their callbacks own both
 * objects.
 */
#include "devtools/telemetry/request_audit.h"

#include "base/ordered_map.h"
#include "base/strings.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/log.h"
#include "platform/foundation/route_without_secrets.h"
#include "platform/network/network_service.h"

namespace Lexaro {

// Returns the method and the route, with {} in place of ids: "games/17/play" becomes "Post games/{}/play".
// Every part of a route that contains a digit counts as an id.
static Text RouteOf(const NetworkRequest& request) {
    std::string route(EnumName(request.HttpMethod));
    // A space follows the method, and slashes separate the parts after it. The routes
    // "games/17/play" and "games/42/play" thus become one name, under which Routes adds up their
    // calls.
    char separator = ' ';
    for (auto& part : Split(request.Endpoint, "/")) {
        const bool isId = std::ranges::any_of(part.View(), [](char c) { return c >= '0' && c <= '9'; });
        route += separator;
        route += isId ? "{}" : part.Str();
        separator = '/';
    }
    return route;
}

RequestAudit::RequestAudit() {
    auto network = Service<NetworkService>().Get();
    _connections += network->NetworkRequestQueued.Connect([this](const Ref<NetworkRequest>& request) {
        _log.push_back({.id = request->Id,
            .route = RouteOf(*request),
            .priority = request->Priority,
            .hasDependencies = bool(request->DependsOn),
            .sentBytes = request->Content.size()});
    });
    _connections +=
        network->NetworkRequestFinished.Connect([this](const NetworkService::FinishedRequest& finished) {
            const auto entry = std::ranges::find(_log, finished.RequestId, &Entry::id);
            // Requests that were queued before the audit began have no entry, so their answers are
            // ignored.
            if (entry == _log.end()) return;
            entry->receivedBytes += finished.PayloadLength;
            entry->endTime = DateTime::UtcNow();
        });
}

// Sums up the entries anew at each call, so the audit can go on while its lists are shown.
std::vector<std::pair<Text, RequestAudit::Route>> RequestAudit::Routes() const {
    OrderedMap<Text, Route> routesByName;
    for (auto& entry : _log) {
        auto& route = routesByName[entry.route];
        ++route.calls;
        route.sentBytes += entry.sentBytes;
        route.receivedBytes += entry.receivedBytes;
        // A request without an answer counts as a call and adds its sent bytes, but no seconds.
        if (entry.endTime) route.seconds += (*entry.endTime - entry.startTime).TotalSeconds();
    }
    std::vector<std::pair<Text, Route>> routes(routesByName.begin(), routesByName.end());
    // Sorts by calls in descending order. The sort is stable, so routes with equally many calls
    // keep the order of the map.
    std::ranges::stable_sort(routes, std::greater(), [](auto& entry) { return entry.second.calls; });
    return routes;
}

// Logs every request and every answer while it is switched on.
struct RequestLog : Object {
    // Holds the two subscriptions; clearing it is what switches the log off.
    Connections connections;

    void SetEnabled(bool on) {
        // Clears even when switching on, so that a repeated call doesn't log each request twice.
        connections.Clear();
        if (!on) return;
        auto network = Service<NetworkService>().Get();
        connections += network->NetworkRequestQueued.Connect([](const Ref<NetworkRequest>& request) {
            Log::Warn("Request",
                {{"id", request->Id}, {"method", request->HttpMethod},
                    {"route", RouteWithoutSecrets(request->Endpoint)},
                    {"bytes", int(request->Content.size())}});
        });
        connections +=
            network->NetworkRequestFinished.Connect([](const NetworkService::FinishedRequest& finished) {
                Log::Warn("Answer",
                    {{"id", finished.RequestId}, {"status", finished.HttpStatusCode},
                        {"bytes", int(finished.PayloadLength)}});
            });
    }
};

static constexpr const char* NothingCounted = "Nothing is counted: api-audit-start begins";

static void LogRoutes(const RequestAudit* audit) {
    // The audit is null until the command has started one.
    if (!audit) return Log::Warn(NothingCounted);
    std::string list = Concat(GameConsole::UncutPrefix, "Calls, bytes up and down, seconds each\n");
    for (auto& [name, route] : audit->Routes()) {
        // A route exists only if an entry named it, so there is at least one call and the division
        // is defined. With 4 calls and 2 seconds in total it shows 0.5.
        list += Concat(name, ": ", route.calls, ", ", route.sentBytes, ", ", route.receivedBytes, ", ",
            float(route.seconds / route.calls), '\n');
    }
    Log::Info(list);
}

static void LogRequests(const RequestAudit* audit) {
    if (!audit) return Log::Warn(NothingCounted);
    std::string list =
        Concat(GameConsole::UncutPrefix, "Asked, route, priority, bytes up and down, seconds\n");
    for (auto& entry : audit->Log()) {
        // The value -1 marks a request that has no answer yet, as a real duration could be 0.
        const double seconds = entry.endTime ? (*entry.endTime - entry.startTime).TotalSeconds() : -1;
        list += Concat(entry.startTime.Format("HH:mm:ss"), ' ', entry.route, ", ", EnumName(entry.priority),
            entry.hasDependencies ? " (waits)" : "", ", ", entry.sentBytes, ", ", entry.receivedBytes, ", ",
            float(seconds), '\n');
    }
    Log::Info(list);
}

void AddRequestAudit(Connections& commands) {
    // This preference keeps the state of log-network for the next start.
    static constexpr const char* LogPreference = "log-Network";
    auto log = Make<RequestLog>();
    // Restores the state of the last start before the command is added.
    log->SetEnabled(PlayerPrefsProxy::GetBool(LogPreference));
    commands += Harbix::GameConsole::AddCallback(
        "log-network",
        [log] {
            // The new state is derived from the preference, which is stored before the log is
            // switched, so both stay in step.
            const bool on = !PlayerPrefsProxy::GetBool(LogPreference);
            PlayerPrefsProxy::PutBool(LogPreference, on);
            log->SetEnabled(on);
            Log::Info("Network Logging", {{"verbose", on}});
        },
        "Enables Logging of Network Calls");
    // Null until api-audit-start.
    auto audit = std::make_shared<std::unique_ptr<RequestAudit>>();
    // The three commands share one outer pointer, so the lists see an audit that is created after
    // them. A second start replaces the audit, and what was counted before is lost.
    commands += Harbix::GameConsole::AddCallback(
        "api-audit-start", [audit] { *audit = std::make_unique<RequestAudit>(); },
        "Counts all requests from now on");
    commands += Harbix::GameConsole::AddCallback(
        "api-audit-list", [audit] { LogRoutes(audit->get()); },
        "The routes that were called, the most called first");
    commands += Harbix::GameConsole::AddCallback(
        "api-audit-log", [audit] { LogRequests(audit->get()); }, "Each request, in order");
}

}

/*
 * Stands in for the server by combining a saved or empty answer with the decorator of its route.
 * GetResponse finds the provider, starts from the saved file if it can be read, and lets the
 * decorator complete or refuse the answer. When the server does answer, DecorateCompletedResponse
 * passes the answer through the same decorator and can save it for later use.
 */
#include "platform/network/offline_responses.h"

#include "base/files.h"
#include "base/strings.h"
#include "engine/device.h"
#include "platform/foundation/log.h"

namespace Kindrel {

std::filesystem::path OfflineResponses::GetBakedResponseFilename(const Text& endpoint) {
    // Cuts off the query: "shop/items?page=2" becomes "shop-items". Without a '?', find gives npos
    // and the whole endpoint stays.
    std::string name(endpoint.View().substr(0, endpoint.View().find('?')));
    std::ranges::replace(name, '/', '-');
    return Engine::Device::ContentFolder() / "OfflineResponses" / name;
}

// Whether an endpoint such as "games/17/nudge" belongs to a route such as "games/{}/nudge".
static bool MatchesRoute(std::string_view route, std::string_view endpoint) {
    static constexpr std::string_view placeholder = "{}";
    for (size_t start = route.find(placeholder); start != route.npos; start = route.find(placeholder)) {
        // An endpoint shorter than `start` differs here already, so remove_prefix below stays
        // within its bounds.
        if (endpoint.substr(0, start) != route.substr(0, start)) return false;
        endpoint.remove_prefix(start);
        // Skips the value, which ends at the next slash.
        endpoint.remove_prefix(std::min(endpoint.find('/'), endpoint.size()));
        route.remove_prefix(start + placeholder.size());
    }
    // For the example, "games/" is compared first, then "17" is skipped, and "/nudge" is left on
    // both sides.
    return route == endpoint;
}

const OfflineResponses::Provider* OfflineResponses::FindProvider(const NetworkRequest& request) const {
    auto found = std::ranges::find_if(_providers, [&](auto& entry) {
        return entry.first.first == request.HttpMethod &&
            MatchesRoute(entry.first.second, request.Endpoint.View());
    });
    return found == _providers.end() ? nullptr : &found->second;
}

Ref<Response> OfflineResponses::GetResponse(const NetworkRequest& request) const {
    auto* provider = FindProvider(request);
    if (!provider) return nullptr;
    auto& [answerType, decorate] = *provider;
    Ref<Response> answer;
    if (auto bakedResponse = ReadFile(GetBakedResponseFilename(request.Endpoint))) {
        try {
            answer = _serializer->Deserialize(*bakedResponse, *answerType).As<Response>();
        } catch (const std::exception& failure) {
            Log::Error(failure, {{"endpoint", request.Endpoint}});
        }
    }
    // Reached without a file, and also if the file can't be read as this type: the decorator then
    // gets an empty answer.
    if (!answer) answer = answerType->New().As<Response>();
    return decorate(request, *answer, /*live=*/false) ? answer : nullptr;
}

void OfflineResponses::DecorateCompletedResponse(const NetworkRequest& request, Response& answer) {
    auto* provider = FindProvider(request);
    // The decorator casts the answer to its own type without a check, so any other type has to be
    // turned away here.
    if (!provider || &answer.recordType() != provider->answerType) return;
    provider->decorate(request, answer, /*live=*/true);
    // Erases the entry even if BakeAllResponses is set, so one request to bake saves one answer.
    // The file gets the answer as the decorator left it.
    const bool isPending = _routesToBake.erase(request.Endpoint) > 0;
    if (!isPending && !BakeAllResponses) return;
    const auto file = GetBakedResponseFilename(request.Endpoint);
    Log::Info(Concat("Baking response from ", request.Endpoint, " to ", file.string()));
    if (!WriteFile(file, _serializer->Serialize(answer))) {
        Log::Error("The baked response can't be written", {{"file", file.string()}});
    }
}

}

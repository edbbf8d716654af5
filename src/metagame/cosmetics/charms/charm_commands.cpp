/*
 * Turns console input into debug requests for charms and passes successful answers on to the
 * charms service. The commands keep no state of their own: each one reads the current charms from
 * the service, resolves its argument to an id, and sends a request. The local charms change only
 * when the server has agreed. The list commands print the same sorted ids that the other commands
 * resolve an index against, so a printed index can be typed back in.
 */
#include "metagame/cosmetics/charms/charm_commands.h"

#include "framework/mvvm/game_console.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

namespace {

constexpr int DEFAULT_ACTIVATION_TIME = 86400;  // seconds

// The set removes duplicates and sorts the ids, so an index means the same charm as long as the
// variants stay the same.
std::vector<Text> AvailableCharmIds() {
    std::set<Text> ids;
    for (auto& variant : Service<ICharmsService>()->CharmVariants()) ids.insert(variant->VariantId);
    return {ids.begin(), ids.end()};
}

// Several active charms of one variant count as one id. The indexes shift when a charm ends: after
// index 0 is removed, the former 1 is 0.
std::vector<Text> ActiveCharmIds() {
    std::set<Text> ids;
    for (auto& charm : Service<ICharmsService>()->GetActiveCharms()) ids.insert(charm->Model->VariantId);
    return {ids.begin(), ids.end()};
}

void PrintIds(const std::vector<Text>& ids) {
    for (size_t i = 0; i < ids.size(); ++i) Log::Info(Concat(i, ": ", ids[i]));
}

// The argument of a command is an id, or the index of an id in `ids`.
Text ResolveId(const Text& idOrIndex, const std::vector<Text>& ids) {
    // A number is always taken as an index. Any other text is returned unchecked, so an unknown id
    // is sent to the server as it is. With 4 ids, "2" gives the third, while "4" and "-1" log a
    // maximum of 3 and give an empty result, on which the callers stop.
    const auto index = ParseNumber<int>(idOrIndex);
    if (!index) return idOrIndex;
    if (*index >= 0 && *index < std::ssize(ids)) return ids[size_t(*index)];
    Log::Warn(Concat(*index, " is out of range, max value is ", std::ssize(ids) - 1));
    return nullptr;
}

void RequestCharm(bool active, const Text& idOrIndex, std::optional<int> seconds) {
    auto request = Make<CharmRequest>();
    request->CharmId = ResolveId(idOrIndex, AvailableCharmIds());
    request->DurationSeconds = seconds;
    if (request->CharmId.Empty()) return;
    auto debugRequest = active ? Api::DebugActivateCharm(request) : Api::DebugGrantCharm(request);
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(debugRequest), [active](const auto& answer) {
            if (answer->IsSuccess && answer->Data) {
                Service<ICharmsService>()->Update(answer->Data->UserCharms, active);
            }
        });
}

void RequestOneOfEachGroup(bool active) {
    Service<ICharmsService> charms;
    std::set<Text> groups;
    for (auto& variant : charms->CharmVariants()) {
        // Activating leaves out groups that already have an active charm; granting doesn't. The
        // answers arrive later, so this check can't see charms requested earlier in the loop. The
        // set of groups makes sure that each group is requested only once.
        if (active && charms->IsCharmGroupActive(variant->Group)) continue;
        if (groups.insert(variant->Group).second) {
            RequestCharm(active, variant->VariantId, DEFAULT_ACTIVATION_TIME);
        }
    }
}

void EndCharm(Text idOrIndex) {
    // The index refers to the active charms here, not to all available ones as in RequestCharm.
    const Text id = ResolveId(idOrIndex, ActiveCharmIds());
    if (id.Empty()) return;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::DebugEndCharm(id), [id](const Ref<Response>& answer) {
            if (answer->IsSuccess) Service<ICharmsService>()->RemoveActive(id);
        });
}

void PrintHelp() {
    for (auto* line : {"Cheats with params usage: ", "charms-active-get <id/index>",
             "charms-active-get--t <id/index> <expiration>", "charms-inactive-get <id/index>",
             "charms-inactive-get--t <id/index> <expiration>", "charms-remove <id/index>"}) {
        Log::Info(line);
    }
}

}

void AddCharmCommands(Connections& to) {
    auto addCommand = [&](Text key, auto callback, Text description) {
        to += GameConsole::AddCallback(key, callback, description, GameConsole::CaseSensitive::YES);
    };
    addCommand("charms--help", PrintHelp, "How the commands for charms are used");
    addCommand(
        "charms-list-user-active", [] { PrintIds(ActiveCharmIds()); }, "Lists the player's active charms");
    addCommand(
        "charms-list-all-available", [] { PrintIds(AvailableCharmIds()); },
        "Lists all charms that there are");
    // `active` is captured by value because the commands run long after this loop has ended.
    for (bool active : {true, false}) {
        const std::string key = active ? "charms-active-get" : "charms-inactive-get";
        const std::string effect = active ? "Activates " : "Grants ";
        addCommand(key, [active](Text id) { RequestCharm(active, id, std::nullopt); }, effect + "a charm");
        addCommand(
            key + "--t", [active](Text id, int seconds) { RequestCharm(active, id, seconds); },
            effect + "a charm that expires in so many seconds");
        addCommand(
            key + "-oneofeach", [active] { RequestOneOfEachGroup(active); },
            effect + "a charm of each group for a day");
    }
    addCommand("charms-remove", EndCharm, "Ends an active charm");
    // Works on a separate list of ids, so charms that are removed as answers arrive don't disturb
    // the loop.
    addCommand(
        "charms-remove-all-active", [] { std::ranges::for_each(ActiveCharmIds(), EndCharm); },
        "Ends all active charms");
}

}

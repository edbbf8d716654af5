#include "metagame/cosmetics/charms/charm_commands.h"

#include "framework/mvvm/game_console.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/economy_routes.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

namespace {

constexpr int DEFAULT_ACTIVATION_TIME = 86400;  // seconds

std::vector<Text> AvailableIds() {
    std::set<Text> ids;
    for (auto& variant : Service<ICharmsService>()->CharmVariants()) ids.insert(variant->VariantId);
    return {ids.begin(), ids.end()};
}

std::vector<Text> ActiveIds() {
    std::set<Text> ids;
    for (auto& charm : Service<ICharmsService>()->GetActiveCharms()) ids.insert(charm->Model->VariantId);
    return {ids.begin(), ids.end()};
}

void List(const std::vector<Text>& ids) {
    for (size_t i = 0; i < ids.size(); ++i) Log::Info(Concat(i, ": ", ids[i]));
}

// The argument of a command is an id, or the index of an id in `ids`.
Text Choose(const Text& idOrIndex, const std::vector<Text>& ids) {
    const auto index = ParseNumber<int>(idOrIndex);
    if (!index) return idOrIndex;
    if (*index >= 0 && *index < std::ssize(ids)) return ids[size_t(*index)];
    Log::Warn(Concat(*index, " is out of range, max value is ", std::ssize(ids) - 1));
    return nullptr;
}

void Get(bool active, const Text& idOrIndex, std::optional<int> seconds) {
    auto request = Make<CharmRequest>();
    request->CharmId = Choose(idOrIndex, AvailableIds());
    request->DurationSeconds = seconds;
    if (request->CharmId.Empty()) return;
    auto get = active ? Api::DebugActivateCharm(request) : Api::DebugGrantCharm(request);
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(get), [active](const auto& answer) {
        if (answer->IsSuccess && answer->Data) {
            Service<ICharmsService>()->Update(answer->Data->UserCharms, active);
        }
    });
}

void GetOneOfEach(bool active) {
    Service<ICharmsService> charms;
    std::set<Text> groups;
    for (auto& variant : charms->CharmVariants()) {
        if (active && charms->IsCharmGroupActive(variant->Group)) continue;
        if (groups.insert(variant->Group).second) Get(active, variant->VariantId, DEFAULT_ACTIVATION_TIME);
    }
}

void Remove(Text idOrIndex) {
    const Text id = Choose(idOrIndex, ActiveIds());
    if (id.Empty()) return;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::DebugEndCharm(id), [id](const Ref<Response>& answer) {
            if (answer->IsSuccess) Service<ICharmsService>()->RemoveActive(id);
        });
}

void Help() {
    for (auto* line : {"Cheats with params usage: ", "charms-active-get <id/index>",
             "charms-active-get--t <id/index> <expiration>", "charms-inactive-get <id/index>",
             "charms-inactive-get--t <id/index> <expiration>", "charms-remove <id/index>"}) {
        Log::Info(line);
    }
}

}

void AddCharmCommands(Connections& to) {
    auto add = [&](Text key, auto callback, Text description) {
        to += GameConsole::AddCallback(key, callback, description, GameConsole::CaseSensitive::YES);
    };
    add("charms--help", Help, "How the commands for charms are used");
    add("charms-list-user-active", [] { List(ActiveIds()); }, "Lists the player's active charms");
    add("charms-list-all-available", [] { List(AvailableIds()); }, "Lists all charms that there are");
    for (bool active : {true, false}) {
        const std::string key = active ? "charms-active-get" : "charms-inactive-get";
        const std::string gives = active ? "Activates " : "Grants ";
        add(key, [active](Text id) { Get(active, id, std::nullopt); }, gives + "a charm");
        add(
            key + "--t", [active](Text id, int seconds) { Get(active, id, seconds); },
            gives + "a charm that expires in so many seconds");
        add(
            key + "-oneofeach", [active] { GetOneOfEach(active); },
            gives + "a charm of each group for a day");
    }
    add("charms-remove", Remove, "Ends an active charm");
    add(
        "charms-remove-all-active", [] { std::ranges::for_each(ActiveIds(), Remove); },
        "Ends all active charms");
}

}

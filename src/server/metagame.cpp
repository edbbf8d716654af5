// Locks, and whatever else a player works his way to. What he has completed is one of his possessions; all else follows from rules.
#include "server/metagame.h"

#include "metagame/api/records/inventory.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/triggers/api/rule_engine_service.h"
#include "server/call.h"
#include "server/content.h"
#include "server/inventory.h"

namespace Lexaro::Server {

using enum MetagameObjectStatus;

// `auto` drops the reference, so callers get their own list, though its elements still point to
// the same objects.
static auto ReadQuickReactions() { return ReadContent<ManifestResponse>("quick_reactions.json")->Objects; }

// The result is changed in place, here and in GetManifestByRoots. That needs a new object from
// ReadContent each time: a shared one would gain the quick reactions again with every call.
static Ref<ManifestResponse> ReadManifest() {
    auto manifest = ReadContent<ManifestResponse>("metagame.json");
    std::ranges::copy(ReadQuickReactions(), std::back_inserter(manifest->Objects));
    return manifest;
}

// Works out the state anew from the inventory and the rules, and saves nothing. Complete relies on
// this when it calls it before and after a change.
static Ref<UserMetagameObjectDto> StateOf(Database& database, int userId, const MetagameObjectDto& object) {
    auto holds = [&](auto& rules) { return Service<IRuleEngineService>()->Eval(rules, userId); };
    auto user = Make<UserMetagameObjectDto>();
    user->Key = object.Key;
    user->UserId = userId;
    user->Amount = Inventory(database).CommodityCount(userId, object.Key);
    for (auto& task : object.CompletionTasks) {
        // The date is the time of this evaluation, not of the player's deed. Below, only the
        // number of entries counts, so the tasks of an object need different ids.
        if (holds(task->Rules)) user->TasksCompleted.Set(task->Id, DateTime::UtcNow());
    }
    // Without the check for empty, an object with no tasks would count as done, because 0 == 0,
    // and could be completed at once.
    const bool done = !object.CompletionTasks.empty() && user->TasksCompleted.Count() == object.CompletionTasks.size();
    // Possession comes first: an object that the player has stays OWNED or COMPLETED even if its
    // rules no longer hold. Otherwise eligibility outranks the tasks, so 2 of 2 tasks done still
    // gives LOCKED while the eligibility rules fail.
    if (user->Amount > 0) user->Status = object.MetagameObjectType == MetagameObjectType::Tile ? OWNED : COMPLETED;
    else user->Status = !holds(object.EligibilityRules) ? LOCKED : done ? PENDING_COMPLETION : UNLOCKED;
    return user;
}

std::vector<Ref<UserMetagameObjectDto>> MetagameObjectsOf(Database& database, int userId) {
    std::vector<Ref<UserMetagameObjectDto>> objects;
    const auto manifest = ReadManifest();
    for (auto& object : manifest->Objects) objects.push_back(StateOf(database, userId, *object));
    return objects;
}

bool HasQuickReaction(Database& database, int userId, const Text& key) {
    // Any status but LOCKED will do, so the player needn't have completed the reaction. Comparing
    // keys first avoids evaluating rules for the other reactions.
    return std::ranges::any_of(ReadQuickReactions(), [&](auto& object) { return object->Key == key && StateOf(database, userId, *object)->Status != LOCKED; });
}

static Ref<Response> GetManifest(Call&) { return Response::Success<ManifestResponse>(ReadManifest()); }

static Ref<Response> GetManifestByRoots(Call& call) {
    const auto roots = call.Body<ManifestRequest>()->RootIds;
    auto manifest = ReadManifest();
    // Keeps an object if its own id or its root's id was requested, so a root comes along with
    // those below it. An empty request leaves nothing.
    std::erase_if(manifest->Objects, [&](auto& object) { return !std::ranges::count(roots, object->Id) && !std::ranges::count(roots, object->RootId); });
    return Response::Success<ManifestResponse>(manifest);
}

static Ref<Response> Check(Call& call) {
    const auto request = call.Body<MetagameInventoryRequest>();
    auto answer = Make<UserMetagameObjectsResponse>();
    answer->UserMetagameObjects = MetagameObjectsOf(call.database, call.userId);
    // Keys that no object has are left out of the answer without an error.
    std::erase_if(answer->UserMetagameObjects, [&](auto& user) { return std::ranges::count(request->Keys, user->Key) == 0; });
    return Response::Success<UserMetagameObjectsResponse>(answer);
}

static Ref<Response> Reset(Call& call) {
    const auto request = call.Body<MetagameInventoryRequest>();
    for (auto& user : MetagameObjectsOf(call.database, call.userId)) {
        // Takes the whole amount, so that the status follows from the rules again: if they all
        // still hold, an object with tasks returns to PENDING_COMPLETION. Rewards from its
        // completion aren't taken back.
        if (std::ranges::count(request->Keys, user->Key) > 0) Inventory(call.database).DebitCommodity(call.userId, user->Key, user->Amount, {});
    }
    return Response::Success();
}

static Ref<Response> Complete(Call& call) {
    const auto manifest = ReadManifest();
    auto object = std::ranges::find(manifest->Objects, call.Body<CompleteMetagameObjectRequest>()->Key, [](auto& dto) { return dto->Key; });
    if (object == manifest->Objects.end()) return Response::Failure(Errors::General::ParameterValidationFailed);
    auto answer = Make<CompleteMetagameObjectResponse>();
    // Adding the object ends this status, so a repeated request pays no second reward. Such a
    // request still succeeds, but without an InventoryAdjustmentDto.
    if (StateOf(call.database, call.userId, **object)->Status == PENDING_COMPLETION) {
        Inventory(call.database).Add(call.userId, (*object)->Key, 1);
        answer->InventoryAdjustmentDto = Make<InventoryAdjustmentDto>();
        for (auto& reward : (*object)->CompletionRewards) {
            Inventory(call.database).Add(call.userId, reward->CommodityKey, reward->Quantity);
            auto& line = answer->InventoryAdjustmentDto->Adjustments.emplace_back(Make<LineItemAdjustmentDto>());
            line->CommodityKey = reward->CommodityKey;
            line->Quantity = reward->Quantity;
        }
    }
    // Evaluated again, because the amount may just have gone from 0 to 1, which turns
    // PENDING_COMPLETION into COMPLETED, or OWNED for a tile.
    answer->UserMetagameObjectDto = StateOf(call.database, call.userId, **object);
    return Response::Success<CompleteMetagameObjectResponse>(answer);
}

Routes MetagameRoutes() {
    return {
        {HttpMethod::Get, "metagame/manifest", GetManifest, true},
        {HttpMethod::Post, "metagame/manifest/byroots", GetManifestByRoots},
        {HttpMethod::Post, "metagame/complete", Complete},
        {HttpMethod::Post, "inventory/metagame/reset", Reset},
        {HttpMethod::Post, "inventory/metagame/{}", Check},
    };
}

}

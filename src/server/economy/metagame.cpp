// Objects that a player has completed are among the player's possessions. Everything else about them
// follows from their rules.
#include "server/economy/metagame.h"

#include "app/startup/api/records/settings.h"
#include "metagame/api/records/inventory.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/triggers/api/rules_hold.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/inventory.h"
#include "server/economy/trade.h"
#include "server/modes/masters.h"

namespace Lexaro::Server {

using enum MetagameObjectStatus;

static const Content<ManifestResponse> metagameFile{"metagame.json"};
static const Content<ManifestResponse> quickReactions{"quick_reactions.json"};

// Applied to the cosmetics as their Content is set up. An end date of DateTime::Min counts as not
// set, and becomes one that never comes.
static void CompleteCosmetics(ManifestResponse& file) {
    for (auto& object : file.Objects) {
        object->Active = true;
        if (object->DateEnd == DateTime::Min()) object->DateEnd = DateTime::Max();
    }
}
static const Content<ManifestResponse> cosmetics{"cosmetics.json", CompleteCosmetics};

// Builds a new list on each call, so callers may remove objects from it. The objects in it are
// shared with the loaded content and mustn't be changed.
Ref<ManifestResponse> AllMetagameObjects() {
    auto manifest = Make<ManifestResponse>(*metagameFile);
    std::ranges::copy(cosmetics->Objects, std::back_inserter(manifest->Objects));
    std::ranges::copy(quickReactions->Objects, std::back_inserter(manifest->Objects));
    std::ranges::copy(MastersObjects(), std::back_inserter(manifest->Objects));
    return manifest;
}

Ref<MetagameObjectDto> FindMetagameObject(const Text& key) {
    auto findIn = [&](const auto& objects) {
        auto found = std::ranges::find(objects, key, [](auto& object) { return object->Key; });
        return found == objects.end() ? nullptr : *found;
    };
    // The cosmetics and the Masters objects are searched first, as the full list must be put
    // together before it can be searched. If a key occurs more than once, the cosmetic wins.
    auto object = findIn(cosmetics->Objects);
    if (!object) object = findIn(MastersObjects());
    return object ? object : findIn(AllMetagameObjects()->Objects);
}

// The answer is the same for all players, as the user isn't looked at.
std::vector<Ref<MetagameObjectDto>> MetagameObjects::GetObjectsByType(
    int /*userId*/, MetagameObjectType type) {
    auto objects = AllMetagameObjects()->Objects;
    std::erase_if(objects, [type](auto& object) { return object->MetagameObjectType != type; });
    return objects;
}

std::vector<Ref<CommodityDto>> CosmeticCommodities() {
    std::vector<Ref<CommodityDto>> commodities;
    // The variable keeps the manifest alive during the loop. A loop directly over the Objects of a
    // temporary would outlive it.
    const auto manifest = AllMetagameObjects();
    for (auto& object : manifest->Objects) {
        if (object->CommodityCategory.Empty()) continue;
        auto& commodity = *commodities.emplace_back(Make<CommodityDto>());
        commodity.Key = object->Key;
        commodity.CategoryKey = object->CommodityCategory;
        commodity.Name = object->Name;
        commodity.PluralName = object->PluralName;
        commodity.MetaData = Make<LexaroCommodityMetadata>();
        // Both the commodity and its metadata carry the asset names, so the metadata must be made
        // first.
        commodity.AssetBundle = commodity.MetaData->AssetBundle = object->AssetBundle;
        commodity.AssetName = commodity.MetaData->AssetName = object->AssetName;
    }
    return commodities;
}

// OR IGNORE keeps a row that is already there, and with it the date when the object was first
// found to be earned.
static void StoreEarnedDate(Database& database, int userId, const Text& key) {
    database.Run("INSERT OR IGNORE INTO earned VALUES (?, ?, ?)", {userId, key, Now().Ticks()});
}

// Everybody has one default tile, whatever the inventory says.
static int AmountOf(Database& database, int userId, const Text& key) {
    return key == CommodityKeys::DEFAULT_TILE ? 1 : Inventory(database).CommodityCount(userId, key);
}

// A player who owns an object has completed it. Cards are different: a player may need several copies of one.
Ref<UserMetagameObjectDto> UpdateObjectState(
    Database& database, int userId, const MetagameObjectDto& object) {
    using enum MetagameObjectType;
    auto holds = [&](auto& rules) { return RulesHold(rules, userId); };
    const auto type = object.MetagameObjectType;
    auto state = Make<UserMetagameObjectDto>();
    state->Key = object.Key;
    state->UserId = userId;
    state->Amount = AmountOf(database, userId, object.Key);
    for (auto& task : object.CompletionTasks) {
        // A task without rules never counts as completed, so an object with such a task doesn't
        // reach PENDING_COMPLETION: with 3 tasks of which one has no rules, 2 are completed at
        // most. Tasks are evaluated anew on each call.
        if (!task->Rules.empty() && holds(task->Rules)) {
            state->TasksCompleted.Set(task->Id, DateTime::UtcNow());
        }
    }
    const bool isOpen = holds(object.EligibilityRules);
    const bool areTasksDone =
        !object.CompletionTasks.empty() && state->TasksCompleted.Count() == object.CompletionTasks.size();
    // The order decides: closed eligibility rules win over costs, and costs win over tasks. An
    // object with a price is PURCHASABLE even if its tasks are done, and one without tasks or
    // costs is UNLOCKED.
    if (!isOpen) {
        state->Status = LOCKED;
    } else if (!object.Costs.empty()) {
        state->Status = PURCHASABLE;
    } else {
        state->Status = areTasksDone ? PENDING_COMPLETION : UNLOCKED;
    }

    const bool isOwned = state->Amount > 0 && type != Card && type != LexaroMastersCurrency;
    // A frame needs no place in the inventory: it is earned as soon as its rules hold. This reads
    // the status before the loop below replaces it.
    const bool isOpenFrame = type == AvatarFrame && state->Status == UNLOCKED;
    // Stored before the query, so that an object that has just been earned is already reported as
    // such in this answer.
    if (isOwned || isOpenFrame) StoreEarnedDate(database, userId, object.Key);
    // A stored date overrides the status from above, even LOCKED. This is how players keep objects
    // whose rules no longer hold, and why CompleteObject can't pay twice for one object.
    for (auto& row :
        database.Run("SELECT time FROM earned WHERE user = ? AND key = ?", {userId, object.Key})) {
        state->Status = type == Tile || type == UpgradeableTile || type == AvatarFrame ? OWNED : COMPLETED;
        state->StatusHistory.Set(DateTime(row[0].To<int64_t>(), DateTimeKind::Utc), state->Status);
    }
    return state;
}

// With level locks switched off, nothing is looked up or locked. Otherwise the check goes through
// UpdateObjectState, so it can write to the earned table.
bool IsLocked(Database& database, int userId, const Text& key) {
    const auto lock = Settings::LevelLocksHold() ? FindMetagameObject(key) : nullptr;
    return lock && UpdateObjectState(database, userId, *lock)->Status == LOCKED;
}

// Evaluates the rules of all objects, and stores a date for those that turn out to be earned.
std::vector<Ref<UserMetagameObjectDto>> MetagameObjectsOf(Database& database, int userId) {
    std::vector<Ref<UserMetagameObjectDto>> objects;
    const auto manifest = AllMetagameObjects();
    for (auto& object : manifest->Objects) objects.push_back(UpdateObjectState(database, userId, *object));
    return objects;
}

// Doesn't evaluate any rules, because that may take long.
std::vector<Ref<UserMetagameObjectDto>> TilesOf(Database& database, int userId) {
    std::vector<Ref<UserMetagameObjectDto>> tiles;
    // Only cosmetics of type Tile are considered, so an UpgradeableTile is left out.
    for (auto& object : cosmetics->Objects) {
        const int amount = object->MetagameObjectType == MetagameObjectType::Tile
            ? AmountOf(database, userId, object->Key)
            : 0;
        if (amount == 0) continue;
        auto& tile = *tiles.emplace_back(Make<UserMetagameObjectDto>());
        tile.Key = object->Key;
        tile.UserId = userId;
        tile.Amount = amount;
        tile.Status = OWNED;
    }
    return tiles;
}

bool HasQuickReaction(Database& database, int userId, const Text& key) {
    return std::ranges::any_of(quickReactions->Objects, [&](auto& object) {
        // The key is compared first, so that rules are evaluated only for the reaction that was
        // asked for. An unknown key gives false.
        return object->Key == key && UpdateObjectState(database, userId, *object)->Status != LOCKED;
    });
}

static Ref<Response> GetMetagame(Call&) {
    return Response::Success<ManifestResponse>(AllMetagameObjects());
}

static Ref<Response> GetManifestByRoots(Call& call) {
    const auto roots = call.Body<ManifestRequest>()->RootIds;
    auto manifest = AllMetagameObjects();
    // Keeps the roots themselves and the objects that name one of them as their RootId. Without
    // any roots, the list is empty.
    std::erase_if(manifest->Objects, [&](auto& object) {
        return !std::ranges::count(roots, object->Id) && !std::ranges::count(roots, object->RootId);
    });
    return Response::Success<ManifestResponse>(manifest);
}

static Ref<Response> GetRequestedObjects(Call& call) {
    const auto request = call.Body<MetagameInventoryRequest>();
    auto answer = Make<UserMetagameObjectsResponse>();
    // All objects are updated before the list is cut down to the requested keys, so earned dates
    // are stored for the others too. Unknown keys are simply absent from the answer.
    answer->UserMetagameObjects = MetagameObjectsOf(call.database, call.userId);
    std::erase_if(answer->UserMetagameObjects,
        [&](auto& user) { return std::ranges::count(request->Keys, user->Key) == 0; });
    return Response::Success<UserMetagameObjectsResponse>(answer);
}

// For developers: the player loses these objects.
static Ref<Response> ResetObjects(Call& call) {
    if (!Settings::DeveloperCommandsEnabled() && !Settings::InventoryAdjustMayCredit()) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    const auto request = call.Body<MetagameInventoryRequest>();
    for (auto& user : MetagameObjectsOf(call.database, call.userId)) {
        if (std::ranges::count(request->Keys, user->Key) == 0) continue;
        Trade(call).TryTake(user->Key, user->Amount);
        // The stored date must go along with the possession. If it stayed, UpdateObjectState would
        // still report the object as completed or owned.
        call.database.Run("DELETE FROM earned WHERE user = ? AND key = ?", {call.userId, user->Key});
    }
    return Response::Success();
}

static Ref<Response> CompleteObject(Call& call) {
    const auto object = FindMetagameObject(call.Body<CompleteMetagameObjectRequest>()->Key);
    if (!object) return Response::Failure(Errors::General::ParameterValidationFailed);
    auto answer = Make<CompleteMetagameObjectResponse>();
    // Rewards are paid only in this status. In any other, the answer has the current state and no
    // adjustments.
    if (UpdateObjectState(call.database, call.userId, *object)->Status == PENDING_COMPLETION) {
        // For a card, the date alone marks completion, since its amount counts copies. Other
        // objects are completed by giving the player one.
        if (object->MetagameObjectType == MetagameObjectType::Card) {
            StoreEarnedDate(call.database, call.userId, object->Key);
        } else {
            Trade(call).Give(object->Key, 1);
        }
        answer->InventoryAdjustmentDto = Make<InventoryAdjustmentDto>();
        for (auto& reward : object->CompletionRewards) {
            answer->InventoryAdjustmentDto->Adjustments.push_back(
                Trade(call).Give<LineItemAdjustmentDto>(reward->CommodityKey, reward->Quantity));
        }
    }
    // Read again after the changes. For an object given above, this call also stores the earned
    // date.
    answer->UserMetagameObjectDto = UpdateObjectState(call.database, call.userId, *object);
    return Response::Success<CompleteMetagameObjectResponse>(answer);
}

// Puts tiles on boards, and skins on collectibles. The game has neither.
static Ref<Response> EquipObject(Call&) {
    return Response::Failure(Errors::General::ParameterValidationFailed);
}

Routes MetagameRoutes() {
    // Only GetMetagame is marked as being for everybody. Its handler reads nothing from the call.
    return {
        {Api::GetMetagame, GetMetagame, /*isForEverybody=*/true},
        {Api::GetMetagameByRoots, GetManifestByRoots},
        {Api::CompleteMetagameObject, CompleteObject},
        {Api::EquipMetagameObject, EquipObject},
        {Api::ResetMetagame, ResetObjects},
        {Api::CheckMetagame, GetRequestedObjects},
    };
}

}

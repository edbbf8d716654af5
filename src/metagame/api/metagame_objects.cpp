/*
 * Joins the server's description of each metagame object, its Dto, with the player's own progress,
 * and derives status and points from both. The inventory creates a model for each key and fills it
 * from whichever of the two records arrives, in either order. Status isn't stored but worked out
 * at each call from the last record, the amount, the rules and the completed tasks. Lookups by key
 * or type leave out inactive objects, while the lookup by id doesn't.
 */
#include "metagame/api/metagame_objects.h"

#include "base/unicode.h"
#include "metagame/api/metagame_boards.h"
#include "metagame/api/records/metagame_metadata.h"
#include "metagame/api/records/metagame_state.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "rules/triggers/api/records/rules.h"
#include "rules/triggers/api/rule_engine_service.h"

namespace Lexaro {

using enum MetagameObjectStatus;

void MetagameObjectBase::Hydrate(const UserMetagameObjectDto& user) {
    UserId = user.UserId;
    UserStatus = user.Status;
    Amount = user.Amount;
    TasksCompleted = user.TasksCompleted;
    StatusHistory = user.StatusHistory;
    // Counts the tasks in the record itself, before CheckForCompletedTasks adds any on this
    // device.
    _tasksOnServer = TasksCompleted.Count();
    // A record without a state leaves the equipped part as it is.
    if (user.UserState) SetUserState(user.UserState);
}

Ref<UserMetagameObjectDto> MetagameObjectBase::ToUserDto() const {
    auto user = Make<UserMetagameObjectDto>();
    user->Key = Dto->Key;
    user->Amount = Amount;
    // Saves the derived status rather than UserStatus, so an object that is hydrated from this
    // record starts with what the player last saw.
    user->Status = Status();
    user->UserId = UserId;
    user->TasksCompleted = TasksCompleted;
    user->StatusHistory = StatusHistory;
    user->UserState = GetUserState();
    return user;
}

MetagameObjectStatus MetagameObjectBase::Status() const {
    // These two statuses from the record are final here. Amount, rules and tasks can't take them
    // back.
    if (UserStatus == COMPLETED || UserStatus == PENDING_COMPLETION) return UserStatus;
    // Owning at least one, or a record that says UNLOCKED, skips both the lock and the price. An
    // object that was unlocked once therefore stays open even if its rules are no longer met.
    if (Amount <= 0 && UserStatus != UNLOCKED) {
        if ((UserStatus == UNDEFINED || UserStatus == LOCKED) && !IsEligible()) return LOCKED;
        // With an amount of 0, an eligible object that has costs is PURCHASABLE. Without costs it
        // goes on to the tasks and is UNLOCKED or PENDING_COMPLETION.
        if (UserStatus == PURCHASABLE || !Dto->Costs.empty()) return PURCHASABLE;
    }
    auto& tasks = Dto->CompletionTasks;
    // The test for an empty list matters, because all_of is true for no tasks and would make an
    // object without tasks ready for completion.
    bool done = !tasks.empty() &&
        std::ranges::all_of(tasks, [&](auto& task) { return TasksCompleted.Contains(task->Id); });
    return done ? PENDING_COMPLETION : UNLOCKED;
}

bool MetagameObjectBase::MeetsRules(const std::vector<Ref<RuleDto>>& rules) const {
    try {
        // No rules means that they are met, and the engine isn't asked. An exception counts as not
        // met, so one rule that can't be evaluated doesn't stop a loop over many objects.
        return rules.empty() || Service<IRuleEngineService>()->Eval(rules, UserId);
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"key", Dto->Key}});
        return false;
    }
}

// Goes through the rules in order. The first level rule gives the answer, and the first group that
// isn't empty is searched in its place. The result is 0 if no level is found.
static int GetLevelToUnlockFromRules(const std::vector<Ref<RuleDto>>& rules) {
    for (auto& rule : rules) {
        if (auto player = rule->Params.As<PlayerRuleParams>();
            player && player->Type == PlayerRuleType::LEVEL) {
            return player->Value;
        }
        if (auto group = rule->Params.As<AndOrRuleParams>(); group && !group->Rules.empty()) {
            return GetLevelToUnlockFromRules(group->Rules);
        }
    }
    return 0;
}

int MetagameObjectBase::LevelToUnlock() const {
    return GetLevelToUnlockFromRules(Dto->EligibilityRules);
}

void MetagameObjectBase::CheckForCompletedTasks() {
    if (UserId == 0) return;
    for (auto& task : Dto->CompletionTasks) {
        // A task without rules is left for the server to complete. MeetsRules would return true
        // for it, so the list has to be tested first. Completed tasks are never checked again or
        // removed here.
        if (!TasksCompleted.Contains(task->Id) && !task->Rules.empty() && MeetsRules(task->Rules)) {
            TasksCompleted.Set(task->Id, DateTime::UtcNow());
        }
    }
}

int MetagameObjectBase::PointsEarned() const {
    int points = 0;
    // Counts recorded tasks only. Call CheckForCompletedTasks first if newly met rules should
    // count.
    for (auto& task : Dto->CompletionTasks) points += TasksCompleted.Contains(task->Id) ? task->Points : 0;
    return points;
}

int MetagameObjectBase::GetCompletionRewardAmount(const Text& commodityKey) const {
    int amount = 0;
    for (auto& reward : Dto->CompletionRewards) {
        // Adds up all matching rewards, since the same commodity may be listed more than once.
        amount += reward->CommodityKey == commodityKey ? reward->Quantity : 0;
    }
    return amount;
}

int MetagameObjectBase::PointsTotalRequired() const {
    int points = 0;
    for (auto& task : Dto->CompletionTasks) points += task->Points;
    return points;
}

std::vector<Ref<MetagameObjectBase>> MetagameObjectBase::AllChildren() const {
    // An object outside an inventory has no children. Otherwise this copies and filters the whole
    // list, so avoid calling it repeatedly in a loop.
    auto children = Inventory ? Inventory->GetMetagameObjects() : MetagameObjectInventory::Objects();
    std::erase_if(children, [&](auto& object) {
        return object->Dto->ParentId != Dto->Id || !MetagameObjectInventory::IsActive(*object);
    });
    return children;
}

// ---- The kinds ----

template <class Metadata>
static MetagameRarity RarityOf(const MetagameObjectDto& dto) {
    auto metadata = dto.Metadata.As<Metadata>();
    if (!metadata) return MetagameRarity::UNDEFINED;
    // The server's spelling may be in any case. A name that the enum doesn't have becomes
    // UNDEFINED.
    return ParseEnum<MetagameRarity>(ToUpper(metadata->Rarity)).value_or(MetagameRarity::UNDEFINED);
}

template <class Metadata>
static MetagameLockReason LockReasonOf(const MetagameObjectDto& dto) {
    auto metadata = dto.Metadata.As<Metadata>();
    if (!metadata) return MetagameLockReason::UNDEFINED;
    // Metadata that gives no reason means a lock by level. UNDEFINED is returned only if there is
    // no metadata of this kind.
    if (metadata->LockReason == MetagameLockReason::UNDEFINED) return MetagameLockReason::LEVEL;
    return metadata->LockReason;
}

MetagameRarity MetagameCardModel::Rarity() const {
    return RarityOf<CardMetadata>(*Dto);
}
int MetagameCardModel::PointsEarned() const {
    const auto status = Status();
    const bool isComplete = status == PENDING_COMPLETION || status == COMPLETED || status == OWNED;
    // A finished card shows full progress whatever the amount: with 5 required and 2 owned, a
    // COMPLETED card has 5 points, and an UNLOCKED one has 2.
    return isComplete ? PointsTotalRequired() : Amount;
}

int MetagameCardModel::PointsTotalRequired() const {
    auto metadata = Dto->Metadata.As<CardMetadata>();
    return metadata ? metadata->AmountToComplete : 0;
}

MetagameLockReason MetagameTileObject::LockReason() const {
    return LockReasonOf<TileMetadata>(*Dto);
}
MetagameRarity MetagameTileObject::Rarity() const {
    return RarityOf<TileMetadata>(*Dto);
}

std::vector<int> MetagameTileObject::RelatedFeatureIds() const {
    auto metadata = Dto->Metadata.As<TileMetadata>();
    return metadata ? metadata->RelatedFeatureIds : std::vector<int>();
}

bool MetagameTileModel::HasProgress() const {
    return MetagameObjectBase::HasProgress() ||
        std::ranges::any_of(GetCards(), [](auto& card) { return card->HasProgress(); });
}

MetagameObjectStatus MetagameAvatarFrameModel::Status() const {
    const auto status = MetagameObjectBase::Status();
    const bool isMissing = Amount <= 0 && (status == LOCKED || status == PURCHASABLE);
    // A frame has no steps between missing and owned, so UNLOCKED, PENDING_COMPLETION and
    // COMPLETED all become OWNED. A free frame whose rules are met is thus owned even with an
    // amount of 0.
    return isMissing ? status : OWNED;
}

MetagameLockReason MetagameAvatarFrameModel::LockReason() const {
    return LockReasonOf<AvatarFrameMetadata>(*Dto);
}

// Follows the first rule only, down through nested groups. A group whose first rule asks for 500
// gives 500; an empty list or another kind of rule gives 0.
static int RequiredAmountOf(const std::vector<Ref<RuleDto>>& rules) {
    if (rules.empty()) return 0;
    if (auto group = rules[0]->Params.As<AndOrRuleParams>()) return RequiredAmountOf(group->Rules);
    auto amount = rules[0]->Params.As<MetagameRuleParams>();
    return amount ? amount->Value : 0;
}

int MetagameUpgradeableTileModel::CurrencyToComplete() const {
    auto task =
        std::ranges::find(Dto->CompletionTasks, Text("Currency"), [](auto& one) { return one->Name; });
    return task == Dto->CompletionTasks.end() ? 0 : RequiredAmountOf((*task)->Rules);
}

int MetagameUpgradeableTileModel::PointsEarned() const {
    // The currency is two levels up: the tile's parent is the collection, and the collection's
    // parent is the currency. If either is missing or of another kind, the points are 0.
    const auto collection =
        Inventory ? Inventory->Get(Dto->ParentId).As<MetagameUpgradeableCollectionModel>() : nullptr;
    const auto currency = collection ? collection->GetCurrency() : nullptr;
    return currency ? currency->Amount : 0;
}

Ref<MetagameLexaroMastersCurrencyModel> MetagameUpgradeableCollectionModel::GetCurrency() const {
    return Inventory ? Inventory->Get(Dto->ParentId).As<MetagameLexaroMastersCurrencyModel>() : nullptr;
}

// ---- The inventory ----

bool MetagameObjectInventory::IsActive(const MetagameObjectBase& object) {
    const DateTime now = Clock::Instance()->ServerTime();
    // The start belongs to the season and the end doesn't, so of two seasons that meet at one
    // moment only the later is active then.
    const bool isInSeason = object.Dto->DateStart <= now && now < object.Dto->DateEnd;
    // Until the server's time is known, the clock gives the earliest date. The season is then
    // ignored, or nearly everything would seem not to have started.
    const bool isTimeKnown = now.Date() != DateTime::Min();
    return object.Dto->Active && (isInSeason || !isTimeKnown);
}

MetagameObjectInventory::Objects MetagameObjectInventory::GetMetagameObjects() const {
    Objects objects;
    for (auto& [key, object] : _objects) objects.push_back(object);
    return objects;
}

Ref<MetagameObjectBase> MetagameObjectInventory::Get(int id) const {
    // Ids aren't indexed, so this searches all objects. It also finds inactive ones, unlike the
    // lookup by key.
    for (auto& [key, object] : _objects) {
        if (object->Dto->Id == id) return object;
    }
    return nullptr;
}

Ref<MetagameObjectBase> MetagameObjectInventory::Get(const Text& key) const {
    auto object = _objects.Get(key);
    return object && IsActive(*object) ? object : nullptr;
}

MetagameObjectInventory::Objects MetagameObjectInventory::Get() const {
    auto objects = GetMetagameObjects();
    std::erase_if(objects, [](auto& object) { return !IsActive(*object); });
    return objects;
}

MetagameObjectInventory::Objects MetagameObjectInventory::Get(MetagameObjectType type) const {
    auto objects = Get();
    std::erase_if(objects, [&](auto& object) { return object->Dto->MetagameObjectType != type; });
    return objects;
}

OrderedMap<int, Ref<MetagameObjectBase>> MetagameObjectInventory::GetObjectsAvailableForCompletion() const {
    OrderedMap<int, Ref<MetagameObjectBase>> available;
    for (auto& object : Get()) {
        auto status = object->Status();
        // What remains is PURCHASABLE, UNLOCKED or PENDING_COMPLETION, so an object in this map
        // isn't necessarily ready to be completed.
        if (status != LOCKED && status != OWNED && status != COMPLETED) {
            available.TryAdd(object->Dto->Id, object);
        }
    }
    return available;
}

static Ref<MetagameObjectBase> MakeObject(MetagameObjectType type) {
    switch (type) {
        using enum MetagameObjectType;
        case Lock: return Make<MetagameLockModel>();
        case Tile: return Make<MetagameTileModel>();
        case Collection: return Make<MetagameCollectionModel>();
        case Card: return Make<MetagameCardModel>();
        case AvatarFrame: return Make<MetagameAvatarFrameModel>();
        case LexaroMastersCurrency: return Make<MetagameLexaroMastersCurrencyModel>();
        case UpgradeableTile: return Make<MetagameUpgradeableTileModel>();
        case UpgradeableCollection: return Make<MetagameUpgradeableCollectionModel>();
        case Board: return Make<MetagameBoardModel>();
        case BoardStars: return Make<MetagameBoardStarsModel>();
        case BoardXp: return Make<MetagameBoardXpModel>();
        case Tier: return Make<MetagameTierModel>();
        case Collectible: return Make<MetagameCollectibleModel>();
        case CollectibleShard:
        case CollectibleSkinShard: return Make<MetagameShardModel>();
        case CollectibleSkin:
        case QuickEmote:
        case QuickPhrase: return Make<MetagameObjectBase>();
        default:
            // A type that this client doesn't know is logged and skipped by the caller, so the
            // rest of the manifest still loads.
            Log::Warn("Couldn't create IMetagameObject instance from MetagameObjectType",
                {{"metagame_object_type", type}});
            return nullptr;
    }
}

void MetagameObjectInventory::UpsertMetagameObjectDto(const Ref<MetagameObjectDto>& dto) {
    auto object = _objects.Get(dto->Key);
    if (!object) {
        object = MakeObject(dto->MetagameObjectType);
        if (!object) return;
        // Applies a record that came before the manifest entry. The object has no Dto yet at this
        // point, so Hydrate and the SetUserState overrides must not use it.
        if (auto user = _userDtos.Get(dto->Key)) object->Hydrate(*user);
        object->Inventory = this;
        _objects.Add(dto->Key, object);
    }
    // An object that exists already gets only the new description. It keeps its progress, and
    // references to it stay valid, but also its class, which was chosen from the type when it was
    // made.
    object->Dto = dto;
}

void MetagameObjectInventory::UpsertUserMetagameObjectDto(const Ref<UserMetagameObjectDto>& user) {
    // Kept even if there is no object for the key yet, so that UpsertMetagameObjectDto can apply
    // it later.
    _userDtos.Set(user->Key, user);
    if (auto object = _objects.Get(user->Key)) object->Hydrate(*user);
}

OrderedMap<Text, Ref<UserMetagameObjectDto>> MetagameObjectInventory::GetAndSetUserMetagameObjectDtos() {
    // Starts empty, so afterwards there is a record for each object in the inventory and for no
    // other key. Inactive objects are included.
    _userDtos = {};
    for (auto& [key, object] : _objects) _userDtos.Add(key, object->ToUserDto());
    return _userDtos;
}

}

#include "metagame/api/metagame_objects.h"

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
    _tasksOnServer = TasksCompleted.Count();
}

Ref<UserMetagameObjectDto> MetagameObjectBase::ToUserDto() const {
    auto user = Make<UserMetagameObjectDto>();
    user->Key = Dto->Key;
    user->Amount = Amount;
    user->Status = Status();
    user->UserId = UserId;
    user->TasksCompleted = TasksCompleted;
    return user;
}

MetagameObjectStatus MetagameObjectBase::Status() const {
    if (UserStatus == COMPLETED || UserStatus == PENDING_COMPLETION) return UserStatus;
    if (Amount <= 0 && UserStatus != UNLOCKED) {
        if ((UserStatus == UNDEFINED || UserStatus == LOCKED) && !IsEligible()) return LOCKED;
        if (UserStatus == PURCHASABLE || !Dto->Costs.empty()) return PURCHASABLE;
    }
    auto& tasks = Dto->CompletionTasks;
    bool done = !tasks.empty() && std::ranges::all_of(tasks, [&](auto& task) { return TasksCompleted.Contains(task->Id); });
    return done ? PENDING_COMPLETION : UNLOCKED;
}

bool MetagameObjectBase::Holds(const std::vector<Ref<RuleDto>>& rules) const {
    try {
        return rules.empty() || CommonServiceFactory::GetService<IRuleEngineService>()->Eval(rules, UserId);
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"key", Dto->Key}});
        return false;
    }
}

static int GetLevelToUnlockFromRules(const std::vector<Ref<RuleDto>>& rules) {
    for (auto& rule : rules) {
        if (auto player = rule->Params.As<PlayerRuleParams>(); player && player->Type == PlayerRuleType::LEVEL) return player->Value;
        if (auto group = rule->Params.As<AndOrRuleParams>(); group && !group->Rules.empty()) return GetLevelToUnlockFromRules(group->Rules);
    }
    return 0;
}

int MetagameObjectBase::LevelToUnlock() const { return GetLevelToUnlockFromRules(Dto->EligibilityRules); }

void MetagameObjectBase::CheckForCompletedTasks() {
    if (UserId == 0) return;
    for (auto& task : Dto->CompletionTasks) {
        if (!TasksCompleted.Contains(task->Id) && !task->Rules.empty() && Holds(task->Rules)) TasksCompleted.Set(task->Id, DateTime::UtcNow());
    }
}

// ---- The inventory ----

bool MetagameObjectInventory::IsActive(const MetagameObjectBase& object) {
    const DateTime now = Clock::Instance()->ServerTime();
    return object.Dto->Active && (now.Date() == DateTime::Min() || (object.Dto->DateStart <= now && now < object.Dto->DateEnd));
}

MetagameObjectInventory::Objects MetagameObjectInventory::GetMetagameObjects() const {
    Objects all;
    for (auto& [key, object] : _objects) all.push_back(object);
    return all;
}

Ref<MetagameObjectBase> MetagameObjectInventory::Get(int id) const {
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
        if (status != LOCKED && status != OWNED && status != COMPLETED) available.TryAdd(object->Dto->Id, object);
    }
    return available;
}

static Ref<MetagameObjectBase> MakeObject(MetagameObjectType type) {
    if (type == MetagameObjectType::Lock) return Make<MetagameLockModel>();
    if (type == MetagameObjectType::QuickEmote || type == MetagameObjectType::QuickPhrase) return Make<MetagameObjectBase>();
    if (type == MetagameObjectType::Tile) return Make<MetagameTileModel>();
    Log::Warn("Couldn't create IMetagameObject instance from MetagameObjectType", {{"metagame_object_type", type}});
    return nullptr;
}

void MetagameObjectInventory::UpsertMetagameObjectDto(const Ref<MetagameObjectDto>& dto) {
    auto object = _objects.Get(dto->Key);
    if (!object) {
        if (!(object = MakeObject(dto->MetagameObjectType))) return;
        if (auto user = _userDtos.Get(dto->Key)) object->Hydrate(*user);
        _objects.Add(dto->Key, object);
    }
    object->Dto = dto;
}

void MetagameObjectInventory::UpsertUserMetagameObjectDto(const Ref<UserMetagameObjectDto>& user) {
    _userDtos.Set(user->Key, user);
    if (auto object = _objects.Get(user->Key)) object->Hydrate(*user);
}

OrderedMap<Text, Ref<UserMetagameObjectDto>> MetagameObjectInventory::GetAndSetUserMetagameObjectDtos() {
    _userDtos = {};
    for (auto& [key, object] : _objects) _userDtos.Add(key, object->ToUserDto());
    return _userDtos;
}

}

#include "platform/services/buffs_service.h"

#include "platform/foundation/domain_events.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static CacheKey ActiveKey() {
    return {"ActiveBuffs", 0};
}
static TypedRequest<BuffsManifest> AskForManifest(const Text& version) {
    auto request = Api::GetBuffsManifest();
    if (!version.Empty()) request.AddParameter("version", version);
    return request;
}

BuffsService::BuffsService(bool stackTimeBasedBuffsByType)
    : _stackTimeBasedBuffsByType(stackTimeBasedBuffsByType),
      _manifest("BuffsManifest", AskForManifest),
      _active(_cache->Get<Ref<PersistentBuffsSet>>(ActiveKey())) {
    if (!_active) {
        _active = Make<PersistentBuffsSet>();
    } else if (!ActiveUserBuffs().empty()) {
        DomainEvents::Raise(ActiveBuffsChangedDomainEvent{ActiveUserBuffs(), {}});
    }
    _connections += Clock::Instance()->SecondTicker.Connect([this] { Expire(); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
        [this](auto&) { UpdateActiveUserBuffs(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LocalInventoryItemUpdatedEvent>([this](auto& change) {
            OnGoods(change.CommodityKey, int(change.NewBalance - change.OldBalance), int(change.NewBalance));
        });
    if (Service<UserService>()->IsLoggedIn()) UpdateActiveUserBuffs();
}

Ref<BuffDto> BuffsService::GetBuffDetails(Text BuffDto::* by, const Text& value) {
    if (!_manifest.Value()) return nullptr;
    for (auto& [id, buff] : _manifest.Value()->Buffs) {
        if ((*buff).*by == value) return buff;
    }
    return nullptr;
}

void BuffsService::UpdateActiveUserBuffs() {
    auto take = [self = Weak(this)](const auto& answer) {
        if (self && answer->IsSuccess) self->Set(answer->Data);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::GetActiveBuffs(), take));
}

// Replaces the active buffs, and raises an event with the types that have been added and removed.
void BuffsService::Set(std::vector<Ref<UserBuffDto>> buffs) {
    auto withNewType = [](auto& known, auto& candidates) {
        std::vector<Ref<UserBuffDto>> found;
        std::ranges::copy_if(candidates, std::back_inserter(found), [&](auto& buff) {
            return std::ranges::none_of(known, [&](auto& other) { return other->Type == buff->Type; });
        });
        return found;
    };
    const ActiveBuffsChangedDomainEvent change{
        .BuffsActivated = withNewType(ActiveUserBuffs(), buffs),
        .BuffsDeactivated = withNewType(buffs, ActiveUserBuffs()),
    };
    _active = Make<PersistentBuffsSet>();
    _active->PersistedBuffs = std::move(buffs);
    _cache->Set(ActiveKey(), _active);
    if (!change.BuffsActivated.empty() || !change.BuffsDeactivated.empty()) DomainEvents::Raise(change);
}

void BuffsService::Expire() {
    const DateTime now = Clock::Instance()->ServerTime();
    auto isOver = [now](auto& buff) { return !buff->IsPermanent() && *buff->Expiry <= now; };
    if (std::ranges::none_of(ActiveUserBuffs(), isOver)) return;
    auto left = ActiveUserBuffs();
    std::erase_if(left, isOver);
    Set(std::move(left));
}

// Applies a change to the inventory at once, before the server confirms it.
void BuffsService::OnGoods(const Text& commodityKey, int quantityDelta, int balance) {
    auto details = GetBuffDetails(&BuffDto::CommodityKey, commodityKey);
    if (!details) return;
    std::vector<Ref<UserBuffDto>> buffs;
    for (auto& buff : ActiveUserBuffs()) buffs.push_back(DeepCopy(buff));
    auto found = std::ranges::find(buffs, commodityKey, [](auto& buff) { return buff->CommodityKey; });
    if (found == buffs.end() && _stackTimeBasedBuffsByType && details->Duration) {
        found = std::ranges::find(buffs, details->Type, [](auto& buff) { return buff->Type; });
    }
    if (quantityDelta > 0) {
        if (found == buffs.end()) {
            found = buffs.insert(buffs.end(), Make<UserBuffDto>());
            (*found)->CommodityKey = commodityKey;
            (*found)->Category = details->Category;
            (*found)->Type = details->Type;
        }
        auto& expiry = (*found)->Expiry;
        if (details->Duration) {
            expiry = expiry.value_or(Clock::Instance()->ServerTime()) +
                TimeSpan(details->Duration->Ticks() * quantityDelta);
        }
    } else if (found != buffs.end() && balance < 1) {
        buffs.erase(found);
    }
    Set(std::move(buffs));
}

}

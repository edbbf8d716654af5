/*
 * Keeps the player's active buffs and announces when a type of buff appears or disappears. The
 * buffs come from the cache at first, and from the server once the player is signed in. In
 * between, inventory changes and a check every second adjust them locally. All these paths end in
 * Set, which compares old and new, caches the result and raises the event. An answer of the server
 * replaces the local changes completely.
 */
#include "platform/services/buffs_service.h"

#include "platform/foundation/domain_events.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static CacheKey ActiveBuffsKey() {
    return {"ActiveBuffs", 0};
}
static TypedRequest<BuffsManifest> MakeBuffsManifestRequest(const Text& version) {
    auto request = Api::GetBuffsManifest();
    if (!version.Empty()) request.AddParameter("version", version);
    return request;
}

BuffsService::BuffsService(bool stackTimeBasedBuffsByType)
    : _stackTimeBasedBuffsByType(stackTimeBasedBuffsByType),
      _manifest("BuffsManifest", MakeBuffsManifestRequest),
      _activeBuffs(_cache->Get<Ref<PersistentBuffsSet>>(ActiveBuffsKey())) {
    // Cached buffs are announced as newly activated, because nobody has heard of them since the
    // start. Some may have expired meanwhile; the first tick removes those.
    if (!_activeBuffs) {
        _activeBuffs = Make<PersistentBuffsSet>();
    } else if (!ActiveUserBuffs().empty()) {
        DomainEvents::Raise(ActiveBuffsChangedDomainEvent{ActiveUserBuffs(), {}});
    }
    _connections += Clock::Instance()->SecondTicker.Connect([this] { RemoveExpiredBuffs(); });
    _connections += DomainEvents::RegisterDomainEventHandler<UserLoggedInEvent>(
        [this](auto&) { UpdateActiveUserBuffs(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LocalInventoryItemUpdatedEvent>([this](auto& change) {
            OnInventoryChanged(
                change.CommodityKey, int(change.NewBalance - change.OldBalance), int(change.NewBalance));
        });
    // A player who is still signed in from the last session causes no UserLoggedInEvent, so the
    // buffs are requested here.
    if (Service<UserService>()->IsLoggedIn()) UpdateActiveUserBuffs();
}

// Searches the manifest by the given field. Returns null for an unknown value, and also while the
// manifest isn't loaded; inventory changes are then ignored.
Ref<BuffDto> BuffsService::FindBuff(Text BuffDto::* field, const Text& value) {
    if (!_manifest.Value()) return nullptr;
    for (auto& [id, buff] : _manifest.Value()->Buffs) {
        if ((*buff).*field == value) return buff;
    }
    return nullptr;
}

void BuffsService::UpdateActiveUserBuffs() {
    auto onAnswer = [self = Weak(this)](const auto& answer) {
        // The service may be gone when the answer arrives. A failed answer keeps the current
        // buffs.
        if (self && answer->IsSuccess) self->Set(answer->Data);
    };
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::GetActiveBuffs(), onAnswer));
}

// Replaces the active buffs, and raises an event with the types that have been added and removed.
void BuffsService::Set(std::vector<Ref<UserBuffDto>> buffs) {
    // Compares types, not single buffs. If A and B become B and C, C is activated and A
    // deactivated. A longer B causes no event.
    auto findBuffsOfNewTypes = [](auto& knownBuffs, auto& candidates) {
        std::vector<Ref<UserBuffDto>> newBuffs;
        std::ranges::copy_if(candidates, std::back_inserter(newBuffs), [&](auto& buff) {
            return std::ranges::none_of(knownBuffs, [&](auto& other) { return other->Type == buff->Type; });
        });
        return newBuffs;
    };
    // Must come before the set is replaced and `buffs` is moved, as it needs both lists.
    const ActiveBuffsChangedDomainEvent change{
        .BuffsActivated = findBuffsOfNewTypes(ActiveUserBuffs(), buffs),
        .BuffsDeactivated = findBuffsOfNewTypes(buffs, ActiveUserBuffs()),
    };
    _activeBuffs = Make<PersistentBuffsSet>();
    _activeBuffs->PersistedBuffs = std::move(buffs);
    _cache->Set(ActiveBuffsKey(), _activeBuffs);
    if (!change.BuffsActivated.empty() || !change.BuffsDeactivated.empty()) DomainEvents::Raise(change);
}

void BuffsService::RemoveExpiredBuffs() {
    const DateTime now = Clock::Instance()->ServerTime();
    // Permanent buffs are sorted out first, because Expiry is read without a check.
    auto isOver = [now](auto& buff) { return !buff->IsPermanent() && *buff->Expiry <= now; };
    // This runs every second. Without the early return, each tick would write to the cache.
    if (std::ranges::none_of(ActiveUserBuffs(), isOver)) return;
    auto remainingBuffs = ActiveUserBuffs();
    std::erase_if(remainingBuffs, isOver);
    Set(std::move(remainingBuffs));
}

// Applies a change to the inventory at once, before the server confirms it.
void BuffsService::OnInventoryChanged(const Text& commodityKey, int quantityDelta, int balance) {
    auto details = FindBuff(&BuffDto::CommodityKey, commodityKey);
    if (!details) return;
    std::vector<Ref<UserBuffDto>> buffs;
    // Works on copies, so the objects in the current set stay unchanged until Set replaces it.
    for (auto& buff : ActiveUserBuffs()) buffs.push_back(DeepCopy(buff));
    // A buff of the same commodity comes first. Only if there is none, and stacking is on, may a
    // timed one extend another buff of its type.
    auto changedBuff = std::ranges::find(buffs, commodityKey, [](auto& buff) { return buff->CommodityKey; });
    if (changedBuff == buffs.end() && _stackTimeBasedBuffsByType && details->Duration) {
        changedBuff = std::ranges::find(buffs, details->Type, [](auto& buff) { return buff->Type; });
    }
    if (quantityDelta > 0) {
        if (changedBuff == buffs.end()) {
            changedBuff = buffs.insert(buffs.end(), Make<UserBuffDto>());
            (*changedBuff)->CommodityKey = commodityKey;
            (*changedBuff)->Category = details->Category;
            (*changedBuff)->Type = details->Type;
        }
        auto& expiry = (*changedBuff)->Expiry;
        // Two items of 10 minutes extend a buff with 5 minutes left to 25. A new buff starts from
        // the server's time. Without a Duration, Expiry stays as it is.
        if (details->Duration) {
            expiry = expiry.value_or(Clock::Instance()->ServerTime()) +
                TimeSpan(details->Duration->Ticks() * quantityDelta);
        }
    } else if (changedBuff != buffs.end() && balance < 1) {
        // Using up one of several items changes nothing; the buff goes when the balance falls
        // below 1.
        buffs.erase(changedBuff);
    }
    Set(std::move(buffs));
}

}

// Buffs are advantages that last for some time or for ever. The player gets each of them with a commodity.
// This service knows all buffs, and which ones are active. It exists only if
// KindrelServicesConfiguration::IsBuffsServiceEnabled is set.
#pragma once
#include "platform/foundation/api/records/buffs.h"
#include "platform/foundation/api/records/buff_routes.h"
#include "platform/services/inventory_service.h"
#include "platform/services/super_fresh.h"

namespace Kindrel {

struct ActiveBuffsChangedDomainEvent {
    std::vector<Ref<UserBuffDto>> BuffsActivated, BuffsDeactivated;
};

class BuffsService : public Tracked {
public:
    explicit BuffsService(bool stackTimeBasedBuffsByType);

    const std::vector<Ref<UserBuffDto>>& ActiveUserBuffs() const { return _activeBuffs->PersistedBuffs; }
    // Finds a buff by &BuffDto::Id, &BuffDto::CommodityKey or &BuffDto::Type. Returns null if there is none.
    Ref<BuffDto> FindBuff(Text BuffDto::* field, const Text& value);
    void UpdateActiveUserBuffs();

private:
    void OnInventoryChanged(const Text& commodityKey, int quantityDelta, int balance);
    void Set(std::vector<Ref<UserBuffDto>> buffs);
    void RemoveExpiredBuffs();

    const bool _stackTimeBasedBuffsByType;
    SuperFreshValue<BuffsManifest> _manifest;
    Service<DiskBasedCache> _cache;
    Ref<PersistentBuffsSet> _activeBuffs;
    Connections _connections;
};

}

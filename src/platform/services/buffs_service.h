// Advantages that last a while or for good, and belong to goods of their own: what there are, and which the player has now. Made
// only with buffs switched on.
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

    const std::vector<Ref<UserBuffDto>>& ActiveUserBuffs() const { return _active->PersistedBuffs; }
    // by &BuffDto::Id, CommodityKey or Type; null: there is none
    Ref<BuffDto> GetBuffDetails(Text BuffDto::* by, const Text& value);
    void UpdateActiveUserBuffs();

private:
    void OnGoods(const Text& commodityKey, int quantityDelta, int balance);
    void Set(std::vector<Ref<UserBuffDto>> buffs);
    void Expire();

    const bool _stackTimeBasedBuffsByType;
    SuperFreshValue<BuffsManifest> _manifest;
    Service<DiskBasedCache> _cache;
    Ref<PersistentBuffsSet> _active;
    Connections _connections;
};

}

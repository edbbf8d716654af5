#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct CommoditiesUpdatedEvent : SingletonEvent<CommoditiesUpdatedEvent> {};

// The server's catalogue of what there is to own, with the client's art.
class IHarbixCommodityService : public virtual IBaseService {
public:
    virtual void LoadManifest(Answer<bool> callback) = 0;  // what is kept will do
    virtual void RefreshFromServer() = 0;

    virtual Ref<HarbixCommodityModel> GetCommodity(const Text& key, bool allowMissing = false) = 0;
    // one that has only its key; an unknown one stays so
    virtual void Hydrate(HarbixCommodityModel& model) = 0;
    virtual std::optional<int> TicketCap() = 0;

    bool CheckCommodityKey(const Text& key) { return bool(GetCommodity(key, true)); }
    template <class M>
    Ref<M> GetCommodityMetadata(const Text& key) {  // null when it is of another kind
        auto commodity = GetCommodity(key);
        return commodity ? commodity->Metadata.As<M>() : nullptr;
    }
    // it flies nowhere
    static bool IsStationary(const Text& key) { return key == "Tickets" || key == "LexaroMastersCurrency"; }
};

// Which art shows an amount: what live operations say, or else the commodity's own. Null when there is none.
class ICommodityIconService : public virtual IBaseService {
public:
    virtual Ref<AssetConfig> GetCostSprite(const Text& key) const = 0;
    virtual Ref<AssetConfig> GetRewardSprite(const Text& key, int quantity) const = 0;
    virtual Ref<AssetConfig> GetRewardPrefab(const Text& key, int quantity) const = 0;
};

}

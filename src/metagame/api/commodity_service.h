// The catalogue of everything that a player can own, and the art for it.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"
#include "metagame/api/commodity_model.h"

namespace Lexaro {

struct CommoditiesUpdatedEvent : SingletonEvent<CommoditiesUpdatedEvent> {};

// The server's catalogue of commodities, together with the client's art for them.
class IHarbixCommodityService : public virtual IBaseService {
public:
    virtual void LoadManifest(Answer<bool> callback) = 0;  // a saved copy is enough for the answer
    virtual void RefreshFromServer() = 0;

    virtual Ref<HarbixCommodityModel> GetCommodity(const Text& key, bool allowMissing = false) = 0;
    // Completes a model that only has its key. If the key is unknown, the model stays as it is.
    virtual void Hydrate(HarbixCommodityModel& model) = 0;
    virtual std::optional<int> TicketCap() = 0;

    bool CheckCommodityKey(const Text& key) { return bool(GetCommodity(key, true)); }
    template <class M>
    Ref<M> GetCommodityMetadata(const Text& key) {  // null if the metadata is of another type
        auto commodity = GetCommodity(key);
        return commodity ? commodity->Metadata.As<M>() : nullptr;
    }
    // Whether rewards of this commodity stay where they are instead of flying to a counter.
    static bool IsStationary(const Text& key) { return key == "Tickets" || key == "LexaroMastersCurrency"; }
};

// The art for an amount of a commodity. Live operations may replace the commodity's own art.
// Null if there is none.
class ICommodityIconService : public virtual IBaseService {
public:
    virtual Ref<AssetConfig> GetCostSprite(const Text& key) const = 0;
    virtual Ref<AssetConfig> GetRewardSprite(const Text& key, int quantity) const = 0;
    virtual Ref<AssetConfig> GetRewardPrefab(const Text& key, int quantity) const = 0;
};

}

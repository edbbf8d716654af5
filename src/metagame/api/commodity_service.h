#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

struct HarbixCommodityModel;

struct CommoditiesUpdatedEvent : SingletonEvent<CommoditiesUpdatedEvent> {};

// The server's catalogue of what there is to own, with the client's art.
class IHarbixCommodityService : public virtual IBaseService {
public:
    virtual void LoadManifest(Answer<bool> callback) { callback(true); }  // what is kept will do
    virtual void RefreshFromServer() {}

    virtual Ref<HarbixCommodityModel> GetCommodity(const Text& /*key*/, bool /*allowMissing*/ = false) { return nullptr; }
    virtual void Hydrate(HarbixCommodityModel& /*model*/) {}  // one that has only its key; an unknown one stays so
    virtual std::optional<int> TicketCap() { return std::nullopt; }

    bool CheckCommodityKey(const Text& key) { return bool(GetCommodity(key, true)); }
    static bool IsStationary(const Text& key) { return key == "Tickets" || key == "LexaroMastersCurrency"; }  // it flies nowhere
};

}

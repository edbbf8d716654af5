// A server's answer that outlives the program's end. What is kept is used while it is valid; a stale one is used once
// more while a new one comes; when the server fails, what is kept must do.
//
//   ServiceCache<CalendarResponse> _cache{Make<DiskCacheProxy<CalendarResponse>>(key, generator), [this](auto& response, auto store) {
//       if (response.IsSuccess()) Show(response.Data);
//       if (store) store(response.Data);
//   }};
//   _cache.GetOrCreateAsync(std::move(done));
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/cached_record.h"

namespace Harbix {

class ServiceCacheBase : public Tracked {
public:
    std::optional<TimeSpan> StaleCacheTimeSpan;  // for records with a LastRefresh
    std::optional<TimeSpan> ExpiredCacheTimeSpan;

    void Reset();
    // What is kept no longer holds, also after the program's next start, until something is stored.
    void SetDirty() { _proxy->Outdate(), MarkDirty(true); }
    bool GetDirty() const { return _dirty; }

protected:
    using Response = IDiskCacheProxy::Response;
    using Done = Answer<Response>;
    struct Rules {
        IDiskCacheProxy::OnLoad onLoad;
        Function<bool(const Record&)> isValid;  // none: all are
        const DateTime* (*lastRefresh)(const Record&) = nullptr;  // none: unknown
    };

    ServiceCacheBase(Ref<IDiskCacheProxy> proxy, Rules rules);
    Ref<Record> Get(bool checkExpiration) const;
    void Set(Ref<Record> data) { _proxy->Set(std::move(data)); }
    void Rewrite(Ref<Record> data);
    void GetOrCreateAsync(Done done, bool lazyLoadOnCache, NetworkRequestPriority priority);
    void Refresh(Done done, NetworkRequestPriority priority);

private:
    bool IsValid(const Ref<Record>& record, bool checkExpiration) const;
    bool IsOlder(const Ref<Record>& record, const std::optional<TimeSpan>& than) const;
    void MarkDirty(bool dirty);

    Ref<IDiskCacheProxy> _proxy;
    Rules _rules;
    bool _dirty;
    Connection _stored;
};

template <std::derived_from<Record> T>
class ServiceCache : public ServiceCacheBase {
public:
    using Response = HarbixResponse<Ref<T>>;
    using Store = Function<void(Ref<T> data)>;
    // Takes in every answer. `store` keeps the data; after Refresh it also answers who asked, so it is called on errors, too.
    using OnLoad = Function<void(const Response& response, Store store)>;

    ServiceCache(Ref<IDiskCacheProxy> proxy, OnLoad onLoad, Function<bool(const T&)> isValid = nullptr)
        : ServiceCacheBase(std::move(proxy), RulesOf(std::move(onLoad), std::move(isValid))) {}

    // None when it is missing, dirty or expired. Without checkExpiration the latter two don't matter.
    Ref<T> Get(bool checkExpiration = true) const { return Cast(ServiceCacheBase::Get(checkExpiration)); }
    void Set(Ref<T> data) { ServiceCacheBase::Set(std::move(data)); }
    // edited here: it stays as dirty as it was
    void Rewrite(Ref<T> data) { ServiceCacheBase::Rewrite(std::move(data)); }

    // lazyLoadOnCache: what is kept is answered, and a new one fetched in any case.
    void GetOrCreateAsync(Answer<Response> done, bool lazyLoadOnCache = false,
        NetworkRequestPriority priority = NetworkRequestPriority::High) {
        ServiceCacheBase::GetOrCreateAsync(Wrap(std::move(done)), lazyLoadOnCache, priority);
    }
    void Refresh(Answer<Response> done, NetworkRequestPriority priority = NetworkRequestPriority::High) {
        ServiceCacheBase::Refresh(Wrap(std::move(done)), priority);
    }

private:
    static Ref<T> Cast(const Ref<Record>& record) { return record.As<T>(); }
    static Response Cast(const ServiceCacheBase::Response& response) {
        return {Cast(response.Data), response};
    }

    static Done Wrap(Answer<Response> done) {
        if (!done) return nullptr;
        return [done = std::move(done)](const ServiceCacheBase::Response& response) { done(Cast(response)); };
    }
    static Rules RulesOf(OnLoad onLoad, Function<bool(const T&)> isValid) {
        Rules rules;
        rules.onLoad = [onLoad = std::move(onLoad)](
                           const ServiceCacheBase::Response& response, IDiskCacheProxy::Store store) {
            Store typed;
            if (store) typed = [store = std::move(store)](Ref<T> data) { store(std::move(data)); };
            onLoad(Cast(response), std::move(typed));
        };
        if (isValid) {
            rules.isValid = [isValid = std::move(isValid)](
                                const Record& record) { return isValid(static_cast<const T&>(record)); };
        }
        if constexpr (requires(const T& record) {
                          { record.LastRefresh } -> std::same_as<const DateTime&>;
                      }) {
            rules.lastRefresh = [](const Record& record) {
                return &static_cast<const T&>(record).LastRefresh;
            };
        }
        return rules;
    }
};

// A service around one such answer.
template <std::derived_from<Record> T>
class CachedDataService : public BaseService {
protected:
    virtual Ref<IDiskCacheProxy> MakeCacheProxy() = 0;
    virtual void OnLoad(const HarbixResponse<Ref<T>>& response, typename ServiceCache<T>::Store store) = 0;
    virtual bool CacheValidator(const T& cached) { return (void)cached, true; }

    Harbix::ServiceCache<T>& ServiceCache() {
        if (!_cache) {
            _cache.emplace(
                MakeCacheProxy(), [this](auto& response, auto store) { OnLoad(response, std::move(store)); },
                [this](const T& cached) { return CacheValidator(cached); });
        }
        return *_cache;
    }

private:
    std::optional<Harbix::ServiceCache<T>> _cache;
};

}

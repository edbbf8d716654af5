// Keeps an answer of the server on disk, so that it survives the end of the program. A valid answer is used
// without a new request. A stale one is used, too, while a new one is fetched in the background. If a
// request fails, the answer on disk is used even if it has expired.
//
//   ServiceCache<CalendarResponse> _cache{
//       Make<DiskCacheProxy<CalendarResponse>>(key, generator), [this](auto& response, auto store) {
//           if (response.IsSuccess()) Show(response.Data);
//           if (store) store(response.Data);
//       }};
//   _cache.GetOrCreateAsync(std::move(done));
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/cached_record.h"

namespace Harbix {

// The part of ServiceCache that doesn't depend on the record's type.
class ServiceCacheBase : public Tracked {
public:
    // The age at which a record becomes stale or expires. They only work for records with a LastRefresh.
    std::optional<TimeSpan> StaleCacheTimeSpan;
    std::optional<TimeSpan> ExpiredCacheTimeSpan;

    void Reset();
    // The record on disk isn't used any more until a new one
    // is stored, not even after a restart of the program.
    void SetDirty() {
        _proxy->MarkOutdated();
        StoreDirty(true);
    }
    bool GetDirty() const { return _dirty; }

protected:
    using Response = IDiskCacheProxy::Response;
    using Done = Answer<Response>;
    struct Rules {
        IDiskCacheProxy::OnLoad onLoad;
        Function<bool(const Record&)> isValid;  // null: all records are valid
        const DateTime* (*lastRefresh)(const Record&) = nullptr;  // null: the record has no LastRefresh
    };

    ServiceCacheBase(Ref<IDiskCacheProxy> proxy, Rules rules);
    Ref<Record> Get(bool checkExpiration) const;
    void Set(Ref<Record> data) { _proxy->Set(std::move(data)); }
    void Rewrite(Ref<Record> data);
    void GetOrCreateAsync(Done done, bool lazyLoadOnCache, NetworkRequestPriority priority);
    void Refresh(Done done, NetworkRequestPriority priority);

private:
    bool IsValid(const Ref<Record>& record, bool checkExpiration) const;
    bool IsOlder(const Ref<Record>& record, const std::optional<TimeSpan>& maxAge) const;
    void StoreDirty(bool dirty);

    Ref<IDiskCacheProxy> _proxy;
    Rules _rules;
    bool _dirty;
    Connection _storeConnection;
};

template <std::derived_from<Record> T>
class ServiceCache : public ServiceCacheBase {
public:
    using Response = HarbixResponse<Ref<T>>;
    using Store = Function<void(Ref<T> data)>;
    // Handles each answer, whether it comes from the disk or from the server.
    // `store` saves the data. After a Refresh, it also passes the answer on to
    // the caller of Refresh, so it must be called even on errors.
    using OnLoad = Function<void(const Response& response, Store store)>;

    ServiceCache(Ref<IDiskCacheProxy> proxy, OnLoad onLoad, Function<bool(const T&)> isValid = nullptr)
        : ServiceCacheBase(std::move(proxy), RulesOf(std::move(onLoad), std::move(isValid))) {}

    // Null if there is no valid record. With checkExpiration,
    // also null if the record is dirty or has expired.
    Ref<T> Get(bool checkExpiration = true) const { return Cast(ServiceCacheBase::Get(checkExpiration)); }
    void Set(Ref<T> data) { ServiceCacheBase::Set(std::move(data)); }
    // Stores a record that the client itself has edited. If the cache was dirty, it stays so.
    void Rewrite(Ref<T> data) { ServiceCacheBase::Rewrite(std::move(data)); }

    // With lazyLoadOnCache, a record on disk is always
    // refreshed in the background, even if it isn't stale.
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

// A base for services that are built around one cached answer.
template <std::derived_from<Record> T>
class CachedDataService : public BaseService {
protected:
    virtual Ref<IDiskCacheProxy> MakeCacheProxy() = 0;
    virtual void OnLoad(const HarbixResponse<Ref<T>>& response, typename ServiceCache<T>::Store store) = 0;
    virtual bool CacheValidator(const T& cached) {
        (void)cached;
        return true;
    }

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

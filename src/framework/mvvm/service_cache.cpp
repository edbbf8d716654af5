/*
 * Decides whether the record on disk may answer a caller or whether the server must be asked. A
 * dirty mark, mirrored in PlayerPrefsProxy, rules the record out until a new one is stored, while
 * the owner's rules judge its validity and supply its age. Both ways of loading hand the response
 * to the owner's onLoad, and a failed fetch falls back to a valid record of any age.
 */
#include "framework/mvvm/service_cache.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "platform/foundation/clock.h"

namespace Harbix {

static Text DirtyKey(const IDiskCacheProxy& proxy) {
    return "DirtyCache_" + proxy.Key();
}

// _dirty reads its key through _proxy, so _proxy must stay declared before it. The mark may come
// from an earlier run.
ServiceCacheBase::ServiceCacheBase(Ref<IDiskCacheProxy> proxy, Rules rules)
    : _proxy(std::move(proxy)),
      _rules(std::move(rules)),
      _dirty(PlayerPrefsProxy::GetBool(DirtyKey(*_proxy))),
      _storeConnection(_proxy->OnCacheSet.Connect([this] { StoreDirty(false); })) {}

void ServiceCacheBase::StoreDirty(bool dirty) {
    const bool wasDirty = std::exchange(_dirty, dirty);
    if (wasDirty == dirty) return;
    if (dirty) {
        PlayerPrefsProxy::PutBool(DirtyKey(*_proxy), true);
    } else {
        // A missing key reads as false, so clearing the mark needs no stored value.
        PlayerPrefsProxy::DeleteKey(DirtyKey(*_proxy));
    }
}

void ServiceCacheBase::Rewrite(Ref<Record> data) {
    // Storing can clear the mark through OnCacheSet, so it is remembered before Set and put back
    // afterwards.
    const bool dirty = _dirty;
    Set(std::move(data));
    StoreDirty(dirty);
}

void ServiceCacheBase::Reset() {
    _proxy->Reset();
    StoreDirty(false);
}

// ---- Whether the record on disk can be used ----

Ref<Record> ServiceCacheBase::Get(bool checkExpiration) const {
    if (_dirty && checkExpiration) return nullptr;
    auto record = _proxy->Get();
    return IsValid(record, checkExpiration) ? record : nullptr;
}

bool ServiceCacheBase::IsValid(const Ref<Record>& record, bool checkExpiration) const {
    if (!record || (_rules.isValid && !_rules.isValid(*record))) return false;
    if (!checkExpiration || !IsOlder(record, ExpiredCacheTimeSpan)) return true;
    Log::Info().WithDimension("cache_proxy", _proxy->Key()).Message("Cache marked as expired");
    return false;
}

bool ServiceCacheBase::IsOlder(const Ref<Record>& record, const std::optional<TimeSpan>& maxAge) const {
    // Without a limit the record counts as young enough, so it neither goes stale nor expires.
    if (!record || !maxAge) return false;
    if (_rules.lastRefresh) return !IsFresh(*_rules.lastRefresh(*record), *maxAge);
    Log::Warn("ServiceCache has a TTL, but the response does not say when it came",
        {{"response", record->recordType().Name()}});
    return false;
}

// ---- Loading ----

void ServiceCacheBase::GetOrCreateAsync(Done done, bool lazyLoadOnCache, NetworkRequestPriority priority) {
    if (_dirty) return Refresh(std::move(done), priority);
    _proxy->GetOrCreateAsync(
        [self = Weak(this), done = std::move(done), lazyLoadOnCache, priority](
            const Response& response, IDiskCacheProxy::Store store) mutable {
            if (!self) return;
            const bool isFromDisk = response.IsCache();
            if (isFromDisk && !self->IsValid(response.Data, true)) {
                return self->Refresh(std::move(done), priority);
            }
            self->_rules.onLoad(response, std::move(store));
            done(response);
            // The callbacks above may have destroyed this cache, so self is checked again. An
            // answer from the server needs no second request.
            if (!self || !isFromDisk) return;
            if (lazyLoadOnCache || self->IsOlder(response.Data, self->StaleCacheTimeSpan)) {
                self->Refresh(nullptr, NetworkRequestPriority::Background);
            }
        },
        priority);
}

void ServiceCacheBase::Refresh(Done done, NetworkRequestPriority priority) {
    _proxy->FetchRemote(
        [self = Weak(this), done = std::move(done)](
            const Response& fetched, IDiskCacheProxy::Store store) mutable {
            if (!self) return;
            Response response = fetched;
            // Get(false) ignores the dirty mark and the age, but not isValid. If it finds nothing,
            // the error itself is passed on.
            if (auto cachedRecord = response.IsError() ? self->Get(false) : nullptr) {
                Log::Warn("Failed to hydrate cache from server. Falling back to whatever is in cache.",
                    {{"cache_proxy", self->_proxy->Key()}});
                response = {cachedRecord, HarbixDataState::SUCCESS_CACHE};
            }
            self->_rules.onLoad(
                response, [response, done = std::move(done), store = std::move(store)](Ref<Record> data) {
                    // The caller is answered from inside the store that onLoad receives, and gets
                    // the response itself, even if onLoad stores other data.
                    done(response);
                    if (store) store(std::move(data));
                });
        },
        priority);
}

}

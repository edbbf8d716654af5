// Keeps one answer of the server on this device, and requests a new one when it is needed.
//
//   Make<DiskCacheProxy<CalendarResponse>>(CacheKey("DailyPuzzle.Calendar", 0),
//       [](NetworkRequestPriority priority) { return Api::GetPuzzleCalendar().At(priority); });
#pragma once
#include "framework/mvvm/cached_record.h"
#include "framework/mvvm/of_player.h"
#include "framework/mvvm/telemetry_events.h"
#include "platform/foundation/log.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Harbix {

// The state of one request and of the callers who wait for it. A live token means that a request
// is under way, and later callers then join the list instead of sending their own.
struct AwaitedAnswer {
    std::vector<IDiskCacheProxy::OnLoad> _waitingCallbacks;  // called when the current request ends
    // Expires when the current request ends, even if it gets no answer: only the request's callback owns it.
    std::weak_ptr<char> _requestToken;
    bool _isOutdated = false;  // the data has changed on the server since the current request was sent
};

// Reads from the cache first and asks the server only on a miss. An answer from the server isn't
// cached here: each waiting caller gets a Store function with it and decides whether to call it.
template <std::derived_from<Record> T>
class DiskCacheProxy : public IDiskCacheProxy, OfPlayer<AwaitedAnswer>, public Tracked {
public:
    using Generator = Function<TypedRequest<T>(NetworkRequestPriority)>;
    DiskCacheProxy(CacheKey key, Generator makeRequest)
        : _cacheKey(std::move(key)), _makeRequest(std::move(makeRequest)) {}

    Text Key() const override { return _cacheKey.Key; }
    Ref<Record> Get() override { return _cache->Get<Ref<T>>(_cacheKey); }
    // The event is raised before the value is stored, so a listener that calls Get still finds the
    // old one.
    void Set(Ref<Record> data) override {
        OnCacheSet.Raise();
        _cache->Set(_cacheKey, data.As<T>());
    }
    void Reset() override { _cache->Remove(_cacheKey); }

    void GetOrCreateAsync(OnLoad onLoad, NetworkRequestPriority priority) override {
        const Text process = "READ " + _cacheKey.Key;
        StartTelemetryProcessEvent::Raise(process, "cache");
        _cache->GetAsync<Ref<T>>(_cacheKey,
            [self = Weak(this), process, onLoad = std::move(onLoad), priority](
                const Ref<T>& cachedRecord) mutable {
                EndTelemetryProcessEvent::Raise(process);
                if (cachedRecord) {
                    // There is no Store, as the data has just come from the cache.
                    onLoad({cachedRecord, HarbixDataState::SUCCESS_CACHE}, nullptr);
                } else if (self) {
                    self->FetchRemote(std::move(onLoad), priority);
                }
            });
    }
    // When a request is already under way, the callback just waits for it, and its priority has no
    // effect.
    void FetchRemote(OnLoad onLoad, NetworkRequestPriority priority) override {
        _waitingCallbacks.push_back(std::move(onLoad));
        if (_requestToken.expired()) SendRequest(priority);
    }
    // Without a request there is nothing to mark, since the next one will fetch the changed data
    // anyway.
    void MarkOutdated() override { _isOutdated = !_requestToken.expired(); }

private:
    void SendRequest(NetworkRequestPriority priority) {
        auto requestToken = std::make_shared<char>();
        _requestToken = requestToken;
        _isOutdated = false;
        _requests->SendNetworkRequest(_makeRequest(priority),
            [self = Weak(this), requestToken, priority](const Ref<ResponseOf<T>>& answer) {
                // Another request is under way, or the client has restarted.
                if (!self || self->_requestToken.lock() != requestToken) return;
                // The callers stay in the list and hear only the answer to the repeated request. A
                // failure isn't repeated, even if the data has changed, but passed on to them.
                if (answer->IsSuccess && self->_isOutdated) {
                    self->SendRequest(priority);
                } else {
                    self->CompleteRequest({answer->Data, HarbixResponse<>(answer)});
                }
            });
    }
    void CompleteRequest(const Response& response) {
        // The token is dropped before the callbacks run, so that a callback that calls FetchRemote
        // starts a new request instead of waiting for the finished one.
        _requestToken.reset();
        // Takes the list out first, since a callback may add to it during the loop.
        for (auto& onLoad : std::exchange(_waitingCallbacks, {})) {
            Store store;
            if (response.IsSuccess()) {
                store = [self = Weak(this)](Ref<Record> data) { self->Set(std::move(data)); };
            }
            // One failing callback must not keep the others from getting their answer.
            try {
                onLoad(response, std::move(store));
            } catch (const std::exception& failure) {
                Log::Error(failure, {{"cache_key", Key()}});
            }
        }
    }

    CacheKey _cacheKey;
    Generator _makeRequest;
    Service<DiskBasedCache> _cache;
    Service<HarbixNetworkRequestFactory> _requests;
};

}

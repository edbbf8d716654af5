// The interface to a record that is cached on disk, and to the request that fetches it from the server.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/harbix_response.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

class IDiskCacheProxy {
public:
    using Response = HarbixResponse<Ref<Record>>;
    using Store = Function<void(Ref<Record> data)>;
    // `store` saves a record to the cache. It is empty if the response is an error or comes from the cache
    // itself.
    using OnLoad = Function<void(const Response& response, Store store)>;

    Signal<> OnCacheSet;

    virtual ~IDiskCacheProxy() = default;
    virtual Text Key() const = 0;
    virtual Ref<Record> Get() = 0;  // null if nothing is cached
    virtual void Set(Ref<Record> data) = 0;  // null removes the record
    virtual void Reset() = 0;
    // Passes on the cached record. If there is none, the record is requested from the server.
    virtual void GetOrCreateAsync(OnLoad onLoad, NetworkRequestPriority priority) = 0;
    // Requests the record from the server. Callers who wait at the same time share one request.
    virtual void FetchRemote(OnLoad onLoad, NetworkRequestPriority priority) = 0;
    // The data on the server has changed. If a request is under way, its answer may be older than the change,
    // so the request is sent again.
    virtual void MarkOutdated() = 0;
};

}

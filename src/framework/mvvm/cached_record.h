// One record kept on disk, with the request that brings a new one from the server.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/harbix_response.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

class IDiskCacheProxy {
public:
    using Response = HarbixResponse<Ref<Record>>;
    using Store = Function<void(Ref<Record> data)>;
    // `store` only for what is fresh from the server
    using OnLoad = Function<void(const Response& response, Store store)>;

    Signal<> OnCacheSet;

    virtual ~IDiskCacheProxy() = default;
    virtual Text Key() const = 0;
    virtual Ref<Record> Get() = 0;                                    // none when there is none
    virtual void Set(Ref<Record> data) = 0;                           // none removes it
    virtual void Reset() = 0;
    // what is kept, else from the server
    virtual void GetOrCreateAsync(OnLoad onLoad, NetworkRequestPriority priority) = 0;
    // one request for all who wait
    virtual void FetchRemote(OnLoad onLoad, NetworkRequestPriority priority) = 0;
    // what the request under way brings may be from before a change: it is asked for again
    virtual void Outdate() = 0;
};

}

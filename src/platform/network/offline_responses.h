// What a request is answered while there is no server, for the routes that have such an answer:
//
//   Service<OfflineResponses>()->Install(Api::BuyWithCurrency, [](const NetworkRequest& asked, ResponseOf<PurchaseResponse>& answer, bool live) { … });
//
// Registered with "offline" switched on. A file beside the program may hold an answer to begin with; without one it begins empty.
#pragma once
#include <set>

#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request.h"

namespace Kindrel {

class OfflineResponses {
public:
    // Completes each answer of its route, also the server's (`live`). False: this one has to wait for the server after all.
    template <class M>
    using Decorator = Function<bool(const NetworkRequest& asked, ResponseOf<M>& answer, bool live)>;

    template <class B, class M>
    void Install(const Endpoint<B, M>& route, std::type_identity_t<Decorator<M>> decorator);
    bool IsProviderInstalled(const NetworkRequest& request) const { return ProviderOf(request) != nullptr; }

    Ref<Response> GetResponse(const NetworkRequest& request) const;  // null: none
    void DecorateCompletedResponse(const NetworkRequest& request, Response& answer);

    // ---- For developers: the next live answers become the files ----
    void BakeNextResponse(const Text& endpoint) { _pendingRoutesToBake.insert(endpoint); }
    bool BakeAllResponses = false;
    static std::filesystem::path GetBakedResponseFilename(const Text& endpoint);

private:
    struct Provider {
        const RecordType* answerType;
        Function<bool(const NetworkRequest&, Response&, bool)> decorate;
    };
    const Provider* ProviderOf(const NetworkRequest& request) const;

    // the route has a {} for each value
    std::map<std::pair<HttpMethod, std::string_view>, Provider> _providers;
    std::set<Text> _pendingRoutesToBake;
    Service<ISerializer> _serializer;
};

template <class B, class M>
void OfflineResponses::Install(const Endpoint<B, M>& route, std::type_identity_t<Decorator<M>> decorator) {
    auto decorate = [decorator = std::move(decorator)](const NetworkRequest& asked, Response& answer,
                        bool live) { return decorator(asked, static_cast<ResponseOf<M>&>(answer), live); };
    _providers.insert_or_assign(
        std::pair(route.Method, route.Path), Provider{&ResponseOf<M>::record, std::move(decorate)});
}

}

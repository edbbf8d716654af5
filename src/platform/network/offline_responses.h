// Answers requests while there is no server. This works only for routes that have a decorator:
//
//   Service<OfflineResponses>()->InstallDecorator(Api::BuyWithCurrency,
//       [](const NetworkRequest& asked, ResponseOf<PurchaseResponse>& answer, bool live) { … });
//
// The service exists only if KindrelServicesConfiguration::IsOfflineEnabled is set.
#pragma once
#include <set>

#include "platform/foundation/common_service_factory.h"
#include "platform/network/network_request.h"

namespace Kindrel {

class OfflineResponses {
public:
    // Completes the answer to a request of its route. With `live`, the answer has come from the server, and
    // the result of the call is ignored. Otherwise it is an empty answer or one from a file (see below), and
    // the decorator returns false if only the server can answer.
    template <class M>
    using Decorator = Function<bool(const NetworkRequest& asked, ResponseOf<M>& answer, bool live)>;

    template <class B, class M>
    void InstallDecorator(const Endpoint<B, M>& route, std::type_identity_t<Decorator<M>> decorator);
    bool IsProviderInstalled(const NetworkRequest& request) const { return FindProvider(request) != nullptr; }

    Ref<Response> GetResponse(const NetworkRequest& request) const;  // null if only the server can answer
    // Passes a successful answer of the server to the route's decorator.
    void DecorateCompletedResponse(const NetworkRequest& request, Response& answer);

    // ---- For developers: files with answers of the server, from which GetResponse starts ----

    // Saves the next answer of the server to this endpoint in a file.
    void BakeNextResponse(const Text& endpoint) { _routesToBake.insert(endpoint); }
    bool BakeAllResponses = false;
    static std::filesystem::path GetBakedResponseFilename(const Text& endpoint);

private:
    struct Provider {
        const RecordType* answerType;
        Function<bool(const NetworkRequest&, Response&, bool)> decorate;
    };
    const Provider* FindProvider(const NetworkRequest& request) const;

    // By method and route. A route has {} in place of each value.
    std::map<std::pair<HttpMethod, std::string_view>, Provider> _providers;
    std::set<Text> _routesToBake;
    Service<ISerializer> _serializer;
};

template <class B, class M>
void OfflineResponses::InstallDecorator(
    const Endpoint<B, M>& route, std::type_identity_t<Decorator<M>> decorator) {
    auto decorate = [decorator = std::move(decorator)](const NetworkRequest& asked, Response& answer,
                        bool live) { return decorator(asked, static_cast<ResponseOf<M>&>(answer), live); };
    _providers.insert_or_assign(
        std::pair(route.Method, route.Path), Provider{&ResponseOf<M>::record, std::move(decorate)});
}

}

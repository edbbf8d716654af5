// The routes of the game server. Each is declared once, next to its records, and used by client and server:
//
//   namespace Lexaro::Api {
//   inline constexpr Endpoint<PayAheadRequest, LexaroTreeClimbResponse> PayAheadInDuels{
//       Post, "treeclimbs/{}/payahead"};
//   }
//
//   // The client sends a request:
//   _requests->SendNetworkRequest(Api::PayAheadInDuels(request, treeId), [this](const auto& answer) { … });
//   // The server lists its function for the route:
//   {Api::PayAheadInDuels, PayAhead}
//
// The template arguments are the record in the request's body, and the data in the answer. `void` stands for
// no body or no data, and is the default.
#pragma once
#include "base/ordered_map.h"
#include "base/record.h"
#include "base/strings.h"
#include "platform/foundation/api/enums/batches.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Kindrel {

// A request to the server.
struct NetworkRequestConfig {
    Text Endpoint;  // the route, with its path values filled in
    ::Kindrel::HttpMethod HttpMethod = ::Kindrel::HttpMethod::Get;
    Ref<Record> Request = nullptr;
    NetworkRequestPriority Priority = NetworkRequestPriority::High;
    OrderedMap<Text, Text> Params = {};

    using enum NetworkRequestPriority;
    static NetworkRequestConfig Get(Text endpoint, NetworkRequestPriority priority = High) {
        return {std::move(endpoint), ::Kindrel::HttpMethod::Get, nullptr, priority};
    }
    static NetworkRequestConfig Post(
        Text endpoint, Ref<Record> request = nullptr, NetworkRequestPriority priority = High) {
        return {std::move(endpoint), ::Kindrel::HttpMethod::Post, std::move(request), priority};
    }
    static NetworkRequestConfig Put(
        Text endpoint, Ref<Record> request = nullptr, NetworkRequestPriority priority = High) {
        return {std::move(endpoint), ::Kindrel::HttpMethod::Put, std::move(request), priority};
    }
    static NetworkRequestConfig Delete(
        Text endpoint, Ref<Record> request = nullptr, NetworkRequestPriority priority = High) {
        return {std::move(endpoint), ::Kindrel::HttpMethod::Delete, std::move(request), priority};
    }

    // Throws if there is a parameter of this name already.
    NetworkRequestConfig& AddParameter(const Text& key, Text value) {
        Params.Add(key, std::move(value));
        return *this;
    }
};

// A request that knows the type of its answer:
//
//   Api::ListDuels().With("includeUpcoming", "true").At(NetworkRequestPriority::Alone)
template <class Answer>
struct TypedRequest : NetworkRequestConfig {
    TypedRequest With(const Text& key, Text value) && {
        AddParameter(key, std::move(value));
        return std::move(*this);
    }
    TypedRequest At(NetworkRequestPriority priority) && {
        Priority = priority;
        return std::move(*this);
    }
};

struct EndpointBase {
    HttpMethod Method;
    std::string_view Path;  // each {} is replaced by a value

    NetworkRequestConfig Fill(std::initializer_list<std::string> values, Ref<Record> body) const;
};

template <class Body = void, class Answer = void>
struct Endpoint : EndpointBase {
    constexpr Endpoint(HttpMethod method, std::string_view path) : EndpointBase{method, path} {}

    // Makes a request. The arguments are the body, if there is one, and a value for each {} in the path.
    template <class... Values>
    TypedRequest<Answer> operator()(const Values&... values) const {
        if constexpr (std::is_void_v<Body>) {
            return {Fill({Concat(values)...}, nullptr)};
        } else {
            return FillWithBody(values...);
        }
    }

private:
    template <class... Values>
    TypedRequest<Answer> FillWithBody(const Ref<Body>& body, const Values&... values) const {
        return {Fill({Concat(values)...}, body)};
    }
};

}

namespace Lexaro::Api {
using enum HttpMethod;
}
namespace Kindrel {
namespace Api = Lexaro::Api;
}

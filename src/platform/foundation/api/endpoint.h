// The game server's routes. Each is written once, beside its records, and used by both sides:
//
//   namespace Lexaro::Api {
//   inline constexpr Endpoint<PayAheadRequest, LexaroTreeClimbResponse> PayAheadInDuels{Post, "treeclimbs/{}/payahead"};
//   }
//
//   _requests->SendNetworkRequest(Api::PayAheadInDuels(request, treeId), [this](const auto& answer) { … });   // the client
//   {Api::PayAheadInDuels, PayAhead}                                                                     // the server's list
//
// A record that is left out, or `void`, stands for no body and for an answer without data.
#pragma once
#include "base/ordered_map.h"
#include "base/record.h"
#include "base/strings.h"
#include "platform/foundation/api/enums/batches.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Kindrel {

// What is asked of the server.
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

    NetworkRequestConfig& AddParameter(const Text& key, Text value) {  // throws for one that is there already
        Params.Add(key, std::move(value));
        return *this;
    }
};

// The same, and what the answer brings: `Api::ListDuels().With("includeUpcoming", "true").At(NetworkRequestPriority::Alone)`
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
    std::string_view Path;  // {} stands for whatever varies

    NetworkRequestConfig Fill(std::initializer_list<std::string> values, Ref<Record> body) const;
};

template <class Body = void, class Answer = void>
struct Endpoint : EndpointBase {
    constexpr Endpoint(HttpMethod method, std::string_view path) : EndpointBase{method, path} {}

    // With the body, if it has one, and a value for each {}.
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

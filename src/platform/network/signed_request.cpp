/*
 * Builds the query first, then signs it together with the method, endpoint and content, and
 * finally puts the same query into the url. The signing key is derived from the session token, or
 * from a default token while there is none. The result holds all that is needed to send it again
 * unchanged.
 */
#include "platform/network/signed_request.h"

#include "base/encoding.h"
#include "base/guid.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/request_signing.h"
#include "platform/network/obfuscated_request.h"

namespace Kindrel {

// Compares the name with its "=", so that "c_version" doesn't match "c_version_code=1". Only the
// first match is replaced, in its old position; false means that the caller has to append the
// pair.
static bool ReplaceParameter(std::string& query, const std::string& key, const std::string& pair) {
    for (size_t from = 0; from < query.size();) {
        size_t to = std::min(query.find('&', from), query.size());
        if (std::string_view(query).substr(from, to - from).starts_with(key + "=")) {
            query.replace(from, to - from, pair);
            return true;
        }
        from = to + 1;
    }
    return false;
}

std::string GetQueryString(std::string_view deviceQuery, const OrderedMap<Text, Text>& params) {
    auto query = Concat(deviceQuery, "&c_nonce=", Guid::New().ToString());
    if (params.Empty()) return query;
    std::vector<std::string> newPairs;
    // With "a=1&b=2" from the device and the parameters b=3 and c=4, the result is
    // "a=1&b=3&c_nonce=…&c=4".
    for (auto& [key, value] : params) {
        auto name = UrlEscape(key);
        auto pair = name + "=" + UrlEscape(value);
        if (!ReplaceParameter(query, name, pair)) newPairs.push_back(std::move(pair));
    }
    return query + "&" + Join(newPairs, "&");
}

Engine::HttpRequest MakeSignedRequest(const NetworkRequest& request, const Sender& sender) {
    auto method = EnumName(request.HttpMethod);
    // Built once and kept, since another call would bring another c_nonce and the signature
    // wouldn't fit the url.
    auto query = GetQueryString(sender.DeviceQuery, request.Params);
    auto message = RequestSigningUtility::BuildMessageString(
        method, request.Endpoint, query, IsObfuscated(request), request.Content);
    auto token = sender.SessionToken.Empty() ? RequestSigningUtility::GetDefaultSessionToken()
                                             : sender.SessionToken.Str();
    auto signature =
        RequestSigningUtility::ComputeSignature(RequestSigningUtility::DeriveSigningKey(token), message);

    auto slash = request.Endpoint.View().starts_with('/') ? "" : "/";
    Engine::HttpRequest httpRequest{.url = Concat(slash, request.Endpoint, "?", query),
        .method = ToUpper(method),
        .body = request.Content};
    httpRequest.headers = {{"Accept", sender.MimeType.Str()}, {"Content-Type", sender.MimeType.Str()},
        {CommonConstants::Api::SignatureHeaderKey, signature}};
    if (IsObfuscated(request)) {
        httpRequest.headers.emplace_back(CommonConstants::Api::EncryptedHeaderKey, "true");
    }
    // The session token takes precedence, so the two ids are never sent together; with neither,
    // both headers are left out.
    if (!sender.SessionToken.Empty()) {
        httpRequest.headers.emplace_back(
            CommonConstants::Api::SessionTokenHeaderKey, sender.SessionToken.Str());
    } else if (!sender.GuestId.Empty()) {
        httpRequest.headers.emplace_back(CommonConstants::Api::GuestIdHeaderKey, sender.GuestId.Str());
    }
    return httpRequest;
}

}

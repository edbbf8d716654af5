// A request as it travels: address, headers, signature.
#pragma once
#include "engine/http.h"
#include "platform/network/network_request.h"

namespace Kindrel {

// Who asks.
struct Sender {
    std::string DeviceQuery;  // what the device says of itself, "c_platform=android&c_version=…"
    Text SessionToken;        // none while nobody is signed in
    Text MimeType;
    Text GuestId;             // instead, of one whom the server does not know yet
};

// Made once: the server knows a request that comes again by its c_nonce and gives the same answer. Its url begins behind the
// server's address.
Engine::HttpRequest SignedRequest(const NetworkRequest& request, const Sender& sender);

// A parameter of the request takes the place of the device's of the same name.
std::string GetQueryString(std::string_view deviceQuery, const OrderedMap<Text, Text>& params);

}

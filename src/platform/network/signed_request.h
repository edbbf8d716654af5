// Turns a request into the HTTP request that is sent, with address, headers and signature.
#pragma once
#include "engine/http.h"
#include "platform/network/network_request.h"

namespace Kindrel {

// The device and the player that send a request.
struct Sender {
    std::string DeviceQuery;  // describes the device: "c_platform=android&c_version=…"
    Text SessionToken;        // null while no player is signed in
    Text MimeType;
    Text GuestId;  // sent instead of a SessionToken, by a guest whom the server doesn't know yet
};

// Called only once for each request, even if it is sent several times: the server recognises it by its
// c_nonce and gives the same answer again. The result's url lacks the server's address.
Engine::HttpRequest MakeSignedRequest(const NetworkRequest& request, const Sender& sender);

// Joins the parameters of the device and of the request, and adds a c_nonce. If both have a parameter of the
// same name, the request's is used.
std::string GetQueryString(std::string_view deviceQuery, const OrderedMap<Text, Text>& params);

}

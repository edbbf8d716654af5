/*
 * Scrambles the serialized body of a request, and unscrambles its answer before the base class
 * reads it, unless the answer has come in plain form.
 */
#include "platform/network/obfuscated_request.h"

#include "platform/foundation/storage_files.h"

namespace Kindrel {

void ObfuscatedRequest::SerializeRequest(ISerializer& serializer) {
    NetworkRequest::SerializeRequest(serializer);
    // Must follow the base call, so that the serialized form is what gets scrambled.
    Obfuscate(Content);
}

// Whether an answer isn't scrambled. A proxy or a server in maintenance answers all requests alike.
static bool IsUnscrambled(const Bytes& body, ISerializer& serializer) {
    Bytes unscrambled = body;
    Obfuscate(unscrambled);
    try {
        // Bytes that were plain turn into nonsense above, and the exception from reading them is
        // the sign.
        serializer.Deserialize<Response>(unscrambled);
        return false;
    } catch (const std::exception&) {
        return true;
    }
}

Ref<Response> ObfuscatedRequest::ReadReply(const HttpReply& reply, ISerializer& serializer) const {
    HttpReply unscrambledReply = reply;
    if (unscrambledReply.Body && !IsUnscrambled(*unscrambledReply.Body, serializer)) {
        Obfuscate(*unscrambledReply.Body);
    }
    return NetworkRequest::ReadReply(unscrambledReply, serializer);
}

}

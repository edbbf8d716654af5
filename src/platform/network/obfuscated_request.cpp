#include "platform/network/obfuscated_request.h"

#include "platform/foundation/storage_names.h"

namespace Kindrel {

void ObfuscatedRequest::SerializeRequest(ISerializer& serializer) {
    NetworkRequest::SerializeRequest(serializer);
    Obfuscate(Content);
}

// Whether an answer isn't scrambled. A proxy or a server in maintenance answers all requests alike.
static bool IsPlain(const Bytes& body, ISerializer& serializer) {
    Bytes unscrambled = body;
    Obfuscate(unscrambled);
    try {
        serializer.Deserialize<Response>(unscrambled);
        return false;
    } catch (const std::exception&) {
        return true;
    }
}

Ref<Response> ObfuscatedRequest::ReadReply(const HttpReply& reply, ISerializer& serializer) const {
    HttpReply read = reply;
    if (read.Body && !IsPlain(*read.Body, serializer)) Obfuscate(*read.Body);
    return NetworkRequest::ReadReply(read, serializer);
}

}

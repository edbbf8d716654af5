#include "platform/network/obfuscated_request.h"

#include "platform/foundation/storage_names.h"

namespace Kindrel {

void ObfuscatedRequest::SerializeRequest(ISerializer& serializer) {
    NetworkRequest::SerializeRequest(serializer);
    Obfuscate(Content);
}

// What answers everybody alike, a proxy or a server that is closed, does so in plain words.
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

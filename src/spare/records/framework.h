// Records of framework/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {
// Declared in its own namespace, since a declaration inside Lexaro would introduce a different
// type with the same name.
struct ServerDynamicDTO;
}

namespace Lexaro {

struct AssetBundlesRegisterRequest : Record {
    OrderedMap<Text, Text> Assets;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Platform is both a type from Kindrel and the name of a member, so the type is written in full,
// as it is in CheckNewAssetsRequest.
struct AssetBundleUpload : Record {
    Text Name;
    Text ClientVersion;
    Text VersionHash;
    std::vector<Text> Dependencies;
    ::Kindrel::Platform Platform{};
    bool Global = false;
    std::vector<Ref<ServerDynamicDTO>> DynamicDTO;
    Text MaximumVersion;
    std::vector<Text> DirectDependencies;
    // A signed 16-bit number, so the largest value is 32767; assigning a larger int would narrow
    // it.
    int16_t EngineVersion = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CheckNewAssetsRequest : Record {
    ::Kindrel::Platform Platform{};
    OrderedMap<Text, Text> AssetHashes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Returns plain texts, without the hashes that the request's map pairs with its keys.
struct CheckNewAssetsResponse : Record {
    std::vector<Text> UpdatedAssetBundles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

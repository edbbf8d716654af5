// Records about asset archives and compressed pictures, which the client and the server exchange.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "framework/assets/api/enums/asset_bundles.h"
#include "platform/foundation/api/enums/session.h"
#include "platform/foundation/api/records/response.h"

namespace Harbix {}

namespace Lexaro {

// Each field also has an entry in the RECORD line of the .cpp file, so a new field has to be added
// in both places.
struct AssetBundleDto : Record {
    Text Path;
    int AssetVersion = 0;
    std::vector<Text> Dependencies;
    bool Global = false;
    std::vector<Text> DirectDependencies;

    static const RecordType record;
    // Virtual, so that a Ref<AssetBundleDto> that holds an AssetBundleExtendedDto still gives the
    // type with the additional fields.
    const RecordType& recordType() const override { return record; }
};

struct AssetBundleExtendedDto : AssetBundleDto {
    Text VersionHash;
    DateTime CreatedDate;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AssetBundlesGetRequest : Record {
    DateTime LastUpdated;
    // Holds 16 bits, so versions above 32767 don't fit.
    int16_t EngineVersion = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AssetBundlesGetResponse : Response {
    // The values are references to the base record, so an entry can also be an
    // AssetBundleExtendedDto.
    OrderedMap<Text, Ref<AssetBundleDto>> AssetBundles;
    DateTime LastModified;
    bool FlushManifest = false;
    Text CdnUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CompressedImageDto : Record {
    Text OriginalUrl;
    int Version = 0;
    // Empty braces give 0, which is NONE: a picture counts as uncompressed unless the record says
    // otherwise.
    CompressionTypeDto CompressionType{};
    Text CompressedUrl;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FlushAssetManifestEvent : Record {
    DateTime LastUpdateOverride;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// The manifest of the content that clients can download.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "wire/api/enums/content_manifest.h"

namespace Kindrel {

// A declaration is enough here, because ToV1Response only names the type in what it returns.
struct GetContentResponse;

struct AssetMappingDto : Record {
    Text DlcId;
    Text AssetKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AssetMappingManifestResponse : Record {
    OrderedMap<Text, Ref<AssetMappingDto>> Manifest;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ContentItemContext : Record {
    std::vector<Text> BaseUrls;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// BaseUrlIndex is kept as it comes: with two entries in the context's BaseUrls, an index of 2
// still loads, so code that looks up an address has to check the range.
struct ContentItemV2 : Record {
    Text Item;
    int BaseUrlIndex = 0;
    ContentItemFlags Flags{};
    OrderedMap<Text, Text> Metadata;
    int TimeStamp = 0;
    // Has 64 bits, so sizes above 2147483647 bytes fit, unlike in the int fields beside it.
    int64_t ContentSizeBytes = 0;
    int Id = 0;
    bool IsZipped = false;
    std::vector<Text> Dependencies;
    Text ContentHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetContentResponseV2 : Record {
    // Stays null if the message has no context, since a Ref gets a record only when its field is
    // read.
    Ref<ContentItemContext> Context;
    std::vector<Ref<ContentItemV2>> Items;
    Text Version;
    bool EnableCriticalPackages = false;
    bool EnableDownloadConfirmation = false;
    bool HandlesNonZippedContent = false;
    Text Branch;

    // Returns the older form of the manifest, in which each item has its complete address.
    Ref<GetContentResponse> ToV1Response() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// The packages of content that clients can download.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct ContentItem : Record {
    Text Item;
    Text Url;
    OrderedMap<Text, Text> Metadata;
    Text ThumbnailSmallUrl;
    Text ThumbnailMediumUrl;
    Text ThumbnailLargeUrl;
    int TimeStamp = 0;
    // Needs 64 bits, because a 32-bit int ends at 2,147,483,647 bytes, about 2 GB.
    int64_t ContentSizeBytes = 0;
    bool IsBundledWithClient = false;
    // Optional, so that a package without a number can be told from number 0.
    std::optional<int> Id;
    bool IsZipped = false;
    // Plain texts and not Refs to other items, so whoever needs a dependency must look it up.
    std::vector<Text> Dependencies;
    Text ContentHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetContentResponse : Record {
    std::vector<Ref<ContentItem>> Content;
    Text Version;
    Text GameVersion;
    // This flag and the next two start as false, so each feature stays off unless it is set.
    bool EnableCriticalPackages = false;
    bool EnableDownloadConfirmation = false;
    bool HandlesNonZippedContent = false;
    Text Branch;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ListBranchesResponse : Record {
    std::vector<Text> Branches;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

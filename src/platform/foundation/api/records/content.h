#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

struct AbTestDto : Record {
    Text TestId;
    Text TestName;
    Text GroupId;
    Text GroupName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AutoConfigBranchInfo : Record {
    Text Hash;
    std::optional<int64_t> Timestamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientNetworkDiagnosticsDataRequest : Record {
    Text FileName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ContentItem : Record {
    Text Item;
    Text Url;
    OrderedMap<Text, Text> Metadata;
    Text ThumbnailSmallUrl;
    Text ThumbnailMediumUrl;
    Text ThumbnailLargeUrl;
    int TimeStamp = 0;
    int64_t ContentSizeBytes = 0;
    bool IsBundledWithClient = false;
    std::optional<int> Id;
    bool IsZipped = false;
    std::vector<Text> Dependencies;
    Text ContentHash;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DebugClientLogRequest : Record {
    Text FileName;
    Text LogComments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GetContentResponse : Record {
    std::vector<Ref<ContentItem>> Content;
    Text Version;
    Text GameVersion;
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

struct SegmentDto : Record {
    Text Id;
    Text Name;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserQaInfoDto : Record {
    std::vector<Ref<AbTestDto>> AbTests;
    std::vector<Ref<SegmentDto>> Segments;
    bool IsAllowListed = false;
    std::vector<Text> ActiveLifecycleCampaigns;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

// Records of platform/ that this game doesn't use.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/api/server_event_utils.h"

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
    // Being optional, this can tell a missing timestamp from a stored 0.
    std::optional<int64_t> Timestamp;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ClientNetworkDiagnosticsDataRequest : Record {
    Text FileName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the FileName of ClientNetworkDiagnosticsDataRequest and adds a comment text, but the two
// types aren't related by inheritance, so one can't stand in for the other.
struct DebugClientLogRequest : Record {
    Text FileName;
    Text LogComments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SegmentDto : Record {
    Text Id;
    Text Name;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Tests and segments are nested records with ids and names, while campaigns are bare texts.
struct UserQaInfoDto : Record {
    std::vector<Ref<AbTestDto>> AbTests;
    std::vector<Ref<SegmentDto>> Segments;
    bool IsAllowListed = false;
    std::vector<Text> ActiveLifecycleCampaigns;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The channel isn't stored: ChannelName() works it out from ClubId, so the club id has to be set
// before the name is asked for.
struct ClubEvent : Record {
    Text ClubId;
    Text Type;
    // Kept as text, as the field list does nothing to decode it; a reader must decode the Base64
    // itself to get the bytes.
    Text Base64Data;

    // Computed anew on each call, so it follows a changed ClubId. As a method it is absent from
    // the field list in platform.cpp.
    Text ChannelName() const { return ServerEventUtils::GetChannelName("Club", ClubId); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Here the channel is an ordinary field, filled in by whoever creates the event, whereas ClubEvent
// derives its own.
struct RawServerEvent : Record {
    Text Channel;
    Text Type;
    Text Base64Data;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameVersionDto : Record {
    Text GameId;
    // Unsigned, so subtracting a newer version from an older one wraps round to a huge value;
    // compare the two instead.
    uint64_t Version = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameListRequest : Record {
    int UserId = 0;
    // Pairs of game id and version, so one request can describe several games at once.
    std::vector<Ref<GameVersionDto>> ExistingGames;
    bool IncludeMessageCounts = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct FileUpload : Record {
    // The whole content is held as bytes in the record, despite the name, so a large file takes up
    // that much memory.
    Bytes Stream;
    Text FileName;
    Text ContentType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PersistentFeatureOverrideCollection : Record {
    // A set, so adding the same override twice leaves one entry.
    OrderedSet<Text> PersistentFeaturesOverrides;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ResponseVersion : Record {
    Text Value;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Repeats the two fields of BlobStoreRequest instead of inheriting them; a change to those shared
// fields has to be made in both structs.
struct BlobStorePutRequest : Record {
    DateTime CurrentUtcDateTime;
    Text Signature;
    Text Value;
    // An empty value means no version was given, which is not the same as version 0.
    std::optional<int> Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlobStoreRequest : Record {
    DateTime CurrentUtcDateTime;
    Text Signature;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Returns the Key along with the value, though neither request has a field for a key.
struct BlobStoreResponse : Record {
    Text Key;
    Text Value;
    std::optional<int> Version;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Harbix {

// Doesn't say which item it describes; that is known from its key in DiskLRUCacheCollection, so
// keep the two together when passing an entry on.
struct DiskLRUCacheEntry : Record {
    DateTime LastAccessed;
    uint64_t Size = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DiskLRUCacheCollection : Record {
    // Nothing here keeps a running total, so the size of the cache has to be found by adding up
    // Size over the entries. Entries of 100 and 250, for example, make 350.
    OrderedMap<Text, Ref<DiskLRUCacheEntry>> Entries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

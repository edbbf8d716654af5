/*
 * Supplies the descriptors for a mixed group of platform records: test groups, diagnostics, server
 * events, blob storage and a disk cache index. The cache records live in the Harbix namespace, so
 * their definitions need a namespace block of their own.
 */
#include "spare/records/platform.h"

namespace Kindrel {

RECORD(AbTestDto, TestId = 1, TestName = 2, GroupId = 3, GroupName = 4);
RECORD(AutoConfigBranchInfo, Hash = 1, Timestamp = 2);
RECORD(ClientNetworkDiagnosticsDataRequest, FileName = 1);
RECORD(DebugClientLogRequest, FileName = 1, LogComments = 2);
RECORD(SegmentDto, Id = 1, Name = 2);
RECORD(UserQaInfoDto, AbTests = 1, Segments = 2, IsAllowListed = 3, ActiveLifecycleCampaigns = 4);
RECORD(ClubEvent, ClubId = 1, Type = 2, Base64Data = 3);
RECORD(RawServerEvent, Channel = 1, Type = 2, Base64Data = 3);
RECORD(GameVersionDto, GameId = 1, Version = 2);
RECORD(GameListRequest, UserId = 1, ExistingGames = 2, IncludeMessageCounts = 3);
RECORD(FileUpload, Stream = 1, FileName = 2, ContentType = 3);
RECORD(PersistentFeatureOverrideCollection, PersistentFeaturesOverrides = 1);
RECORD(ResponseVersion, Value = 1);
// Value is 101 here but 2 in BlobStoreResponse: a number belongs to its record, not to the field's
// name.
RECORD(BlobStorePutRequest, CurrentUtcDateTime = 1, Signature = 2, Value = 101, Version = 102);
RECORD(BlobStoreRequest, CurrentUtcDateTime = 1, Signature = 2);
RECORD(BlobStoreResponse, Key = 1, Value = 2, Version = 3);

}

namespace Harbix {

// The numbers start at 2, so they can't be taken from the position in the list.
RECORD(DiskLRUCacheEntry, LastAccessed = 2, Size = 3);
RECORD(DiskLRUCacheCollection, Entries = 1);

}

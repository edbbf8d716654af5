#include "spare/records/platform.h"

namespace Kindrel {

const RecordType AbTestDto::record = RecordType::Of<AbTestDto>("AbTestDto", nullptr, {
    {1, "TestId", &AbTestDto::TestId},
    {2, "TestName", &AbTestDto::TestName},
    {3, "GroupId", &AbTestDto::GroupId},
    {4, "GroupName", &AbTestDto::GroupName},
});

const RecordType AutoConfigBranchInfo::record = RecordType::Of<AutoConfigBranchInfo>("AutoConfigBranchInfo", nullptr, {
    {1, "Hash", &AutoConfigBranchInfo::Hash},
    {2, "Timestamp", &AutoConfigBranchInfo::Timestamp},
});

const RecordType ClientNetworkDiagnosticsDataRequest::record = RecordType::Of<ClientNetworkDiagnosticsDataRequest>("ClientNetworkDiagnosticsDataRequest", nullptr, {
    {1, "FileName", &ClientNetworkDiagnosticsDataRequest::FileName},
});

const RecordType DebugClientLogRequest::record = RecordType::Of<DebugClientLogRequest>("DebugClientLogRequest", nullptr, {
    {1, "FileName", &DebugClientLogRequest::FileName},
    {2, "LogComments", &DebugClientLogRequest::LogComments},
});

const RecordType SegmentDto::record = RecordType::Of<SegmentDto>("SegmentDto", nullptr, {
    {1, "Id", &SegmentDto::Id},
    {2, "Name", &SegmentDto::Name},
});

const RecordType UserQaInfoDto::record = RecordType::Of<UserQaInfoDto>("UserQaInfoDto", nullptr, {
    {1, "AbTests", &UserQaInfoDto::AbTests},
    {2, "Segments", &UserQaInfoDto::Segments},
    {3, "IsAllowListed", &UserQaInfoDto::IsAllowListed},
    {4, "ActiveLifecycleCampaigns", &UserQaInfoDto::ActiveLifecycleCampaigns},
});

const RecordType ClubEvent::record = RecordType::Of<ClubEvent>("ClubEvent", nullptr, {
    {1, "ClubId", &ClubEvent::ClubId},
    {2, "Type", &ClubEvent::Type},
    {3, "Base64Data", &ClubEvent::Base64Data},
});

const RecordType RawServerEvent::record = RecordType::Of<RawServerEvent>("RawServerEvent", nullptr, {
    {1, "Channel", &RawServerEvent::Channel},
    {2, "Type", &RawServerEvent::Type},
    {3, "Base64Data", &RawServerEvent::Base64Data},
});

const RecordType GameVersionDto::record = RecordType::Of<GameVersionDto>("GameVersionDto", nullptr, {
    {1, "GameId", &GameVersionDto::GameId},
    {2, "Version", &GameVersionDto::Version},
});

const RecordType GameListRequest::record = RecordType::Of<GameListRequest>("GameListRequest", nullptr, {
    {1, "UserId", &GameListRequest::UserId},
    {2, "ExistingGames", &GameListRequest::ExistingGames},
    {3, "IncludeMessageCounts", &GameListRequest::IncludeMessageCounts},
});

const RecordType FileUpload::record = RecordType::Of<FileUpload>("FileUpload", nullptr, {
    {1, "Stream", &FileUpload::Stream},
    {2, "FileName", &FileUpload::FileName},
    {3, "ContentType", &FileUpload::ContentType},
});

const RecordType PersistentFeatureOverrideCollection::record = RecordType::Of<PersistentFeatureOverrideCollection>("PersistentFeatureOverrideCollection", nullptr, {
    {1, "PersistentFeaturesOverrides", &PersistentFeatureOverrideCollection::PersistentFeaturesOverrides},
});

const RecordType ResponseVersion::record = RecordType::Of<ResponseVersion>("ResponseVersion", nullptr, {
    {1, "Value", &ResponseVersion::Value},
});

const RecordType BlobStorePutRequest::record = RecordType::Of<BlobStorePutRequest>("BlobStorePutRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStorePutRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStorePutRequest::Signature},
    {101, "Value", &BlobStorePutRequest::Value},
    {102, "Version", &BlobStorePutRequest::Version},
});

const RecordType BlobStoreRequest::record = RecordType::Of<BlobStoreRequest>("BlobStoreRequest", nullptr, {
    {1, "CurrentUtcDateTime", &BlobStoreRequest::CurrentUtcDateTime},
    {2, "Signature", &BlobStoreRequest::Signature},
});

const RecordType BlobStoreResponse::record = RecordType::Of<BlobStoreResponse>("BlobStoreResponse", nullptr, {
    {1, "Key", &BlobStoreResponse::Key},
    {2, "Value", &BlobStoreResponse::Value},
    {3, "Version", &BlobStoreResponse::Version},
});

}

namespace Harbix {

const RecordType DiskLRUCacheEntry::record = RecordType::Of<DiskLRUCacheEntry>("DiskLRUCacheEntry", nullptr, {
    {2, "LastAccessed", &DiskLRUCacheEntry::LastAccessed},
    {3, "Size", &DiskLRUCacheEntry::Size},
});

const RecordType DiskLRUCacheCollection::record = RecordType::Of<DiskLRUCacheCollection>("DiskLRUCacheCollection", nullptr, {
    {1, "Entries", &DiskLRUCacheCollection::Entries},
});

}

#include "platform/foundation/api/records/content.h"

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

const RecordType ContentItem::record = RecordType::Of<ContentItem>("ContentItem", nullptr, {
    {1, "Item", &ContentItem::Item},
    {2, "Url", &ContentItem::Url},
    {3, "Metadata", &ContentItem::Metadata},
    {4, "ThumbnailSmallUrl", &ContentItem::ThumbnailSmallUrl},
    {5, "ThumbnailMediumUrl", &ContentItem::ThumbnailMediumUrl},
    {6, "ThumbnailLargeUrl", &ContentItem::ThumbnailLargeUrl},
    {7, "TimeStamp", &ContentItem::TimeStamp},
    {8, "ContentSizeBytes", &ContentItem::ContentSizeBytes},
    {9, "IsBundledWithClient", &ContentItem::IsBundledWithClient},
    {10, "Id", &ContentItem::Id},
    {11, "IsZipped", &ContentItem::IsZipped},
    {12, "Dependencies", &ContentItem::Dependencies},
    {13, "ContentHash", &ContentItem::ContentHash},
});

const RecordType DebugClientLogRequest::record = RecordType::Of<DebugClientLogRequest>("DebugClientLogRequest", nullptr, {
    {1, "FileName", &DebugClientLogRequest::FileName},
    {2, "LogComments", &DebugClientLogRequest::LogComments},
});

const RecordType GetContentResponse::record = RecordType::Of<GetContentResponse>("GetContentResponse", nullptr, {
    {1, "Content", &GetContentResponse::Content},
    {2, "Version", &GetContentResponse::Version},
    {3, "GameVersion", &GetContentResponse::GameVersion},
    {4, "EnableCriticalPackages", &GetContentResponse::EnableCriticalPackages},
    {5, "EnableDownloadConfirmation", &GetContentResponse::EnableDownloadConfirmation},
    {6, "HandlesNonZippedContent", &GetContentResponse::HandlesNonZippedContent},
    {7, "Branch", &GetContentResponse::Branch},
});

const RecordType ListBranchesResponse::record = RecordType::Of<ListBranchesResponse>("ListBranchesResponse", nullptr, {
    {1, "Branches", &ListBranchesResponse::Branches},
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

}

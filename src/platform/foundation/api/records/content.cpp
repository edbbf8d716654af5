#include "platform/foundation/api/records/content.h"

namespace Kindrel {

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

}

#include "wire/api/records/content_manifest.h"

#include "wire/api/enums/content_manifest.h"
#include "platform/foundation/api/records/content.h"

namespace Kindrel {

const RecordType AssetMappingDto::record = RecordType::Of<AssetMappingDto>("AssetMappingDto", nullptr, {
    {1, "DlcId", &AssetMappingDto::DlcId},
    {2, "AssetKey", &AssetMappingDto::AssetKey},
});

const RecordType AssetMappingManifestResponse::record = RecordType::Of<AssetMappingManifestResponse>("AssetMappingManifestResponse", nullptr, {
    {1, "Manifest", &AssetMappingManifestResponse::Manifest},
});

const RecordType ContentItemContext::record = RecordType::Of<ContentItemContext>("ContentItemContext", nullptr, {
    {1, "BaseUrls", &ContentItemContext::BaseUrls, SkipAbsent},
});

const RecordType ContentItemV2::record = RecordType::Of<ContentItemV2>("ContentItemV2", nullptr, {
    {1, "Item", &ContentItemV2::Item},
    {2, "BaseUrlIndex", &ContentItemV2::BaseUrlIndex},
    {3, "Flags", &ContentItemV2::Flags},
    {4, "Metadata", &ContentItemV2::Metadata},
    {5, "TimeStamp", &ContentItemV2::TimeStamp},
    {6, "ContentSizeBytes", &ContentItemV2::ContentSizeBytes},
    {7, "Id", &ContentItemV2::Id},
    {8, "IsZipped", &ContentItemV2::IsZipped},
    {9, "Dependencies", &ContentItemV2::Dependencies},
    {10, "ContentHash", &ContentItemV2::ContentHash},
});

const RecordType GetContentResponseV2::record = RecordType::Of<GetContentResponseV2>("GetContentResponseV2", nullptr, {
    {1, "Context", &GetContentResponseV2::Context},
    {2, "Items", &GetContentResponseV2::Items},
    {3, "Version", &GetContentResponseV2::Version},
    {4, "EnableCriticalPackages", &GetContentResponseV2::EnableCriticalPackages},
    {5, "EnableDownloadConfirmation", &GetContentResponseV2::EnableDownloadConfirmation},
    {6, "HandlesNonZippedContent", &GetContentResponseV2::HandlesNonZippedContent},
    {7, "Branch", &GetContentResponseV2::Branch},
});

static Ref<ContentItem> ToV1Item(const ContentItemV2& from, const std::vector<Text>& baseUrls) {
    auto has = [&](ContentItemFlags flag) { return (int(from.Flags) & int(flag)) != 0; };
    const Text& base = baseUrls.at(size_t(from.BaseUrlIndex));
    std::string path = has(ContentItemFlags::PictorrUrl) ? Concat('/', from.Item, '/', from.Id, "/file") : Concat(from.Id, '/', from.TimeStamp);

    auto item = Make<ContentItem>();
    CopyFields(from, *item);
    item->Id = from.Id;
    item->IsBundledWithClient = has(ContentItemFlags::IsBundledWithClient);
    item->Url = Concat(base, has(ContentItemFlags::WhitelistedUrl) ? "w/" : "", path);
    if (has(ContentItemFlags::SmallThumbnail)) item->ThumbnailSmallUrl = Concat(base, "t/s/", path);
    if (has(ContentItemFlags::MediumThumbnail)) item->ThumbnailMediumUrl = Concat(base, "t/m/", path);
    if (has(ContentItemFlags::LargeThumbnail)) item->ThumbnailLargeUrl = Concat(base, "t/l/", path);
    return item;
}

Ref<GetContentResponse> GetContentResponseV2::ToV1Response() const {
    auto response = Make<GetContentResponse>();
    CopyFields(*this, *response);
    for (auto& item : Items) response->Content.push_back(ToV1Item(*item, Context->BaseUrls));
    return response;
}

}

/*
 * Numbers the members of the content manifest records and converts a V2 response to the V1 form.
 * V2 items share a list of base URLs and carry flags; ToV1Item turns these into full addresses for
 * each item.
 */
#include "wire/api/records/content_manifest.h"

#include "wire/api/enums/content_manifest.h"
#include "platform/foundation/api/records/content.h"

namespace Kindrel {

RECORD(AssetMappingDto, DlcId = 1, AssetKey = 2);
RECORD(AssetMappingManifestResponse, Manifest = 1);
RECORD(ContentItemContext, BaseUrls = 1 | SkipAbsent);
RECORD(ContentItemV2, Item = 1, BaseUrlIndex = 2, Flags = 3, Metadata = 4, TimeStamp = 5,
    ContentSizeBytes = 6, Id = 7, IsZipped = 8, Dependencies = 9, ContentHash = 10);
RECORD(GetContentResponseV2, Context = 1, Items = 2, Version = 3, EnableCriticalPackages = 4,
    EnableDownloadConfirmation = 5, HandlesNonZippedContent = 6, Branch = 7);

static Ref<ContentItem> ToV1Item(const ContentItemV2& from, const std::vector<Text>& baseUrls) {
    auto has = [&](ContentItemFlags flag) { return (int(from.Flags) & int(flag)) != 0; };
    // at throws for an index outside the list; a negative one becomes a huge size_t and throws
    // too.
    const Text& base = baseUrls.at(size_t(from.BaseUrlIndex));
    const bool isPicture = has(ContentItemFlags::PictorrUrl);
    const std::string path =
        isPicture ? Concat('/', from.Item, '/', from.Id, "/file") : Concat(from.Id, '/', from.TimeStamp);

    auto item = Make<ContentItem>();
    // Comes first, so the values worked out below replace anything copied.
    CopyFields(from, *item);
    item->Id = from.Id;
    item->IsBundledWithClient = has(ContentItemFlags::IsBundledWithClient);
    // With base "b/", Id 7 and TimeStamp 3, a WhitelistedUrl item gets "b/w/7/3", and its small
    // thumbnail "b/t/s/7/3".
    item->Url = Concat(base, has(ContentItemFlags::WhitelistedUrl) ? "w/" : "", path);
    if (has(ContentItemFlags::SmallThumbnail)) item->ThumbnailSmallUrl = Concat(base, "t/s/", path);
    if (has(ContentItemFlags::MediumThumbnail)) item->ThumbnailMediumUrl = Concat(base, "t/m/", path);
    if (has(ContentItemFlags::LargeThumbnail)) item->ThumbnailLargeUrl = Concat(base, "t/l/", path);
    return item;
}

Ref<GetContentResponse> GetContentResponseV2::ToV1Response() const {
    auto response = Make<GetContentResponse>();
    CopyFields(*this, *response);
    // Context must be present whenever there are items.
    for (auto& item : Items) response->Content.push_back(ToV1Item(*item, Context->BaseUrls));
    return response;
}

}

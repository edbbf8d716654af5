#include "framework/assets/api/records/asset_bundles.h"

#include "framework/assets/api/enums/asset_bundles.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/enums/session.h"

namespace Lexaro {

const RecordType AssetBundleDto::record = RecordType::Of<AssetBundleDto>("AssetBundleDto", nullptr, {
    {1, "Path", &AssetBundleDto::Path},
    {2, "AssetVersion", &AssetBundleDto::AssetVersion},
    {3, "Dependencies", &AssetBundleDto::Dependencies},
    {4, "Global", &AssetBundleDto::Global},
    {5, "DirectDependencies", &AssetBundleDto::DirectDependencies},
});

const RecordType AssetBundleExtendedDto::record = RecordType::Of<AssetBundleExtendedDto>("AssetBundleExtendedDto", &AssetBundleDto::record, {
    {101, "VersionHash", &AssetBundleExtendedDto::VersionHash},
    {102, "CreatedDate", &AssetBundleExtendedDto::CreatedDate},
});

const RecordType AssetBundlesGetRequest::record = RecordType::Of<AssetBundlesGetRequest>("AssetBundlesGetRequest", nullptr, {
    {1, "LastUpdated", &AssetBundlesGetRequest::LastUpdated},
    {2, "EngineVersion", &AssetBundlesGetRequest::EngineVersion},
});

const RecordType AssetBundlesGetResponse::record = RecordType::Of<AssetBundlesGetResponse>("AssetBundlesGetResponse", &Response::record, {
    {101, "AssetBundles", &AssetBundlesGetResponse::AssetBundles},
    {102, "LastModified", &AssetBundlesGetResponse::LastModified},
    {103, "FlushManifest", &AssetBundlesGetResponse::FlushManifest},
    {104, "CdnUrl", &AssetBundlesGetResponse::CdnUrl},
});

const RecordType CompressedImageDto::record = RecordType::Of<CompressedImageDto>("CompressedImageDto", nullptr, {
    {1, "OriginalUrl", &CompressedImageDto::OriginalUrl},
    {2, "Version", &CompressedImageDto::Version},
    {3, "CompressionType", &CompressedImageDto::CompressionType},
    {4, "CompressedUrl", &CompressedImageDto::CompressedUrl},
});

const RecordType FlushAssetManifestEvent::record = RecordType::Of<FlushAssetManifestEvent>("FlushAssetManifestEvent", nullptr, {
    {1, "LastUpdateOverride", &FlushAssetManifestEvent::LastUpdateOverride},
});

}

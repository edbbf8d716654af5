/*
 * Ties the fields of the records about archives and pictures to numbers, which both sides of the
 * exchange have to agree on.
 */
#include "framework/assets/api/records/asset_bundles.h"

#include "framework/assets/api/enums/asset_bundles.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/enums/session.h"

namespace Lexaro {

RECORD(AssetBundleDto, Path = 1, AssetVersion = 2, Dependencies = 3, Global = 4, DirectDependencies = 5);
// Starts at 101 because the record also has the inherited fields, which use 1 to 5.
RECORD(AssetBundleExtendedDto, VersionHash = 101, CreatedDate = 102);
RECORD(AssetBundlesGetRequest, LastUpdated = 1, EngineVersion = 2);
RECORD(AssetBundlesGetResponse, AssetBundles = 101, LastModified = 102, FlushManifest = 103, CdnUrl = 104);
RECORD(CompressedImageDto, OriginalUrl = 1, Version = 2, CompressionType = 3, CompressedUrl = 4);
RECORD(FlushAssetManifestEvent, LastUpdateOverride = 1);

}

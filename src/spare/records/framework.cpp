/*
 * Gives the asset bundle records their descriptions: one for registering bundles, one for
 * describing an upload, and a request and response pair for checking which bundles have changed.
 */
#include "spare/records/framework.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/enums/session.h"
#include "spare/records/metagame.h"

namespace Lexaro {

RECORD(AssetBundlesRegisterRequest, Assets = 1);
RECORD(AssetBundleUpload, Name = 1, ClientVersion = 2, VersionHash = 3, Dependencies = 4, Platform = 5,
    Global = 6, DynamicDTO = 7, MaximumVersion = 8, DirectDependencies = 9, EngineVersion = 10);
RECORD(CheckNewAssetsRequest, Platform = 1, AssetHashes = 2);
RECORD(CheckNewAssetsResponse, UpdatedAssetBundles = 1);

}

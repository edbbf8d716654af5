#include "spare/records/framework.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/enums/session.h"
#include "spare/records/metagame.h"

namespace Lexaro {

const RecordType AssetBundlesRegisterRequest::record = RecordType::Of<AssetBundlesRegisterRequest>("AssetBundlesRegisterRequest", nullptr, {
    {1, "Assets", &AssetBundlesRegisterRequest::Assets},
});

const RecordType AssetBundleUpload::record = RecordType::Of<AssetBundleUpload>("AssetBundleUpload", nullptr, {
    {1, "Name", &AssetBundleUpload::Name},
    {2, "ClientVersion", &AssetBundleUpload::ClientVersion},
    {3, "VersionHash", &AssetBundleUpload::VersionHash},
    {4, "Dependencies", &AssetBundleUpload::Dependencies},
    {5, "Platform", &AssetBundleUpload::Platform},
    {6, "Global", &AssetBundleUpload::Global},
    {7, "DynamicDTO", &AssetBundleUpload::DynamicDTO},
    {8, "MaximumVersion", &AssetBundleUpload::MaximumVersion},
    {9, "DirectDependencies", &AssetBundleUpload::DirectDependencies},
    {10, "EngineVersion", &AssetBundleUpload::EngineVersion},
});

const RecordType CheckNewAssetsRequest::record = RecordType::Of<CheckNewAssetsRequest>("CheckNewAssetsRequest", nullptr, {
    {1, "Platform", &CheckNewAssetsRequest::Platform},
    {2, "AssetHashes", &CheckNewAssetsRequest::AssetHashes},
});

const RecordType CheckNewAssetsResponse::record = RecordType::Of<CheckNewAssetsResponse>("CheckNewAssetsResponse", nullptr, {
    {1, "UpdatedAssetBundles", &CheckNewAssetsResponse::UpdatedAssetBundles},
});

}

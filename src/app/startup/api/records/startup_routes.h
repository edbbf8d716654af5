// The requests that the client sends during the start: for settings, archives, versions and terms.
#pragma once
#include "app/startup/api/records/client_storage.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/progression.h"
#include "platform/foundation/api/endpoint.h"
#include "devtools/api/records/diagnostics.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, ConfigSettingsResponse> GetSettings{Get, "config"};
inline constexpr Endpoint<AssetBundlesGetRequest, AssetBundlesGetResponse> GetAssetBundles{
    Post, "assetbundles"};
inline constexpr Endpoint<void, VersionStatusResponse> GetVersionStatus{Get, "versionstatus"};
inline constexpr Endpoint<void, LatestTermsOfServiceResponse> GetTerms{Get, "terms-of-service"};
inline constexpr Endpoint<> AcceptTerms{Post, "terms-of-service"};

}

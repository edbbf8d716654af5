// The requests about packages of content.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/content.h"
#include "platform/foundation/api/records/messages.h"
#include "wire/api/records/content_manifest.h"

namespace Lexaro::Api {

// The values are the device's form factor and the fidelity of the content.
inline constexpr Endpoint<void, GetContentResponseV2> GetContentManifest{Get, "content/v2/{}/{}"};
inline constexpr Endpoint<void, GetContentResponse> GetContentManifestV1{Get, "content/{}/{}"};
inline constexpr Endpoint<void, AssetMappingManifestResponse> GetAssetMapping{Get, "asset-mapping/manifest"};
inline constexpr Endpoint<void, ListBranchesResponse> ListContentBranches{Get, "content/branches"};
inline constexpr Endpoint<void, DezadMessagesResponse> GetInAppMessages{Get, "inappmessaging/messages"};

}

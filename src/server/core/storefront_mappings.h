// Who sees other storefronts than most.
#pragma once
#include "metagame/api/records/inventory.h"
#include "server/core/content.h"

namespace Lexaro::Server {

inline const Content<StorefrontMappingEligibilityManifest> storefrontMappings{"storefront_mappings.json"};

}

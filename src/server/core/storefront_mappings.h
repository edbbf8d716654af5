// Which players see other storefronts than the usual ones, and the rules that decide it.
#pragma once
#include "metagame/api/records/inventory.h"
#include "server/core/content.h"

namespace Lexaro::Server {

inline const Content<StorefrontMappingEligibilityManifest> storefrontMappings{"storefront_mappings.json"};

}

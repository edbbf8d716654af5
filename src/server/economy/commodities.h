// Whatever players may own.
#pragma once
#include "metagame/api/records/commodities.h"
#include "server/core/content.h"

namespace Lexaro::Server {

inline const Content<CommodityManifestResponse<CommodityDto>> commodities{"commodities.json"};

}

// Looks up the commodities that players can own.
#pragma once
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct CommodityDto;

class ICommodityService {
public:
    virtual ~ICommodityService() = default;
    virtual Ref<CommodityDto> GetCommodity(const Text& key) const = 0;
    virtual Text AutoConfigGitHash() const = 0;  // the version of the server's configuration they come from
};

}

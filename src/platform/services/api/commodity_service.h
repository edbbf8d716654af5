#pragma once
#include "base/object.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

struct CommodityDto;

// What there is to own, and how much of it.
class ICommodityService {
public:
    virtual ~ICommodityService() = default;
    virtual Ref<CommodityDto> GetCommodity(const Text& key) const = 0;
    virtual Text AutoConfigGitHash() const = 0;  // of the configuration that the server had then
};

}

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
    virtual Ref<CommodityDto> GetCommodity(const Text& key) const { return (void)key, nullptr; }
    virtual Text AutoConfigGitHash() const { return nullptr; }  // of the configuration that the server had then
};

}

#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// So many of one commodity: a line of a price or of a grant.
struct PurchaseCommodityModel {
    Text CommodityKey;
    int Quantity = 0;
    Text CommodityCategoryKey{};
    Text AssetBundle{}, AssetName{};  // its icon
    Text Name{};
    bool IsGift = false;  // on top of what was asked for
};

// The server has given or taken this, or is about to: whoever keeps count on this device does the same.
struct LocalInventoryEvent {
    std::vector<PurchaseCommodityModel> Credits{}, Debits{};
};

}

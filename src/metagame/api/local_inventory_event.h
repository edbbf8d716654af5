// Changes to the commodities that the player owns, for everything on this device that counts them.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// An amount of one commodity, as part of a price or of a reward.
struct PurchaseCommodityModel {
    Text CommodityKey;
    int Quantity = 0;
    Text CommodityCategoryKey{};
    Text AssetBundle{}, AssetName{};  // its icon
    Text Name{};
    bool IsGift = false;  // an extra that wasn't part of the order
};

// The server has given or taken these commodities, or is about to. Everything that counts them on this device
// applies the same change.
struct LocalInventoryEvent {
    std::vector<PurchaseCommodityModel> Credits{}, Debits{};
};

}

#pragma once
#include "sdk/ads/api/offer_wall.h"

namespace Harbix {

// What the player can earn by videos stands in the store.
class OfferWallService final : public BaseService, public IOfferWallService {
public:
    void PreloadOfferWall() override {}  // the store is always there
    void ShowOfferWall(Answer<bool> shown) override;
};

}

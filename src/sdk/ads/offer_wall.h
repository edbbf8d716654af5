#pragma once
#include "base/signal.h"
#include "sdk/ads/ad_reports.h"
#include "sdk/ads/api/offer_wall.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

// What the player can earn by videos stands in the store.
class OfferWallService final : public BaseService, public IOfferWallService {
public:
    void PreloadOfferWall() override {}  // the store is always there
    void ShowOfferWall(Answer<bool> shown) override;

private:
    Corvane::SdkService<AdReports> _reports;
    Connection _untilLeft;
};

}

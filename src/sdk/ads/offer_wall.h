// Opens the offer wall. In this game, it is the part of the store in which videos earn the player something.
#pragma once
#include "base/signal.h"
#include "sdk/ads/ad_reports.h"
#include "sdk/ads/api/offer_wall.h"
#include "sdk/core/service_factory.h"

namespace Harbix {

class OfferWallService final : public BaseService, public IOfferWallService {
public:
    void PreloadOfferWall() override {}  // the store is always there
    void ShowOfferWall(Answer<bool> shown) override;

private:
    Corvane::SdkService<AdReports> _reports;
    Connection _untilStoreLeft;
};

}

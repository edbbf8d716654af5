// Decides which adverts appear during a match: between two turns, and as a banner above the board.
#pragma once
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/board_ads.h"

namespace Lexaro {

class BoardAdsController final : public IBoardAdsController {
public:
    void ShowAd(GameMode mode, Answer<> onAdShown) override;
    void IncrementTurnOpportunities(const GameDetailDto& game) override;
    bool ShowsBanner(const GameDetailDto& game) const override;

private:
    Service<IAdsService> _ads;
};

}

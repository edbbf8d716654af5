#include "sdk/ads/offer_wall.h"

#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/api/ads_service.h"

namespace Harbix {

void OfferWallService::ShowOfferWall(Answer<bool> shown) {
    const bool isOpen = Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::STORE_REWARDED);
    if (isOpen) Service<INavigationService>()->Navigate(NavigationViews::LOBBY_STORE, Lexaro::StoreFrontContexts::FreeOffers);
    shown(isOpen);
}

}

#include "sdk/ads/offer_wall.h"

#include "framework/shell/api/navigation_model.h"
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/ads/ads_eligibility.h"

namespace Harbix {

using enum AdType;

void OfferWallService::ShowOfferWall(Answer<bool> shown) {
    Service<AdsEligibilityService> rules;
    const Placement wall = AdsPlacement::OFFERWALL;
    const Text whyNoWall = rules->WhyNoOfferWall();
    const Text whyNoVideo = rules->WhyNoVideo(AdsPlacement::STORE_REWARDED);
    if (!whyNoWall.Empty() || !whyNoVideo.Empty()) {
        const bool isEligible = whyNoWall.Empty();
        const char* reason = isEligible ? "GAME_NO_AD_READY" : "GAME_USER_NOT_ELIGIBLE";
        _reports->DisplaySkipped(OFFERWALL, wall, reason, isEligible ? whyNoVideo : whyNoWall);
        return shown(false);
    }
    _reports->DisplayRequested(OFFERWALL, wall);
    _reports->WillDisplay(OFFERWALL, AdMediator::TAPJOY);
    Service<INavigationService>()->Navigate(
        NavigationViews::LOBBY_STORE, Lexaro::StoreFrontContexts::FreeOffers);
    _reports->Displayed(OFFERWALL);
    rules->Shown(OFFERWALL, wall.Primary);
    _untilLeft = DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& event) {
        if (event.View == NavigationViews::LOBBY_STORE) return;
        _untilLeft.End();
        _reports->Dismissed(OFFERWALL);
    });
    shown(true);
}

}

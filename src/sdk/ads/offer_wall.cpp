/*
 * Shows the offer wall by opening the free offers in the store, and reports it step by step like
 * an advert that is loaded, shown and dismissed. The answer is true as soon as the store has been
 * asked for, while the dismissal is reported later, on the first navigation elsewhere.
 */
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
        // If both rules object, the one for the wall decides the reason and the text in the
        // report.
        const bool isEligible = whyNoWall.Empty();
        const char* reason = isEligible ? "GAME_NO_AD_READY" : "GAME_USER_NOT_ELIGIBLE";
        _reports->ReportSkippedDisplay(OFFERWALL, wall, reason, isEligible ? whyNoVideo : whyNoWall);
        return shown(false);
    }
    // The store is always there, so the offer wall loads at once.
    _reports->ReportLoadRequest(OFFERWALL, AdMediator::TAPJOY);
    _reports->ReportLoad(OFFERWALL, AdMediator::TAPJOY, {});
    _reports->ReportDisplayRequest(OFFERWALL, wall);
    _reports->ReportUpcomingDisplay(OFFERWALL, AdMediator::TAPJOY);
    Service<INavigationService>()->Navigate(
        NavigationViews::LOBBY_STORE, Lexaro::StoreFrontContexts::FreeOffers);
    _reports->ReportDisplay(OFFERWALL);
    rules->CountImpression(OFFERWALL, wall.Primary);
    _untilStoreLeft = DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto& event) {
        // Another navigation to the store doesn't count as leaving it.
        if (event.View == NavigationViews::LOBBY_STORE) return;
        _untilStoreLeft.End();
        _reports->ReportDismissal(OFFERWALL);
    });
    shown(true);
}

}

/*
 * Puts the feature for adverts together from its screen parts, its services, the start of the ads
 * service at the stage COMPLETE, and the link that opens the offer wall. The services are
 * registered under their interfaces, through which the link and other code reach them.
 */
#include "sdk/ads/register.h"

#include "engine/parts.h"
#include "framework/shell/api/trigger_service.h"
#include "sdk/ads/ad_tracking_service.h"
#include "sdk/ads/ads_banner.h"
#include "sdk/ads/ads_overlay.h"
#include "sdk/ads/ads_service.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/ads/api/triggers.h"
#include "sdk/ads/board_ads_controller.h"
#include "sdk/ads/offer_wall.h"

namespace Lexaro {

namespace {

// The length of a video, for the button that starts it.
class VideoLengthVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields&) {}

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _seconds); }
    // The length is read whenever the part is enabled, so a button that appears again shows the
    // current value.
    void OnEnabled() override { _seconds.Set(AdsService::VideoSeconds()); }
    Observable<int> _seconds;
};

}

static void RegisterAds() {
    Assets::RegisterData<HouseAdverts>("HouseAdverts");
    REGISTER_PARTS(AdsBanner, AdsOverlay, VideoLengthVM);
}

const Feature AdsFeature{
    .parts = RegisterAds,
    .services =
        [] {
            CommonServiceFactory::Register<IAdsService, AdsService>();
            CommonServiceFactory::Register<IAdTrackingService, AdTrackingService>();
            CommonServiceFactory::Register<IOfferWallService, OfferWallService>();
            CommonServiceFactory::Register<IBoardAdsController, BoardAdsController>();
        },
    .start = {{StartStage::COMPLETE, Initialize<IAdsService>}},
    .links = {{.route = TopLevelRoute::OFFERWALL,
        .find = [](auto&, auto&) -> Ref<NavigationModel> {
            // The answer comes through a callback. If the wall wasn't shown, nothing follows.
            // Otherwise the next one is preloaded and the trigger for the click is checked.
            Service<IOfferWallService>()->ShowOfferWall([](bool shown) {
                if (!shown) return;
                Service<IOfferWallService>()->PreloadOfferWall();
                Service<ITriggerService>()->CheckTrigger(Triggers::ClickOfferwall);
            });
            // The service opens the wall itself, so this link has no model to navigate to.
            return nullptr;
        }}},
};

}

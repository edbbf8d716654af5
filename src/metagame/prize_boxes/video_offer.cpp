/*
 * Offers a rewarded video for an extra prize and plays it. A click moves the offer from
 * ADVERT_IDLE to ADVERT_PLAY and calls the model's AdsHandler. PrizeBoxVideos::Play then reports
 * through a flag whether the prize is earned, either by watching or as a gift if no video loads in
 * time. The state of the offer guards against clicks that come twice or too late.
 */
#include "metagame/prize_boxes/video_offer.h"

#include "app/popups/api/generic_prompt_popup.h"
#include "base/awaited.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/records/settings.h"
#include "sdk/ads/api/ads_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using enum PrizeBoxAdvertismentState;

static void TrackOffer(Text interaction, Text button = nullptr) {
    ScreenInteractionEvent event;
    event.ScreenName = "chest";
    event.EntityName = "chest_open_upsell";
    event.InteractionCategory = "rewarded_video";
    event.InteractionType = std::move(interaction);
    event.ButtonName = std::move(button);
    AnalyticsModule().Publish(event);
}

// ---- The video ----

bool PrizeBoxVideos::PrepareVideo() {
    return Service<IAdsService>()->IsRewardedVideoEligible(AdsPlacement::BOOST_LOOTBOX_REWARDED);
}

// Leaves `*isEarned` untouched if the player isn't eligible, so the caller must initialize it and
// keep it alive until the routine ends.
Routine PrizeBoxVideos::Play(Text place, bool* isEarned) {
    auto isLoaded = [] { return Service<IAdsService>()->IsRewardedVideoLoaded(); };
    if (!PrepareVideo()) co_return;
    co_await Until(isLoaded, Settings::PrizeBoxRewardVideoLoadingTimeout());
    // The wait above ends on success and on timeout alike, so the state is asked again.
    if (!isLoaded()) {
        *isEarned = GrantWithoutVideo();
        co_return;
    }
    const Awaited<bool> watched;
    Service<IAdsService>()->ShowRewardedVideo(
        {AdsPlacement::BOOST_LOOTBOX_REWARDED, {{"place", place}}}, watched.Callback());
    *isEarned = co_await watched;
}

bool PrizeBoxVideos::GrantWithoutVideo() {
    // The setting counts the gifts after the first one, so with 5 there are six.
    const bool isEarned = _timeoutCount <= Settings::RewardedVideoMaxRewardsPerSessionOnTimeout();
    ++_timeoutCount;
    auto prompt = Make<GenericPromptPopup::Config>();
    prompt->TitleKey = "GENERIC_HEADER_ERROR";
    prompt->DescriptionKey = isEarned ? "PRIZEBOX_VIDEO_GIFT" : "TIMEOUT_VIDEO_ADS";
    prompt->Buttons = {{"PRIZEBOX_CONTINUE"_text, [] {}}};
    Service<IPopupsService>()->OpenPopup(prompt, /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
    return isEarned;
}

// ---- The offer ----

void PrizeBoxAdvertVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _icon, _commodityKey, _isRewardVideoLoading, _onAdvertAccept);
    ViewModel::Fields(binder);
}

void PrizeBoxAdvertVM::OnModelBind() {
    ViewModel::OnModelBind();
    _icon.Set(Model()->VideoAdCardCommodity->GetIcon());
    _commodityKey.Set(Model()->VideoAdCardCommodity->CommodityKey);
    TrackOffer("IMPRESSION");
}

void PrizeBoxAdvertVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    _isRewardVideoLoading.Set(Model()->State == ADVERT_PLAY);
}

void PrizeBoxAdvertVM::OnAdvertAccept() {
    if (Model()->State != ADVERT_IDLE) return;
    TrackOffer("CLICK", "watch_ad");
    // The state changes before the handler runs, so a second click finds the offer busy and
    // returns above.
    Model()->ChangeState(ADVERT_PLAY);
    Model()->AdsHandler();
}

void PrizeBoxAdvertVM::Reject(PrizeBoxAdvertismentModel& offer) {
    // An offer that is playing or already dismissed is neither changed nor tracked as rejected.
    if (offer.State != ADVERT_IDLE) return;
    TrackOffer("CLICK", "REJECT");
    offer.ChangeState(ADVERT_DISMISS);
}

}

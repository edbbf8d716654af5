// Adverts between the turns of a match.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameDetailDto;
struct PurchaseItemModel;

struct RewardedVideoLoadedAdEvent : SingletonEvent<RewardedVideoLoadedAdEvent> {};  // one has become ready, or is so no longer

struct AdsBannerServiceInitializedEvent : SingletonEvent<AdsBannerServiceInitializedEvent> {};

class IBoardAdsController {
public:
    virtual ~IBoardAdsController() = default;

    virtual void PreloadAd(GameMode) {}
    virtual void ShowAd(GameMode, Answer<> onAdShown) { onAdShown(); }  // or skipped
    virtual void ShowAdWhenAdventureGameEnds(Answer<> onFinished) { onFinished(); }
    virtual void IncrementTurnOpportunities(const GameDetailDto&) {}
    virtual bool ShowsBanner(const GameDetailDto&) const { return false; }

    // That pay for a booster.
    virtual bool IsRewardedVideoEligible(std::string_view /*placement*/) { return false; }
    virtual void PreloadRewardedVideo(std::string_view /*placement*/) {}
    virtual bool IsRewardedVideoLoaded() const { return false; }
    virtual void ShowRewardedVideo(const Ref<PurchaseItemModel>& /*paysFor*/, Answer<bool> /*watched*/) {}
};

}

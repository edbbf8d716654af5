// Videos that the player watches for a reward. They come from an advert network, which a desktop has not: none is ever eligible.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

namespace AdPlacements {
inline constexpr const char* BOOST_LEVEL_UP_REWARDED = "game.boostLevelUpBonus";
}

struct RewardedVideoLoadedAdEvent : SingletonEvent<RewardedVideoLoadedAdEvent> {
    bool IsLoaded = false;
};

class IAdsService : public virtual IBaseService {
public:
    virtual bool IsRewardedVideoEligible(const Text& /*placement*/) { return false; }
    virtual bool IsRewardedVideoLoaded() const { return false; }
    virtual void UpdateGdpr(bool /*consent*/) {}
    virtual void PreloadRewardedVideo(const Text& /*placement*/) {}
    virtual void ShowRewardedVideo(const Text& /*placement*/, Answer<bool> /*watched*/) {}

    // Those that come unasked, between two screens.
    virtual void PreloadInterstitial(const Text& /*placement*/) {}
    virtual void ShowInterstitial(const Text& /*placement*/) {}
};

}

// For tests: videos that are always at hand.
#pragma once
#include "platform/foundation/common_service_factory.h"
#include "sdk/ads/api/ads_service.h"

namespace Lexaro {

struct FakeVideos final : BaseService, IAdsService {
    bool IsLoaded = true, IsWatched = true;

    static Ref<FakeVideos> Install() {
        auto videos = Make<FakeVideos>();
        CommonServiceFactory::Register<IAdsService>(videos);
        return videos;
    }
    bool IsRewardedVideoEligible(const Placement&) override { return true; }
    bool IsRewardedVideoLoaded() const override { return IsLoaded; }
    void ShowRewardedVideo(const Placement&, Answer<bool> watched) override { watched(IsWatched); }
};

}

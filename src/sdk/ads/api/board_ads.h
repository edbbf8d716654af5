// Adverts around the board.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameDetailDto;

struct AdsBannerServiceInitializedEvent : SingletonEvent<AdsBannerServiceInitializedEvent> {};

// The strip with adverts comes or goes.
struct AdsBannerSpaceEvent : SingletonEvent<AdsBannerSpaceEvent> {
    float Height = 0;
};

class IBoardAdsController {
public:
    virtual ~IBoardAdsController() = default;

    virtual void ShowAd(GameMode, Answer<> onAdShown) = 0;  // between two turns; or skipped
    virtual void IncrementTurnOpportunities(const GameDetailDto&) = 0;
    virtual bool ShowsBanner(const GameDetailDto&) const = 0;
};

}

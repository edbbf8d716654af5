// Adverts during a match.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameDetailDto;

// To be raised when the banner is ready. The header of the match then chooses its height again.
struct AdsBannerServiceInitializedEvent : SingletonEvent<AdsBannerServiceInitializedEvent> {};

// Raised while the banner appears or disappears.
struct AdsBannerSpaceEvent : SingletonEvent<AdsBannerSpaceEvent> {
    float Height = 0;
};

class IBoardAdsController {
public:
    virtual ~IBoardAdsController() = default;

    // Shows an advert between two turns, if there is one. Answers in any case.
    virtual void ShowAd(GameMode, Answer<> onAdShown) = 0;
    virtual void IncrementTurnOpportunities(const GameDetailDto&) = 0;
    virtual bool ShowsBanner(const GameDetailDto&) const = 0;
};

}

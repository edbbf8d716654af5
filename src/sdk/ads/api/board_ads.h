// Adverts between the turns of a match.
#pragma once
#include "base/answer.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

class IBoardAdsController {
public:
    virtual ~IBoardAdsController() = default;

    virtual void PreloadAd(GameMode) {}
    virtual void ShowAd(GameMode, Answer<> onAdShown) { onAdShown(); }  // or skipped
};

}

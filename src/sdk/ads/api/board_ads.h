// Adverts between the turns of a match.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct PurchaseItemModel;

class IBoardAdsController {
public:
    virtual ~IBoardAdsController() = default;

    virtual void PreloadAd(GameMode) {}
    virtual void ShowAd(GameMode, Answer<> onAdShown) { onAdShown(); }  // or skipped
    virtual void ShowRewardedVideo(const Ref<PurchaseItemModel>& /*paysFor*/, Answer<bool> /*watched*/) {}
};

}

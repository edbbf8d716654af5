#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/harbix_response.h"

namespace Lexaro {

struct HarbixRewardModel;

struct PrizeBoxPopupOpenedEvent {};

class IPrizeBoxService : public virtual IBaseService {
public:
    // Opens the boxes among the rewards, before the player's eyes.
    virtual void Show(const Text& /*source*/, std::vector<Ref<HarbixRewardModel>> /*rewards*/, Answer<HarbixResponse<>> /*callback*/) {}
    virtual void ShowDisclosure(const Ref<HarbixRewardModel>& /*box*/) {}  // what it may hold, and at which odds
};

}

// More time or more turns for a round that one plays alone.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Lexaro {

struct ExtendGameAction;
struct GameDetailDto;

class IRoundExtensionService : public virtual IBaseService {
public:
    // What the player has bought; null when it was declined, or there is no offer for this game.
    virtual void OfferExtension(const Ref<GameDetailDto>&, Answer<Ref<ExtendGameAction>>) {}
};

}

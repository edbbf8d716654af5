// Offers more time or turns at the end of a round that the player plays alone.
#pragma once
#include "framework/mvvm/base_service.h"
#include "metagame/api/purchase_service.h"
#include "metagame/api/records/commodities.h"

namespace Lexaro {

struct GameDetailDto;

struct BoughtExtension : Object {
    Ref<RoundExtension> Metadata;
    Ref<PurchaseItemModel> Item;
};

class IRoundExtensionService : public virtual IBaseService {
public:
    // Answers with null if the player declines, or if the game can't be extended. `bonus` is the number of
    // points that the end of the game adds to the score.
    virtual void OfferExtension(const Ref<GameDetailDto>&, int bonus, Answer<Ref<BoughtExtension>>) = 0;
};

}

// More time or more turns for a round that one plays alone.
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
    // Null when it was declined, or there is no offer for this game. The bonus is what the game's end will add to its score.
    virtual void OfferExtension(const Ref<GameDetailDto>&, int bonus, Answer<Ref<BoughtExtension>>) = 0;
};

}

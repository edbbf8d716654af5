// A player's first steps among the albums: a free pack, and a tutorial for each new thing when he meets it.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

bool CheckCollectionsFtue(FtueSequences sequence);  // whether it has begun
Wait TutorialOver();

class CollectionsFtueController {
public:
    Routine Load();
    bool HasFreePack() const;          // it is still to be had
    bool CanPurchaseFTUEPack() const;  // not while a tutorial runs
    Text GetFtueCardPackKey() const {
        return _freePackItemModel ? _freePackItemModel->FirstCreditCommodityKey() : nullptr;
    }
    void Forgo();  // he has opened another one first: this one is opened with it
    void BuyFtuePack(Action<Ref<PurchaseTransaction>> callback) const;

private:
    Ref<PurchaseItemModel> _freePackItemModel;
};

}

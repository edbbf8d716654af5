// Introduces a new player to the albums, with a free pack and with tutorials. Each tutorial starts when the
// player meets something for the first time.
#pragma once
#include "base/routine.h"
#include "education/api/enums/ftue_sequences.h"
#include "metagame/api/purchase_service.h"

namespace Lexaro {

bool TryStartCollectionsTutorial(FtueSequences sequence);  // returns whether the tutorial has started
Wait TutorialEnd();

class CollectionsFtueController {
public:
    Routine Load();
    bool HasFreePack() const;  // the player hasn't got it yet
    bool CanPurchaseFTUEPack() const;  // false while a tutorial is running
    Text GetFtueCardPackKey() const {
        return _freePackItemModel ? _freePackItemModel->FirstCreditCommodityKey() : nullptr;
    }
    // Called when the player has opened other packs first. The server has then opened the free pack, too.
    void MarkFreePackUsed();
    void BuyFtuePack(Action<Ref<PurchaseTransaction>> callback);

private:
    Ref<PurchaseItemModel> _freePackItemModel;
};

}

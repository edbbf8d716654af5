#pragma once
#include "base/answer.h"

namespace Kindrel {
struct InternalPurchaseAction;
struct StoreListingSkuDto;
}

namespace Lexaro {

// With "offline" switched on: purchases for what the player owns and the prizes of quests are settled here while there is no
// server. It hears of them later; what it refuses is taken back.
void InstallOfflinePlay(Answer<> done);

// What was bought without a server.
Ref<InternalPurchaseAction> FromStoreListing(const StoreListingSkuDto& listing);

}

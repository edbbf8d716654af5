// Lets the player buy things and collect prizes of quests while there is no server.
#pragma once
#include "base/answer.h"
#include "base/object.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {
struct InternalPurchaseAction;
struct StoreListingSkuDto;
}

namespace Lexaro {

// Answers purchases with the game's own currencies and the prizes of quests on this device while there is no
// server. The server is told later, and what it refuses is undone. Does nothing while the setting
// "kd-config-offline-enabled" is off. A change of this setting counts from the next start on.
void InstallOfflinePlay(Answer<> done);

// The record that tells the server about a purchase made without it.
Ref<InternalPurchaseAction> FromStoreListing(const StoreListingSkuDto& listing);

}

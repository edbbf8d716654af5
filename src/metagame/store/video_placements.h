// The placements of the videos that players watch to pay for something.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct PurchaseItemModel;

// Returns one of AdsPlacement. It depends on the storefront, which tells what the player is doing.
Text VideoPlacementOf(const PurchaseItemModel& item);

}

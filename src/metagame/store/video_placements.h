#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

struct PurchaseItemModel;

// Where the video is asked for that pays for a listing: the storefront says what the player is doing.
Text VideoPlacementOf(const PurchaseItemModel& item);

}

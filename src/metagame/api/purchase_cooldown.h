// Some offers of the store can't be bought again for a while after each purchase. This is their cooldown.
#pragma once
#include "base/date_time.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Returns DateTime::Min() if there is no cooldown. Cooldowns are saved on this device.
DateTime CooldownEndOf(const Text& listingId);

}

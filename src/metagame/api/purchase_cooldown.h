#pragma once
#include "base/date_time.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// of an offer that rests after each purchase; also from before a restart
DateTime CooldownEndOf(const Text& listingId);

}

// The requests about gifts between friends.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "social/api/records/invites.h"

namespace Lexaro::Api {

// One call can serve many friends, as the recipients are a list in the body. It returns no record,
// so ask GetGiftingStatus for the current numbers.
inline constexpr Endpoint<SendGiftsRequest> SendGifts{Post, "gift/send"};
inline constexpr Endpoint<void, GiftingStatusResponse> GetGiftingStatus{Get, "gifting/status"};

}

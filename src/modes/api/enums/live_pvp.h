// Names and states that clients and server use for live matches.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class LivePVPSessionStatus : int32_t { Open = 0, AlreadyOpen = 1 };
ENUM_NAMES(LivePVPSessionStatus, Open, AlreadyOpen)

// The channels in which the clients of the two players send each other messages. The server passes them on.
namespace LivePVPChannels {
inline constexpr std::string_view Session = "LIVE_PVP", Rematch = "LIVE_PVP_REMATCH";
}

}

#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

enum class LivePVPSessionStatus : int32_t { Open = 0, AlreadyOpen = 1 };
ENUM_NAMES(LivePVPSessionStatus, Open, AlreadyOpen)

// What the two players tell each other through the server.
namespace LivePVPChannels {
inline constexpr std::string_view Session = "LIVE_PVP", Rematch = "LIVE_PVP_REMATCH";
}

}

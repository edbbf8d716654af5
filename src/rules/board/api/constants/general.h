// Constants that belong to no particular feature.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::SocialInvites {
inline constexpr std::string_view SocialInviteGameCreationFunnel = "Social Invite";
}

}

// The requests about buffs.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/buffs.h"

namespace Lexaro::Api {

// The first type is void because the request has no body; the second is the type of the answer.
inline constexpr Endpoint<void, BuffsManifest> GetBuffsManifest{Get, "buffs/manifest"};
inline constexpr Endpoint<void, std::vector<Ref<UserBuffDto>>> GetActiveBuffs{Get, "buffs/me/active"};

}

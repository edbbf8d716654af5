// The requests about the home that players can furnish.
#pragma once
#include "metagame/api/records/home_turf.h"
#include "platform/foundation/api/endpoint.h"

namespace Lexaro::Api {

inline constexpr Endpoint<void, CharmsManifestResponse> GetHomeTurfCharms{Get, "hometurf/charms/manifest"};
// Answers with a bare list of texts rather than a record, as ConsumeHomeTurf does. Equipping and
// unequipping share this request, told apart by the lists in its body.
inline constexpr Endpoint<HomeTurfEquipRequest, std::vector<Text>> EquipHomeTurf{Put, "hometurf/equip"};
inline constexpr Endpoint<HomeTurfConsumeRequest, std::vector<Text>> ConsumeHomeTurf{Put, "hometurf/consume"};

}

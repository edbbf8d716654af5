// How often the signed-in player has met each feature, kept on this device. A failure is logged, and costs only the counts.
#pragma once
#include "metagame/api/records/dynamic_content.h"

namespace Lexaro::UserFeatureStatsRepository {

Ref<UserFeatureStatsDto> Load(int featureId);
void Save(const UserFeatureStatsDto& stats);
void Clear(const ClearUserFeatureStatsCacheEvent& what);

}

// Stores on this device how often the signed-in player has met each feature. After a failure, which is
// logged, only these counts are lost.
#pragma once
#include "metagame/api/records/dynamic_content.h"

namespace Lexaro::UserFeatureStatsRepository {

Ref<UserFeatureStatsDto> Load(int featureId);
void Save(const UserFeatureStatsDto& stats);
void Clear(const ClearUserFeatureStatsCacheEvent& event);

}

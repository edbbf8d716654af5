#include "match/core/api/boost_used_event.h"

#include "base/unicode.h"
#include "match/core/api/game_modes.h"

namespace Lexaro {

// "game_yype" is what the collector knows.
Value::Map BoostUsedEvent::ToEventSpec() const { return {{"game_yype", GameType}, {"game_mode", GameMode}, {"boost_type", BoostType}}; }

std::vector<Text> BoostUsedEvent::GetEventIndices() const {
    auto& mode = ModeOf(GameMode);
    std::vector<Text> indices{GetAnalyticsEventName(), mode.AnalyticsFamily};
    if (mode.IsPersistentPvP) indices.push_back(ToLower(EnumName(GameMode)));
    else if (!mode.IsDuel) indices.push_back(ToLower(EnumName(GameType)));
    indices.push_back(ToLower(BoostType));
    return indices;
}

Text BoostUsedEventOld::GetAnalyticsEventName() const {
    return Concat("boost_used_", ToLower(EnumName(GameType)), '_', ToLower(EnumName(GameMode)), '_', ToLower(BoostType));
}

}

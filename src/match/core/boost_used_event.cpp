/*
 * Turns the use of a booster into the values and index names under which analytics count it, in a
 * newer form and an older one.
 */
#include "match/core/api/boost_used_event.h"

#include "base/unicode.h"
#include "match/core/api/game_modes.h"

namespace Lexaro {

// The key "game_yype" is misspelt, but that is how the analytics server knows it.
Value::Map BoostUsedEvent::ToEventSpec() const {
    return {{"game_yype", GameType}, {"game_mode", GameMode}, {"boost_type", BoostType}};
}

// The order matters, from the general to the particular. Duels get no entry between family and
// booster.
std::vector<Text> BoostUsedEvent::GetEventIndices() const {
    namespace Mode = GameModeExtensions;
    std::vector<Text> indices{GetAnalyticsEventName(), Mode::AnalyticsFamily(GameMode)};
    if (Mode::IsPersistentPvP(GameMode)) {
        indices.push_back(ToLower(EnumName(GameMode)));
    } else if (!Mode::IsDuel(GameMode)) {
        indices.push_back(ToLower(EnumName(GameType)));
    }
    indices.push_back(ToLower(BoostType));
    return indices;
}

// For LEXARO, CLASSIC and "Radar" this gives "boost_used_lexaro_classic_radar".
Text BoostUsedEventOld::GetAnalyticsEventName() const {
    return Concat("boost_used_", ToLower(EnumName(GameType)), '_', ToLower(EnumName(GameMode)), '_',
        ToLower(BoostType));
}

}

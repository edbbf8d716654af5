// The word finder, for whoever wants to know what his letters spell.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/word_finder.h"

namespace Lexaro::Api {

inline constexpr Endpoint<AnagramFinderRequest, AnagramFinderResult> FindAnagrams{Post, "anagrams"};
inline constexpr Endpoint<AnagramFinderByFiltersRequest, AnagramFinderByFiltersResult> FilterAnagrams{
    Post, "anagrams/filtered"};

}

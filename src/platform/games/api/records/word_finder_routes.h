// The requests of the word finder, which tells players what words their letters can form.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "rules/play/api/records/game_state.h"
#include "rules/play/api/records/word_finder.h"

namespace Lexaro::Api {

inline constexpr Endpoint<AnagramFinderRequest, AnagramFinderResult> FindAnagrams{Post, "anagrams"};
inline constexpr Endpoint<AnagramFinderByFiltersRequest, AnagramFinderByFiltersResult> FilterAnagrams{
    Post, "anagrams/filtered"};

}

// Finds the places where the player can get a cosmetic.
#pragma once
#include "metagame/api/source_information.h"

namespace Lexaro {

// Returns the sources with these feature ids, sorted by priority. A source that the server's rules describe
// replaces the promotion with the same id. If a promotion has a countdown, those without one are left out.
std::vector<Ref<DynamicSourceInformationModel>> FindSources(const std::vector<int>& ids);

}

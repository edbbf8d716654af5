#pragma once
#include "metagame/api/source_information.h"

namespace Lexaro {

// The sources of these feature ids that are open now, by their priority: those that live operations describe, else promotions.
std::vector<Ref<DynamicSourceInformationModel>> WhereToFind(const std::vector<int>& ids);

}

// Creates the controllers of charms.
#pragma once
#include "metagame/api/charms_service.h"

namespace Lexaro::CharmsFactory {

// Some groups of charms have special controllers. Returns null if the charm's commodity isn't known.
Ref<CharmController> GetCharmController(const UserCharmDto& dto);

}

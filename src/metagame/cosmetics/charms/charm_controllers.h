#pragma once
#include "metagame/api/charms_service.h"

namespace Lexaro::CharmsFactory {

// The one for its group. Null when its kind is no commodity.
Ref<CharmController> GetCharmController(const UserCharmDto& dto);

}

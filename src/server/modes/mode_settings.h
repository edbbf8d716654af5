// Checks the settings of modes in content/server/settings.json. Only the build calls this.
#pragma once
#include "server/core/content_faults.h"

namespace Lexaro::Server {

void FindModeSettingFaults(ContentFaults& faults);

}

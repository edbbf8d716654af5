// The small call-outs at the edges of the lobby's home panel.
#pragma once
#include "metagame/api/enums/dynamic_content.h"

namespace Lexaro {

// Whether a feature can be shown in an alert spot now. Promotions come from a service of their own.
bool CanStandInAlertSpot(MultiAlertSpotFeatureType);

}

// The small call-outs at the edges of the lobby's home panel.
#pragma once
#include "metagame/api/enums/dynamic_content.h"

namespace Lexaro {

bool CanStandInAlertSpot(MultiAlertSpotFeatureType);  // of a feature; promotions come from their own service

}

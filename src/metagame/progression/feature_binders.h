// For whatever shows the way to a feature.
#pragma once

namespace Lexaro {

void RegisterFeatureBinders();

}

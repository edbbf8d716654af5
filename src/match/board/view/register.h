// The feature for the view of the board: its parts, and the service that loads tile styles.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature BoardViewFeature;

}

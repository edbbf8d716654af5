// The feature for the help centre, notifications and breadcrumbs.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature CareFeature;

}

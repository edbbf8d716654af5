// The feature for general popups, error messages and toasts.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature PopupsFeature;

}

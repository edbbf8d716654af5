// The feature for the inbox.
#pragma once
#include "app/startup/api/feature.h"

namespace Lexaro {

extern const Feature InboxFeature;

}

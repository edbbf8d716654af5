// The version of this client, as a text for people.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix::VersionExtension {

Text DisplayVersion();      // "1.2.3-456"
Text DisplayVersionFull();  // "1.2.3-456-QA"; in production the same as DisplayVersion

}

// This client's version, as people read it.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Harbix::VersionExtension {

Text DisplayVersion();      // "1.2.3-456"
Text DisplayVersionFull();  // outside production "1.2.3-456-QA"

}

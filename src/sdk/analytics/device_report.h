// Collects what the collector is told about this installation and its device.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

int MemoryMegabytes();
Value::Map RegistrationProperties();
// Includes what the SDK's packages have added to DevicePropertiesStorage.
Value::Map StandardProperties();
Value::Map DeviceProperties();

}

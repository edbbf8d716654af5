// What the collector is told of this installation and its device.
#pragma once
#include "base/value.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

int MemoryMegabytes();
Value::Map RegistrationProperties();
Value::Map StandardProperties();  // with what the packages have entered in DevicePropertiesStorage
Value::Map DeviceProperties();

}

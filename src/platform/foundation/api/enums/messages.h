// Tells who has written a message.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class MessageType : int32_t { User = 1, System = 2 };
ENUM_NAMES(MessageType, User, System)

}

#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

enum class MessageStatus : int32_t { Composing = 0, Sending = 1, Sent = 2, Failed = 3 };
ENUM_NAMES(MessageStatus, Composing, Sending, Sent, Failed)

enum class MessageType : int32_t { User = 1, System = 2 };
ENUM_NAMES(MessageType, User, System)

}

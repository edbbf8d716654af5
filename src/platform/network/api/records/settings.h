// Server settings for the connection.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<bool> PusherDisconnectOnPause{"pusher-disconnect-on-pause"};

}

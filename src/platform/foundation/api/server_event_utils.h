// The names of the channels on which the server pushes events.
#pragma once
#include "base/text.h"

namespace Kindrel::ServerEventUtils {
using namespace Base;

constexpr const char* EventName = "ServerEvent";  // the name of each message that contains a server event

inline Text GetUserChannelName(int userId) {
    return Concat("private-", userId);
}
inline Text GetChannelName(std::string_view feature, std::string_view channel) {
    return Concat("private-", feature, "-", channel);
}

}

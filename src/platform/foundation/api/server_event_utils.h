// The push channels on which the server's events travel.
#pragma once
#include "base/text.h"

namespace Kindrel::ServerEventUtils {
using namespace Base;

constexpr const char* EventName = "ServerEvent";  // of every message that carries one

inline Text GetUserChannelName(int userId) {
    return Concat("private-", userId);
}
inline Text GetChannelName(std::string_view feature, std::string_view channel) {
    return Concat("private-", feature, "-", channel);
}

}

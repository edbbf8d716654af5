#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// A picture that a player has sent: its address below the server's own; none for what is no picture, or too large.
std::optional<Text> KeepPicture(const Text& name, const Bytes& picture);

}

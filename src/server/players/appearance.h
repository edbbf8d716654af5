// How players look to each other: the pictures that they upload, and the cosmetic items that they wear.
#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

// Stores an uploaded picture under this name, and returns its address on this server, which begins with a
// slash. Returns nullopt if the file isn't a picture, or is too large.
std::optional<Text> StorePicture(const Text& name, const Bytes& picture);

}

// The address of this server, and the folders beside its database. Registered before the
// first request is answered.
#pragma once
#include "platform/foundation/common_service_factory.h"

namespace Lexaro::Server {
using namespace Kindrel;

struct Site {
    std::string url = {};
    std::filesystem::path uploads;  // pictures that players have sent
    std::filesystem::path downloads;  // packages that clients may fetch
    std::filesystem::path archives;  // screens and pictures that clients fetch while they play

    // The address of a picture from content/server/pictures. `name` is the file's name without its ending.
    Text PictureAddress(const Text& name) const;
};

}

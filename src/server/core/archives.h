#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

inline std::filesystem::path archives;  // the folder of screens and pictures that clients fetch while they play
std::optional<std::filesystem::path> ArchiveAt(std::string_view address);  // none: there is no such archive
Routes ArchiveRoutes();

}

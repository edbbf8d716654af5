#pragma once
#include "server/core/call.h"

namespace Lexaro::Server {

inline std::filesystem::path downloads;  // the folder of packages that clients may fetch
std::optional<std::filesystem::path> DownloadNamed(std::string_view address);  // none: there is no such package
Routes DownloadRoutes();

}

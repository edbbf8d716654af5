#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// none: there is no such package
std::optional<std::filesystem::path> DownloadNamed(std::string_view address);

}

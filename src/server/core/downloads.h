// Finds the packages of content that clients can download.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// The file of a package. `address` is what follows "downloads/" in its URL. Returns nothing if
// there is no such package.
std::optional<std::filesystem::path> FindDownload(std::string_view address);

}

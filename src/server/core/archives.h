#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

std::optional<std::filesystem::path> ArchiveAt(std::string_view address);  // none: there is no such archive

}

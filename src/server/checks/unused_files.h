// Mentions new files that the game never uses, because nothing names them. Usually a list lacks the name of a new
// picture, or has it in another spelling.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

// `content` is the folder that people edit. `knownFiles` is a list of the files that were there at the last
// build. The function updates it. Returns a message for each new file in content/archives that isn't named,
// although all its neighbours are.
std::vector<std::string> FindUnusedFiles(
    const std::filesystem::path& content, const std::filesystem::path& knownFiles);

}

/*
 * Reads the commit file beside the running program, which it finds through the /proc/self/exe link
 * of Linux.
 */
#include "platform/foundation/build_commit.h"

#include "base/files.h"
#include "base/strings.h"

namespace Kindrel {

Base::Text BuildCommit() {
    std::error_code none;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", none);
    const auto file = Base::ReadFile(program.parent_path() / "commit");
    return file ? Base::Trim(Base::AsChars(*file)) : "";
}

}

/*
 * Turns texts into single file names and deletes directory trees, reporting failures to the log
 * instead of throwing.
 */
#include "platform/foundation/storage_files.h"

#include "platform/foundation/log.h"

namespace Kindrel {

std::string EncodeFileName(std::string_view name) {
    if (name == ".") return "%2E";
    if (name == "..") return "%2E%2E";
    std::string encoded;
    for (char c : name) {
        switch (c) {
            // The escape sign is escaped too: the text "%2F" becomes "%252F" and can't clash with
            // "/".
            case '%': encoded += "%25"; break;
            case '/': encoded += "%2F"; break;
            case '\0': encoded += "%00"; break;
            default: encoded += c;
        }
    }
    return encoded;
}

void DeleteDirectory(const std::filesystem::path& path) {
    std::error_code failure;
    // symlink_status looks at the link itself, so a link to a directory is removed without
    // touching its target.
    if (std::filesystem::is_directory(std::filesystem::symlink_status(path, failure))) {
        for (auto& entry : std::filesystem::directory_iterator(path, failure)) DeleteDirectory(entry.path());
    }
    std::filesystem::remove(path, failure);
    if (failure) Log::Warn(Concat("Failed to delete ", path.filename().string(), ": ", failure.message()));
}

}

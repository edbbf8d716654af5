// More operations on the files of a mount point (sdk/core/mount_point.h). Those that change files throw
// IoError if they fail.
#pragma once
#include "base/ordered_map.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

void AppendAllText(const MountPoint& files, std::string_view relativePath, std::string_view text);
void Copy(
    const MountPoint& files, std::string_view source, std::string_view destination, bool overwrite = false);
void CreateDirectory(const MountPoint& files, std::string_view relativePath);
void MoveDirectory(const MountPoint& files, std::string_view source, std::string_view destination);
// The folders directly in `relativePath`, sorted by name. Their paths are relative to the mount point.
std::vector<Text> GetDirectories(const MountPoint& files, std::string_view relativePath = "");
// The size of all files in bytes, including those in folders.
int64_t UsedStorage(const MountPoint& files);

// Mount points by identifier. The files of some older packages lie in folders that aren't named after the
// package's identifier.
class LegacyMountPoints {
public:
    // If an identifier is added several times, its first path is used.
    void AddLegacyPathForPersistentStorageIdentifier(const Text& identifier, std::string_view relativePath);
    MountPoint GetMountPoint(const Text& identifier) const;

private:
    OrderedMap<Text, std::filesystem::path> _paths;
};

}

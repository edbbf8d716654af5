// What else can be done with the files of a mount point. Failures of the disk throw IoError.
#pragma once
#include "base/ordered_map.h"
#include "sdk/core/mount_point.h"

namespace Corvane {

void AppendAllText(const MountPoint& files, std::string_view relativePath, std::string_view text);
void Copy(
    const MountPoint& files, std::string_view source, std::string_view destination, bool overwrite = false);
void CreateDirectory(const MountPoint& files, std::string_view relativePath);
void MoveDirectory(const MountPoint& files, std::string_view source, std::string_view destination);
// those right in that folder, by name
std::vector<Text> GetDirectories(const MountPoint& files, std::string_view relativePath = "");
// bytes, with all folders below
int64_t UsedStorage(const MountPoint& files);

// For packages whose files have lain elsewhere since before identifiers had folders.
class LegacyMountPoints {
public:
    // the first one counts
    void AddLegacyPathForPersistentStorageIdentifier(const Text& identifier, std::string_view relativePath);
    MountPoint GetMountPoint(const Text& identifier) const;

private:
    OrderedMap<Text, std::filesystem::path> _paths;
};

}

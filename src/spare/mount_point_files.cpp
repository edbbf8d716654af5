/*
 * Carries out file operations below a mount point. Each relative path is first turned into a full
 * path and then handed to the standard library or back to the mount point. Copying and creating
 * folders report failures through Check as IoError, while the listing and the size count use error
 * codes that they ignore. LegacyMountPoints adds a table of special folders that is consulted
 * before the usual storage.
 */
#include "spare/mount_point_files.h"

#include "engine/device.h"

namespace Corvane {

namespace fs = std::filesystem;

static fs::path PathOf(const MountPoint& files, std::string_view relativePath) {
    return files.ConvertRelativeMountPointPathToFullPath(relativePath);
}

// Does nothing if the call succeeded, so it can follow each call directly. `what` is a participle
// that completes the message, as in "a.txt cannot be copied: ...".
static void Check(const std::error_code& error, std::string_view what, std::string_view path) {
    if (error) throw IoError(Concat(path, " cannot be ", what, ": ", error.message()));
}

void AppendAllText(const MountPoint& files, std::string_view relativePath, std::string_view text) {
    std::ofstream file(PathOf(files, relativePath), std::ios::app | std::ios::binary);
    // The flush brings write errors to light here, as the destructor would swallow them. A file
    // that failed to open ends up here too, because its stream is already in a failed state.
    if (!(file << text << std::flush)) throw IoError(Concat(relativePath, " cannot be written"));
}

void Copy(const MountPoint& files, std::string_view source, std::string_view destination, bool overwrite) {
    const auto options = overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none;
    std::error_code error;
    // Without `overwrite`, an existing destination counts as an error and is left as it is.
    fs::copy_file(PathOf(files, source), PathOf(files, destination), options, error);
    Check(error, "copied", source);
}

void CreateDirectory(const MountPoint& files, std::string_view relativePath) {
    std::error_code error;
    // Makes missing parent folders too. A folder that already exists is no error.
    fs::create_directories(PathOf(files, relativePath), error);
    Check(error, "made", relativePath);
}

void MoveDirectory(const MountPoint& files, std::string_view source, std::string_view destination) {
    files.MoveFile(source, destination);
}

std::vector<Text> GetDirectories(const MountPoint& files, std::string_view relativePath) {
    std::vector<Text> folders;
    std::error_code ignored;
    for (auto& entry : fs::directory_iterator(PathOf(files, relativePath), ignored)) {
        if (entry.is_directory(ignored)) {
            // The path is relative to the root of the mount point, not to the listed folder:
            // listing "a" gives "a/b", not "b".
            folders.push_back(entry.path().lexically_relative(PathOf(files, "")).string());
        }
    }
    // The file system returns entries in no particular order.
    std::ranges::sort(folders);
    return folders;
}

int64_t UsedStorage(const MountPoint& files) {
    int64_t bytes = 0;
    std::error_code ignored;
    for (auto& entry : fs::recursive_directory_iterator(PathOf(files, ""), ignored)) {
        if (entry.is_regular_file(ignored)) bytes += int64_t(entry.file_size(ignored));
    }
    return bytes;
}

void LegacyMountPoints::AddLegacyPathForPersistentStorageIdentifier(
    const Text& identifier, std::string_view relativePath) {
    if (identifier.Empty()) throw InvalidArgument("Identifier cannot be null or empty.identifier");
    const auto path =
        MountPoint(Engine::Device::DataFolder()).ConvertRelativeMountPointPathToFullPath(relativePath);
    // The path is fixed when it is added; a later one for the same identifier is ignored.
    if (!_paths.Contains(identifier)) _paths.Add(identifier, path);
}

MountPoint LegacyMountPoints::GetMountPoint(const Text& identifier) const {
    auto* path = _paths.Find(identifier);
    return path ? MountPoint(*path) : GetMountPointForLocalPersistentStorage(identifier.View());
}

}

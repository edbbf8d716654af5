#include "sdk/core/mount_point.h"

#include "base/encoding.h"
#include "base/files.h"
#include "base/hash.h"
#include "base/strings.h"
#include "engine/device.h"

namespace Corvane {

namespace fs = std::filesystem;

fs::path MountPoint::ConvertRelativeMountPointPathToFullPath(std::string_view relativePath) const {
    auto path = Replace(Trim(relativePath), "\\", "/");
    if (fs::path(path).lexically_normal().relative_path() == "." || path.empty()) return _root;
    if (auto below = PathBelow(_root, path)) return *below;
    throw IoError(Concat("\"", relativePath, "\" is no path within ", _root.string()));
}

bool MountPoint::Exists(std::string_view relativePath) const {
    std::error_code none;
    return fs::exists(ConvertRelativeMountPointPathToFullPath(relativePath), none);
}

std::vector<Text> MountPoint::GetFiles(std::string_view relativePath) const {
    std::vector<Text> files;
    std::error_code none;
    for (auto& entry : fs::directory_iterator(ConvertRelativeMountPointPathToFullPath(relativePath), none)) {
        if (entry.is_regular_file(none)) files.push_back(entry.path().lexically_relative(_root).string());
    }
    std::ranges::sort(files);
    return files;
}

Bytes MountPoint::ReadAllBytes(std::string_view relativePath) const {
    if (auto bytes = ReadFile(ConvertRelativeMountPointPathToFullPath(relativePath))) {
        return std::move(*bytes);
    }
    throw IoError(Concat(relativePath, " cannot be read"));
}

Text MountPoint::ReadAllText(std::string_view relativePath) const {
    return Text(AsChars(ReadAllBytes(relativePath)));
}

void MountPoint::WriteAllBytes(std::string_view relativePath, ByteView bytes) const {
    if (!WriteFile(ConvertRelativeMountPointPathToFullPath(relativePath), bytes)) {
        throw IoError(Concat(relativePath, " cannot be written"));
    }
}

void MountPoint::MoveFile(std::string_view source, std::string_view destination) const {
    std::error_code refused;
    fs::rename(ConvertRelativeMountPointPathToFullPath(source),
        ConvertRelativeMountPointPathToFullPath(destination), refused);
    if (refused) throw IoError(Concat(source, " cannot be moved to ", destination, ": ", refused.message()));
}

void MountPoint::DeleteFile(std::string_view relativePath) const {
    std::error_code refused;
    fs::remove(ConvertRelativeMountPointPathToFullPath(relativePath), refused);
    if (refused) throw IoError(Concat(relativePath, " cannot be deleted: ", refused.message()));
}

static MountPoint MountPointIn(const fs::path& storage, std::string_view identifier) {
    if (identifier.empty()) throw InvalidArgument("Identifier cannot be null or empty");
    // The identifier may have characters that aren't allowed in file names, so its hash is used.
    return MountPoint(storage / HexLower(Md5(identifier)));
}
MountPoint GetMountPointForLocalPersistentStorage(std::string_view identifier) {
    return MountPointIn(Engine::Device::DataFolder(), identifier);
}
MountPoint GetMountPointForLocalTemporaryStorage(std::string_view identifier) {
    return MountPointIn(Engine::Device::CacheFolder(), identifier);
}

}

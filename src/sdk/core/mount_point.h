// Stores files of the SDK's packages. Each package has its own folder, which it chooses by an identifier.
// Paths are relative to that folder and can't lead out of it.
#pragma once
#include "base/text.h"

namespace Corvane {
using namespace Base;

class MountPoint {
public:
    explicit MountPoint(std::filesystem::path root) : _root(std::move(root)) {}

    bool Exists(std::string_view relativePath) const;
    // The files in a folder, sorted by name. Those in its subfolders aren't included.
    std::vector<Text> GetFiles(std::string_view relativePath = "") const;

    // These throw IoError if the file is missing or the disk refuses. A file is written
    // as a whole or not at all.
    Bytes ReadAllBytes(std::string_view relativePath) const;
    Text ReadAllText(std::string_view relativePath) const;
    void WriteAllBytes(std::string_view relativePath, ByteView bytes) const;
    void MoveFile(std::string_view source, std::string_view destination) const;
    void DeleteFile(std::string_view relativePath) const;  // does nothing if there is no such file

    // Throws IoError if the path is absolute or leads out of the folder.
    std::filesystem::path ConvertRelativeMountPointPathToFullPath(std::string_view relativePath) const;

private:
    std::filesystem::path _root;
};

MountPoint GetMountPointForLocalPersistentStorage(std::string_view identifier);
// For files that may be deleted at any time.
MountPoint GetMountPointForLocalTemporaryStorage(std::string_view identifier);

}

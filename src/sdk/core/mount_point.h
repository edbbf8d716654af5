// Files of the SDK's packages. Each package has a folder of its own, found by an identifier that only it uses. Paths are
// relative to that folder and cannot lead out of it.
#pragma once
#include "base/text.h"

namespace Corvane {
using namespace Base;

class MountPoint {
public:
    explicit MountPoint(std::filesystem::path root) : _root(std::move(root)) {}

    bool Exists(std::string_view relativePath) const;
    // those right in that folder, by name
    std::vector<Text> GetFiles(std::string_view relativePath = "") const;

    // Throw IoError when the file is missing or the disk refuses. What is written is whole or not there at all.
    Bytes ReadAllBytes(std::string_view relativePath) const;
    Text ReadAllText(std::string_view relativePath) const;
    void WriteAllBytes(std::string_view relativePath, ByteView bytes) const;
    void MoveFile(std::string_view source, std::string_view destination) const;
    void DeleteFile(std::string_view relativePath) const;  // content if there is none

    // Throws IoError for an absolute path and for one that leads out.
    std::filesystem::path ConvertRelativeMountPointPathToFullPath(std::string_view relativePath) const;

private:
    std::filesystem::path _root;
};

MountPoint GetMountPointForLocalPersistentStorage(std::string_view identifier);
// what may be lost at any time
MountPoint GetMountPointForLocalTemporaryStorage(std::string_view identifier);

}

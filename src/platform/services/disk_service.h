// Keeps files from other servers on this device, such as pictures and dictionaries. All paths are relative to
// one folder. The files are read and written on another thread, one after the other.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/base_service.h"
#include "platform/foundation/job_queue.h"

namespace Harbix {

class DiskService : public BaseService {
public:
    DiskService();

    void SaveFile(const Text& path, Bytes data, Answer<> onComplete = nullptr);
    void ReadFile(const Text& path, Answer<std::optional<Bytes>> onComplete);  // nullopt if it is missing
    // Deletes a file, or a folder with everything in it.
    void DeleteFile(const Text& path, Answer<> onComplete = nullptr);
    // If the files in a folder take up `maxBytes` or more, deletes those that haven't been read or written
    // for the longest time, until half of `maxBytes` is left.
    void TrimFolder(const Text& folder, uintmax_t maxBytes);
    bool IsAssetOnDisk(const Text& path) const;

    // Throws if the path leads out of the folder.
    std::filesystem::path ConvertToAbsolutePath(const Text& path) const;
    // Returns false if the disk is almost full. When it has just become full, also deletes cached pictures
    // and reports an error to the player.
    bool CanWriteToDisk();

private:
    std::filesystem::path _assetsDirectory;
    bool _hasDiskSpace = true;
    JobQueue _jobs;
};

using IDiskService = DiskService;

}

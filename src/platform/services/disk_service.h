// Files that other servers offer and the client keeps as they came: pictures, dictionaries. All stand below one folder,
// whatever their names say; they are read and written beside the main thread, one after the other.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/base_service.h"
#include "platform/foundation/job_queue.h"

namespace Harbix {

class DiskService : public BaseService {
public:
    DiskService();

    void SaveFile(const Text& path, Bytes data, Answer<> onComplete = nullptr);
    void ReadFile(const Text& path, Answer<std::optional<Bytes>> onComplete);  // none when it is missing
    // or a folder with all that is in it
    void DeleteFile(const Text& path, Answer<> onComplete = nullptr);
    // When the files in a folder take so much or more, those that were read or written longest ago go, until half of that is left.
    void Trim(const Text& folder, uintmax_t mostBytes);
    bool IsAssetOnDisk(const Text& path) const;

    std::filesystem::path ConvertToAbsolutePath(const Text& path) const;  // throws for one that leads out
    // false when there is hardly any room left; the player hears of it
    bool CanWriteToDisk();

private:
    std::filesystem::path _assetsDirectory;
    bool _hasRoom = true;
    JobQueue _jobs;
};

using IDiskService = DiskService;

}

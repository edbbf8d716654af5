/*
 * Each public call resolves its path on the calling thread, so a path that leads outside throws at
 * once, before anything is queued. The disk work then runs as a job in _jobs, and callbacks go
 * back through MainThread::Post. Since the jobs run in the order of the calls, a read sees the
 * data of a save requested before it. IsAssetOnDisk looks at the disk directly and doesn't wait
 * for queued jobs.
 */
#include "platform/services/disk_service.h"

#include "base/files.h"
#include "engine/device.h"
#include "framework/shell/api/errors_service.h"
#include "platform/foundation/storage_files.h"
#include "rules/board/api/lexaro_errors.h"

namespace Harbix {

static constexpr int64_t LowDiskSpaceThresholdBytes = 100'000'000;

DiskService::DiskService() : _assetsDirectory(Device::DataFolder() / "assets") {}

std::filesystem::path DiskService::ConvertToAbsolutePath(const Text& path) const {
    if (auto absolute = PathBelow(_assetsDirectory, path)) return *absolute;
    throw InvalidArgument("Not a file of this client: " + path.Str());
}

void DiskService::SaveFile(const Text& path, Bytes data, Answer<> onComplete) {
    _jobs.Add([file = ConvertToAbsolutePath(path), data = std::move(data),
                  onComplete = std::move(onComplete)]() mutable {
        // A failed write is only logged. The callback runs in both cases and carries no result.
        if (!WriteFile(file, data)) {
            Kindrel::Log::Error("Can't save a file", {{"file_name", file.filename().string()}});
        }
        MainThread::Post(std::move(onComplete));
    });
}

void DiskService::ReadFile(const Text& path, Answer<std::optional<Bytes>> onComplete) {
    _jobs.Add([file = ConvertToAbsolutePath(path), onComplete = std::move(onComplete)]() mutable {
        // Takes the error if there is no such file, so that the call doesn't throw and the read
        // below can answer nullopt.
        std::error_code missing;
        // Marks the file as used, so that Trim keeps it for longer.
        std::filesystem::last_write_time(file, std::filesystem::file_time_type::clock::now(), missing);
        // The capture reads the file here, on the job's thread. The main thread only receives the
        // bytes.
        MainThread::Post([onComplete = std::move(onComplete), data = Base::ReadFile(file)]() mutable {
            onComplete(std::move(data));
        });
    });
}

void DiskService::DeleteFile(const Text& path, Answer<> onComplete) {
    _jobs.Add([file = ConvertToAbsolutePath(path), onComplete = std::move(onComplete)]() mutable {
        DeleteDirectory(file);
        MainThread::Post(std::move(onComplete));
    });
}

void DiskService::TrimFolder(const Text& folder, uintmax_t maxBytes) {
    _jobs.Add([folder = ConvertToAbsolutePath(folder), maxBytes] {
        struct StoredFile {
            std::filesystem::file_time_type lastUsed;
            uintmax_t bytes;
            std::filesystem::path file;
        };
        std::vector<StoredFile> files;
        uintmax_t totalBytes = 0;
        std::error_code ignored;
        // A missing folder gives an empty iteration because of the error code. Files in subfolders
        // are neither counted nor deleted.
        for (auto& file : std::filesystem::directory_iterator(folder, ignored)) {
            if (!file.is_regular_file(ignored)) continue;
            files.push_back({file.last_write_time(ignored), file.file_size(ignored), file.path()});
            totalBytes += files.back().bytes;
        }
        if (totalBytes < maxBytes) return;
        std::ranges::sort(files, {}, &StoredFile::lastUsed);
        for (auto& file : files) {
            // With four files of 100 bytes and a maxBytes of 400, the two oldest go, and the loop
            // stops at 200.
            if (totalBytes <= maxBytes / 2) break;
            std::filesystem::remove(file.file, ignored);
            totalBytes -= file.bytes;
        }
    });
}

bool DiskService::IsAssetOnDisk(const Text& path) const {
    return std::filesystem::exists(ConvertToAbsolutePath(path));
}

bool DiskService::CanWriteToDisk() {
    bool hasDiskSpace = Device::FreeDiskSpace() >= LowDiskSpaceThresholdBytes;
    // Keeps the new state and returns the former one, so the block below runs once for each change
    // from enough space to too little, not on every call while the disk stays full.
    const bool hadDiskSpace = std::exchange(_hasDiskSpace, hasDiskSpace);
    if (hadDiskSpace && !hasDiskSpace) {
        Log().Warn("Low disk space: downloads are not kept, and the pictures kept so far go");
        DeleteFile("cachedTextures");
        DomainEvents::Raise(ErrorDomainEvent(Lexaro::LexaroErrors::General::DiskFull));
    }
    return hasDiskSpace;
}

}

#include "platform/services/disk_based_cache.h"

#include "engine/device.h"
#include "platform/foundation/storage_names.h"

namespace Kindrel {

namespace fs = std::filesystem;

static void DeleteFiles(const fs::path& directory, const Function<bool(const std::string& name)>& condition) {
    std::error_code failure;
    for (auto& file : fs::directory_iterator(directory, failure)) {
        if (condition(file.path().filename())) fs::remove(file, failure);
    }
}

// A program that was ended while it wrote leaves a beginning beside the old file.
DiskBasedCache::DiskBasedCache() : _directoryPath(Engine::Device::DataFolder() / "DiskBasedCacheDirectory") {
    _storage->Finish();
    DeleteFiles(_directoryPath, [](const std::string& name) { return name.ends_with(".new"); });
}

fs::path DiskBasedCache::FilePath(const CacheKey& key) const {
    return _directoryPath / EncodeFileName(Concat(key.Key, CacheVersionSuffix, ".dat"));
}

void DiskBasedCache::Remove(const CacheKey& key) {
    _memory[key.Key].reset();
    _storage->DeleteObject(FilePath(key));
}

bool DiskBasedCache::Exists(const CacheKey& key) const {
    auto found = _memory.find(key.Key);
    return found == _memory.end() ? _storage->Exists(FilePath(key)) : found->second.has_value();
}

void DiskBasedCache::Flush(const std::vector<Text>& filesToKeep) {
    ++_flushes;
    ShutDown();
    _storage->Finish();
    DeleteFiles(_directoryPath, [&](const std::string& name) {
        return std::ranges::none_of(filesToKeep, [&](const Text& kept) { return name.find(kept.Str()) != name.npos; });
    });
}

}

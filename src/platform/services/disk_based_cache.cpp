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

static bool IsAccount(std::string_view name) {
    return name.starts_with(CacheKey::AppNamespace);
}

// A program that was ended while it wrote leaves a beginning beside the old file. Earlier versions kept the account among
// the copies.
DiskBasedCache::DiskBasedCache()
    : _directoryPath(Engine::Device::DataFolder() / "DiskBasedCacheDirectory"),
      _accountPath(Engine::Device::DataFolder() / "account") {
    _storage->Finish();
    for (auto& folder : {_directoryPath, _accountPath}) {
        DeleteFiles(folder, [](const std::string& name) { return name.ends_with(".new"); });
    }
    std::error_code failure;
    for (auto& file : fs::directory_iterator(_directoryPath, failure)) {
        if (!IsAccount(file.path().filename().string()) ||
            fs::exists(_accountPath / file.path().filename(), failure)) {
            continue;
        }
        fs::create_directories(_accountPath, failure);
        fs::rename(file.path(), _accountPath / file.path().filename(), failure);
    }
}

fs::path DiskBasedCache::FilePath(const CacheKey& key) const {
    return (IsAccount(key.Key.View()) ? _accountPath : _directoryPath) /
        EncodeFileName(Concat(key.Key, CacheVersionSuffix, ".dat"));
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
    auto goes = [&](const std::string& name) {
        return std::ranges::none_of(
            filesToKeep, [&](const Text& kept) { return name.find(kept.Str()) != name.npos; });
    };
    for (auto& folder : {_directoryPath, _accountPath}) {
        // a full disk has refused it
        _storage->DropWhatWaits(
            [&](const fs::path& file) { return file.parent_path() == folder && goes(file.filename()); });
        DeleteFiles(folder, goes);
    }
}

}

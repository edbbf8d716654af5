/*
 * Maps cache keys to files, and removes values from memory and disk. An entry in memory decides
 * over the file, even if the entry is empty. Account keys have a folder of their own, but the
 * constructor's cleanup and Flush go through both folders.
 */
#include "platform/services/disk_based_cache.h"

#include "engine/device.h"
#include "platform/foundation/storage_files.h"

namespace Kindrel {

namespace fs = std::filesystem;

// A missing folder counts as empty, and a file that can't be removed stays: both errors end in
// failure, which nobody reads.
static void DeleteFiles(const fs::path& directory, const Function<bool(const std::string& name)>& condition) {
    std::error_code failure;
    for (auto& file : fs::directory_iterator(directory, failure)) {
        if (condition(file.path().filename())) fs::remove(file, failure);
    }
}

static bool IsAccountFile(std::string_view name) {
    return name.starts_with(CacheKey::AppNamespace);
}

DiskBasedCache::DiskBasedCache()
    : _directoryPath(Engine::Device::DataFolder() / "DiskBasedCacheDirectory"),
      _accountPath(Engine::Device::DataFolder() / "account") {
    // Comes before the cleanup, which would also delete the .new file of a save that is still
    // being written.
    _storage->FlushToDisk();
    // Deletes files that were being written when the program was killed.
    for (auto& folder : {_directoryPath, _accountPath}) {
        DeleteFiles(folder, [](const std::string& name) { return name.ends_with(".new"); });
    }
    std::error_code failure;
    // Moves the account, which old installations have in the folder of the cache.
    for (auto& file : fs::directory_iterator(_directoryPath, failure)) {
        if (!IsAccountFile(file.path().filename().string())) continue;
        // A file that is already in the new folder wins, and the old one stays where it is.
        if (fs::exists(_accountPath / file.path().filename(), failure)) continue;
        fs::create_directories(_accountPath, failure);
        fs::rename(file.path(), _accountPath / file.path().filename(), failure);
    }
}

fs::path DiskBasedCache::FilePath(const CacheKey& key) const {
    auto& folder = IsAccountFile(key.Key.View()) ? _accountPath : _directoryPath;
    return folder / EncodeFileName(Concat(key.Key, CacheVersionSuffix, ".dat"));
}

void DiskBasedCache::Remove(const CacheKey& key) {
    // Leaves an empty entry rather than none, which keeps a GetAsync under way from bringing the
    // old value back.
    _memory[key.Key].reset();
    _storage->DeleteObject(FilePath(key));
}

bool DiskBasedCache::Exists(const CacheKey& key) const {
    auto entry = _memory.find(key.Key);
    return entry == _memory.end() ? _storage->Exists(FilePath(key)) : entry->second.has_value();
}

void DiskBasedCache::Flush(const std::vector<Text>& filesToKeep) {
    // Makes each GetAsync that is still under way answer T{}, as its file may be deleted below.
    ++_clearCount;
    ShutDown();
    // Pending saves are finished first, or they could create files again after the deletion.
    _storage->FlushToDisk();
    auto shouldDelete = [&](const std::string& name) {
        // Without texts to keep, this is true for each file, so the account is deleted too.
        return std::ranges::none_of(
            filesToKeep, [&](const Text& textToKeep) { return name.find(textToKeep.Str()) != name.npos; });
    };
    for (auto& folder : {_directoryPath, _accountPath}) {
        // Drops the files that wait to be written because the disk was full.
        _storage->DropUnsaved([&](const fs::path& file) {
            return file.parent_path() == folder && shouldDelete(file.filename());
        });
        DeleteFiles(folder, shouldDelete);
    }
}

}

// Keeps downloaded packages of content on this device, each in its own folder. A registry contains their
// sizes and when they were last used. If they need too much space, the ones that haven't been used for the
// longest time are deleted first.
#pragma once
#include <set>

#include "base/answer.h"
#include "base/routine.h"
#include "platform/foundation/api/records/content.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/local_storage.h"

namespace Kindrel {

class DlcStorage {
public:
    using Path = std::filesystem::path;
    static constexpr const char* NonZippedContentsFilename = "AssetBundle";
    static constexpr int MaxDownloadRetries = 3;

    explicit DlcStorage(uint64_t maxStorageSize);

    // Downloads and unpacks a package, unless it is on this device already. Calls back with false if the
    // download fails, or isn't what the manifest says. All who ask for the same package at the same time
    // share one download.
    void DeployItem(const Ref<ContentItem>& item, Answer<bool> onComplete);
    // Does the same for a package that isn't in the manifest. With FileHandlerStrategy::Unknown, the package
    // is unpacked if it is an archive.
    enum class FileHandlerStrategy : int32_t { AsZip = 0, AsRaw = 1, Unknown = 2 };
    void DeployItem(const Text& name, const Text& url, FileHandlerStrategy strategy, Answer<bool> onComplete);
    // Returns the path of a file in a package, or nullopt for a name that leads out of the storage.
    std::optional<Path> GetCachedContentDataFilename(const Text& item, const Text& contentPath) const;
    bool HasItemInDisk(const Text& item) const;
    void PurgeItem(const Text& item);
    // Deletes the outdated packages, folders that aren't in the registry, and if the rest is too large, the
    // packages that haven't been used for the longest time. Locked packages stay.
    void DeleteObsoleteItemsFromDisk(const std::vector<Text>& outdated);

    void LockItem(const Text& item) { _lockedItems.insert(item); }  // the package is in use
    void ReleaseLock(const Text& item) { _lockedItems.erase(item); }

private:
    void Deploy(const Ref<ContentItem>& item, FileHandlerStrategy strategy, Answer<bool> onComplete);
    Routine DownloadAndUnpack(Ref<ContentItem> item, FileHandlerStrategy strategy);
    std::optional<Path> FolderOf(const Text& item) const;
    void RegisterAccess(const Text& item, uint64_t size);  // size 0: as before
    void SaveRegistry() { _storage->SaveObject(_registryFile, _registry); }

    const Path _baseFolder, _registryFile;
    const uint64_t _maxStorageSize;
    Service<LocalStorage> _storage;
    Ref<DlcRegistryEntryDictionary> _registry;
    std::map<Text, std::vector<Answer<bool>>> _deployCallbacks;  // the callbacks for each package on its way
    std::set<Text> _lockedItems;
    Routines _routines;
};

}

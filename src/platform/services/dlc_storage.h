// Packages of content on this device: each in a folder of its own, and a register of how large they are and when they were used
// last. The longest unused go first when there are too many.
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

    // False when it can't be had, or is not what the manifest says. Who asks meanwhile for the same hears with the first.
    void DeployItem(const Ref<ContentItem>& item, Answer<bool> onComplete);
    // Something that no manifest tells about. What is unknown is unpacked if it can be.
    enum class FileHandlerStrategy : int32_t { AsZip = 0, AsRaw = 1, Unknown = 2 };
    void DeployItem(const Text& name, const Text& url, FileHandlerStrategy strategy, Answer<bool> onComplete);
    // None for a name that leads out of the storage.
    std::optional<Path> GetCachedContentDataFilename(const Text& item, const Text& contentPath) const;
    bool HasItemInDisk(const Text& item) const;
    void PurgeItem(const Text& item);
    // those, the unknown, and the longest unused beyond the limit
    void DeleteObsoleteItemsFromDisk(const std::vector<Text>& outdated);

    void LockItem(const Text& item) { _locked.insert(item); }  // it is in use and stays
    void ReleaseLock(const Text& item) { _locked.erase(item); }

private:
    void Deploy(const Ref<ContentItem>& item, FileHandlerStrategy strategy, Answer<bool> onComplete);
    Routine Fetch(Ref<ContentItem> item, FileHandlerStrategy strategy);
    std::optional<Path> FolderOf(const Text& item) const;
    void RegisterAccess(const Text& item, uint64_t size);
    void Save() { _storage->SaveObject(_registryFile, _registry); }

    const Path _base, _registryFile;
    const uint64_t _maxStorageSize;
    Service<LocalStorage> _storage;
    Ref<DlcRegistryEntryDictionary> _registry;
    std::map<Text, std::vector<Answer<bool>>> _deploying;
    std::set<Text> _locked;
    Routines _routines;
};

}

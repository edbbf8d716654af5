/*
 * Deploy answers at once for a refused name or a package that is on disk, and otherwise starts
 * DownloadAndUnpack or joins the one that is running. That routine downloads to a file, then
 * checks and unpacks it in a worker. A package's folder gets its final name only when it is
 * complete, so HasItemInDisk needs no further check. Each deployment and each later request
 * updates the saved registry, from which DeleteObsoleteItemsFromDisk chooses what to delete.
 */
#include "platform/services/dlc_storage.h"

#include <fstream>

#include "base/encoding.h"
#include "base/files.h"
#include "base/hash.h"
#include "engine/asset.h"
#include "engine/device.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"
#include "platform/network/raw_download.h"

namespace Kindrel {

namespace fs = std::filesystem;

// The registry is loaded through _storage from _registryFile, so both must stay declared before
// _registry in the class.
DlcStorage::DlcStorage(uint64_t maxStorageSize)
    : _baseFolder(Engine::Device::DataFolder() / "DownloadableContent"),
      _registryFile(Engine::Device::DataFolder() / "DlcRegistryCollection.dat"),
      _maxStorageSize(maxStorageSize),
      _registry(_storage->GetObject<Ref<DlcRegistryEntryDictionary>>(_registryFile)) {
    if (!_registry) _registry = Make<DlcRegistryEntryDictionary>();
}

// ---- Paths ----

std::optional<fs::path> DlcStorage::FolderOf(const Text& item) const {
    // An empty name, or one that resolves to the base folder itself, is refused. Otherwise
    // PurgeItem could delete all packages at once.
    auto folder = item.Empty() ? std::nullopt : PathBelow(_baseFolder, item);
    if (!folder || *folder == _baseFolder) return std::nullopt;
    return folder;
}

std::optional<fs::path> DlcStorage::GetCachedContentDataFilename(
    const Text& item, const Text& contentPath) const {
    // The path is checked against the package's own folder, so it can't reach into a neighbouring
    // package either. The file itself may still be missing.
    auto folder = FolderOf(item);
    return folder ? PathBelow(*folder, contentPath) : std::nullopt;
}

bool DlcStorage::HasItemInDisk(const Text& item) const {
    auto folder = FolderOf(item);
    return folder && fs::is_directory(*folder);
}

// The name must have passed FolderOf before, because the result is used here without a check.
void DlcStorage::RegisterAccess(const Text& item, uint64_t size) {
    auto& entry = _registry->Entries[item];
    if (!entry) entry = Make<DlcRegistryEntry>();
    entry->Item = item;
    entry->Path = FolderOf(item)->string();
    entry->LastAccessed = Clock::Instance()->ServerTime();
    if (size > 0) entry->Size = size;
    SaveRegistry();
}

// ---- Downloading ----

void DlcStorage::DeployItem(const Ref<ContentItem>& item, Answer<bool> onComplete) {
    Deploy(item, item->IsZipped ? FileHandlerStrategy::AsZip : FileHandlerStrategy::AsRaw,
        std::move(onComplete));
}

void DlcStorage::DeployItem(
    const Text& name, const Text& url, FileHandlerStrategy strategy, Answer<bool> onComplete) {
    // This item gets no ContentHash, so its download is accepted without a comparison.
    auto item = Make<ContentItem>();
    item->Item = name;
    item->Url = url;
    Deploy(item, strategy, std::move(onComplete));
}

void DlcStorage::Deploy(const Ref<ContentItem>& item, FileHandlerStrategy strategy, Answer<bool> onComplete) {
    if (!FolderOf(item->Item) || item->Url.Empty()) {
        Log::Warn(
            "A content item without an address, or with a name that leads elsewhere", {{"item", item->Item}});
        return onComplete(false);
    }
    if (HasItemInDisk(item->Item)) {
        RegisterAccess(item->Item, 0);
        return onComplete(true);
    }
    // The list has one callback after the first request and two after a second one that comes
    // during the download, so only the first starts a routine. Its url and strategy apply to all
    // who wait.
    auto& callbacks = _deployCallbacks[item->Item];
    callbacks.push_back(std::move(onComplete));
    if (callbacks.size() == 1) _routines.Start(DownloadAndUnpack(item, strategy));
}

// Unpacks or copies the download into a temporary folder, which is renamed when it is complete. Returns the
// size in bytes. Throws if an archive is damaged, or if one of its files would be written elsewhere.
static uint64_t Unpack(const fs::path& download, bool isZipped, const fs::path& folder) {
    const fs::path newFolder = folder.string() + ".new";
    // Removes what an interrupted attempt left, so that old files don't end up in the new package.
    fs::remove_all(newFolder);
    uint64_t size = 0;
    if (isZipped) {
        auto archive = Engine::Archive::OpenUnlisted(download.string(), download);
        for (auto& name : archive->Files()) {
            if (name.ends_with('/')) continue;
            // An entry such as "../../outside.txt" gives no path here, which leads to the
            // exception below before anything is written for it.
            auto file = PathBelow(newFolder, name);
            auto bytes = file ? archive->Read(name) : std::nullopt;
            if (!bytes || !WriteFile(*file, *bytes)) {
                throw IoError(Concat("\"", name, "\" can't be unpacked"));
            }
            // Counts the unpacked bytes, since these are what the package takes up on disk, not
            // the size of the archive.
            size += bytes->size();
        }
    } else {
        fs::create_directories(newFolder);
        fs::copy_file(download, newFolder / DlcStorage::NonZippedContentsFilename);
        size = fs::file_size(download);
    }
    fs::create_directories(folder.parent_path());
    // The last step, so a failure before it leaves no folder under the final name. An archive
    // without files has created no temporary folder, so the rename throws and the deployment
    // fails.
    fs::rename(newFolder, folder);
    return size;
}

// The comparison is exact and uses lower-case digits, so a hash in capitals wouldn't match. A
// download that can't be read fails even without a hash.
static bool MatchesHash(const fs::path& download, const Text& hash) {
    auto bytes = ReadFile(download);
    return bytes && (hash.Empty() || HexLower(Md5(*bytes)) == hash.View());
}

// Zip files begin with "PK".
static bool IsZipFile(const fs::path& download) {
    std::ifstream file(download, std::ios::binary);
    // A file that is missing or shorter than two bytes yields end-of-file here, which equals
    // neither letter.
    return file.get() == 'P' && file.get() == 'K';
}

using Strategy = DlcStorage::FileHandlerStrategy;

// Returns the size in bytes, or nullopt if the download is damaged or isn't what the manifest says.
static std::optional<uint64_t> TryUnpack(
    const fs::path& download, const fs::path& folder, const Text& hash, Strategy strategy) {
    // Exceptions end here, so the routine sees a damaged archive and a wrong hash alike, as
    // nullopt, and can try again.
    try {
        const bool isZipped =
            strategy == Strategy::AsZip || (strategy == Strategy::Unknown && IsZipFile(download));
        if (MatchesHash(download, hash)) return Unpack(download, isZipped, folder);
    } catch (const std::exception& damaged) {
        Log::Error(damaged, {{"file", download.string()}});
    }
    return std::nullopt;
}

// The name of an unfinished download depends on the url and the expected hash, so a download is never
// continued with another version of the package.
Routine DlcStorage::DownloadAndUnpack(Ref<ContentItem> item, FileHandlerStrategy strategy) {
    const Text name = item->Item;
    const Text url = item->Url;
    const fs::path download =
        Engine::Device::DataFolder() / "Downloads" / HexLower(Md5(Concat(url, item->ContentHash)));
    // Deploy has checked the name, so there is a folder.
    const fs::path folder = *FolderOf(name);
    if (item->ContentHash.Empty()) {
        Log::Warn(
            "The server says no hash of this content item, so a damaged one can't be told", {{"item", name}});
    }
    bool isDeployed = false;
    // The first attempt is number 0, so with three retries there are up to four downloads. Only
    // wrong contents lead to another one.
    for (int attempt = 0; attempt <= MaxDownloadRetries && !isDeployed; ++attempt) {
        auto failure = std::make_shared<Ref<Error>>();
        co_await DownloadRawContentToFile(url.Str(), download, failure);
        if (*failure) {
            Log::Warn("Failed to download content data", {{"url", url}, {"error", (*failure)->ToString()}});
            // A failed transfer isn't repeated here. The unfinished file stays, and a later
            // request for the same url and hash can continue it.
            break;
        }
        auto unpackedSize = co_await Worker([download, folder, hash = item->ContentHash, strategy] {
            return TryUnpack(download, folder, hash, strategy);
        });
        std::error_code ignored;
        // Needed after a failure too: the next attempt uses the same file name and would otherwise
        // go on from the damaged data.
        fs::remove(download, ignored);
        isDeployed = unpackedSize.has_value();
        if (isDeployed) {
            RegisterAccess(name, *unpackedSize);
        } else {
            Log::Warn("Wrong DLC hash or contents", {{"item", name}, {"attempt", attempt + 1}});
        }
    }
    // The list is taken out before the callbacks run. One of them may ask for the same package
    // again, which must start a new deployment and not add to the list that is being read.
    auto callbacks = std::move(_deployCallbacks.extract(name).mapped());
    for (auto& onComplete : callbacks) onComplete(isDeployed);
}

// ---- Deleting ----

void DlcStorage::PurgeItem(const Text& item) {
    std::error_code failure;
    if (auto folder = FolderOf(item)) fs::remove_all(*folder, failure);
    if (failure) {
        Log::Error("A content item can't be deleted", {{"item", item}, {"error", failure.message()}});
    }
    // The entry goes even if the folder couldn't be deleted. The folder then counts as unknown,
    // and DeleteObsoleteItemsFromDisk tries to remove it.
    _registry->Entries.Remove(item);
    SaveRegistry();
}

void DlcStorage::DeleteObsoleteItemsFromDisk(const std::vector<Text>& outdated) {
    std::set<Text> obsolete(outdated.begin(), outdated.end());
    auto entries = _registry->Entries.Values();
    std::ranges::stable_sort(entries, {}, &DlcRegistryEntry::LastAccessed);
    uint64_t size = 0;
    for (auto& entry : entries) size += entry->Size;
    // Goes from the oldest to the newest. With three unlocked packages of 100 bytes and a limit of
    // 250, the first is chosen at a total of 300. The total is then 200, so the others stay.
    for (auto& entry : entries) {
        if (size > _maxStorageSize && !_lockedItems.contains(entry->Item)) obsolete.insert(entry->Item);
        if (obsolete.contains(entry->Item)) size -= entry->Size;
    }
    for (auto& item : obsolete) {
        // Packages that are being deployed are left alone, like locked ones. PurgeItem changes the
        // registry, which is possible here because the loop runs over a separate set.
        if (!_lockedItems.contains(item) && !_deployCallbacks.contains(item)) PurgeItem(item);
    }
    std::error_code ignored;
    // A folder that isn't in the registry is left from an interrupted deployment.
    for (auto& folder : fs::directory_iterator(_baseFolder, ignored)) {
        const std::string path = folder.path().string();
        // Compares only the beginning of the path, because a package name may contain a slash: the
        // folder "a" has to stay for the package "a/b".
        const bool isKnown = std::ranges::any_of(
            _registry->Entries, [&](auto& entry) { return entry.second->Path.View().starts_with(path); });
        // During a deployment, an unknown folder may be the temporary one that is being filled, so
        // all of them wait for a later call.
        if (!isKnown && _deployCallbacks.empty()) fs::remove_all(folder.path(), ignored);
    }
}

}

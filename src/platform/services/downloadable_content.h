// Packages of content that the server offers. A package is downloaded when a file in it is first needed. The
// service exists only if KindrelServicesConfiguration::IsDLCEnabled is set.
//
//   Service<DownloadableContentService>()->GetContentFilename(
//       "winter", "board.png", [](const auto& file) { … });
#pragma once
#include "platform/network/network_service.h"
#include "platform/services/dlc_storage.h"

namespace Kindrel {

struct AssetMappingManifestResponse;

struct DownloadableContentReadyEvent {};

class DownloadableContentService : public Tracked {
public:
    explicit DownloadableContentService(uint64_t maxStorageSize);

    bool IsContentReady() const { return _isReady; }  // there is a manifest, perhaps from the last session
    Ref<ContentItem> GetContentManifestItem(const Text& name) const;
    std::vector<Ref<ContentItem>> AllItems() const { return _items.Values(); }

    // Calls back with the path of a file in a package. Downloads the package first if necessary. If that
    // fails, the file comes from the packages that were installed with the program. Nullopt if it isn't
    // there, either.
    void GetContentFilename(
        const Text& name, const Text& contentPath, Answer<std::optional<std::filesystem::path>> callback);
    // Calls back with the content of the file.
    void GetContentData(const Text& name, const Text& contentPath, Answer<std::optional<Bytes>> callback);
    void PurgeItem(const Text& name) { _storage.PurgeItem(name); }
    // DeleteObsoleteItemsFromDisk doesn't delete locked packages.
    void LockItem(const Text& name) { _storage.LockItem(name); }
    void ReleaseLock(const Text& name) { _storage.ReleaseLock(name); }

    // Packages for which the installed version is always used, whatever the server offers.
    std::set<Text> FrozenItems;

    void UpdateContent(Answer<bool> onComplete);
    void UpdateAssetMapping(Answer<bool> onComplete);  // loads further names of packages
    void SetBranch(const Text& branch);  // selects another set of packages on the server; empty: the default
    void ListBranches(Answer<std::vector<Text>> callback);
    void Reset();  // forgets the manifest, and keeps the downloaded packages

private:
    Routine KeepManifestUpdated();  // keeps the manifest up to date
    void ApplyManifest(const GetContentResponse& manifest);
    void OnManifestReceived(const Ref<GetContentResponse>& manifest);

    const std::filesystem::path _manifestFile, _mappingFile;
    Text _branch, _version;
    OrderedMap<Text, Ref<ContentItem>> _items;
    Ref<AssetMappingManifestResponse> _assetMapping;
    bool _isReady = false;
    DlcStorage _storage;
    Service<NetworkService> _network;
    Service<LocalStorage> _localStorage;
    Routines _routines;
};

}

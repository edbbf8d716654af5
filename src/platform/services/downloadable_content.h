// What the server offers to this device besides the program: packages of content, fetched when somebody asks for one. Made only
// with content switched on.
//
//   Service<DownloadableContentService>()->GetContentFilename("winter", "board.png", [](const auto& file) { … });
#pragma once
#include "platform/network/network_service.h"
#include "platform/services/dlc_storage.h"

namespace Kindrel {

struct AssetMappingManifestResponse;

struct DownloadableContentReadyEvent {};

class DownloadableContentService : public Tracked {
public:
    explicit DownloadableContentService(uint64_t maxStorageSize);

    bool IsContentReady() const { return _isReady; }  // the manifest is known, if only as it was last
    Ref<ContentItem> GetContentManifestItem(const Text& name) const;
    std::vector<Ref<ContentItem>> AllItems() const { return _items.Values(); }

    // A file of a package, which is fetched first when it has to be. None when it can't be had. One that came with the program
    // takes the place of a package that the server can't give now.
    void GetContentFilename(
        const Text& name, const Text& contentPath, Answer<std::optional<std::filesystem::path>> callback);
    // its bytes
    void GetContentData(const Text& name, const Text& contentPath, Answer<std::optional<Bytes>> callback);
    void PurgeItem(const Text& name) { _storage.PurgeItem(name); }
    // it is in use, and stays whatever else comes
    void LockItem(const Text& name) { _storage.LockItem(name); }
    void ReleaseLock(const Text& name) { _storage.ReleaseLock(name); }

    // Packages that came with the program and serve as they are, whatever the server offers, until somebody takes them out.
    std::set<Text> FrozenItems;

    void UpdateContent(Answer<bool> onComplete);
    void UpdateAssetMapping(Answer<bool> onComplete);  // names that stand for packages with other names
    void SetBranch(const Text& branch);  // another line of content; empty: the usual one
    void ListBranches(Answer<std::vector<Text>> callback);
    void Reset();  // forgets what was offered; what is on this device stays

private:
    Routine Keep();
    void Take(const GetContentResponse& manifest);
    void OnAnswer(const Ref<GetContentResponse>& manifest);

    const std::filesystem::path _file, _mappingFile;
    Text _branch, _version;
    OrderedMap<Text, Ref<ContentItem>> _items;
    Ref<AssetMappingManifestResponse> _mapping;
    bool _isReady = false;
    DlcStorage _storage;
    Service<NetworkService> _network;
    Service<LocalStorage> _files;
    Routines _routines;
};

}

/*
 * Keeps the list of offered packages and turns a package name and a path into a file on disk. The
 * saved manifest is applied at construction, so packages can be found before the first answer from
 * the server, and a routine refreshes it after login. Each new manifest is compared with the
 * former one, and packages that changed or vanished are handed to DlcStorage for deletion.
 * Requests for files resolve aliases, deploy the package through DlcStorage and fall back to the
 * installed files.
 */
#include "platform/services/downloadable_content.h"

#include "base/awaited.h"
#include "base/files.h"
#include "engine/device.h"
#include "platform/foundation/api/records/content_routes.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/network_request_factory.h"
#include "platform/services/device_info.h"
#include "platform/services/user_service.h"

namespace Kindrel {

namespace fs = std::filesystem;

DownloadableContentService::DownloadableContentService(uint64_t maxStorageSize)
    : _manifestFile(Engine::Device::DataFolder() / "ExistingDLCItems.dat"),
      _mappingFile(Engine::Device::DataFolder() / "ExistingAssetMappingManifest.dat"),
      _storage(maxStorageSize) {
    _assetMapping = _localStorage->GetObject<Ref<AssetMappingManifestResponse>>(_mappingFile);
    if (auto savedManifest = _localStorage->GetObject<Ref<GetContentResponse>>(_manifestFile)) {
        // ApplyManifest doesn't set the branch. Without this line, the next request would ask for
        // the default branch, although the packages of another one are loaded.
        _branch = savedManifest->Branch;
        ApplyManifest(*savedManifest);
    }
    _routines.Start(KeepManifestUpdated());
}

// Updates the manifest every hour. After a failure, tries again after a pause, which becomes longer each
// time.
Routine DownloadableContentService::KeepManifestUpdated() {
    constexpr double Hour = 3600;
    Service<UserService> user;
    co_await Until([user] { return user->IsLoggedIn(); });
    UpdateAssetMapping(nullptr);
    // Failures from the start on are followed by pauses of 0.1, 0.2, 0.4 seconds and so on up to
    // 6.4, then by 10 seconds each.
    for (double pauseSeconds = 0.1;;) {
        Awaited<bool> updated;
        UpdateContent(updated.Callback());
        // Resumes only when UpdateContent calls back, so that method has to do so after failures
        // as well.
        const bool isUpdated = co_await updated;
        co_await RealSeconds(isUpdated ? Hour : pauseSeconds);
        pauseSeconds = std::min(pauseSeconds * 2, 10.0);
    }
}

// ---- The manifest ----

void DownloadableContentService::UpdateContent(Answer<bool> onComplete) {
    Service<DeviceInfo> device;
    // Generic, because the two versions of the request have different types. `convert` brings both
    // answers into the older form, which the rest of the class uses. The callback is moved away
    // inside, so this may be called only once.
    auto requestManifest = [&](auto request, auto convert) {
        request.Priority = NetworkRequestPriority::Background;
        if (!_version.Empty()) request.AddParameter("version", _version);
        if (!_branch.Empty()) request.AddParameter("dlcBranch", _branch);
        if (auto store = device->PlatformStoreOverrideForDownloadableContent) {
            request.AddParameter("c_store", Concat(int(*store)));
        }
        auto onAnswer = [self = Weak(this), convert, onComplete = std::move(onComplete)](const auto& answer) {
            if (!answer->IsSuccess) {
                Log::Warn("Error refreshing downloadable content manifest",
                    {{"error", answer->Error ? answer->Error->ToString() : ""}});
            }
            // Runs before onComplete, so the caller already finds the new packages. If the service
            // is gone by now, the answer is dropped, but the caller still hears of it.
            if (self && answer->Data) self->OnManifestReceived(convert(answer->Data));
            onComplete(answer->IsSuccess);
        };
        _network->QueueNetworkRequest(
            NetworkRequestFactory::CreateNetworkRequest(std::move(request), std::move(onAnswer)));
    };
    // An old server, whose packages have no ids, only knows the first version of the request.
    const bool isOldServer = !_items.Empty() &&
        std::ranges::none_of(_items, [](auto& entry) { return entry.second->Id.has_value(); });
    const Text formFactor = EnumName(device->FormFactor());
    const Text fidelity = EnumName(device->Fidelity());
    // Without a manifest the list is empty and the server doesn't count as old, so the first
    // request is of the newer version.
    if (isOldServer) {
        requestManifest(Api::GetContentManifestV1(formFactor, fidelity),
            [](const Ref<GetContentResponse>& manifest) { return manifest; });
    } else {
        requestManifest(Api::GetContentManifest(formFactor, fidelity),
            [](const Ref<GetContentResponseV2>& manifest) { return manifest->ToV1Response(); });
    }
}

void DownloadableContentService::UpdateAssetMapping(Answer<bool> onComplete) {
    auto onAnswer = [self = Weak(this), onComplete = std::move(onComplete)](
                        const Ref<ResponseOf<AssetMappingManifestResponse>>& answer) {
        // An answer without data leaves the former names in use.
        if (self && answer->Data) {
            self->_assetMapping = answer->Data;
            self->_localStorage->SaveObject(self->_mappingFile, self->_assetMapping);
        }
        onComplete(answer->IsSuccess);
    };
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::GetAssetMapping().At(NetworkRequestPriority::Background), std::move(onAnswer)));
}

Ref<ContentItem> DownloadableContentService::GetContentManifestItem(const Text& name) const {
    // If "season" is mapped to "winter", this looks up "winter". A name without a mapping is taken
    // as the package's own.
    const auto mapping = _assetMapping ? _assetMapping->Manifest.Get(name) : nullptr;
    return _items.Get(mapping ? mapping->AssetKey : name);
}

void DownloadableContentService::ListBranches(Answer<std::vector<Text>> callback) {
    auto onAnswer = [callback = std::move(callback)](const Ref<ResponseOf<ListBranchesResponse>>& answer) {
        // A failed request gives an empty list too, so the caller can't tell the two apart.
        callback(answer->Data ? answer->Data->Branches : std::vector<Text>());
    };
    _network->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::ListContentBranches(), std::move(onAnswer)));
}

void DownloadableContentService::Reset() {
    // The saved copies must go as well, or the next start would bring the old manifest back. The
    // chosen branch stays in memory, which SetBranch relies on.
    _localStorage->DeleteObject(_manifestFile);
    _localStorage->DeleteObject(_mappingFile);
    _items.Clear();
    _assetMapping = nullptr;
    _version = nullptr;
    _isReady = false;
}

static bool IsSameVersion(const ContentItem& known, const ContentItem& offered) {
    // Once a package has an id, its url no longer matters: a package that only moved to another
    // address isn't downloaded again. An id that disappears counts as a change.
    return known.TimeStamp == offered.TimeStamp &&
        (known.Id ? known.Id == offered.Id : known.Url == offered.Url);
}

void DownloadableContentService::OnManifestReceived(const Ref<GetContentResponse>& manifest) {
    // The branch was changed after this manifest was requested.
    if (manifest->Branch.OrIfEmpty("") != _branch.OrIfEmpty("")) return;
    std::vector<Text> outdated;
    if (manifest->Version != _version) {
        // A copy, because ApplyManifest clears the list that the loop below compares with.
        const auto formerItems = _items;
        ApplyManifest(*manifest);
        for (auto& [name, item] : formerItems) {
            auto offered = _items.Get(name);
            if (!offered || !IsSameVersion(*item, *offered)) outdated.push_back(name);
        }
        _localStorage->SaveObject(_manifestFile, manifest);
    }
    // Also runs if the version is unchanged, since the storage may have grown beyond its limit in
    // the meantime.
    _storage.DeleteObsoleteItemsFromDisk(outdated);
    _isReady = true;
    DomainEvents::Raise(DownloadableContentReadyEvent());
}

void DownloadableContentService::ApplyManifest(const GetContentResponse& manifest) {
    _items.Clear();
    for (auto& item : manifest.Content) _items.Set(item->Item, item);
    _version = manifest.Version;
    _isReady = true;
}

void DownloadableContentService::SetBranch(const Text& branch) {
    // Set before the requests below, which send it. It also makes OnManifestReceived ignore an
    // answer that is still on its way for the former branch.
    _branch = branch;
    Reset();
    UpdateAssetMapping(nullptr);
    UpdateContent(nullptr);
}

// ---- Files ----

// Returns the file, or if it doesn't exist, its variant for sharp screens: "board@2x.png" for "board.png".
static std::optional<fs::path> FindFile(const std::optional<fs::path>& file) {
    if (!file || fs::is_regular_file(*file)) return file;
    auto sharpVariant = file->parent_path() / (file->stem().string() + "@2x" + file->extension().string());
    return fs::is_regular_file(sharpVariant) ? std::optional(sharpVariant) : std::nullopt;
}

void DownloadableContentService::GetContentFilename(
    const Text& name, const Text& contentPath, Answer<std::optional<fs::path>> callback) {
    auto item = GetContentManifestItem(name);
    // Built from the requested name, not from the package that an alias stands for. FrozenItems is
    // compared with the requested name, too.
    const auto installedFile =
        PathBelow(Engine::Device::ContentFolder() / "dlc", Concat(name, '/', contentPath));
    if (!item || FrozenItems.contains(name)) return callback(FindFile(installedFile));
    // Takes the package's own name from the manifest, because DlcStorage knows nothing of aliases.
    auto onDeployed = [self = Weak(this), name = item->Item, contentPath, installedFile,
                          callback = std::move(callback)](bool isDeployed) {
        // The installed file is the fallback only if the deployment failed or the service is gone.
        // A deployed package that lacks the file gives nullopt.
        auto file = self && isDeployed
            ? FindFile(self->_storage.GetCachedContentDataFilename(name, contentPath))
            : FindFile(installedFile);
        if (!file) Log::Warn("Failed to find expected content", {{"item", name}, {"path", contentPath}});
        // The package is incomplete. The next request will download it again.
        if (!file && self && isDeployed) self->_storage.PurgeItem(name);
        callback(file);
    };
    _storage.DeployItem(item, std::move(onDeployed));
}

void DownloadableContentService::GetContentData(
    const Text& name, const Text& contentPath, Answer<std::optional<Bytes>> callback) {
    GetContentFilename(
        name, contentPath, [callback = std::move(callback)](const std::optional<fs::path>& file) {
            callback(file ? ReadFile(*file) : std::nullopt);
        });
}

}

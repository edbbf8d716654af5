/*
 * Keeps the list of archives that can be downloaded, and works out where each one lies on the
 * server and on disk. Init takes the list from the disk cache, or purges it and asks the server;
 * later requests follow a flush event and the end of startup. Each useful answer is merged into
 * _manifest and stored again, and a changed archive leads to a teardown or, for localized strings,
 * to StringsChanged. LastModified tells the server which changes are wanted and also marks a
 * purged list. OnInitCallback must be set before Init, which calls it or hands it to the first
 * request.
 */
#include "framework/assets/asset_manifest.h"

#include "app/startup/api/records/startup_routes.h"
#include "base/encoding.h"
#include "base/hash.h"
#include "base/json.h"
#include "base/numbers.h"
#include "base/unicode.h"
#include "engine/asset.h"
#include "framework/assets/api/asset_configs.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/teardown_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/disk_service.h"
#include "sdk/core/native_info.h"

namespace Harbix {

using namespace Lexaro;
static const CacheKey ManifestCacheKey("AssetBundleResponse", 1);
// Doubles as the mark of a purged list: PurgeDiskCache sets it, and MergeArchives tests for it to
// replace the list instead of adding to it.
static const DateTime BeforeAnyArchive(2016, 1, 1);  // older than any archive
static constexpr const char* BuildKey = "AssetManifestVersion";
static constexpr int16_t EngineMajorVersion = 1;  // the server sends the archives for this version

Ref<AssetBundlesGetResponse> AssetBundleConfigManager::EmptyManifest() {
    auto manifest = Make<AssetBundlesGetResponse>();
    manifest->LastModified = BeforeAnyArchive;
    return manifest;
}

// ---- Start ----

void AssetBundleConfigManager::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<FlushAssetManifestEvent>([this](auto& e) {
        PurgeDiskCache("Received FlushAssetManifestEvent");
        // Must follow the purge, which sets LastModified itself. The request then asks for the
        // changes since the date in the event.
        _manifest->LastModified = e.LastUpdateOverride;
        LoadConfigFromServer(nullptr, NetworkRequestPriority::High);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        // MergeArchives announces changes only while this is true; before that, a new list simply
        // takes effect.
        _startupComplete = e.State == StartupState::COMPLETE;
        if (_startupComplete) LoadConfigFromServer(nullptr, NetworkRequestPriority::Background);
    });

    Text build = Corvane::NativeInfo::GetAppBuildNumber();
    Service<DiskBasedCache> cache;
    // A list stored by another build isn't used. The new number is saved first, so the next start
    // with this build can read the cache.
    if (PlayerPrefsProxy::GetString(BuildKey) != build) {
        PlayerPrefsProxy::PutString(BuildKey, build);
        PurgeAndLoad("New build version detected");
    } else if (!cache->Exists(ManifestCacheKey)) {
        PurgeAndLoad("Cache file not found on local cache or disk");
    } else {
        cache->GetAsync<Ref<AssetBundlesGetResponse>>(ManifestCacheKey, [self = Weak(this)](auto stored) {
            if (self) self->OnDiskRead(std::move(stored));
        });
    }
}

void AssetBundleConfigManager::OnDiskRead(Ref<AssetBundlesGetResponse> stored) {
    if (!stored || stored->CdnUrl == nullptr) {
        Log().Error("Detected a corrupted cache, purging");
        return PurgeAndLoad("Corrupted cache on OnDiskRead");
    }
    // A copy, so that later merges don't alter the object that the cache handed out.
    _manifest = Make<AssetBundlesGetResponse>(*stored);
    if (_manifest->AssetBundles.Empty()) {
        return PurgeAndLoad("AssetBundles.Count is 0 after reading cache from disk");
    }
    OnInitCallback();
}

// The callback is moved into the request, so the start goes on when the server has answered and
// not before.
void AssetBundleConfigManager::PurgeAndLoad(std::string_view reason) {
    PurgeDiskCache(reason);
    LoadConfigFromServer(std::move(OnInitCallback), NetworkRequestPriority::Alone);
}

// The archives in memory stay in use until the server answers; only their date is reset.
// MergeArchives then drops them.
void AssetBundleConfigManager::PurgeDiskCache(std::string_view reason) {
    LogInfo().WithDimension("reason", reason).Message("AssetBundleConfig cache purged");
    _manifest->LastModified = BeforeAnyArchive;
    Service<DiskBasedCache>()->Remove(ManifestCacheKey);
}

void AssetBundleConfigManager::Reset() {
    _manifest = EmptyManifest();
    // Entries left here would look like a request under way, and LoadConfigFromServer would not
    // send another.
    _callbacks.clear();  // the client has dropped their request
    _startupComplete = false;
}

// ---- Changes ----

void AssetBundleConfigManager::LoadConfigFromServer(Answer<> callback, NetworkRequestPriority priority) {
    // The list also tells whether a request is under way. Later callers join it and wait for the
    // same answer; their priority has no effect.
    _callbacks.push_back(std::move(callback));
    if (_callbacks.size() > 1) return;
    auto request = Make<AssetBundlesGetRequest>();
    request->LastUpdated = _manifest->LastModified;
    request->EngineVersion = EngineMajorVersion;
    auto answered = [self = Weak(this)](Ref<ResponseOf<AssetBundlesGetResponse>> answer) {
        if (!self) return;
        self->LogInfo()
            .WithDimension("success", answer->IsSuccess)
            .Message("Received AssetBundleConfig from server");
        // Emptied before the callbacks run, so that one of them can start a new request. They are
        // called after a failed answer too, or the start would wait forever.
        auto callbacks = std::exchange(self->_callbacks, {});
        if (answer->IsSuccess && answer->Data) self->ApplyAnswer(*answer->Data);
        for (auto& done : callbacks) done();
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Lexaro::Api::GetAssetBundles(request).At(priority), answered);
}

void AssetBundleConfigManager::ApplyAnswer(const AssetBundlesGetResponse& answer) {
    _manifest->CdnUrl = answer.CdnUrl;
    // No archives means that nothing has changed, so the date and the stored list stay as they
    // are.
    if (answer.AssetBundles.Empty()) return;
    // Comes before the merge, which recognizes the purge by the date and then replaces the whole
    // list. The new date must be set after the merge for the same reason.
    if (answer.FlushManifest) PurgeDiskCache("Server sent FlushManifest in AssetBundlesGetResponse");
    MergeArchives(answer);
    _manifest->LastModified = answer.LastModified;
    Service<DiskBasedCache>()->Set(ManifestCacheKey, Make<AssetBundlesGetResponse>(*_manifest));
}

void AssetBundleConfigManager::MergeArchives(const AssetBundlesGetResponse& changes) {
    auto& archives = _manifest->AssetBundles;
    // After a purge, the answer holds all archives and not only the changed ones.
    bool needsRestart = !archives.Empty() && _manifest->LastModified == BeforeAnyArchive;
    if (needsRestart) archives.Clear();
    std::vector<Text> changedTexts;
    for (auto& [sentName, entry] : changes.AssetBundles) {
        if (!entry) continue;
        Text name = ToLower(sentName);
        // Another path means that the archive has changed. Strings can be replaced while the
        // program runs, but other archives need a restart.
        if (auto old = archives.Get(name); old && old->Path != entry->Path) {
            if (name.View().starts_with(AssetConfigs::LOCALIZATION_STRINGS)) {
                changedTexts.push_back(name);
            } else {
                needsRestart = true;
            }
            // The old entry must still be in the list here, because the name of the file to delete
            // is derived from it.
            if (auto download = GetDownloadManifest(name)) Service<DiskService>()->DeleteFile(download->File);
        }
        archives.Set(name, entry);
    }
    if (!_startupComplete) return;
    if (needsRestart) {
        LogInfo().Message("New Asset Bundle version detected in AssetBundleConfig, queuing a teardown");
        return Service<ITeardownService>()->QueueTeardown("New Asset Bundle version detected", false);
    }
    for (auto& name : changedTexts) StringsChanged.Raise(name);
}

// ---- Where archives are ----

void AssetBundleConfigManager::SetCustomAssetsSettings() {
    const auto file = Assets::Load<TextAsset>("debug/AssetServiceSettings");
    if (!file) return Log().Error("There is no debug/AssetServiceSettings");
    // The file's content: {"isUsingCustomAssets": true, "customAssetsUrl": "http://localhost:8000"}
    const Value settings = ParseJson(file->View());
    // Null when the setting is off, and GetDownloadManifest then falls back to the server's own
    // address.
    _customAssetsUrl =
        settings["isUsingCustomAssets"].To<bool>() ? settings["customAssetsUrl"].ToText() : nullptr;
}

// A valid path is such as "12/lobby/events.ab/5.ab": it begins with a number, and so does the file's name.
static bool IsValidUrl(const Text& path) {
    // In the example above, "12" and "5" are numbers and "5.ab" has two parts, so it passes.
    // "lobby/5.ab" fails at its first segment, and "12/5" has no extension.
    auto segments = Split(path, "/");
    auto file = Split(segments.back(), ".");
    return file.size() > 1 && ParseNumber<int>(segments.front()) && ParseNumber<int>(file.front());
}

std::optional<AssetDownloadManifest> AssetBundleConfigManager::GetDownloadManifest(const Text& name) const {
    auto entry = _manifest->AssetBundles.Get(name);
    if (!entry || AssetConfigs::IsFromGlobalsImmediate(name) || AssetConfigs::IsFromAtlases(name)) {
        return std::nullopt;
    }
    if (!IsValidUrl(entry->Path)) {
        Log().WithDimension("name", name).Warn("GetDownloadManifest TryGetAssetBundleDto Path Null");
        return std::nullopt;
    }
    const Text address = _customAssetsUrl.OrIfEmpty(_manifest->CdnUrl);
    // A view into address, which must outlive it. Slashes at the end are cut off, since one is
    // added before the path.
    std::string_view host = address;
    while (host.ends_with('/')) host.remove_suffix(1);
    // Folder and file are named by hashes, so that no text from the server can lead to another folder.
    std::string folder = Concat(DownloadsFolder, '/', HexLower(Md5(name.View())));
    // The replacement covers the whole address: "12/dynamic/a.ab/5.ab" is fetched as
    // "12/dlc/a.ab/5.ab". The file name keeps the hash of the unchanged path and adds the version,
    // so a new path or version gets a new file.
    return AssetDownloadManifest{name, Replace(Concat(host, '/', entry->Path), "dynamic", "dlc"), folder,
        Concat(folder, '/', HexLower(Md5(entry->Path.View())), '-', entry->AssetVersion, ".ab")};
}

// Goes one level deep; a caller that needs the whole chain must ask again for each name. An
// unknown archive gives an empty list, just like one without dependencies.
std::vector<Text> AssetBundleConfigManager::GetDirectDependencies(const Text& name) const {
    auto entry = _manifest->AssetBundles.Get(name);
    return entry ? entry->DirectDependencies : std::vector<Text>{};
}

}

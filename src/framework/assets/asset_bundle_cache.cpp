/*
 * Keeps archives open for as long as a context uses them, and fetches those that the manifest
 * lists but the disk lacks. Download starts a Fetch or joins the one that is running. Fetch only
 * writes the file, so Open must be called afterwards to get the archive. Open records the context
 * that asked, and UnloadContext drops an archive when its last context goes.
 */
#include "framework/assets/asset_bundle_cache.h"

#include "base/awaited.h"
#include "base/files.h"
#include "engine/http.h"
#include "engine/random.h"
#include "framework/assets/api/download_event.h"
#include "framework/assets/api/records/settings.h"
#include "framework/mvvm/measured_step.h"
#include "platform/foundation/storage_files.h"
#include "platform/network/network_offline_queue_service.h"
#include "platform/services/disk_service.h"

namespace Harbix {

namespace fs = std::filesystem;

static constexpr int MaxAttempts = 4;
// Limits each request and each wait before a retry. Four attempts with three waits can thus take 4
// * 60 + 3 * 60 = 420 seconds, besides the time for saving.
static constexpr double DownloadSeconds = 60;

static fs::path ToDiskPath(const std::string& path) {
    return Service<DiskService>()->ConvertToAbsolutePath(path);
}

// Returns the archive that came with the program. There is one for all brands and resolutions: "misc.ab"
// also stands for "misc.ab.x2".
static Ref<Archive> OpenPackagedArchive(std::string_view name) {
    size_t ending = name.rfind(".ab");
    // Cuts off what follows ".ab": in "misc.ab.x2" the ending is found at 4, and the first 4 + 3
    // characters are "misc.ab".
    return ending == name.npos ? nullptr : Archive::Named(name.substr(0, ending + 3));
}

// Prefers the downloaded file to the packaged archive, and returns null if there is neither. An
// archive that is already open is returned as it is, even if the manifest has changed since.
Ref<Archive> AssetBundleCache::Open(const Text& name, const Text& context) {
    if (!_entries.contains(name)) {
        auto manifest = _manifest->GetDownloadManifest(name);
        Ref<Archive> archive;
        if (manifest && fs::exists(ToDiskPath(manifest->File))) {
            try {
                archive = Archive::Open(name, ToDiskPath(manifest->File));
            } catch (const IoError& broken) {
                Log::Warn(broken);
                fs::remove(ToDiskPath(manifest->File));  // so that it is downloaded again
            }
        }
        if (!archive) archive = OpenPackagedArchive(name);
        if (!archive) return nullptr;
        // Stored only when there is an archive, so a failed call leaves no entry behind and a
        // later one tries again.
        _entries[name].Bundle = archive;
    }
    auto& entry = _entries[name];
    entry.Contexts.insert(context);
    return entry.Bundle;
}

// False also for an archive that the manifest doesn't list, since there is no address to fetch it
// from.
bool AssetBundleCache::NeedsDownload(const Text& name) const {
    if (_entries.contains(name)) return false;
    auto manifest = _manifest->GetDownloadManifest(name);
    return manifest && !fs::exists(ToDiskPath(manifest->File));
}

RoutineHandle AssetBundleCache::Download(const Text& name) {
    // A reference into the map, so that the handle assigned below is found by the next call for
    // the same name.
    auto& download = _downloads[name];
    if (!download.IsRunning() && NeedsDownload(name)) {
        download = _routines.Start(Fetch(*_manifest->GetDownloadManifest(name)));
    }
    return download;
}

// Takes the manifest by value, because the routine outlives the call that started it and needs its
// own copy.
Routine AssetBundleCache::Fetch(AssetDownloadManifest manifest) {
    const MeasuredStep step(manifest.Name, "asset");
    if (!Service<DiskService>()->CanWriteToDisk()) co_return;
    std::string error;
    for (int attempt = 0; attempt < MaxAttempts; ++attempt) {
        if (attempt > 0) {
            Awaited<void> online;
            Service<NetworkOfflineQueueService>()->QueueAction(online.Callback());
            co_await Until([online] { return online.Ready(); }, DownloadSeconds);
        }
        Log::Info("Downloading manifest from remote path",
            {{"manifest_name", manifest.Name}, {"remote_path", manifest.FullUrl}});
        const double startTime = Frame::RealNow();
        auto answer = co_await Http::Send(
            {.url = manifest.FullUrl, .headers = {{"x-corvane", "true"}}, .timeoutSeconds = DownloadSeconds});
        DownloadEvent::Raise(
            manifest.FullUrl, answer.status, answer.body.size(), Frame::RealNow() - startTime);
        // Archives are ZIP files, which begin with "PK".
        if (!answer.Ok() || !answer.Text().starts_with("PK")) {
            error = answer.Ok() ? "Content empty" : answer.message;
            Log::Warn(Concat(error, " - ", manifest.FullUrl));
            continue;
        }
        bool replaces = Settings::EnableRemoveOldBundleVersions();
        // The worker captures no `this`, only copies and the moved body, so it doesn't touch the
        // cache while other code uses it.
        bool saved = co_await Worker([replaces, folder = ToDiskPath(manifest.Folder),
                                         file = ToDiskPath(manifest.File), bytes = std::move(answer.body)] {
            // Deleting comes first, or a new file inside that folder would be lost, too.
            if (replaces) DeleteDirectory(folder);
            return WriteFile(file, bytes);
        });
        if (saved) co_return;
        error = "The disk does not take it";
    }
    if (Engine::Random::Range(0.f, 1.f) <= Settings::ArchiveErrorSampling()) {
        Log::Error(
            "Asset bundle download failed: Max retries reached: " + error, {{"url", manifest.FullUrl}});
    }
}

void AssetBundleCache::UnloadContext(const Text& context) {
    // Removes the context from an entry. Returns true if the entry has no other.
    auto removeContext = [&](auto& entry) {
        // Erasing returns 0 if the context never used the archive, so the entry stays. With the
        // contexts "Lobby" and "Other", unloading "Lobby" leaves the archive open for "Other".
        return entry.second.Contexts.erase(context) && entry.second.Contexts.empty();
    };
    size_t entryCount = _entries.size();
    for (auto entry = _entries.begin(); entry != _entries.end();) {
        // Erasing invalidates the iterator, so the loop goes on with the one that `erase` returns.
        entry = removeContext(*entry) ? _entries.erase(entry) : std::next(entry);
    }
    if (_entries.size() < entryCount) Assets::UnloadUnused();
}

void AssetBundleCache::Log() const {
    std::string names = "SpriteAtlas asset bundles loaded: ";
    for (auto& [name, entry] : _entries) names += Concat('\n', name);
    Harbix::Log::Warn(names);
}

void AssetBundleCache::UnloadAll() {
    // Stops the downloads before their handles are cleared. Otherwise a Fetch could go on unseen
    // while Download starts a second one for the same file.
    _routines.StopAll();
    _downloads.clear();
    _entries.clear();
    Assets::UnloadUnused();
}

std::vector<Text> AssetBundleCache::ArchiveNames(bool onlyInUse) const {
    std::vector<Text> names;
    for (auto& [name, entry] : _entries) {
        if (!onlyInUse || entry.Bundle->IsInUse()) names.push_back(name);
    }
    return names;
}

}

// Knows which archives the server offers. Each is new, or replaces the archive of the same name that came
// with the program. The list is kept on this device, and the server is only asked what has changed since.
#pragma once
#include "base/signal.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/mvvm/base_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

// Where an archive is downloaded from, and where it is kept.
struct AssetDownloadManifest {
    Text Name;
    std::string FullUrl;
    // Paths below the folder of DiskService. Each archive has a folder, with a file for each version.
    std::string Folder, File;
};

class AssetBundleConfigManager : public BaseService, public Tracked {
public:
    static constexpr const char* DownloadsFolder = "bundles";

    // Calls that come before the server has answered share the request. `callback` is also called if that
    // fails.
    void LoadConfigFromServer(Answer<> callback, NetworkRequestPriority priority);
    // Deletes the stored list. The next request then asks for all archives.
    void PurgeDiskCache(std::string_view reason);
    void Reset();  // clears the list in memory, but not the stored one

    // Returns nullopt if the server doesn't offer this archive.
    std::optional<AssetDownloadManifest> GetDownloadManifest(const Text& name) const;
    std::vector<Text> GetDirectDependencies(const Text& name) const;

    // For developers: archives are downloaded from the address in debug/AssetServiceSettings.
    void SetCustomAssetsSettings();

    // Raised with the name of the archive when the texts of a language have changed while the game runs.
    // If other archives change, a restart of the client is queued instead.
    Signal<Text> StringsChanged;

protected:
    // The service is ready when the list has been read from this device. If there is none, it is ready
    // when the server has answered.
    void Init() override;

private:
    static Ref<Lexaro::AssetBundlesGetResponse> EmptyManifest();
    void OnDiskRead(Ref<Lexaro::AssetBundlesGetResponse> stored);
    void PurgeAndLoad(std::string_view reason);
    void ApplyAnswer(const Lexaro::AssetBundlesGetResponse& answer);
    void MergeArchives(const Lexaro::AssetBundlesGetResponse& changes);

    Ref<Lexaro::AssetBundlesGetResponse> _manifest = EmptyManifest();
    std::vector<Answer<>> _callbacks;  // not empty while a request is under way, whose answer calls them
    bool _startupComplete = false;
    Text _customAssetsUrl;  // replaces the server's address, if set
};

}

// The archives that the server offers: each replaces the one of its name that came with the program, or is new. The list
// is kept on this device, and the server is only asked what has changed since.
#pragma once
#include "base/signal.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "framework/mvvm/base_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/api/enums/network_request_priority.h"

namespace Harbix {

// Where one archive comes from.
struct AssetDownloadManifest {
    Text Name;
    std::string FullUrl;
    // among the client's downloads: a folder for the name, in it a file for each version
    std::string Folder, File;
};

class AssetBundleConfigManager : public BaseService, public Tracked {
public:
    static constexpr const char* DownloadsFolder = "bundles";

    // those who ask meanwhile share the request
    void LoadConfigFromServer(Answer<> callback, NetworkRequestPriority priority);
    // the next request asks for everything
    void PurgeDiskCache(std::string_view reason);
    void Reset();  // only in memory

    // none when the server offers none
    std::optional<AssetDownloadManifest> GetDownloadManifest(const Text& name) const;
    std::vector<Text> GetDirectDependencies(const Text& name) const;

    // for developers: archives come from where debug/AssetServiceSettings says
    void SetCustomAssetsSettings();

    // The texts of a language were replaced while the game runs. Any other change waits for a soft restart.
    Signal<Text> StringsChanged;

protected:
    // ready once the list is read from this device, or else once the server has answered
    void Init() override;

private:
    static Ref<Lexaro::AssetBundlesGetResponse> Empty();
    void OnDiskRead(Ref<Lexaro::AssetBundlesGetResponse> stored);
    void PurgeAndLoad(std::string_view reason);
    void Apply(const Lexaro::AssetBundlesGetResponse& answer);
    void Merge(const Lexaro::AssetBundlesGetResponse& changes);

    Ref<Lexaro::AssetBundlesGetResponse> _manifest = Empty();
    std::vector<Answer<>> _callbacks;  // of the request under way
    bool _startupComplete = false;
    Text _customAssetsUrl;  // instead of the server's
    Connections _connections;
};

}

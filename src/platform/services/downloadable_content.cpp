#include "platform/services/downloadable_content.h"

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
    : _file(Engine::Device::DataFolder() / "ExistingDLCItems.dat"), _storage(maxStorageSize) {
    if (auto known = _files->GetObject<Ref<GetContentResponse>>(_file)) {
        _branch = known->Branch;
        Take(*known);
    }
    _routines.Start(Keep());
}

// Until it is known once, with growing patience; then each hour.
Routine DownloadableContentService::Keep() {
    constexpr double Hour = 3600;
    Service<UserService> user;
    co_await Until([user] { return user->IsLoggedIn(); });
    for (double pause = 0.1;;) {
        auto updated = std::make_shared<std::optional<bool>>();
        UpdateContent([updated](bool success) { *updated = success; });
        co_await Until([updated] { return updated->has_value(); });
        co_await RealSeconds(**updated ? Hour : pause);
        pause = std::min(pause * 2, 10.0);
    }
}

// ---- The manifest ----

void DownloadableContentService::UpdateContent(Answer<bool> onComplete) {
    Service<DeviceInfo> device;
    auto request = Api::GetContentManifest(EnumName(device->FormFactor()), EnumName(device->Fidelity())).At(NetworkRequestPriority::Background);
    if (!_version.Empty()) request.AddParameter("version", _version);
    if (!_branch.Empty()) request.AddParameter("dlcBranch", _branch);
    auto take = [self = Weak(this), onComplete = std::move(onComplete)](const Ref<ResponseOf<GetContentResponseV2>>& answer) {
        if (!answer->IsSuccess) Log::Warn("Error refreshing downloadable content manifest", {{"error", answer->Error ? answer->Error->ToString() : ""}});
        if (self && answer->Data) self->OnAnswer(answer->Data->ToV1Response());
        onComplete(answer->IsSuccess);
    };
    _network->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(std::move(request), std::move(take)));
}

static bool IsSame(const ContentItem& known, const ContentItem& offered) {
    return known.TimeStamp == offered.TimeStamp && (known.Id ? known.Id == offered.Id : known.Url == offered.Url);
}

void DownloadableContentService::OnAnswer(const Ref<GetContentResponse>& manifest) {
    if (manifest->Branch.OrIfEmpty("") != _branch.OrIfEmpty("")) return;  // the branch was changed meanwhile
    std::vector<Text> outdated;
    if (manifest->Version != _version) {
        const auto known = _items;
        Take(*manifest);
        for (auto& [name, item] : known) {
            auto offered = _items.Get(name);
            if (!offered || !IsSame(*item, *offered)) outdated.push_back(name);
        }
        _files->SaveObject(_file, manifest);
    }
    _storage.DeleteObsoleteItemsFromDisk(outdated);
    _isReady = true;
    DomainEvents::Raise(DownloadableContentReadyEvent());
}

void DownloadableContentService::Take(const GetContentResponse& manifest) {
    _items.Clear();
    for (auto& item : manifest.Content) _items.Set(item->Item, item);
    _version = manifest.Version;
    _isReady = true;
}

void DownloadableContentService::SetBranch(const Text& branch) {
    _branch = branch;
    _version = nullptr;
    UpdateContent(nullptr);
}

// ---- Files ----

// "board.png" may be there in twice the size only.
static std::optional<fs::path> FindFile(const std::optional<fs::path>& file) {
    if (!file || fs::is_regular_file(*file)) return file;
    auto large = file->parent_path() / (file->stem().string() + "@2x" + file->extension().string());
    return fs::is_regular_file(large) ? std::optional(large) : std::nullopt;
}

void DownloadableContentService::GetContentFilename(const Text& name, const Text& contentPath, Answer<std::optional<fs::path>> callback) {
    auto item = GetContentManifestItem(name);
    const auto packaged = PathBelow(Engine::Device::ContentFolder() / "dlc", Concat(name, '/', contentPath));
    if (!item) return callback(FindFile(packaged));
    _storage.DeployItem(item, [self = Weak(this), name, contentPath, packaged, callback = std::move(callback)](bool deployed) {
        auto file = self && deployed ? FindFile(self->_storage.GetCachedContentDataFilename(name, contentPath)) : FindFile(packaged);
        if (!file) Log::Warn("Failed to find expected content", {{"item", name}, {"path", contentPath}});
        callback(file);
    });
}

}

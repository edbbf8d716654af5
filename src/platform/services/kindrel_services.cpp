#include "platform/services/kindrel_services.h"

#include "framework/mvvm/main.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/client_action_log.h"
#include "platform/network/offline_responses.h"
#include "platform/network/raw_download.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/buffs_service.h"
#include "platform/services/commodity_manifest.h"
#include "platform/services/device_info.h"
#include "platform/services/downloadable_content.h"
#include "platform/services/user_service.h"
#include "wire/serializers.h"

namespace Kindrel {

// The id of this installation. Logging out deletes it, and the next start of the program makes a new one.
static Text GetOrCreateAppDataId() {
    Service<DiskBasedCache> cache;
    auto saved = cache->Get<Ref<AppDataId>>(CacheKey::AppDataId());
    if (!saved || saved->Id.Empty()) {
        saved = Make<AppDataId>();
        saved->Id = Guid::New().ToString();
        cache->Set(CacheKey::AppDataId(), saved);
    }
    return saved->Id;
}

// Registers the services that are switched off by default.
static void RegisterOptionalServices(const KindrelServicesConfiguration& config) {
    using Services = CommonServiceFactory;
    if (config.UseSuperFresh) Services::Register<ICommodityService, CommodityService>();
    if (config.IsBuffsServiceEnabled) {
        Services::Register<BuffsService>(Make<BuffsService>(config.StackTimeBasedBuffsByType));
    }
    if (config.IsDLCEnabled) {
        auto content = Make<DownloadableContentService>(config.MaxDlcStorageSize);
        content->FrozenItems = config.FrozenDLCItems;
        Services::Register<DownloadableContentService>(content);
    }
    if (config.IsOfflineEnabled) {
        Services::Register<OfflineResponses>(Make<OfflineResponses>());
        Services::Register<ClientActionLog>(Make<ClientActionLog>());
    }
}

void KindrelServices::Initialize(const KindrelServicesConfiguration& config) {
    if (_shutdownConnection) throw InvalidOperation("Initialize should only be called once");
    _shutdownConnection = Harbix::Main::ShuttingDown().Connect([this] { ShutDown(); });

    CommonServiceFactory::Register<ISerializer>(Make<Serializers>());
    Service<LocalStorage>()->SetMaxFileBytes(config.FilePersistenceMaximumBytesSize);
    Service<DeviceInfo>()->AppDataId = GetOrCreateAppDataId();

    auto network = Service<NetworkService>().Get();
    network->BaseUrl = config.ServerUrl;
    network->NetworkTimeoutSeconds = config.NetworkTimeoutSeconds;
    network->Treat503AsOffline = config.Treat503AsOffline;
    network->OfflineIsError = config.OfflineIsError;
    network->AllowNetworkRequestBatching = config.AllowNetworkRequestBatching;
    network->SetMaxNumberOfConcurrentApiRequests(config.MaxConcurrentApiRequests);
    // From now on, the clock knows the server's time.
    CommonServiceFactory::Register<Harbix::IServerClock>(network);

    Service<UserService>()->Initialize([this, config] {
        RegisterOptionalServices(config);
        _isInitialized = true;
        DomainEvents::Raise(KindrelServicesInitializedEvent{});
    });
}

void KindrelServices::DrainAllPendingWork(Answer<> onComplete) {
    _routines.Start(FinishPendingWork(std::move(onComplete)));
}

Routine KindrelServices::FinishPendingWork(Answer<> onComplete) {
    // In seconds. If the disk needs longer, the files are written while the client restarts.
    constexpr double maxWaitSeconds = 5;
    auto isWritten = std::make_shared<std::atomic<bool>>();
    RunOnPool([isWritten, storage = CommonServiceFactory::GetService<LocalStorage>()] {
        storage->FlushToDisk();
        *isWritten = true;
    });
    co_await Until([isWritten] { return isWritten->load(); }, maxWaitSeconds);
    Service<NetworkService>()->Reset();
    CancelAllDownloads();
    co_await NextFrame();  // lets callbacks run that are already posted
    onComplete();
}

void KindrelServices::ShutDown() {
    DomainEvents::Raise(ShutDownEvent{});
    Service<NetworkService>()->Reset();
    Service<LocalStorage>()->FlushToDisk();
}

}

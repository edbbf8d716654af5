/*
 * Fills the service container and keeps the list of features from which the later parts of the
 * start are run. RegisterFeatures has to come first, because the lookups and the other loops go
 * through the list that it stores; before that they find nothing and do nothing. Registering a
 * service makes it known to the container, while the start steps set it to work later, stage by
 * stage. The list holds pointers, so each feature must live as long as the list is used.
 */
#include "app/startup/service_registration.h"

#include "app/lobby/deep_link_service.h"
#include "app/lobby/navigation_service.h"
#include "app/lobby/screen_context.h"
#include "app/popups/disk_watch.h"
#include "app/startup/account_service.h"
#include "app/startup/api/feature.h"
#include "app/startup/auth_service.h"
#include "app/startup/clear_cache.h"
#include "app/startup/config_settings_service.h"
#include "app/startup/first_steps.h"
#include "app/startup/instrumentation.h"
#include "app/startup/missing_phone_services.h"
#include "app/startup/register.h"
#include "app/startup/session_service.h"
#include "app/startup/startup_service.h"
#include "app/startup/teardown_service.h"
#include "app/startup/usage_reports.h"
#include "base/strings.h"
#include "framework/assets/adaptive_performance.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/asset_variants.h"
#include "framework/assets/audio_service.h"
#include "framework/assets/device_tiers.h"
#include "framework/assets/localization_service.h"
#include "framework/shell/display_service.h"
#include "framework/shell/loading_screen.h"
#include "framework/shell/native_popups_service.h"
#include "framework/shell/popups_service.h"
#include "platform/foundation/api/parallel_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/network/network_health_service.h"
#include "platform/network/pusher_service.h"
#include "sdk/analytics/analytics.h"
#include "sdk/analytics/cpra_service.h"
#include "wire/serializers.h"

namespace Lexaro {

using Services = CommonServiceFactory;

// Registers one object under several interfaces.
template <class... Names, class T>
static void RegisterAs(const Ref<T>& service) {
    (Services::Register<Names>(service), ...);
}

void RegisterMain() {
    Services::Register<ISerializer, Serializers>();
    // The network service is also the server's clock. Passing the object instead of a class makes
    // both names lead to the same one.
    Services::Register<IServerClock>(Services::GetService<NetworkService>());
    Services::Register<IAssetService, AssetService>();
    Services::Register<ILocalizationService, LocalizationService>();
    // Initialised right here, although the ASSETS stage in StartupFeature initialises it as well.
    Service<ILocalizationService>()->Initialize();
    Services::Register<IAudioService, AudioService>();
    Services::Register<IDisplayService, DisplayService>();
    Services::Register<IPopupsService, PopupsService>();
    Services::Register<INativePopupsService, NativePopupsService>();
    Services::Register<ILoadingScreenService, LoadingScreenService>();
    Services::Register<IDataEventService, DataEventService>();
    Services::Register<IAnalyticsEventApi, Corvane::AnalyticsEventApi>();
    Services::Register<IScreenContextService, ScreenContextService>();
    Services::Register<IStartupService, StartupService>();
    Services::Register<INavigationService, LexaroNavigationService>();
}

// The services of this folder itself.
static void RegisterStartupServices() {
    // In spite of its name, this is a class that can be created, so it is registered as its own
    // implementation.
    Services::Register<INetworkRequestService, INetworkRequestService>();
    // One object answers to both names, so settings loaded through one interface are seen through
    // the other. Registering the class under each name separately wouldn't guarantee that.
    RegisterAs<ConfigSettingsService, IConfigSettingsService, ISettings>(Make<ConfigSettingsService>());
    Services::Register<DiskWatch, DiskWatch>();
    Services::Register<INetworkHealthService, NetworkHealthService>();
    Services::Register<IAuthService, AuthService>();
    Services::Register<IAccountService, AccountService>();
    Services::Register<IMobilePlatformService, NoMobilePlatform>();
    Services::Register<ICPRAService, CPRAService>();
    RegisterAs<PusherService, IPusherService>(Make<PusherService>());
    Services::Register<ITeardownService, TeardownService>();
    // These two are made now because they only listen: nobody asks for them later.
    Services::Register<Instrumentation>(Make<Instrumentation>());
    Services::Register<UsageReports>(Make<UsageReports>());
    Services::Register<FirstSteps, FirstSteps>();
    Services::Register<IDeepLinkService, DeepLinkService>();
    Services::Register<IFacebookService, NoSocialNetwork>();
    Services::Register<IParallelService, ParallelService>();
}

// Steps of the same stage run in the order in which they stand here. The first step ignores its
// answer, which is null anyway, because the start runs ANONYMOUS without `awaited`.
const Feature StartupFeature{
    .parts = RegisterStartup,
    .services = RegisterStartupServices,
    // GetService creates the DiskWatch, which listens to events from then on.
    .start = {{StartStage::ANONYMOUS, [](Answer<>) { Services::GetService<DiskWatch>(); }},
        {StartStage::ANONYMOUS, Initialize<IDeepLinkService>},
        {StartStage::ANONYMOUS, Initialize<ClearCacheService>},
        {StartStage::ANONYMOUS, Initialize<IAssetService>},
        {StartStage::SESSION, Initialize<IAccountService>}, {StartStage::SESSION, Initialize<IAuthService>},
        {StartStage::SESSION, Initialize<SessionService>},
        {StartStage::SESSION, Initialize<INetworkHealthService>},
        {StartStage::CONFIGURED, Initialize<IScreenContextService>},
        {StartStage::CONFIGURED, Initialize<ITeardownService>},
        {StartStage::CONFIGURED, Initialize<SpriteAtlasService>},
        {StartStage::CONFIGURED, Initialize<DeviceTiersService>},
        {StartStage::CONFIGURED, Initialize<AdaptivePerformanceService>},
        {StartStage::ASSETS, Initialize<ILocalizationService>},
        {StartStage::COMPLETE, Initialize<FirstSteps>}},
};

// ---- The features of all folders ----

static std::vector<const Feature*> features;

// Replaces any earlier list. The whole list is stored before the first `parts` runs, so a lookup
// made from there already covers all features.
void RegisterFeatures(std::initializer_list<const Feature*> all) {
    features = all;
    for (auto* feature : features) {
        if (feature->parts) feature->parts();
    }
}

// Searches the features in their order, so the first wins if two have a link for the same route.
// The result points into the feature's own list and must not be deleted. It is null if no feature
// knows the route.
const Link* FindLink(TopLevelRoute route) {
    for (auto* feature : features) {
        auto found = std::ranges::find(feature->links, route, &Link::route);
        if (found != feature->links.end()) return found;
    }
    return nullptr;
}

// Works like FindLink, but compares names. The caller must be ready for null, since a name may
// match no fact.
const Fact* FindFact(const Text& name) {
    for (auto* feature : features) {
        auto found = std::ranges::find_if(feature->facts, [&](auto& fact) { return name == fact.name; });
        if (found != feature->facts.end()) return found;
    }
    return nullptr;
}

// Called in the state REGISTER_SERVICES_ENTER, before any stage is initialised. A feature without
// services of its own leaves the pointer null and is skipped.
void RegisterAllServices() {
    for (auto* feature : features) {
        if (feature->services) feature->services();
    }
}

// Called once the player's games are ready, just before the GAMES stage.
void NameAllPopups() {
    for (auto* feature : features) {
        if (feature->popups) feature->popups();
    }
}

// Goes through all features for each stage, so a feature may have steps in several stages, and its
// place in the list decides when its steps run within one. With `awaited`, every matching step
// gets an answer of its own. For ASSETS, StartupFeature adds one, for the localization. Without
// it, the steps get null and nobody learns when they are ready.
static void RunStartSteps(StartStage stage, ParallelActionTask* awaited) {
    for (auto* feature : features) {
        for (auto& step : feature->start) {
            if (step.stage == stage) step.initialize(awaited ? awaited->Add() : nullptr);
        }
    }
}

void InitializeServices(StartStage stage) {
    RunStartSteps(stage, nullptr);
}
// The caller calls Then on `awaited` after this, when the answers of all steps have been added.
void InitializeServices(StartStage stage, ParallelActionTask& awaited) {
    RunStartSteps(stage, &awaited);
}

}

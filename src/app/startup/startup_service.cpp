/*
 * Leads the client from its launch to the lobby, one state after another, as the table `steps`
 * lays down. ChangeState announces a state and runs its step; the step calls `done`, which leads
 * to the next state or to ERROR, where the start rests until Retry. Each `done` is bound to the
 * count of state changes, so an answer that comes too late moves nothing. Services are initialised
 * in stages between these states, since later ones need the server, the settings, the player or
 * the assets. A teardown sets the state back to UNKNOWN.
 */
#include "app/startup/startup_service.h"

#include "app/startup/api/game_loader_service.h"
#include "app/startup/api/records/settings.h"
#include "app/startup/api/version_extension.h"
#include "app/startup/app_config.h"
#include "app/startup/deprecation_manager.h"
#include "app/startup/environment_config.h"
#include "app/startup/environment_selector.h"
#include "app/startup/kindrel_services_config.h"
#include "app/startup/service_registration.h"
#include "base/awaited.h"
#include "education/api/onboarding_service.h"
#include "education/api/terms_of_service.h"
#include "engine/device.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localization_service.h"
#include "framework/assets/asset_manifest.h"
#include "framework/assets/asset_variants.h"
#include "framework/mvvm/measured_step.h"
#include "framework/shell/api/teardown_events.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/dictionary_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/error_reporter.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/api/records/client_storage.h"
#include "platform/services/api/user_events.h"
#include "platform/services/device_info.h"
#include "platform/services/disk_based_cache.h"
#include "platform/services/kindrel_services.h"
#include "rules/modes/set_up_rules.h"
#include "sdk/ads/api/ad_tracking_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"

namespace Lexaro {

using enum StartupState;

static void ReportStartup(const Text& name, const Text& value) {
    Service<Corvane::IErrorReporterApi>()->SetCustomData("app", name, value);
}

// Reports to telemetry how long each state and the whole start take.
static void TrackDurations(StartupState previous, StartupState next) {
    // UNKNOWN, COMPLETE and ERROR are the states in which the start rests, so no time is measured
    // there.
    auto isOnTheWay = [](StartupState state) {
        return state != UNKNOWN && state != COMPLETE && state != ERROR;
    };
    if (isOnTheWay(previous)) EndTelemetryProcessEvent::Raise(EnumName(previous));
    if (isOnTheWay(previous) && !isOnTheWay(next)) EndTelemetryProcessEvent::Raise("Startup");
    // The measurement of a state lies within that of the whole start. From UNKNOWN to
    // REGISTER_SERVICES_ENTER, "Startup" begins before the state; from NAVIGATION to COMPLETE, the
    // state ends before "Startup". A retry after ERROR begins a new "Startup".
    if (!isOnTheWay(previous) && isOnTheWay(next)) StartTelemetryProcessEvent::Raise("Startup", "service");
    if (isOnTheWay(next)) StartTelemetryProcessEvent::Raise(EnumName(next), "state");
}

// The state, what happens in it, what the player is told if that fails, and where Retry begins then.
const StartupService::Step StartupService::steps[] = {
    {REGISTER_SERVICES_ENTER, &StartupService::RegisterServices, "STARTUP_BROKEN"_text},
    {REGISTER_SERVICES_EXIT},
    {REGISTER_EVENTS_ENTER, &StartupService::RegisterEvents},
    {REGISTER_EVENTS_EXIT},
    {INIT_KD_ENTER, &StartupService::StartPlatform, "STARTUP_NO_SERVER"_text},
    {INIT_KD_EXIT},
    {INIT_ANONYMOUS_SERVICES_ENTER, &StartupService::InitAnonymousServices},
    {INIT_ANONYMOUS_SERVICES_EXIT},
    {INIT_SESSION_ENTER, &StartupService::BeginSignIn},
    {INIT_SESSION_EXIT},
    {LOAD_CONFIGS_ENTER, &StartupService::LoadSettings, "STARTUP_NO_SETTINGS"_text},
    {LOAD_CONFIGS_EXIT},
    {AUTH_ENTER, &StartupService::AwaitSignIn, "STARTUP_NO_SIGN_IN"_text},
    {AUTH_EXIT, &StartupService::LoadAssets, "STARTUP_BROKEN"_text, LOAD_CONFIGS_ENTER},
    {INIT_PROFILE, &StartupService::LoadProfile, "STARTUP_NO_PROFILE"_text},
    {NAVIGATION, &StartupService::Navigate, "STARTUP_NO_LOBBY"_text},
    {COMPLETE, &StartupService::Complete},
};

// The handlers must be in place before the last line, because ChangeState runs the first step at
// once and several states can pass before it returns.
void StartupService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<TeardownStartEvent>([this](auto&) {
        _usedAssetRetry = false;
        Service<GameLoaderService>()->Reset();
        ChangeState(UNKNOWN);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>([this](auto& e) {
        if (e.OnMaintenance) return;
        // Retry acts only in ERROR. If a step is still running, this flag stays set, and Fail
        // retries at once should that step fail.
        _hasMaintenanceEnded = true;
        Retry();
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<SessionRefusedEvent>([this](auto&) { SignInAnew(); });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<AppOpenEvent>([this](auto&) { _maySignInAnew = true; });
    ChangeState(REGISTER_SERVICES_ENTER);
}

// Called when the server doesn't know the session. The account no longer exists there, so everything that
// this device has saved about it must go. Only the preferences and the id of this installation stay.
void StartupService::SignInAnew() {
    // One permission is good for one new sign-in, so a server that keeps refusing sessions can't
    // cause one teardown after another. AppOpenEvent and Retry grant it again.
    if (!std::exchange(_maySignInAnew, false)) return;
    Service<IAccountService>()->LogUserOut();
    // Logging out has deleted the id of this installation. If the account comes back from a backup, the
    // server recognises the player by this id.
    auto installation = Make<AppDataId>();
    installation->Id = Service<DeviceInfo>()->AppDataId;
    Service<DiskBasedCache>()->Set(CacheKey::AppDataId(), installation);
    Service<ITeardownService>()->Teardown("The server does not know this session", /*clearDiskCache=*/true);
}

// ---- From state to state ----

void StartupService::ChangeState(StartupState next) {
    // Entering the current state again does nothing. A step can be repeated only because ERROR
    // lies in between.
    if (next == _state) return;
    LogInfo()
        .WithDimension("prev_state", _state)
        .WithDimension("next_state", next)
        .Message("Startup state changed");
    const StartupState previous = std::exchange(_state, next);
    TrackDurations(previous, next);
    ReportStartup("StartupState", EnumName(next));
    ReportStartup("isStartup", next == COMPLETE || next == ERROR ? "false" : "true");
    ReportStartup("isFirstStartup", _isFirstStartup ? "true" : "false");
    // Cleared after the report, so the end of the first start still counts as part of it. A retry
    // after an error no longer does.
    if (next == COMPLETE || next == ERROR) _isFirstStartup = false;
    // Ends what the previous state was still waiting for, before the new step starts routines of
    // its own.
    _routines.StopAll();
    int change = ++_stateChangeCount;
    StartupStateChangeEvent::Raise(next);
    // UNKNOWN and ERROR have no entry in the table, so nothing runs there. If a handler of the
    // event has changed the state, say from change 5 to 6, the inner call has already run the
    // newer step and this one must not follow.
    auto* step = std::ranges::find(steps, next, &Step::state);
    // A handler of the event may have changed the state again.
    if (change == _stateChangeCount && step != std::end(steps)) Run(*step);
}

void StartupService::Run(const Step& step) {
    // States without work, such as REGISTER_SERVICES_EXIT, are still announced and reported before
    // the next one follows.
    if (!step.run) return ChangeState(step.Next());
    // Only the first call counts, since it changes the state and with it the count. Calls after a
    // teardown or after the end of this service are ignored for the same reason. COMPLETE is the
    // last entry, so nothing may follow its answer.
    Done done = [self = Weak(this), &step, change = _stateChangeCount](bool success) {
        if (!self || change != self->_stateChangeCount || step.state == COMPLETE) return;
        if (success) {
            self->ChangeState(step.Next());
        } else {
            self->Fail(step);
        }
    };
    try {
        // If `run` throws, `done` is destroyed without a call. That counts as a failure.
        (this->*step.run)(std::move(done));
    } catch (...) {
        MainThread::Report(Concat("Start-up state ", EnumName(step.state)));
    }
}

static bool IsDiskFull() {
    return Engine::Device::CheckDisk() == Engine::DiskState::Full;
}

void StartupService::Fail(const Step& step) {
    Log().WithDimension("state", step.state).Error("Start-up failed");
    _problem = step.problem;
    // The text of LexaroErrors::General::DiskFull.
    if (step.state == INIT_KD_ENTER && IsDiskFull()) _problem = "ERROR_TEXT:-18006"_text;
    // Assigned last, so what the server connection reports takes precedence over a full disk, and
    // both over the text in the table.
    if (step.state == INIT_KD_ENTER && !_server->Problem().Empty()) _problem = _server->Problem();
    // Most steps are simply repeated. AUTH_EXIT goes back to LOAD_CONFIGS_ENTER instead.
    _retryFrom = step.retryFrom.value_or(step.state);
    // The problem and the place to retry from must be set by now, because handlers of the state
    // event run inside this call.
    ChangeState(ERROR);
    if (_hasMaintenanceEnded) Retry();
}

void StartupService::Retry() {
    if (_state != ERROR) return;
    _hasMaintenanceEnded = false;
    _maySignInAnew = true;
    // If signing in has failed, waiting for it again would find the same error at once. A failure
    // in AUTH_ENTER therefore goes back to INIT_SESSION_ENTER, which starts the sign-in anew. The
    // comparison relies on the order of the states in the enum.
    bool signsInAnew = _retryFrom > INIT_SESSION_ENTER && _auth->Status() == AuthStatus::ERROR;
    ChangeState(signsInAnew ? INIT_SESSION_ENTER : _retryFrom);
}

// ---- What the states do ----

void StartupService::RegisterServices(Done done) {
    Log::Info("Current Full Version", {{"version", VersionExtension::DisplayVersionFull()}});
    // Must come before the lines below and all later states, which ask for services of the
    // features.
    RegisterAllServices();
    AdminEnvironmentSelector::Apply();
    _environmentCommands = AdminEnvironmentSelector::AddCommands();
    _settings->AddStartupTask("LoadAssetBundleManifest", [](Done onLoaded) {
        // Initialize tells only that it has ended, so this task counts as a success whatever came
        // of it.
        Service<AssetBundleConfigManager>()->Initialize([loaded = std::move(onLoaded)] { loaded(true); });
    });
    _settings->AddStartupTask("LoadDeprecationManager",
        [](Done onChecked) { Service<DeprecationManager>()->Refresh(std::move(onChecked)); });
    done(true);
}

void StartupService::RegisterEvents(Done done) {
    RegisterServerEvents();
    done(true);
}

void StartupService::StartPlatform(Done done) {
    _routines.Start(ConnectToServer(std::move(done)));
}

Routine StartupService::ConnectToServer(Done done) {
    // A custom address takes precedence, and then `_server` isn't started at all.
    Text url = AdminEnvironmentSelector::GetCustomUrl();
    if (url.Empty()) {
        Awaited<Text> address;
        _server->Start(address.Callback());
        url = co_await address;
    }
    if (url.Empty()) co_return done(false);
    // The address has to be known here and to the service host before the platform is initialised
    // below.
    EnvironmentConfig::ApiUrl = url;
    Corvane::SdkService<Corvane::ServiceHost>()->SetAddress(url);
    _loginAttempts.Increase(url, [self = Weak(this), done = std::move(done)]() mutable {
        if (!self) return;
        self->_platformSettings = SubscribeToKindrelServicesSettings();
        // Subscribed before Initialize is called, so the event isn't missed even if it is raised
        // within that call. Further events do no harm, because `done` counts only once.
        self->_platformStarted = DomainEvents::RegisterDomainEventHandler<KindrelServicesInitializedEvent>(
            [done = Measured("Kindrel.InitPlatform", std::move(done))](auto&) { done(true); });
        Service<KindrelServices>()->Initialize(LexaroKindrelServicesConfig());
    });
}

void StartupService::InitAnonymousServices(Done done) {
    done = Measured("Kindrel.InitServices", std::move(done));
    // Runs without `awaited`: the state ends when these services have been started, not when they
    // are ready.
    InitializeServices(StartStage::ANONYMOUS);
    done(true);
}

// Signing in goes on while the settings are loaded. AwaitSignIn waits for its end.
void StartupService::BeginSignIn(Done done) {
    InitializeServices(StartStage::SESSION);
    done(true);
}

void StartupService::LoadSettings(Done done) {
    _routines.Start(WaitForBrand(std::move(done)));
}

Routine StartupService::WaitForBrand(Done done) {
    {
        const MeasuredStep step("LoadConfigState.WaitingBrand");
        while (_brand->GetBrand(/*forceIfUndefined=*/true) == GameBrand::UNDEFINED) co_await NextFrame();
    }
    Service<AssetVariantService>()->ChooseVariants(_brand->GetBrandName(), AppConfig::DisplayResolution);
    _settings->LoadFromServer([done = std::move(done)](bool success) {
        // These services are initialised only with settings that have arrived, and before `done`
        // moves the start on to AUTH_ENTER.
        if (success) InitializeServices(StartStage::CONFIGURED);
        done(success);
    });
}

void StartupService::AwaitSignIn(Done done) {
    _routines.Start(WaitForSignIn(std::move(done)));
}

Routine StartupService::WaitForSignIn(Done done) {
    {
        const MeasuredStep step("AuthEnterState.ResolvingAuth");
        // Goes on at once if the sign-in ended while the settings were loading.
        co_await Until([this] { return _auth->Status() != AuthStatus::RESOLVING; });
    }
    if (_auth->Status() == AuthStatus::ERROR) {
        done(false);
    } else {
        LoadPlayersData(std::move(done));
    }
}

void StartupService::LoadPlayersData(Done done) {
    // Runs when the games are ready. The services of the USER stage have been started by then, and
    // those of the GAMES stage follow from here.
    Answer<> onGamesReady = [self = Weak(this), done = std::move(done)]() mutable {
        if (!self) return;
        done = Measured("AuthEnterState.InitializeGameDependantServices", std::move(done));
        self->_games->Refresh();
        ParallelActionTask awaited;
        NameAllPopups();
        InitializeServices(StartStage::GAMES, awaited);
        // The settings that depend on the player's segments are refreshed alongside the GAMES
        // services, and the state waits for both.
        self->_settings->RefreshConfigsWithSegmentations(awaited.Add());
        Service<NetworkService>()->Flush();
        awaited.Then([self, done = std::move(done)] {
            // The awaited answers tell only that the work has ended. Whether it succeeded is read
            // from the two services without which the start can't go on.
            done(self && self->_settings->State() == ServiceState::SUCCESS &&
                Service<ITriggerService>()->State() == ServiceState::SUCCESS);
        });
    };
    onGamesReady = Measured("AuthEnterState.InitializeUserDependantServices", std::move(onGamesReady));
    // Comes before the games are initialised, since their answer may start the GAMES stage, which
    // has to follow this one.
    InitializeServices(StartStage::USER);
    _games->Initialize(std::move(onGamesReady));
}

// If an archive can't be loaded, the list of archives may be out of date. So the step fails the first time,
// and the next try gets a new list. After that, the start goes on with the archives that there are.
void StartupService::LoadAssets(Done done) {
    done = Measured("AssetInitializer.Init", std::move(done));
    SetUpRules(Engine::Device::ContentFolder() / "rules");
    const Text names = Settings::InitialBundlesToLoad();
    // An empty setting stands for no archives, not for one without a name.
    const auto archives = names.Empty() ? std::vector<Text>() : Split(names, ",");
    // `done` is moved into a shared object because the callback and the function passed to Then
    // both need it.
    _loadingArchives = Service<IAssetService>()->LoadAssetBundleList(
        archives, [this, done = Make<Done>(std::move(done))](bool areAllLoaded) {
            if (!areAllLoaded && !_usedAssetRetry) {
                _usedAssetRetry = true;
                Log().Error("Failed to load initial asset bundles, retrying after purging cache");
                // Must happen before `done` is called: that leads to ERROR, and if maintenance has
                // ended meanwhile, Fail retries within the same call. The flag is set first for
                // the same reason.
                Service<AssetBundleConfigManager>()->PurgeDiskCache("Failed to load initial asset bundles");
                return (*done)(false);
            }
            ParallelActionTask awaited;
            InitializeServices(StartStage::ASSETS, awaited);
            awaited.Then([done] {
                // Reported only now because the ASSETS stage initialises the localization, which
                // supplies the locale.
                Service<IAnalyticsEventApi>()->TrackDeviceProperty(
                    "player.ui_locale", EnumName(Service<ILocalizationService>()->Locale()));
                InitialAssetsLoadedEvent::Raise();
                (*done)(true);
            });
        });
}

// If the player has no language to play in, the language of the menus is chosen.
static void RepairLanguages(ILexaroProfileService& profile) {
    auto isKnown = [](GameLocale locale) { return locale != GameLocale::Unknown; };
    // Both parts must hold for the profile to stay as it is. A player with French as primary
    // language but an empty list gets the menus' language for both.
    if (isKnown(profile.PrimaryLanguage()) && std::ranges::any_of(profile.GameLanguages(), isKnown)) return;
    GameLocale locale = Service<ILocalizationService>()->Locale();
    profile.SetLanguages(locale, {locale});
}

void StartupService::LoadProfile(Done done) {
    _profile->LoadSelf([done = std::move(done)](const HarbixResponse<>& response) mutable {
        if (!response.IsSuccess()) return done(false);
        // Done before the PROFILE stage, so that its services find a language to play in.
        RepairLanguages(*CommonServiceFactory::GetService<ILexaroProfileService>());
        ParallelActionTask awaited;
        InitializeServices(StartStage::PROFILE, awaited);
        awaited.Then([done = std::move(done)] { done(true); });
    });
}

void StartupService::Complete(Done done) {
    AuthenticationCompleteEvent::Raise();
    InitializeServices(StartStage::COMPLETE);
    _brand->Instrument();
    // Closes the count of attempts that ConnectToServer increased for this address.
    _loginAttempts.LoginComplete(Service<IAccountService>()->UserId());
    // Run ignores this answer, as no state follows.
    done(true);
}

void StartupService::Navigate(Done done) {
    {
        const MeasuredStep step("StartupService.LateInitializeNonCriticalServices");
        InitializeServices(StartStage::LATE);
    }
    Answer<bool> onNavigationReady = [self = Weak(this), done = std::move(done)](bool hasLobby) mutable {
        // If this service is gone, the call has no effect, because `done` checks that as well.
        if (!self || !hasLobby) return done(false);
        // Even if the board couldn't be loaded, the player may go on: the next match loads it again.
        self->_navigation->SubscribeToLexaroSceneLoaded([self, done = std::move(done)](bool) mutable {
            // The scene may finish loading after a teardown or an error. Then the questions must
            // not be asked.
            if (!self || self->_state != NAVIGATION) return;
            for (auto locale : self->_profile->GameLanguages()) {
                Service<IDictionaryService>()->PreloadDictionary(locale);
            }
            self->_routines.Start(self->AskEntryQuestions(std::move(done)));
        });
    };
    _navigation->Init(Measured("SceneInitializer.Init", std::move(onNavigationReady)));
}

static bool IsAccountLinkPending() {
    // Only looks at the next link and leaves it in the queue, so it can still be followed later.
    // There may be none.
    auto link = Service<IDeepLinkService>()->PeekQueue();
    return link && link->TopLevelRoute == TopLevelRoute::ACCOUNT;
}

// Asks the questions that come before the lobby. The server's settings decide which ones are asked.
Routine StartupService::AskEntryQuestions(Done done) {
    Awaited<bool> accepted;
    Service<ITermsOfServiceService>()->StartTermsOfService(accepted.Callback());
    // Without consent the start fails in NAVIGATION, and Retry asks again.
    if (!co_await accepted) co_return done(false);

    Awaited<void> prompted;
    Service<IAdTrackingService>()->TryPromptForIDFA(prompted.Callback());
    // Waits for the prompt to end, but doesn't use the player's choice: the start goes on either
    // way.
    co_await prompted;

    Service<ILexaroOnboardingService> onboarding;
    Service<IStreamlineGameModeService> streamline;
    // Asked once and kept, because the gate and HandleStartupNavigation must go by the same
    // answer.
    const bool isChangingGameModes = streamline->SkipNextAuthGate();
    // One reason is enough to leave out the gate. If a link to the ACCOUNT route is waiting, for
    // example, it isn't shown even when the onboarding asks for it.
    const bool needsAuthGate = onboarding->ShowAuthGate() && !_auth->HasConnectedToFB() &&
        !IsAccountLinkPending() && !isChangingGameModes;
    if (needsAuthGate) {
        Service<GameLoaderService> loader;
        loader->DoAuthGate();
        // The loader clears ShowAuthGate when the gate is done with. Until then the start stays in
        // NAVIGATION, however long the player takes.
        co_await Until([loader] { return !loader->ShowAuthGate; });
    } else {
        // Called whenever the gate is left out, not only when the game modes are changing.
        streamline->OnAuthGateSkipped();
    }
    // The onboarding now holds `done`, and the start reaches COMPLETE when it reports success.
    onboarding->HandleStartupNavigation(std::move(done), isChangingGameModes);
}

}

/*
 * Registers the developers' commands with GameConsole, from navigation and reports on the client's
 * state to simulated conditions and deliberate faults. DeveloperCommands collects every
 * registration in one Connections object, and the commands last as long as the caller keeps it.
 * The commands look up their services when they run, not when they are added. Most of them answer
 * through the log, which the console shows, while settings that must outlast the session go to
 * PlayerPrefsProxy.
 */
#include "devtools/console/developer_commands.h"

#include <malloc.h>

#include <csignal>

#include "app/games/api/start_match.h"
#include "app/popups/api/toasts.h"
#include "base/strings.h"
#include "education/api/onboarding_service.h"
#include "engine/app.h"
#include "engine/asset.h"
#include "engine/device.h"
#include "engine/display.h"
#include "engine/node.h"
#include "engine/scene.h"
#include "framework/assets/adaptive_performance.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/asset_variants.h"
#include "framework/assets/device_tiers.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/brand_controller.h"
#include "match/board/manager/autoplay.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/deep_link_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/network_health_service.h"
#include "platform/network/pusher_service.h"
#include "platform/services/api/account_service.h"
#include "platform/services/disk_based_cache.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/store_front_contexts.h"
#include "sdk/analytics/device_report.h"
#include "sdk/care/api/customer_care.h"
#include "sdk/care/api/local_notifications.h"
#include "sdk/care/log_service.h"
#include "sdk/core/core_api.h"
#include "sdk/core/native_info.h"
#include "sdk/core/service_factory.h"
#include "social/api/contacts.h"
#include "devtools/api/game_command_service.h"
#include "devtools/console/toggle_command.h"
#include "devtools/harness/harness.h"
#include "devtools/teardown_police.h"
#include "devtools/telemetry/remote_log.h"
#include "devtools/telemetry/request_audit.h"
#include "devtools/telemetry/telemetry.h"

namespace Lexaro {

namespace {

using enum NavigationViews;
// The position in this array is the number that the nav command takes, and nav-list prints the
// same numbers. A view inserted in the middle shifts the numbers of all views after it.
constexpr NavigationViews TraversableViews[] = {
    LOBBY_HOME,
    LOBBY_STORE,
    LOBBY_TILES,
    LOBBY_SOCIAL,
    LOBBY_ARENA,
    LOBBY_MATCH_HISTORY,
    LOBBY_CHALLENGES,
    GAME_ARENA_LEXARO,
    GAME_ARENA_RARADID,
    GAME_ARENA_DAROREDI,
    POPUP_BOARD_DETAILS,
    POPUP_VANITY,
    POPUP_LANGUAGE_SELECTION,
    POPUP_DICTIONARY_LANGUAGE_SELECTION,
    POPUP_PROFILE_OPTIONS,
    POPUP_BLOCKED_LIST,
    POPUP_QUIT_APPLICATION,
    POPUP_MATCH_START,
    POPUP_DUELS_MATCH_START,
    POPUP_RATE_US,
    POPUP_PUSH_OPTIN,
    POPUP_GAME_LANGUAGE_SELECTION,
    POPUP_PRIVACY_OPTIONS,
    POPUP_ARENA,
    POPUP_DAILY_CHEST,
    POPUP_INBOX,
    HELP,
    FACEBOOK_CONNECT,
    RATE_US,
    APP_STORE_PAGE,
    PUSH_OPTIN,
    AUTH,
    POPUP_VANITY_TILES_INVENTORY,
    POPUP_VANITY_FRAMES_INVENTORY,
    LOBBY_LEAGUES,
    POPUP_LOBBY_GAUNTLET,
    POPUP_MULTIPLAYER,
    LOBBY_GAME_ROOMS,
};

// Builds one entry of many lines, such as "0 - LOBBY_HOME", so that the list stays together in the
// log.
void ListViews() {
    std::string list = "=====Traversable Routes=====\n";
    for (size_t i = 0; i < std::size(TraversableViews); ++i) {
        list += Concat(i, " - ", EnumName(TraversableViews[i]), "\n");
    }
    Log::Info(list + "============================");
}

void LogAccount() {
    auto me = Service<ILexaroProfileService>()->Self();
    // Without a profile there is nothing to read, and the fields below would be read through a
    // null Ref.
    if (!me) return Log::Info("Nobody is signed in");
    Log::Info("AccountDetails",
        {{"Id", me->UserId}, {"Name", me->DisplayName()}, {"XP", me->Xp}, {"XP%", me->XpPercent()},
            {"Level", me->Level}, {"Trophies", me->Trophies}, {"Gems", me->Gems},
            {"Language", Service<ILexaroProfileService>()->PrimaryLanguage()}});
}

void ListGames() {
    const auto& games = Service<IGameDataService>()->Games();
    Log::Info(Concat("Games Count: ", games.size()));
    for (auto& game : games) {
        // The game's id is the message itself, so it can be copied from the log for
        // toast-game-test.
        Log::Info(game->GameId,
            {{"mode", game->GameMode}, {"status", game->Status}, {"on_turn", game->CurrentPlayerId},
                {"version", game->Version}});
    }
}

void ShowToast(const Text& gameId) {
    auto toast = Make<LexaroToastModel>();
    toast->Title = {"", "Test Title"};
    toast->Message = {"", "This is a test toast"};
    // The id is captured by value, because the toast may be tapped long after the command has
    // returned.
    toast->ToastSelected = [gameId] {
        Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GAME, gameId);
    };
    Service<IToastService>()->ShowToast(toast);
}

void ToggleBrand() {
    Service<BrandController>()->ForceToggleBrand();
    // The brand is switched first, then the teardown follows. The disk cache is kept.
    Service<ITeardownService>()->Teardown("From command \"Service-toggle-brand\"", /*clearDiskCache=*/false);
}

// Without a tier, the device's memory and the server's settings decide again.
void OverrideAtlasTier(std::optional<int> tier) {
    constexpr const char* Key = "sprite-atlas-overriden-tier";  // SpriteAtlasService reads it
    // Only numbers that belong to a SpriteAtlasTier may be stored. An empty tier skips the check,
    // since it removes the override.
    if (tier && !std::ranges::count(EnumValues<SpriteAtlasTier>(), SpriteAtlasTier(*tier))) {
        return Log::Error("SpriteAtlas invalid tier", {{"tier", *tier}});
    }
    if (tier) {
        PlayerPrefsProxy::PutInt(Key, *tier);
    } else {
        PlayerPrefsProxy::DeleteKey(Key);
    }
    // The preference is written out before the teardown, so that the new tier is already stored
    // when things are set up again.
    PlayerPrefsProxy::Save();
    Service<ITeardownService>()->Teardown(
        "From command \"spriteatlas-tier-reset\"", /*clearDiskCache=*/false);
}

// Lists the nodes that have `name` in their path, each with its parts. An empty name lists all nodes.
void LogNodes(const Text& name) {
    std::string tree;
    for (auto& scene : Scene::All()) {
        for (auto& root : scene->Roots()) {
            root->Walk([&](Node& node) {
                // Both ways out return the same value, so a node that doesn't match doesn't keep
                // its children from being looked at. As paths include the parents, a match on a
                // parent also lists everything below it.
                if (node.Path().find(name.View()) == std::string::npos) return true;
                tree += node.Path() + (node.ActiveInHierarchy() ? "" : " (off)");
                for (auto& part : node.Components()) tree += " " + TypeName(*part);
                tree += "\n";
                return true;
            });
        }
    }
    // ConsoleLog removes the prefix and then shows even very long lines in full, such as those of
    // nodes with many parts.
    Log::Info(Concat(GameConsole::UncutPrefix, tree));
}

void DeletePlayerData() {
    std::error_code none;
    // With the error_code overload, a failed deletion doesn't throw, so the preferences are
    // cleared in any case. Services that are running may still hold their data, hence the request
    // to restart.
    std::filesystem::remove_all(Device::DataFolder(), none);
    PlayerPrefsProxy::DeleteAll();
    Log::Info("User nuked, please restart");
}

void LogMemory() {
    // arena counts the heap's memory without mapped blocks, and hblkhd counts those blocks. Mapped
    // blocks are in use as long as they exist, so they are added to both sums.
    auto used = mallinfo2();
    // The shift divides by 1048576 and rounds down: 3500000 bytes are shown as 3.
    auto megabytes = [](size_t bytes) { return int(bytes >> 20); };
    Log::Warn("Memory usage, in MB",
        {{"taken", megabytes(used.arena + used.hblkhd)}, {"in_use", megabytes(used.uordblks + used.hblkhd)},
            {"device", Corvane::MemoryMegabytes()}});
}

// Also called after arena-debug-toggle, so that its answer shows the stored value and not the
// intended one.
void LogArenaDebug() {
    Log::Info("Arena Debug Status", {{"status", PlayerPrefsProxy::GetBool("ArenaDebug")}});
}

// The commands that change these settings call it last, so their answer is the state after the
// change.
void LogLogState() {
    Log::Info("Logging State",
        {{"info_level", PlayerPrefsProxy::GetBool("LoggingSystemInfoLevel")},
            {"remote", RemoteLog::SendsInfo()}, {"engine_stack", LogService::LogsCallStack()}});
}

void StartMatch(const Text& mode) {
    // Case doesn't matter in the mode. An unknown mode ends the command before anything is shown.
    const auto parsedMode = ParseEnum<GameMode>(mode, /*ignoreCase=*/true);
    if (!parsedMode) return Log::Error("There is no such mode", {{"mode", mode}});
    auto match =
        Make<StartMatchData>(StartMatchData{.StartContext = StartContext::Random, .GameMode = *parsedMode});
    // No opponent is known yet, so the screen gets the id that stands for the search, and the
    // match data asks for a random one.
    Service<INavigationService>()->Navigate(
        Make<LexaroMatchStartNavigationModel>(Concat(Constants::UserConstants::SEARCHING_USER_ID), match));
}

void ListSettings() {
    // The list consists of info entries, which the log may leave out otherwise. The level stays on
    // after the command.
    LogService::Instance()->SetInfoEnabled(true);
    Log::Info(">>> Config settings list");
    for (auto* setting : SettingBase::All()) {
        // A null text means that the setting has no value, and such settings are skipped. An empty
        // text is a value and is listed.
        if (const Text value = setting->FindText(); !value.Null()) {
            Log::Info(Concat(">>> ", setting->Key, " = ", value));
        }
    }
}

void EndDuelVideosPause() {
    Service<ILexaroPurchaseService>()->GetSingleProduct(
        StoreFrontContexts::CooldownBypassDuels, "bypass", [](const Ref<PurchaseItemModel>& offer) {
            // The answer may come without an offer. A reset time is only moved, never introduced:
            // an offer that isn't waiting stays as it is, and one that waits for an hour becomes
            // free in 10 seconds. This changes the model in the client and sends nothing to the
            // server.
            if (offer && offer->ItemLimit->NextReset) offer->ItemLimit->NextReset = Now().AddSeconds(10);
        });
}

// Shared by the command that sets the number and the one that toggles it, so both store it in the
// same place and give the same answer.
void SetDuelsInARow(int count) {
    PlayerPrefsProxy::PutInt("duelsautoplay", count);
    Log::Info("DuelsCommands::SetDuelsAutoqueue()", {{"autoplay", count}});
}

// For automatic play: which popups are confirmed by themselves, and how many duels follow each other (-1: no
// limit).
void AddAutomationCommands(Connections& commands) {
    commands += GameConsole::AddCallback("duels-autoque", &SetDuelsInARow, "Set the Duels Autoqueue count");
    // Every number except 0 counts as on: 3 or -1 becomes 0, and 0 becomes -1. A limit set before
    // is therefore not restored by toggling twice.
    commands += GameConsole::AddCallback(
        "toggle-duels-autoque", [] { SetDuelsInARow(PlayerPrefsProxy::GetInt("duelsautoplay") ? 0 : -1); },
        "Toggle Duels Autoqueue");
    // The first word makes both the command and its preference: "levelup" gives
    // toggle-levelup-autoconfirm and the key "levelupautoconfirm". The second word is only shown
    // in texts, so it can be changed without losing stored choices.
    for (auto [name, place] :
        {std::pair("levelup", "LevelUp"), {"feature", "Feature"}, {"prizebox", "Prizebox"}}) {
        commands += GameConsole::AddCallback(
            Concat("toggle-", name, "-autoconfirm"),
            [key = Concat(name, "autoconfirm"), place] {
                // The new state is kept in a variable, so that the stored value and the logged
                // answer can't differ.
                const bool on = !PlayerPrefsProxy::GetBool(key);
                PlayerPrefsProxy::PutBool(key, on);
                Log::Info(place, {{"autoconfirm", on ? "ON" : "OFF"}});
            },
            Concat(place, " auto confirm"));
    }
}

}

// The result must be kept, since the commands go when it is destroyed. closeConsole is called by
// commands whose effect the console would cover, so it has to stay valid as long as they do.
Connections DeveloperCommands(std::function<void()> closeConsole) {
    Connections commands;
    // A shorthand for commands with no further options. Those that need CaseSensitive::YES call
    // AddCallback themselves.
    auto add = [&](const char* name, auto command, const char* description) {
        commands += GameConsole::AddCallback(name, std::move(command), description);
    };

    // Navigation
    add(
        "nav",
        [](int place) {
            // A number outside the array is ignored without a message. Both ends are checked
            // because the argument is signed: -1 would otherwise read before the first view. For
            // example, 1 leads to LOBBY_STORE.
            if (place >= 0 && place < int(std::size(TraversableViews))) {
                Service<INavigationService>()->Navigate(TraversableViews[place]);
            }
        },
        "Navigate (id)");
    add("nav-list", &ListViews, "Navigate List");
    // Case can matter in a link, so the argument has to arrive as it was typed. The same holds for
    // the ids that other commands take.
    commands += GameConsole::AddCallback(
        "deeplink", [](Text link) { Corvane::SdkService<Corvane::CoreApi>()->OpenLink(link); },
        "Opens a link as if it came from outside", GameConsole::CaseSensitive::YES);
    // Captures its own copy of closeConsole, because the original is moved away further below.
    commands += GameConsole::AddCallback(
        "gameroom-show",
        [closeConsole](Text id) {
            Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GAMEROOMS, id);
            closeConsole();
        },
        "Opens the game room of that id", GameConsole::CaseSensitive::YES);
    add("new-game", &StartMatch, "[new-game blitz] A match in that mode, against anybody");
    add(
        "helpshift-open", [] { Service<ICustomerSupportApi>()->ShowHelp(); },
        "opens the helpshift/customer support window");

    // The state of the client
    add(
        "data-refresh", [] { RefreshCacheEvent::Raise(); },
        "clear cache, data lists, and then issues a server refresh for all services.");
    add("data-account-details", &LogAccount, "Display account details");
    add("get-games", &ListGames, "Lists the player's games");
    add(
        "copy-device-token", [] { System::CopyText(Corvane::NativeInfo::GetDeviceID()); },
        "Copies this device's identifier");
    add(
        "pusher-status",
        [] {
            Log::Info(
                "PusherDiagnostics::Connected", {{"is_connected", Service<IPusherService>()->IsConnected()}});
        },
        "Pusher connection info.");
    add(
        "pusher-disconnect", [] { Service<PusherService>()->Reset(); },
        "Disconnect from pusher up until the next app open event.");
    // One preference stands behind a pair of commands, one that turns it on and one that turns it
    // off.
    const ToggleCommand::Names pusherLog{.preference = "pusher.diagnostics",
        .enable = "pusher-diagnostics-enable",
        .disable = "pusher-diagnostics-disable",
        .description = "pusher diagnostics logs"};
    auto pusher =
        std::make_shared<ToggleCommand>(pusherLog, [](bool on) { PusherService::VerboseLogging = on; });
    // The connection's function does nothing. It merely owns a share of the pointer, so the
    // ToggleCommand is released together with the other commands and not at the end of this
    // function.
    commands += Connection([pusher] {});  // keeps this command as long as the others
    add(
        "print-display-setup",
        [] {
            Log::Warn("Display Setup",
                {{"resolution", Concat(int(Screen::Size().x), "x", int(Screen::Size().y))},
                    {"target_framerate", Time::targetFrameRate}});
        },
        "");
    add(
        "print-engine-info",
        [] {
            Log::Warn("Printed Engine Info",
                {{"engine_version", Device::AppVersion}, {"system", Device::OperatingSystem()}});
        },
        "");
    add("inspect", &LogNodes, "[inspect name] the nodes whose paths have that name, with their parts");

    // The network
    auto simulate = [&](const char* name, std::optional<NetworkHealthStatus> status) {
        // The inner function takes status by value, since it runs after this function has
        // returned. Capturing by reference, as the outer one does, would leave it with a dead
        // variable.
        add(
            name,
            [status] {
                // Simulate is called on the concrete class, so the service behind the interface is
                // checked first. With another implementation, the command does nothing.
                if (auto* health =
                        dynamic_cast<NetworkHealthService*>(Service<INetworkHealthService>().Get().Get())) {
                    health->Simulate(status);
                }
            },
            "What the client takes the network for");
    };
    simulate("network-simulate-healthy-connection", NetworkHealthStatus::CONNECTED_HEALTHY);
    simulate("network-simulate-unhealthy-connection", NetworkHealthStatus::CONNECTED_UNHEALTHY);
    simulate("network-simulate-no-connection", NetworkHealthStatus::DISCONNECTED);
    // An empty status takes the place of a simulated one and so ends the simulation.
    simulate("network-simulate-disable", {});

    // The device's memory
    add(
        "perf-force-memory-device-tier",
        [](int tier) { Service<DeviceTiersService>()->ForceTier(MemoryTier(std::clamp(tier, 0, 2))); },
        "Forces the tier to the given one. (int)");
    // Passes an empty tier, while the command above always forces one and limits its argument to 0
    // to 2: 5 is taken as 2, and -1 as 0.
    add(
        "perf-remove-forced-device-tiers", [] { Service<DeviceTiersService>()->ForceTier({}); },
        "Removes the forced device tier to adjust normally.");
    add(
        "perf-trigger-memory-warning", [] { Service<AdaptivePerformanceService>()->TriggerMemoryWarning(); },
        "As if this machine's memory ran short");
    add(
        "perf-log-texture-cache-memory",
        [] {
            // LogTextureMemory is reached through the concrete class, so this does nothing if
            // another asset service is registered.
            if (auto* assets = dynamic_cast<AssetService*>(Service<IAssetService>().Get().Get())) {
                assets->LogTextureMemory();
            }
        },
        "Logs the memory that pictures from the network take");
    add("perf-log-memory", &LogMemory,
        "Logs the memory that this program has taken, and how much of it is in use");

    add(
        "spriteatlas-tier-get",
        [] { Log::Warn("SpriteAtlas GetTier", {{"tier", Service<SpriteAtlasService>()->GetCurrentTier()}}); },
        "Get current SpriteAtlas tier");
    add(
        "spriteatlas-tier-override", [](int tier) { OverrideAtlasTier(tier); },
        "Override current SpriteAtlas tier (param: number)");
    // Shares OverrideAtlasTier with the command above. The empty tier deletes the preference
    // instead of writing one.
    add("spriteatlas-tier-reset", [] { OverrideAtlasTier({}); }, "Reset current SpriteAtlas tier");
    add(
        "spriteatlas-bundles-list",
        [] {
            if (auto* assets = dynamic_cast<AssetService*>(Service<IAssetService>().Get().Get())) {
                assets->LogArchives();
            }
        },
        "List all loaded asset bundles");

    // Leaving the first matches
    add(
        "disable-interruptions", [] { Service<ILexaroOnboardingService>()->DisableNavigationOutsideBoard(); },
        "Disables UI elements and pop-ups that might take the user out of the game board screen");
    add(
        "enable-interruptions", [] { Service<ILexaroOnboardingService>()->EnableNavigationOutsideBoard(); },
        "Enables UI Elements and pop-ups that might take the user out of the game board");

    // Caches and data
    add("dbm-unload-unused-assets", [] { Assets::UnloadUnused(); }, "");
    add("dbm-flush-diskbasedcache", [] { Service<DiskBasedCache>()->Flush(); }, "");
    add("user-nuke", &DeletePlayerData, "User Nuke");
    add("service-toggle-brand", &ToggleBrand, "toggles between kestrow/velmora");

    add(
        "data-nuke",
        [] {
            // The refresh waits for the server's answer, or it could fetch the games before they
            // are deleted. It also comes after a failed command, since the answer's text isn't
            // looked at.
            Service<IGameCommandService>()->Post(
                "nukeallgames", {}, [](const Text&) { RefreshCacheEvent::Raise(); });
        },
        "Nuke all data + crash cash");
    add(
        "arena-debug-toggle",
        [] {
            // Stores the opposite of the current value, then logs what is stored.
            PlayerPrefsProxy::PutBool("ArenaDebug", !PlayerPrefsProxy::GetBool("ArenaDebug"));
            LogArenaDebug();
        },
        "Toggle Arena Debug");
    add("arena-debug-check", &LogArenaDebug, "Display Arena Debug status");
    add("duels-reset-rewarded-video", &EndDuelVideosPause,
        "Duels reset rewarded video cooldown to 10 seconds");

    // Toasts and reminders
    const auto showToast = [closeConsole = std::move(closeConsole)](const Text& gameId) {
        // The toast comes first, then the console closes, as it would cover the toast.
        // closeConsole has been moved into this function, so code further down must go through
        // showToast and not use the parameter again.
        ShowToast(gameId);
        closeConsole();
    };
    add(
        "toast-test",
        [showToast] {
            // Needs a game to link to, so without games no toast appears and the console stays
            // open.
            if (auto& games = Service<IGameDataService>()->Games(); !games.empty()) {
                showToast(games[0]->GameId);
            }
        },
        "Test the toasts");
    // Takes any id, even one that isn't in the player's list, and passes it on to the link
    // unchecked.
    commands += GameConsole::AddCallback("toast-game-test", showToast,
        "Test the toast with a GameId or UserId match deeplink", GameConsole::CaseSensitive::YES);
    add(
        "push-trigger-local",
        [](int seconds) {
            // The delay counts from the server's time, not the device's: with 30, the reminder is
            // due 30 seconds after the current server time.
            Service<ILocalNotificationService>()->Set("console",
                Clock::Instance()->ServerTime().AddSeconds(seconds),
                Concat("console push with a ", seconds, " second delay"), "");
        },
        "[push-trigger-local seconds] shows a reminder then, if the window is not in front");
    add(
        "push-clear-local-notifications", [] { Service<ILocalNotificationService>()->ClearAll(); },
        "removes any pending local push notifications");

    // The log
    add("log-get-state", &LogLogState, "");
    add(
        "log-set-info-true",
        [] {
            // The level is changed before the answer is logged, so LogLogState reports the new
            // one.
            LogService::Instance()->SetInfoEnabled(true);
            LogLogState();
        },
        "");
    add(
        "log-set-info-false",
        [] {
            LogService::Instance()->SetInfoEnabled(false);
            LogLogState();
        },
        "");
    add("log-send-info", [] { Log::Info("Console test breadcrumb", {{"custom_key", "customData"}}); }, "");
    // Logs an exception object without throwing it, which shows how the log treats exceptions that
    // were caught.
    add(
        "log-send-info-exception",
        [] { Log::Warn(InvalidOperation("Console test info exception"), {{"custom_key", "customData"}}); },
        "");
    add("log-send-warn", [] { Log::Warn("Console warning log"); }, "");
    add(
        "log-set-remote",
        [](bool on) {
            RemoteLog::SetSendsInfo(on);
            LogLogState();
        },
        "[log-set-remote true] where the server takes logs, it gets all, not only warnings and errors");
    add(
        "log-set-engine-stack",
        [](bool on) {
            LogService::SetLogsCallStack(on);
            LogLogState();
        },
        "[log-set-engine-stack true] each entry tells the functions that led to it");
    add("log-config-settings-list", &ListSettings, "The server's settings");
    add(
        "log-send-error", [] { Log::Error("Console error log", {{"custom_error_key", "customErrorData"}}); },
        "");

    // Faults, to test that they are reported
    add(
        "trigger-exception-error",
        [] { MainThread::Post([] { throw InvalidOperation("Triggered exception error"); }); }, "");
    // at() checks the index and throws std::out_of_range, where the plain index operator on an
    // empty vector would be undefined.
    add("trigger-out-of-range-error", [] { MainThread::Post([] { (void)std::vector<int>().at(1); }); }, "");
    add("trigger-nre-error", [] { MainThread::Post([] { (void)*Ref<Node>(); }); }, "");
    // Throws what a failed allocation would throw, without using up any memory.
    add("trigger-out-of-memory-error", [] { MainThread::Post([] { throw std::bad_alloc(); }); }, "");
    add(
        "trigger-infinite-loop-error",
        [] {
            Log::Warn("Infinite Loop: the app will be freeze");
            // Never returns, so the thread that runs the command stays blocked. The sleep keeps it
            // from using a whole processor core meanwhile.
            for (;;) std::this_thread::sleep_for(std::chrono::seconds(1));
        },
        "");
    // raise sends the signal to the calling thread. Unless a handler is installed, this signal and
    // the two below end the process, so nothing after them can be relied on.
    add("trigger-sigtrap-error", [] { raise(SIGTRAP); }, "");
    add("trigger-sigbus-error", [] { raise(SIGBUS); }, "");
    add("trigger-sigsegv-error", [] { raise(SIGSEGV); }, "");

    // Not a command but a listener: it logs test events from the server and is kept in the same
    // collection, so it ends with the commands.
    commands += DomainEvents::RegisterDomainEventHandler<ServerTestEvent>([](auto& event) {
        Log::Info("ServerTestEvent", {{"number", event.Number}, {"string", event.String}});
    });

    // These functions add to the same collection, so their commands also live exactly as long as
    // the returned object.
    AddTelemetryCommands(commands);
    AddRequestAudit(commands);
    AddTeardownPolice(commands);
    AddAutoPlayCommands(commands);
    Harness::AddCommands(commands);
    AddAutomationCommands(commands);
    commands += GameConsole::AddOverride("bot", [] { return Text("4jt5"); }, "4jt5");
    // Passed as a function and not as a finished text, because the id may not be known yet when
    // the commands are added.
    commands += GameConsole::AddOverride(
        "fbid", [] { return Service<IFacebookService>()->Info().Id; },
        "Local facebookId from facebook service.");
    // Concat turns the id into characters first, as an override has to give a Text.
    commands += GameConsole::AddOverride(
        "userid", [] { return Text(Concat(Service<IAccountService>()->UserId())); },
        "Local userId from auth service.");
    return commands;
}

}

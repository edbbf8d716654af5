// Events that concern the whole client: its start, scenes, pauses, caches and games.
#pragma once
#include "base/enum_names.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {

// The steps of the client's start. Up to AUTH, each step has a pair of values, an odd one on entry
// and the next even one on exit, such as 11 and 12 for LOAD_CONFIGS. From INIT_PROFILE on, each
// state has a single value.
enum class StartupState : int32_t {
    UNKNOWN = 0,
    REGISTER_SERVICES_ENTER = 1,
    REGISTER_SERVICES_EXIT = 2,
    REGISTER_EVENTS_ENTER = 3,
    REGISTER_EVENTS_EXIT = 4,
    INIT_KD_ENTER = 5,
    INIT_KD_EXIT = 6,
    INIT_SESSION_ENTER = 7,
    INIT_SESSION_EXIT = 8,
    INIT_ANONYMOUS_SERVICES_ENTER = 9,
    INIT_ANONYMOUS_SERVICES_EXIT = 10,
    LOAD_CONFIGS_ENTER = 11,
    LOAD_CONFIGS_EXIT = 12,
    LOAD_AB_MANIFEST_ENTER = 13,
    LOAD_AB_MANIFEST_EXIT = 14,
    AUTH_ENTER = 15,
    AUTH_EXIT = 16,
    INIT_PROFILE = 17,
    NAVIGATION = 18,
    COMPLETE = 19,
    ERROR = 20,
    FORCE_UPDATE = 21,
    NETWORK_DISCONNECTED = 22,
    NETWORK_RECONNECTED = 23,
};
// Repeats the enumerators by hand, so a new state must be added here as well as above.
ENUM_NAMES(StartupState, UNKNOWN, REGISTER_SERVICES_ENTER, REGISTER_SERVICES_EXIT, REGISTER_EVENTS_ENTER,
    REGISTER_EVENTS_EXIT, INIT_KD_ENTER, INIT_KD_EXIT, INIT_SESSION_ENTER, INIT_SESSION_EXIT,
    INIT_ANONYMOUS_SERVICES_ENTER, INIT_ANONYMOUS_SERVICES_EXIT, LOAD_CONFIGS_ENTER, LOAD_CONFIGS_EXIT,
    LOAD_AB_MANIFEST_ENTER, LOAD_AB_MANIFEST_EXIT, AUTH_ENTER, AUTH_EXIT, INIT_PROFILE, NAVIGATION, COMPLETE,
    ERROR, FORCE_UPDATE, NETWORK_DISCONNECTED, NETWORK_RECONNECTED)

struct StartupStateChangeEvent : SingletonEvent<StartupStateChangeEvent> {
    StartupState State = StartupState::UNKNOWN;
};

struct SceneLoadedEvent : SingletonEvent<SceneLoadedEvent> {
    // Nested in the event, so callers write SceneLoadedEvent::GAME, and its ERROR stays apart from
    // StartupState::ERROR.
    enum States : int32_t { LOBBY = 0, GAME = 1, ERROR = 2 };
    States State = LOBBY;
};

// Raised twice for a usual pause, first with IsPaused true and then with false. Handlers can't
// rely on the second event: it is left out if the teardown service restarts the client on return.
struct ApplicationPauseEvent : SingletonEvent<ApplicationPauseEvent> {
    bool IsPaused = false;
    bool IsPausedForLongTime = false;  // longer than a minute; only known when the player comes back
    bool IsPausedByAd = false;
};
struct ApplicationQuitEvent : SingletonEvent<ApplicationQuitEvent> {};

// Has no fields, like the events below; that it is raised is the whole message.
struct ClearCacheEvent : SingletonEvent<ClearCacheEvent> {};  // the disk cache has been emptied
struct ClearSocialPlayerCacheEvent : SingletonEvent<ClearSocialPlayerCacheEvent> {};
struct RefreshCacheEvent : SingletonEvent<RefreshCacheEvent> {};

struct GameEndEvent : SingletonEvent<GameEndEvent> {};
struct GameRoundOverEvent : SingletonEvent<GameRoundOverEvent> {};

struct FacebookAttachedEvent : SingletonEvent<FacebookAttachedEvent> {};
struct FacebookDetachedEvent : SingletonEvent<FacebookDetachedEvent> {};
struct FacebookConflictEvent : SingletonEvent<FacebookConflictEvent> {};

}

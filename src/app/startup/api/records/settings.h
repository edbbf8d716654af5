// Settings of the start, and settings that all features have.
#pragma once
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<Text> AccountDeletionFormUrl{"account-deletion-form-url"};
inline const Setting<bool> ActiveBackgroundRestart{"active-background-restart"};
inline const Setting<Text> ApplicationUpdateUrl{"application-update-url"};
inline const Setting<bool> ClearLocalStateOnTeardown{"clear-local-state-on-teardown", true};
inline const Setting<bool> ClearPlayerPrefsWhenRestart{"clear-playerprefs-when-restart"};
// Whether players may use the console's commands that change something on the server.
inline const Setting<bool> DeveloperCommandsEnabled{"developer-commands-enabled"};
inline const Setting<int> FacebookConfirmMaxShow{"FACEBOOK_CONFIRM_MAX_SHOW", 1};
inline const Setting<Text> InAppMessages{"in-app-messages"};
inline const Setting<Text> InitialBundlesToLoad{"GameConfigurations.Client.InitialBundlesToLoad"};  // "a,b"
inline const Setting<float> MinSessionDurationHoursForQueuedTeardowns{
    "min-session-duration-hours-for-queued-teardowns"};
inline const Setting<bool> MoveAppToBackgroundEnabled{"move-app-to-background-enabled"};
inline const Setting<Text> PrivacyPolicyUrl{"privacy-policy-url"};
inline const Setting<int> RestartGameAfterBackgroundSeconds{"restart-game-after-background-seconds", 3600};
inline const Setting<Text> TermsOfServiceUrl{"terms-of-service-url"};
// The first version of the client that supports a feature. The default is given where the setting is read.
inline const Setting<ClientVersion> MinClientVersion{"{}-min-client-version"};

}

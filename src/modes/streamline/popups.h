// The popups in which the player chooses between two experiences, and their analytics events. "Streamline" is
// the plain experience, which has only classic games. "Modern" is the whole game.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro::StreamlineUtils {

// The key of a preference that is set while the welcome to another experience hasn't been shown yet.
inline constexpr const char* PendingWelcomeKey = "STREAMLINE_SWITCHED_TO_FLAGGED";

enum class PopupMode : int32_t { NEW_USER, SETTINGS_SWAP, LATE_VAUDRY_USER, ONBOARDING_VAUDRY_USER };

void OpenSelectModePopup(PopupMode mode, Action<> onDismissWithoutChange = nullptr);
// Does nothing if the player hasn't just changed the experience.
void TryShowWelcomePopup(Action<> onClose);
void ShowKillswitchPopup(Action<> callback);
void OpenStartMatchConflictPopup(Answer<bool> accepted);

void PublishSettingsEntry();
void PublishKillSwitchShown();
// Reports a change that the player hasn't asked for. `source` names its cause.
void PublishExperienceChange(GameMode previous, GameMode current, const char* source);

}

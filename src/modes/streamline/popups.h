// "Streamline" is the classic experience: the game reduced to classic matches.
// What the player sees of the two experiences, and what is reported of it.
#pragma once
#include "base/answer.h"
#include "framework/mvvm/action.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro::StreamlineUtils {

// a preference: the welcome after a swap is still to be seen
inline constexpr const char* kSwitched = "STREAMLINE_SWITCHED_TO_FLAGGED";

enum class PopupMode : int32_t { NEW_USER, SETTINGS_SWAP, LATE_VAUDRY_USER, ONBOARDING_VAUDRY_USER };

void OpenSelectModePopup(PopupMode mode, Action<> onDismissWithoutChange = nullptr);
void TryShowWelcomePopup(Action<> onClose);  // nothing happens unless he has just swapped
void ShowKillswitchPopup(Action<> callback);
void OpenStartMatchConflictPopup(Answer<bool> change);

void PublishSettingsEntry();
void PublishKillSwitchShown();
// one that he has not chosen himself
void PublishExperienceChange(GameMode previous, GameMode current, const char* source);

}

// Triggers of the tutorials, the onboarding and the weekly exercise.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterFirstMatchOnboarding{"ENTER_FIRST_MATCH_ONBOARDING"};
inline const Trigger ExitWelcomeFtue{"EXIT_WELCOME_FTUE"};
inline const Trigger NoActiveExercise{"NO_ACTIVE_EXERCISE"};
inline const Trigger ExitAny{"EXIT_ANY"};  // the player has pressed the back key; for tutorials only

}

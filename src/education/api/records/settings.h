// Server settings for tutorials, onboarding, coaching and exercises.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<bool> AuthGateSignInOptionsEnabled{"auth-gate-sign-in-options-enabled", true};
inline const Setting<bool> EducationFeatureEnabled{"education-feature-enabled"};
inline const Setting<float> EducationProactiveHintIdleTime{"education-proactive-hint-idle-time", 15.f};
// TryLaunchEottFTUE reads this only after IsFtuePending has returned true. Turning it on therefore
// changes nothing for a player who has a running game with the coach, or for whom the sequence
// EDUCATION_LOBBY isn't available.
inline const Setting<bool> EnableEducationEottFtue{"enable-education-eott-ftue"};
inline const Setting<OrderedMap<Text, Text>> ExercisesPushValues{"exercises-push-values"};
inline const Setting<bool> LexaroFtue2Active{"lexaro-ftue2-active", true};
inline const Setting<bool> TutorialsEnabled{"tutorials-enabled", true};

}

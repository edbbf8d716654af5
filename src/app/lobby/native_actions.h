// Navigation that leads out of the game.
#pragma once
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {

// Opens what the view stands for, such as the help centre, a web address or the question for a rating. `from`
// is the view that the player is on.
void RunNativeAction(const NavigationModel& nav, NavigationViews from);

}

#pragma once
#include "framework/shell/api/navigation_model.h"

namespace Lexaro {

// Leads out of the program: to the help centre, an address, the platform's questions.
void RunNativeAction(const NavigationModel& nav, NavigationViews from);

}

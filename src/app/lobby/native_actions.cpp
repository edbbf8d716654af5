#include "app/lobby/native_actions.h"

#include "engine/device.h"

namespace Lexaro {

void RunNativeAction(const NavigationModel& nav, NavigationViews) {
    if (nav.View == NavigationViews::URL && !nav.Id.Empty()) System::OpenUrl(nav.Id);
}

}

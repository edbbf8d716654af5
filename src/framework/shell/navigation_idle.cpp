/*
 * Lets a routine wait until navigation is no longer busy, without suspending if it's idle.
 */
#include "framework/shell/api/navigation_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

Routine NavigationIdle() {
    Service<INavigationService> navigation;
    if (navigation->IsBusy()) co_await Until([=] { return !navigation->IsBusy(); });
}

}

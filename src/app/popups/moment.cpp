/*
 * Judges whether a popup may open at this moment, asking the navigation, popup and showdown
 * services afresh on each call.
 */
#include "app/popups/api/moment.h"

#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "modes/api/showdown_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

bool IsAtMatch() {
    Service<INavigationService> navigation;
    return navigation->CurrentScene() == NavigationRoute::GAME || navigation->IsBusy() ||
           Service<IPopupsService>()->CurrentPopupName() == "LexaroMatchStartPopupContent" || Service<IShowdownService>()->IsPlaying();
}

bool IsAllQuiet() {
    Service<IPopupsService> popups;
    return !popups->IsPopupOpen() && !popups->IsLoadingAnyPopup() && !IsAtMatch();
}

Function<bool()> MayOpenLater() {
    // Read now, not when the returned function runs: what was asked for inside a match may still
    // open there, while anything else waits until IsAtMatch is false.
    const bool isAskedThere = Service<INavigationService>()->CurrentScene() == NavigationRoute::GAME;
    return [isAskedThere] { return isAskedThere || !IsAtMatch(); };
}

}

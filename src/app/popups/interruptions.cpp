/*
 * Answers whether the app may open something of its own accord without disturbing the player. The
 * checks build on each other: IsAtMatch looks for a match, IsFree adds the popups, and
 * MayInterruptPlayerAt adds recent input, lessons and whatever else needs attention. The answers
 * are read from the services at each call, so they hold only for that moment.
 */
#include "app/popups/api/interruptions.h"

#include "education/api/onboarding_service.h"
#include "engine/player_attention.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/toast_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/expando.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/showdown_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/deep_link_service.h"

namespace Lexaro {

// Busy navigation counts as a match too, so the answer can be true for a short time on the way
// between two lobby pages.
bool IsAtMatch() {
    Service<INavigationService> navigation;
    return navigation->CurrentScene() == NavigationRoute::GAME || navigation->IsBusy() ||
        Service<IPopupsService>()->CurrentPopupName() == "LexaroMatchStartPopupContent" ||
        Service<IShowdownService>()->IsPlaying();
}

// The current popup must be exactly `page`, so a popup opened on top of that page makes this
// false.
static bool IsFree(const Text& page) {
    Service<IPopupsService> popups;
    return popups->CurrentPopupName() == page && !popups->IsLoadingAnyPopup() && !IsAtMatch();
}

bool IsAllQuiet() {
    return IsFree("");
}
bool MayInterruptPlayer() {
    return MayInterruptPlayerAt("");
}

bool MayInterruptPlayerAt(const Text& page) {
    // A player who moves the mouse may be about to click something.
    constexpr double minRestSeconds = 1;
    if (SecondsSinceInput() < minRestSeconds || !IsFree(page)) return false;
    Service<ITriggerService> triggers;
    const bool isBeingTaught = triggers->FtueRunning() || triggers->HintRunning() ||
        Service<ILexaroOnboardingService>()->IsPlayingOnboardingTurns();
    // Like a toast, nothing opens over the loading screen of the start.
    return !isBeingTaught && !Service<IToastService>()->Paused() &&
        !Service<IBlitzService>()->IsFastClockRunning() && !Service<IDeepLinkService>()->HasPending() &&
        !Service<ILoadingScreenService>()->IsActive() && !Expando::IsExpanded();
}

// Leaving home ends the wait for good. A player who comes back later doesn't get the old offer.
Routine OnceQuietAtHome(Function<void()> open) {
    auto isHome = [] {
        return Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
    };
    co_await Until([=] { return MayInterruptPlayer() || !isHome(); });
    // The wait also ends when the player has left home, so the place has to be checked again.
    if (isHome()) open();
}

// The place is recorded now, and the match is checked when the result is called. A request made in
// the game scene may open at any time, while one made elsewhere is refused if a match has come up
// in the meantime.
Function<bool()> MakeOpenCheck() {
    const bool isAskedAtMatch = Service<INavigationService>()->CurrentScene() == NavigationRoute::GAME;
    return [isAskedAtMatch] { return isAskedAtMatch || !IsAtMatch(); };
}

}

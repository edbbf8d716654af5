/*
 * Bundles what the lobby adds to the client into one constant: its parts, its services, its start
 * steps and the views that its deep links open. The constant only holds the two functions, so
 * nothing is registered until the startup code calls them.
 */
#include "app/lobby/register.h"

#include "app/games/api/game_create_source.h"
#include "app/lobby/footer_config_service.h"
#include "app/lobby/home_lobby_service.h"
#include "app/lobby/home_lobby_views.h"
#include "app/lobby/join_game_service.h"
#include "app/lobby/lobby_footer.h"
#include "app/lobby/lobby_scene.h"
#include "app/lobby/navigation_binder.h"
#include "app/lobby/tooltips/tooltip_service.h"
#include "app/lobby/tooltips/tooltip_views.h"
#include "engine/parts.h"

namespace Lexaro {

// Parts from other files of the lobby come in through their own functions, so a new part goes
// either into the list here or into one of those.
static void RegisterLobby() {
    RegisterTooltips();
    REGISTER_PARTS(NavigationBinder, GameCreateSource, LobbyScene, LobbyPanelVM, LobbyBGFade, LobbyFooterVM,
        LobbyFooterTabVM, EventsLobbyFooterTabVM);
    RegisterHomeLobbyViews();
    RegisterPromoViews();
    RegisterBackgroundColors();
}

// Each interface is paired with its class, so callers ask for the interface and don't depend on
// the class.
static void RegisterLobbyServices() {
    CommonServiceFactory::Register<IHomeLobbyService, HomeLobbyService>();
    CommonServiceFactory::Register<IJoinGameService, JoinGameService>();
    CommonServiceFactory::Register<ITooltipService, TooltipService>();
}

// The LATE step for IHomeLobbyService needs the registration made by RegisterLobbyServices.
const Feature LobbyFeature{
    .parts = RegisterLobby,
    .services = RegisterLobbyServices,
    .start = {{StartStage::LATE, Initialize<IHomeLobbyService>},
        {StartStage::LATE, Initialize<LobbyFooterConfigService>}},
    .links = {{TopLevelRoute::HOME_LOBBY, NavigationViews::LOBBY_HOME},
        {TopLevelRoute::FACEBOOK_CONNECT, NavigationViews::FACEBOOK_CONNECT},
        {TopLevelRoute::RATE_US, NavigationViews::RATE_US},
        {TopLevelRoute::PUSH_OPTIN, NavigationViews::PUSH_OPTIN},
        {TopLevelRoute::APPSTORE_PAGE, NavigationViews::APP_STORE_PAGE},
        {TopLevelRoute::DYNAMIC_CONTENT_DEEPLINKID, NavigationViews::DYNAMIC, "", Link::TAKEN}},
};

}

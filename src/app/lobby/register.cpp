#include "app/lobby/register.h"

#include "app/games/api/game_create_source.h"
#include "app/lobby/home_lobby_views.h"
#include "app/lobby/lobby_footer.h"
#include "app/lobby/lobby_scene.h"
#include "app/lobby/navigation_binder.h"
#include "app/lobby/tooltips/tooltip_views.h"
#include "engine/parts.h"

namespace Lexaro {

void RegisterLobby() {
    RegisterTooltips();
    Parts::Register<NavigationBinder>("NavigationBinder");
    Parts::Register<GameCreateSource>("GameCreateSource");
    Parts::Register<LobbyScene>("LobbyScene");
    Parts::Register<LobbyPanelVM>("LobbyPanelVM");
    Parts::Register<LobbyBGFade>("LobbyBGFade");
    Parts::Register<LobbyFooterVM>("LobbyFooterVM");
    Parts::Register<LobbyFooterTabVM>("LobbyFooterTabVM");
    Parts::Register<EventsLobbyFooterTabVM>("EventsLobbyFooterTabVM");
    RegisterHomeLobbyViews();
    RegisterPromoViews();
}

}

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
    REGISTER_PARTS(NavigationBinder, GameCreateSource, LobbyScene, LobbyPanelVM, LobbyBGFade, LobbyFooterVM,
        LobbyFooterTabVM, EventsLobbyFooterTabVM);
    RegisterHomeLobbyViews();
    RegisterPromoViews();
}

}

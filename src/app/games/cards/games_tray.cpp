// After a turn: the player's other games, without a way through the lobby.
#include "app/games/register.h"
#include "app/lobby/api/home_lobby_service.h"
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

namespace {

class GamesTrayPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("GamesTrayPopup", "popups/newgame/prefabs.ab") {}
    };
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _navigation = DomainEvents::RegisterDomainEventHandler<NavigationEvent>([this](auto&) {
            if (!IsBeingClosed()) Cancel();  // on to another game
        });
    }
    void OnClose() override {
        PopupContent::OnClose();
        Service<IHomeLobbyService>()->AnalyticsModule().TrackEottClosed();
    }

private:
    Connection _navigation;
};

class GamesTrayButton final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { FIELDS(binder, _open); }
    Observable<Action<>> _open{[] { Service<IPopupsService>()->OpenPopup(Make<GamesTrayPopupContent::Config>()); }};
};

}

void RegisterGamesTray() { REGISTER_PARTS(GamesTrayPopupContent, GamesTrayButton); }

}

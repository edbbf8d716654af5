// A button on the board that opens the player's other games after a turn, without a way through the lobby.
#include "app/games/register.h"
#include "engine/parts.h"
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
};

class GamesTrayButton final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _open); }
    Observable<Action<>> _open{
        [] { Service<IPopupsService>()->OpenPopup(Make<GamesTrayPopupContent::Config>()); }};
};

}

void RegisterGamesTray() {
    REGISTER_PARTS(GamesTrayPopupContent, GamesTrayButton);
}

}

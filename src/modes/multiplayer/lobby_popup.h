// The popup in which the player puts together a group game for three or four players. The code calls group
// games "multiplayer".
#pragma once
#include "framework/shell/api/popup_config.h"
#include "modes/multiplayer/custom_match.h"

namespace Lexaro {

struct MultiplayerCustomMatchPopupConfig : PopupConfig {
    Ref<MultiplayerCustomMatchController> CustomMatchController;
    ScreenNameAndCategory PreviousScreenAndCategory;

    MultiplayerCustomMatchPopupConfig(
        Ref<MultiplayerCustomMatchController> controller, ScreenNameAndCategory from)
        : PopupConfig("Multiplayer_CustomMatch_Popup", "popups/multiplayercustommatch.ab"),
          CustomMatchController(std::move(controller)),
          PreviousScreenAndCategory(std::move(from)) {}
};

}

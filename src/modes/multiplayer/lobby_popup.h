// "Multiplayer" is a group game: three or four at one board.
// The table at which a game of three or four is put together.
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

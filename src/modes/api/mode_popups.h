// Popups with short messages about the game modes.
#pragma once
#include "app/popups/api/error_popups.h"
#include "framework/mvvm/action.h"

namespace Lexaro {

// A popup with a single message. It calls back when the player has closed it.
struct ModeNoticeConfig : PopupConfig {
    Action<> AcceptCallback, CancelCallback;  // either may be null
    Text Parameter = "";                      // replaces {0} in the message

    ModeNoticeConfig(Text asset, Text bundle, Action<> accept, Action<> cancel)
        : PopupConfig(std::move(asset), std::move(bundle)),
          AcceptCallback(std::move(accept)),
          CancelCallback(std::move(cancel)) {}
};

// The room has closed while its popup was open. `place` is the player's own place, or 0 if there is none.
Ref<PopupConfig> LexaroArenaOverPopup(int place, const Action<>& onClosed);

inline Ref<PopupConfig> DuelsEventOverPopup(const Action<>& onClosed) {
    return Make<ModeNoticeConfig>("DuelsEventOverPopupContent", "popups/duels.ab", onClosed, onClosed);
}

// The player has reached the top of the ladder. `timeLeft` is the time until the next ladder begins.
inline Ref<PopupConfig> DuelsWonPopup(Text timeLeft, const Action<>& onClosed) {
    auto config = Make<ModeNoticeConfig>("DuelsWonPopupContent", "popups/duels.ab", onClosed, onClosed);
    config->Parameter = std::move(timeLeft);
    return config;
}

// The score of the last round hasn't reached the server yet.
inline Ref<ErrorPopupContent::Config> ArenaErrorPopup() {
    auto config = Make<ErrorPopupContent::Config>("ArenaErrorPopupContent", "popups/errors.ab");
    config->localizedTitle = "ARENA_ERROR_PENDING_TITLE"_text;
    config->localizedMessage = "ARENA_ERROR_PENDING_TEXT"_text;
    return config;
}

// The player needs a newer client for adventures. The popup's button leads to it.
Ref<PopupConfig> AdventuresRequiresUpgradePopup();

}

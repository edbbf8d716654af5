// Small popups around the game modes.
#pragma once
#include "app/popups/api/error_popups.h"
#include "framework/mvvm/action.h"

namespace Lexaro {

// Says one thing, and then tells how it was closed.
struct ModeNoticeConfig : PopupConfig {
    Action<> AcceptCallback, CancelCallback;  // either may be missing
    Text Parameter = "";                      // {0} in what it says

    ModeNoticeConfig(Text asset, Text bundle, Action<> accept, Action<> cancel)
        : PopupConfig(std::move(asset), std::move(bundle)),
          AcceptCallback(std::move(accept)),
          CancelCallback(std::move(cancel)) {}
};

// The room has ended while its card was open. `place` is the player's own by then; 0: he has none.
Ref<PopupConfig> LexaroArenaOverPopup(int place, const Action<>& closed);

inline Ref<PopupConfig> DuelsEventOverPopup(const Action<>& closed) {
    return Make<ModeNoticeConfig>("DuelsEventOverPopupContent", "popups/duels.ab", closed, closed);
}

// He stands at the top; the next ladder begins in so long.
inline Ref<PopupConfig> DuelsWonPopup(Text timeLeft, const Action<>& closed) {
    auto config = Make<ModeNoticeConfig>("DuelsWonPopupContent", "popups/duels.ab", closed, closed);
    config->Parameter = std::move(timeLeft);
    return config;
}

// A round's score is still on its way.
inline Ref<ErrorPopupContent::Config> ArenaErrorPopup() {
    auto config = Make<ErrorPopupContent::Config>("ArenaErrorPopupContent", "popups/errors.ab");
    config->localizedTitle = "ARENA_ERROR_PENDING_TITLE"_text;
    config->localizedMessage = "ARENA_ERROR_PENDING_TEXT"_text;
    return config;
}

Ref<PopupConfig> AdventuresRequiresUpgradePopup();  // its button leads to the newer client

}

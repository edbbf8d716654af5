// The views of charms: their list in the inbox, their popups, and the signs of active charms elsewhere.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "metagame/api/charms_service.h"

namespace Lexaro {

// Asks the player whether to activate a charm.
struct ActivateCharmPopupConfig : PopupConfig {
    ActivateCharmPopupConfig(
        Ref<CharmController> charm, std::optional<TimeSpan> rewardedVideoExtension, Action<bool> activate)
        : PopupConfig("ActivateCharmPopup", "popups/charms.ab"),
          Charm(std::move(charm)),
          RewardedVideoExtension(rewardedVideoExtension),
          Activate(std::move(activate)) {}

    Ref<CharmController> Charm;
    std::optional<TimeSpan> RewardedVideoExtension;  // empty if no video is available
    Action<bool> Activate;                           // true: with a video, which prolongs the charm
};

// Tells the player that another charm of the same group is active, and can't be combined with the new one.
struct ConflictingCharmPopupConfig : PopupConfig {
    explicit ConflictingCharmPopupConfig(Ref<CharmController> alreadyActiveCharm)
        : PopupConfig("ConflictingCharmPopup", "popups/charms.ab"),
          AlreadyActiveCharm(std::move(alreadyActiveCharm)) {}

    Ref<CharmController> AlreadyActiveCharm;
};

void RegisterCharmViews();

}

// Charms on the screen: their list in the inbox, their popups, and what shows elsewhere that one is active.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "metagame/api/charms_service.h"

namespace Lexaro {

struct ActivateCharmPopupConfig : PopupConfig {
    ActivateCharmPopupConfig(
        Ref<CharmController> charm, std::optional<TimeSpan> rewardedVideoExtension, Action<bool> activate)
        : PopupConfig("ActivateCharmPopup", "popups/charms.ab"),
          Charm(std::move(charm)),
          RewardedVideoExtension(rewardedVideoExtension),
          Activate(std::move(activate)) {}

    Ref<CharmController> Charm;
    std::optional<TimeSpan> RewardedVideoExtension;
    Action<bool> Activate;  // with a video?
};

struct ConflictingCharmPopupConfig : PopupConfig {
    explicit ConflictingCharmPopupConfig(Ref<CharmController> alreadyActiveCharm)
        : PopupConfig("ConflictingCharmPopup", "popups/charms.ab"),
          AlreadyActiveCharm(std::move(alreadyActiveCharm)) {}

    Ref<CharmController> AlreadyActiveCharm;
};

void RegisterCharmViews();

}
